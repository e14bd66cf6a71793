import { DEFAULT_PACK } from './defaultOutfit';
import { vehDef } from './defaultVehicles';
import { harnessParts, helmetParts, nvgParts, phoneParts, ropeParts, vestParts } from './gear';
import { ammoShapeOf, type IconKind, iconKindOf, isHeavy, junkShapeOf } from './itemKind';
import { AMMO_VIEW, DEFAULT_VIEW, gearView, PACK_CHAR_VIEW, viewFor } from './itemViews';
import { logoKindOf, makerOfType, withMakerLogo } from './logos';
import { ammoParts, junkParts } from './loot';
import { rollerBucketPartsOf, sprayPartsOf } from './paintTools';
import { PART_NAMES } from './partNames';
import { stickerPartsOf } from './stickers';
import { toolPartsUpright } from './toolModels';
import type { IconSpec, IconView, ItemLook, ModelKind, ModelLookup, Part } from './types';

export interface ItemSpecEnv {
  /** The item catalogue. */
  itemType(code: string): ItemLook | undefined;
  /** The saved models. */
  modelOf: ModelLookup;
  /** The skin item that the player has applied to a vehicle kind or to a backpack, vest or helmet. */
  skinOn(target: string): string | undefined;
}

/** Decides which model shows an item: a saved one, the player's skin, or a built-in one. */
export function createItemSpec({ itemType, modelOf, skinOn }: ItemSpecEnv) {
  const partsOf = (kind: ModelKind, code: string | undefined): Part[] | undefined => {
    const parts = code ? modelOf(kind, code)?.parts : undefined;
    return parts?.length ? parts : undefined;
  };

  function itemIconSpecRaw(code: string): IconSpec | null {
    const type = itemType(code);
    if (!type) return null;
    const special = type.cat === 'Munition' && type.ammoType && type.ammoType !== code;
    const base = special ? itemType(type.ammoType!) : undefined;
    const own = modelOf('item', code);
    const saved = own?.parts?.length ? own : ((base && modelOf('item', base.code)) ?? own);
    const spec = (parts: readonly Part[], view: Partial<IconView>, acc = type.color): IconSpec => ({
      parts,
      acc,
      view: saved?.view ?? view,
    });

    if (type.skin) {
      const parts = partsOf('skin', code);
      const target = itemType(type.skin.split(',')[0].trim());
      if (parts)
        return spec(parts, target ? gearView(target) : viewFor('vehicle'), target?.color || type.color);
    }
    if (type.vehicle) {
      const parts = partsOf('skin', skinOn(type.vehicle));
      if (parts) return spec(parts, viewFor('vehicle'));
    }
    if (/backpack|armor|helmet/.test(type.slot ?? '')) {
      const parts = partsOf('skin', skinOn(code));
      if (parts) return spec(parts, gearView(type));
    }
    if (saved?.parts?.length) return spec(saved.parts, type.vehicle ? viewFor('vehicle') : DEFAULT_VIEW);
    if (type.vehicle) {
      return spec(partsOf('vehicle', type.vehicle) ?? vehDef(type.vehicle).parts, viewFor('vehicle'));
    }
    const kind = iconKindOf(type);
    const parts = builtIn(kind, type, base);
    return (
      parts && spec(parts, kind === 'backpack' ? PACK_CHAR_VIEW : kind === 'ammo' ? AMMO_VIEW : viewFor(kind))
    );
  }

  function builtIn(kind: IconKind, type: ItemLook, base?: ItemLook): readonly Part[] | null {
    const { code, name, color } = type;
    switch (kind) {
      case 'can':
      case 'cap':
        return sprayPartsOf(kind, code, name, color, type.capSize);
      case 'marker': {
        const tool = partsOf('tool', type.toolCode);
        return tool ? toolPartsUpright(tool) : rollerBucketPartsOf(kind, code, name, type.rollerWidth);
      }
      case 'roller':
      case 'bucket':
      case 'ink':
      case 'bar':
        return rollerBucketPartsOf(kind, code, name, type.rollerWidth);
      case 'junk':
        return junkParts(junkShapeOf(code, name));
      case 'sticker_paper':
      case 'sticker_sheet':
      case 'sticker':
        return stickerPartsOf(kind);
      case 'ammo':
        return ammoParts(base ? ammoShapeOf(base.code, base.name) : ammoShapeOf(code, name));
      case 'backpack':
        return partsOf('backpack', code) ?? DEFAULT_PACK.parts;
      case 'armor':
        return partsOf('armor', code) ?? vestParts(isHeavy(code, name));
      case 'helmet':
        return partsOf('helmet', code) ?? helmetParts(isHeavy(code, name));
      case 'device':
        return /^phone/i.test(code) ? phoneParts() : nvgParts();
      case 'harness':
        return harnessParts();
      case 'rope':
        return ropeParts();
      case 'weapon':
      case 'vehicle':
      case 'other':
        return null;
    }
  }

  /** The same with the maker's logo on standard models and on those that ask for one. */
  function itemIconSpec(code: string): IconSpec | null {
    const spec = itemIconSpecRaw(code);
    const type = itemType(code);
    const maker = makerOfType(type);
    if (!spec || !maker) return spec;
    // In an edited model the logo is an ordinary part: there it may have been taken off on purpose.
    if (partsOf('item', code) && !spec.parts.some((part) => part.lg)) return spec;
    const parts = withMakerLogo(spec.parts, logoKindOf(type) ?? '', maker);
    return parts === spec.parts ? spec : { ...spec, parts };
  }

  return { itemIconSpecRaw, itemIconSpec };
}

/** The parts of a marker that show its ink. */
export const MARKER_TINT_PARTS: readonly string[] = [PART_NAMES.body, PART_NAMES.shoulder];

export function tintMarkerSpec(spec: IconSpec, tint: string): IconSpec {
  const parts = spec.parts.map((part) =>
    MARKER_TINT_PARTS.includes(part.n ?? '') ? { ...part, c: tint } : part,
  );
  return { ...spec, acc: tint, parts };
}
