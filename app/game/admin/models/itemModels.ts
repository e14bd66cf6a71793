/*
 * Decides which parts an item's icon starts from and which templates can be loaded instead.
 * Everything hangs on the item's kind, which is worked out from its columns and the known weapons;
 * that kind then selects a saved model, a generated one or a plain cube. Saved models are handed
 * out as deep copies, because the editor's data must not change along with the icon. The table of
 * templates and the function that picks an item's first template share their keys, so a key
 * changed in one has to change in the other. For the picture itself, maker logos are filled in
 * last.
 */
import { weaponModel } from '../../actors/weaponModels';
import { vehDef } from '../../models/defaultVehicles';
import {
  harnessParts,
  helmetParts,
  nvgParts,
  packParts,
  phoneParts,
  ropeParts,
  vestParts,
} from '../../models/gear';
import {
  ammoShapeOf,
  bucketDesignOf,
  canDesignOf,
  capDesignOf,
  type IconKind,
  iconKind,
  isHeavy,
  junkShapeOf,
  rollerDesignOf,
} from '../../models/itemKind';
import { makerOfType, resolveLogos } from '../../models/logos';
import { AMMO_SHAPES, ammoParts, JUNK_SHAPES, junkParts } from '../../models/loot';
import {
  BUCKET_DESIGNS,
  bucketParts,
  CAN_DESIGNS,
  CAP_DESIGNS,
  canParts,
  capParts,
  inkIconParts,
  markerIconParts,
  ROLLER_DESIGNS,
  rollerBucketPartsOf,
  rollerParts,
  sprayPartsOf,
} from '../../models/paintTools';
import { r4 } from '../../models/partMath';
import { STICKER_TEMPLATES, stickerPartsOf } from '../../models/stickers';
import { toolPartsUpright } from '../../models/toolModels';
import type { ModelKind, Part } from '../../models/types';
import { type EditorData, type ItemRow, lookOf } from './data';

/** The picture models that items start from, and the templates one can load. */

export const weaponOfItem = (data: EditorData, item: ItemRow) =>
  item.weapon_code ? data.weapons.find(({ code }) => code === item.weapon_code) : undefined;

/**
 * Whether it is a weapon depends on the weapon being found in the data, not on the column alone: a
 * weapon_code that matches no weapon passes false here.
 */
export function itemKindOf(data: EditorData, item: ItemRow): IconKind {
  const { category, slot, vehicle, spray, code, roller } = item;
  return iconKind(category, weaponOfItem(data, item) !== undefined, slot, vehicle, spray, code, roller);
}

/**
 * Gives an empty string without an item, so callers need no check of their own.
 */
export const makerOfItem = (item: ItemRow | undefined) => (item ? makerOfType(lookOf(item)) : '');

/**
 * The saved model of this kind and code, or undefined if there is no code, no model or an empty
 * list of parts. Callers can therefore use ?? for their fallback, and a result always has at least
 * one part. The copy is deep, so its parts may be changed freely.
 */
function savedParts(data: EditorData, kind: ModelKind, code: string | undefined): Part[] | undefined {
  const parts = code ? data.models[kind].get(code)?.parts : undefined;
  return parts?.length ? structuredClone(parts) : undefined;
}

/** What an item with a weapon shows: always the weapon. */
export function weaponPartsOf(data: EditorData, code: string): readonly Part[] {
  // A weapon saved in the editor comes before the built-in model of the same code.
  return savedParts(data, 'weapon', code) ?? weaponModel(code).parts;
}

/**
 * Undefined if the item names no tool or the tool has no saved parts; both callers then turn to
 * the standard bottle.
 */
function toolModelParts(data: EditorData, item: ItemRow | undefined): Part[] | undefined {
  const parts = savedParts(data, 'tool', item?.tool);
  return parts && toolPartsUpright(parts);
}

function vehicleIconParts(data: EditorData, vehicle = 'bike'): Part[] {
  return savedParts(data, 'vehicle', vehicle) ?? structuredClone(vehDef(vehicle).parts);
}

/** Worn models sit on the body: here their middle is the origin, about which the view turns. */
function centerParts(parts: readonly Part[]): Part[] {
  // Takes the middle between the outermost ends along one axis, not the mean of the positions.
  // Parts at x 0 with width 0.2 and x 1 with width 0.4 have ends -0.1, 0.1, 0.8 and 1.2, so the
  // middle is 0.55. Rotation isn't taken into account.
  const middle = (at: 'x' | 'y' | 'z', size: 'sx' | 'sy' | 'sz') => {
    const ends = parts.flatMap((part) =>
      [-0.5, 0.5].map((half) => (part[at] ?? 0) + half * (part[size] ?? 0)),
    );
    // An empty list would give NaN here; the only caller passes saved parts, which are never
    // empty.
    return (Math.min(...ends) + Math.max(...ends)) / 2;
  };
  const [cx, cy, cz] = [middle('x', 'sx'), middle('y', 'sy'), middle('z', 'sz')];
  // Every part moves by the same amounts, so they keep their places relative to each other up to
  // the rounding.
  return parts.map((part) => ({
    ...part,
    x: r4((part.x ?? 0) - cx),
    y: r4((part.y ?? 0) - cy),
    z: r4((part.z ?? 0) - cz),
  }));
}

/**
 * A shared constant, so itemAutoParts hands out copies of it.
 */
export const CUBE: Readonly<Part> = {
  ...{ n: 'Körper', s: 'box', c: 'acc', x: 0, y: 0, z: 0 },
  ...{ sx: 0.2, sy: 0.2, sz: 0.2, rx: 0, ry: 0, rz: 0 },
};

/** The model of an item that has none of its own. */
export function itemAutoParts(data: EditorData, item: ItemRow | undefined): Part[] {
  if (!item) return [{ ...CUBE }];
  const { code, name, color } = item;
  const kind = itemKindOf(data, item);
  // There is no default on purpose of the type check: with every kind returning, a new kind
  // without a case shows up as an error.
  switch (kind) {
    case 'weapon':
      // A weapon's parts come from weaponPartsOf, so it starts with none of its own.
      return [];
    case 'vehicle':
      return vehicleIconParts(data, item.vehicle);
    case 'ammo':
      return ammoParts(ammoShapeOf(code, name));
    case 'junk':
      return junkParts(junkShapeOf(code, name));
    case 'can':
    case 'cap':
      return sprayPartsOf(kind, code, name, color, item.capSize);
    case 'marker':
      // The tool's saved model, set upright, comes first; only without one is the standard marker
      // generated.
      return toolModelParts(data, item) ?? rollerBucketPartsOf(kind, code, name, item.rollerWidth);
    case 'roller':
    case 'bucket':
    case 'ink':
    case 'bar':
      return rollerBucketPartsOf(kind, code, name, item.rollerWidth);
    case 'backpack':
      return packParts();
    case 'harness':
      return harnessParts();
    case 'rope':
      return ropeParts();
    case 'sticker_paper':
    case 'sticker_sheet':
    case 'sticker':
      return stickerPartsOf(kind);
    case 'armor':
    case 'helmet': {
      // Armor and helmets saved for the character are moved to the origin. The generated ones are
      // returned as they come.
      const worn = savedParts(data, kind, code);
      if (worn) return centerParts(worn);
      return (kind === 'armor' ? vestParts : helmetParts)(isHeavy(code, name));
    }
    case 'device':
      // Devices are told apart by the start of their code alone, whatever the case: one that
      // begins with "phone" gets the phone, all others the night vision parts.
      return /^phone/i.test(code) ? phoneParts() : nvgParts();
    case 'other':
      return [{ ...CUBE }];
  }
}

/** What the list says of an item without a model of its own. */
export function autoLabel(data: EditorData, item: ItemRow): string {
  const kind = itemKindOf(data, item);
  return kind === 'weapon' ? 'aus Waffe' : kind === 'other' ? 'Symbol' : 'Standard';
}

/**
 * The function gets data and item on every call. Makers whose first parameter means something
 * else, such as the heavy flag of vestParts, are therefore wrapped in a function of their own.
 */
type Template = [label: string, make: (data: EditorData, item: ItemRow | undefined) => Part[]];

/**
 * Turns a table of key and label into entries of the template map. The parts are made only when a
 * template is loaded, so each load gets a fresh call.
 */
function each(table: Readonly<Record<string, string>>, make: (key: string) => Part[]): [string, Template][] {
  return Object.entries(table).map(([key, label]) => [key, [label, () => make(key)]]);
}

/**
 * All tables share one set of keys, and a key that occurs twice would keep only its last template.
 * The order here is also the order of the names in TEMPLATE_NAMES.
 */
export const ICON_TEMPLATES: ReadonlyMap<string, Template> = new Map<string, Template>([
  ...each(AMMO_SHAPES, ammoParts),
  ...each(CAN_DESIGNS, canParts),
  ...each(CAP_DESIGNS, capParts),
  ...each(ROLLER_DESIGNS, rollerParts),
  ...each(BUCKET_DESIGNS, bucketParts),
  [
    'marker_tool',
    ['Marker (aus Tab Tools)', (data, item) => toolModelParts(data, item) ?? markerIconParts(1.5)],
  ],
  ['marker_dripper', ['Marker (Standardflasche)', (_, item) => markerIconParts(item?.rollerWidth || 1.5)]],
  ['ink_bottle', ['Tinte (ZORAR Liquid Ink)', inkIconParts]],
  ...each(JUNK_SHAPES, junkParts),
  ...each(STICKER_TEMPLATES, stickerPartsOf),
  ['bike', ['Motorrad', (data) => vehicleIconParts(data)]],
  ['scooter', ['E-Scooter', (data) => vehicleIconParts(data, 'scooter')]],
  ['heli', ['Hubschrauber', (data) => vehicleIconParts(data, 'heli')]],
  ['pack', ['Rucksack', packParts]],
  ['harness', ['Klettergurt', harnessParts]],
  ['rope', ['Kletterseil mit Anker', ropeParts]],
  ['vest', ['Weste (leicht)', () => vestParts()]],
  ['vestheavy', ['Weste (schwer)', () => vestParts(true)]],
  ['helmet', ['Helm (leicht)', () => helmetParts()]],
  ['helmetheavy', ['Helm (schwer)', () => helmetParts(true)]],
]);

export const TEMPLATE_NAMES: readonly [key: string, label: string][] = [...ICON_TEMPLATES].map(
  ([key, [label]]) => [key, label],
);

/** The template that an item's selector starts at. */
export function templateFor(data: EditorData, item: ItemRow): string {
  const { code, name, vehicle = '' } = item;
  const kind = itemKindOf(data, item);
  switch (kind) {
    case 'vehicle':
      // Vehicles other than these two start at the motorbike, also when the item names none.
      return vehicle === 'heli' || vehicle === 'scooter' ? vehicle : 'bike';
    case 'backpack':
      return 'pack';
    case 'armor':
      return isHeavy(code, name) ? 'vestheavy' : 'vest';
    case 'can':
      return canDesignOf(code, name);
    case 'cap':
      return capDesignOf(code, name, item.capSize);
    case 'roller':
      return rollerDesignOf(code, name, item.rollerWidth);
    case 'bucket':
      return bucketDesignOf(code, name);
    case 'marker':
      // Follows the same test as itemAutoParts, so the selector starts at the bottle that the item
      // really shows.
      return toolModelParts(data, item) ? 'marker_tool' : 'marker_dripper';
    case 'ink':
      return 'ink_bottle';
    case 'junk':
      return junkShapeOf(code, name);
    // Kinds without a template of their own, such as devices, start at an ammo shape like
    // ammunition does.
    default:
      return ammoShapeOf(code, name);
  }
}

const WITH_LOGO: readonly IconKind[] = ['can', 'cap', 'bucket', 'marker', 'ink', 'roller'];

/** The parts as the item's picture shows them: "*" is its maker. */
export function partsInPicture(data: EditorData, item: ItemRow, parts: readonly Part[]): readonly Part[] {
  // Only these kinds have their logos resolved; for the others the very same array comes back, not
  // a copy.
  return WITH_LOGO.includes(itemKindOf(data, item)) ? resolveLogos(parts, makerOfItem(item)) : parts;
}
