import { iconKindOf } from './itemKind';
import type { IconView, ItemLook } from './types';

/** How items are turned in their pictures. */

const view = (yaw: number, pitch: number, other: Partial<IconView> = {}): Readonly<IconView> =>
  Object.freeze({ yaw, pitch, roll: 0, zoom: 1, x: 0, y: 0, ...other });

export const DEFAULT_VIEW = view(-35, 20);
export const WEAPON_VIEW = view(-80, 12);
export const AMMO_VIEW = view(90, 15, { roll: 35 });
const PACK_VIEW = view(-25, 12);
/** A worn backpack has its outer side toward −Z. */
export const PACK_CHAR_VIEW = view(PACK_VIEW.yaw + 180, PACK_VIEW.pitch);
const CAP_VIEW = view(-35, 24);
const BUCKET_VIEW = view(-25, 24);
const SHEET_VIEW = view(-25, 38, { zoom: 1.12 });

const VIEWS = new Map<string, Readonly<IconView>>([
  ['weapon', WEAPON_VIEW],
  ['vehicle', view(-65, 16)],
  ['can', view(-8, 10)],
  ['cap', CAP_VIEW],
  ['marker', CAP_VIEW],
  ['roller', view(-30, 18)],
  ['bar', view(-30, 8)],
  ['bucket', BUCKET_VIEW],
  ['ink', BUCKET_VIEW],
  ['ammo', AMMO_VIEW],
  ['backpack', PACK_VIEW],
  ['armor', view(-15, 8)],
  ['helmet', view(-30, 14)],
  ['device', view(-28, 12)],
  ['junk', view(-32, 26)],
  ['harness', view(-20, 18)],
  ['rope', view(-28, 16)],
  ['sticker_paper', SHEET_VIEW],
  ['sticker_sheet', SHEET_VIEW],
  ['sticker', view(-20, 34, { zoom: 1.1 })],
]);

/** A fresh copy of a kind's view; the caller may change it. */
export function viewFor(kind?: string): IconView {
  return { ...(VIEWS.get(kind ?? '') ?? DEFAULT_VIEW) };
}

/** How worn gear is turned, told by category and slot alone. */
export function gearView(type: Pick<ItemLook, 'cat' | 'slot'>): IconView {
  const kind = iconKindOf({ cat: type.cat, slot: type.slot });
  return kind === 'backpack' ? { ...PACK_CHAR_VIEW } : viewFor(kind);
}
