import {
  CHAR_COLORS,
  DEFAULT_ARMOR,
  DEFAULT_CHARACTER,
  DEFAULT_PACK,
  defaultHelmetModel,
} from '../../models/defaultOutfit';
import { DEFAULT_HELI, vehDef } from '../../models/defaultVehicles';
import { isHeavy } from '../../models/itemKind';
import { viewFor } from '../../models/itemViews';
import { withMakerLogo } from '../../models/logos';
import { isHexColor } from '../../models/partMath';
import { TOOL_NAMES, toolDefaults } from '../../models/toolModels';
import type { ModelKinds, Part, PartModel, Point, RidePose } from '../../models/types';
import type { EditKind, EditorData, ItemRow, Row } from './data';
import { autoLabel, itemAutoParts, itemKindOf, makerOfItem, weaponOfItem, weaponPartsOf } from './itemModels';

/** The values of a cap that lie beside its model. */
export interface CapValues {
  name: string;
  /** Percent. */
  prot: number;
  /** kg */
  weight: number;
  color: string;
}

/**
 * What the server had of an entry when the work on it started. It stays with the work, also over a lost connection: by
 * it the editor knows what others have done meanwhile.
 */
export interface Start {
  /** All that saving replaces as a whole. Missing: it was just saved here, and the next data tell as what. */
  readonly saved?: string;
  /** Others have saved since: saving this work takes theirs away. */
  readonly others?: boolean;
  /** The values of an item, which have a saving of their own. */
  readonly item?: ItemRow;
}

/** What is being edited. It is replaced by every change, never changed in place. */
export interface Entry {
  readonly kind: EditKind;
  /** Missing while the server has not made it. */
  readonly code?: string;
  readonly name: string;
  readonly model: PartModel;
  /** What a new one was copied from. */
  readonly base?: string;
  /** What a backpack holds: kg and cells. */
  readonly pack?: { readonly carry: number; readonly slots: number };
  /** Items that are held with the tool. */
  readonly toolItems?: readonly string[];
  readonly helm?: CapValues;
  readonly item?: ItemRow;
  /** The parts of a weapon that the item shows instead of its own. */
  readonly lockedParts?: readonly Part[];
  /** What the palette colour "acc" shows. */
  readonly accent?: string;
  /** The skin that is edited in place of the thing itself. */
  readonly skin?: { readonly code: string; readonly name: string };
  /** Missing while the server has nothing of it. */
  readonly start?: Start;
}

export const KINDS: readonly (readonly [kind: EditKind, label: string])[] = [
  ['tool', 'Tools'],
  ['backpack', 'Rucksäcke'],
  ['armor', 'Hoodies'],
  ['helmet', 'Caps'],
  ['character', 'Charakter / NPC'],
  ['item', 'Items'],
  ['vehicle', 'Fahrzeuge'],
  ['prop', 'Objekte'],
];

export const NO_ACCENT = '#ffdd55';
export const TOOL_ACCENT = '#e03a3a';
export const CAP_COLOR = '#7a8570';
/** Protection of a new cap in percent, and of a new hoodie as a share. */
export const CAP_PROTECTION = 10;
export const HOODIE_PROTECTION = 0.25;
export const OWN_CATEGORY = 'Eigene';

const VEHICLES: readonly (Required<Row> & { color: string })[] = [
  { code: 'bike', name: 'Motorrad', color: '#b8322a' },
  { code: 'scooter', name: 'E-Scooter', color: '#1f9e90' },
  { code: 'pizza_scooter', name: 'Pizza-Scooter', color: '#d62828' },
  { code: 'heli', name: 'Hubschrauber', color: '#4d5b3c' },
];

/** The entry that a tab opens by itself. */
export const FIRST_ENTRY: Partial<Record<EditKind, string>> = { character: 'default', vehicle: 'bike' };

export interface ListRow {
  code: string;
  name: string;
  group?: string;
  badge: string;
  /** The server has a model for it. */
  saved: boolean;
}

/** The entries of a kind in their order. */
export function listRows(data: EditorData, kind: EditKind): ListRow[] {
  const models = data.models[kind];
  const plain = ({ code, name }: Row, group?: string): ListRow => {
    const saved = models.has(code);
    return { code, name: name || code, group, badge: saved ? 'angepasst' : 'Standard', saved };
  };
  const byName = (a: ListRow, b: ListRow) =>
    `${a.group} ${a.name}`.localeCompare(`${b.group} ${b.name}`, 'de');
  switch (kind) {
    case 'tool':
    case 'backpack':
    case 'armor':
    case 'helmet':
      return gearIn(data, kind).map((row) => plain(row));
    case 'item':
      return data.items.map((item) => {
        const row = plain(item, item.category);
        return row.saved ? row : { ...row, badge: autoLabel(data, item) };
      });
    case 'vehicle':
      return VEHICLES.map((row) => plain(row));
    case 'prop':
      return [...data.models.prop]
        .map(([code, { name, cat }]) => ({ ...plain({ code, name }, cat || OWN_CATEGORY), badge: code }))
        .sort(byName);
    case 'character': {
      const skins = [...data.models.character].filter(([code]) => code !== 'default');
      return [
        { ...plain({ code: 'default', name: 'Charakter (Spieler)' }, 'Spieler') },
        ...skins
          .map(([code, { name }]) => ({ ...plain({ code, name }, 'NPC-Skins'), badge: code }))
          .sort(byName),
      ];
    }
  }
}

export function gearIn(data: EditorData, kind: 'tool' | 'backpack' | 'armor' | 'helmet'): readonly Row[] {
  return { tool: data.tools, backpack: data.packs, armor: data.armors, helmet: data.helmets }[kind];
}

/** The rows in which every word occurs. */
export function foundRows(rows: readonly ListRow[], search: string): ListRow[] {
  const words = search.trim().toLowerCase().split(/\s+/);
  return rows.filter(({ name, code, group = '' }) => {
    const text = `${name} ${code} ${group}`.toLowerCase();
    return words.every((word) => text.includes(word));
  });
}

/** Whether the server still knows an entry. */
export function stillThere(data: EditorData, { kind, code }: Entry): boolean {
  return kind === 'vehicle' || listRows(data, kind).some((row) => row.code === code);
}

export const toolNameOf = (data: EditorData, code: string) =>
  data.tools.find((tool) => tool.code === code)?.name || (TOOL_NAMES[code] ?? code);

/** The colour of the first item that is held with a tool. */
export function toolItemColor(data: EditorData, items: readonly string[]): string {
  const color = data.items.find(({ code }) => items.includes(code))?.color;
  return isHexColor(color) ? color : TOOL_ACCENT;
}

type Full<T> = { [K in keyof T]-?: NonNullable<T[K]> };

/** The built-in model of an entry, as a copy of its own. */
function defaultModel(data: EditorData, kind: EditKind, code: string): PartModel {
  switch (kind) {
    case 'tool':
      return { ...toolDefaults(code), name: toolNameOf(data, code) } as PartModel;
    case 'prop':
      return {
        ...{ name: '', cat: OWN_CATEGORY, col: [{ b: [0, 0, 1, 1], h: 2 }] },
        parts: [
          { n: 'Würfel', s: 'box', c: '#8b93a6', x: 0, y: 1, z: 0, sx: 2, sy: 2, sz: 2, rx: 0, ry: 0, rz: 0 },
        ],
      } satisfies ModelKinds['prop'];
    case 'item':
      return defaultItem(
        data,
        data.items.find((item) => item.code === code),
      );
    case 'vehicle':
      return structuredClone(vehDef(code));
    case 'backpack':
      return structuredClone(DEFAULT_PACK);
    case 'armor':
      return structuredClone(DEFAULT_ARMOR);
    case 'helmet':
      return defaultHelmetModel(isHeavy(code, data.helmets.find((row) => row.code === code)?.name));
    case 'character':
      return structuredClone(DEFAULT_CHARACTER);
  }
}

function defaultItem(data: EditorData, item: ItemRow | undefined): Full<ModelKinds['item']> {
  const parts = itemAutoParts(data, item);
  const kind = item ? itemKindOf(data, item) : 'other';
  // As a part of its own, the logo can be moved and taken off.
  const withLogo = makerOfItem(item) ? withMakerLogo(parts, kind, '*') : parts;
  return { parts: [...withLogo], view: viewFor(kind) };
}

/** The saved model of an entry, completed from the built-in one; a copy that can be worked on. */
export function modelOf(data: EditorData, kind: EditKind, code: string): PartModel {
  const base = defaultModel(data, kind, code);
  const saved = structuredClone(data.models[kind].get(code));
  if (!saved) return base;
  const parts = saved.parts.length > 0 ? saved.parts : base.parts;
  switch (kind) {
    case 'tool': {
      const [own, usual] = [saved as ModelKinds['tool'], base as ModelKinds['tool']];
      return {
        ...{ ...usual, ...own, parts, name: own.name || usual.name },
        ...{ carry: { ...usual.carry, ...own.carry }, aim: { ...usual.aim, ...own.aim } },
      } as PartModel;
    }
    case 'armor': {
      const { hide = {} } = saved as ModelKinds['armor'];
      return { ...saved, hide: { helmet: Boolean(hide.helmet), vest: Boolean(hide.vest) } } as PartModel;
    }
    case 'helmet': {
      const { hide } = saved as ModelKinds['helmet'];
      return { ...saved, hide: { helmet: hide ? Boolean(hide.helmet) : true } } as PartModel;
    }
    case 'character': {
      const { colors, name } = saved as ModelKinds['character'];
      const named = code === 'default' ? {} : { name: name || code };
      const model: ModelKinds['character'] = { ...saved, parts, ...named };
      return { ...model, colors: { ...CHAR_COLORS, ...colors } } as PartModel;
    }
    case 'vehicle':
      return { ...saved, ...seatsOf(code, saved as ModelKinds['vehicle']) } as PartModel;
    case 'item': {
      const [own, usual] = [saved as ModelKinds['item'], base as ModelKinds['item']];
      return { ...own, parts, view: { ...usual.view, ...own.view } } as PartModel;
    }
    case 'prop': {
      const { name = '', cat = OWN_CATEGORY, col = [] } = saved as ModelKinds['prop'];
      return { ...saved, name, cat, col } as PartModel;
    }
    case 'backpack':
      return saved;
  }
}

export interface Seat {
  grip: Point;
  pose: RidePose;
}

/** Where the riders of a vehicle hold on and sit; what a model leaves open is as built in. */
export function seatsOf(code: string | undefined, model: ModelKinds['vehicle']) {
  const usual = vehDef(code ?? 'bike');
  const first = { grip: model.grip ?? usual.grip, pose: { ...usual.pose, ...model.pose } };
  if (code !== 'heli') return first;
  const { grip2, pose2 } = DEFAULT_HELI;
  return { ...first, grip2: model.grip2 ?? grip2, pose2: { ...pose2, ...model.pose2 } };
}

/** An entry as the server has it. */
export function loadedEntry(data: EditorData, kind: EditKind, code: string): Entry {
  const row = listRows(data, kind).find((other) => other.code === code);
  const name = code === 'default' ? 'Charakter' : (row?.name ?? code);
  const model = modelOf(data, kind, code);
  const entry = { kind, code, name, model };
  switch (kind) {
    case 'tool': {
      const toolItems = data.items.filter(({ tool }) => tool === code).map((item) => item.code);
      const toolName = (model as ModelKinds['tool']).name || toolNameOf(data, code);
      return { ...entry, name: toolName, toolItems, accent: toolItemColor(data, toolItems) };
    }
    case 'item': {
      const item = data.items.find((row) => row.code === code);
      const weapon = item && weaponOfItem(data, item);
      if (!weapon) return item ? withItem(entry, item) : entry;
      const lockedParts = weaponPartsOf(data, weapon.code);
      return { ...entry, item, lockedParts, accent: weapon.bullet_color || NO_ACCENT };
    }
    case 'vehicle':
      return { ...entry, accent: VEHICLES.find((vehicle) => vehicle.code === code)?.color };
    case 'backpack': {
      const { color, carry = 0, slots = 0 } = data.packs.find((pack) => pack.code === code) ?? {};
      return { ...entry, pack: { carry, slots }, accent: color };
    }
    case 'helmet': {
      const row = data.helmets.find((cap) => cap.code === code);
      const color = isHexColor(row?.color) ? row.color : CAP_COLOR;
      const prot = Math.round((row?.armor ?? CAP_PROTECTION / 100) * 100);
      return {
        ...entry,
        helm: { name: row?.name ?? name, prot, weight: row?.weight ?? 1, color },
        accent: color,
      };
    }
    default:
      return entry;
  }
}

/** An entry with these values of its item: its name and its colour follow them. */
export function withItem(entry: Entry, item: ItemRow): Entry {
  const accent = entry.lockedParts ? entry.accent : item.color || '#bbbbbb';
  return { ...entry, item, name: item.name ?? item.code, accent };
}

/** The skins that an entry can wear. */
export function skinsOf(data: EditorData, { code }: Entry) {
  if (code === undefined) return [];
  return data.skins.filter(({ weapon = '' }) => weapon.split(',').some((target) => target.trim() === code));
}

export const canSkin = (kind: EditKind) =>
  kind === 'vehicle' || kind === 'backpack' || kind === 'armor' || kind === 'helmet';
