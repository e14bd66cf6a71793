import type { ItemType } from '../../items/itemTypes';
import type { SquadMember } from './records';

interface GearSlot {
  key: string;
  label: string;
  fits(type: ItemType): boolean;
  /** What a skin item must name: the item's code, or the code of the weapon it is. */
  skinTarget?(type: ItemType): string;
}

const list = (text = '') =>
  text
    .split(',')
    .map((part) => part.trim())
    .filter(Boolean);

/** Something for `weapon` goes into both weapon slots. */
export function hasSlot({ slot }: ItemType, wanted: string): boolean {
  const slots = list(slot);
  return slots.includes(wanted) || (/^weapon[12]$/.test(wanted) && slots.includes('weapon'));
}

const worn = (slot: string) => (type: ItemType) => !type.weapon && hasSlot(type, slot);
const protects = (slot: string) => (type: ItemType) => worn(slot)(type) && (type.armor ?? 0) > 0;
const weapon = (slot: string) => (type: ItemType) => Boolean(type.weapon) && hasSlot(type, slot);
const byCode = ({ code }: ItemType) => code;
const byWeapon = ({ weapon = '' }: ItemType) => weapon;

/** In the order of the tiles, two in a line. */
export const GEAR_SLOTS: readonly GearSlot[] = [
  { key: 'helmet', label: 'Helm', fits: protects('helmet'), skinTarget: byCode },
  {
    key: 'nvg',
    label: 'Nachtsicht',
    fits: (type) => hasSlot(type, 'device') && /^nvg/i.test(type.code),
  },
  { key: 'armor', label: 'Weste', fits: protects('armor'), skinTarget: byCode },
  { key: 'backpack', label: 'Rucksack', fits: worn('backpack'), skinTarget: byCode },
  { key: 'weapon', label: 'Hauptwaffe', fits: weapon('weapon2'), skinTarget: byWeapon },
  { key: 'secondary', label: 'Zweitwaffe', fits: weapon('weapon1'), skinTarget: byWeapon },
];

/** What an item does for who wears it. */
export function statLine({ armor = 0, carry = 0 }: ItemType): string {
  if (armor > 0) return `Schutz ${Math.round(armor * 100)} %`;
  return carry > 0 ? `Tragkraft ${carry}` : '';
}

export const itemName = ({ name, code }: ItemType): string => name || code;

export function itemsOf({ fits }: GearSlot, types: Iterable<ItemType>): ItemType[] {
  return [...types]
    .filter(fits)
    .sort((a, b) => (a.armor ?? 0) - (b.armor ?? 0) || itemName(a).localeCompare(itemName(b)));
}

/** Skin items that fit the item of a slot; a random one may be any that the slot takes. */
export function skinsOf(slot: GearSlot, value: string, types: ReadonlyMap<string, ItemType>): ItemType[] {
  const { skinTarget } = slot;
  if (!skinTarget || value === 'none') return [];
  const fixed = types.get(value);
  const targets = new Set((value ? (fixed ? [fixed] : []) : itemsOf(slot, types.values())).map(skinTarget));
  return [...types.values()].filter(({ skin }) => list(skin).some((target) => targets.has(target)));
}

/** By slot; an empty text gives the slot back to chance. */
export type GearPatch = Readonly<Record<string, string>>;

export interface LookEdit {
  gear?: GearPatch;
  skins?: GearPatch;
  name?: string;
}

export function changedLook(member: SquadMember, { gear, skins, name }: LookEdit): SquadMember {
  const patched = (before: GearPatch, patch: GearPatch = {}) =>
    Object.fromEntries(Object.entries({ ...before, ...patch }).filter(([, value]) => value));
  return {
    ...member,
    gear: patched(member.gear, gear),
    skins: patched(member.skins, skins),
    name: name ?? member.name,
  };
}

/** Every slot with its value, for whoever takes over all of them. */
export const everySlot = (values: GearPatch = {}): GearPatch =>
  Object.fromEntries(GEAR_SLOTS.map(({ key }) => [key, values[key] ?? '']));

/** Settings that a member keeps over his death. */
export const fixedCount = ({ gear, skins }: SquadMember): number =>
  Object.keys(gear).length + Object.keys(skins).length;
