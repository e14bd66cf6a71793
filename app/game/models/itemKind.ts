import type { CapDesign } from './paintTools';
import type { ItemLook } from './types';

/** Which picture family an item belongs to, and which built-in design its name asks for. */

export type IconKind =
  | 'weapon'
  | 'vehicle'
  | 'can'
  | 'cap'
  | 'roller'
  | 'bucket'
  | 'marker'
  | 'ink'
  | 'bar'
  | 'sticker_paper'
  | 'sticker_sheet'
  | 'sticker'
  | 'junk'
  | 'harness'
  | 'rope'
  | 'backpack'
  | 'helmet'
  | 'armor'
  | 'device'
  | 'ammo'
  | 'other';

type Rules<T extends string> = readonly (readonly [words: RegExp, result: T])[];

/** The first rule whose words occur; the last one of every list takes the rest. */
function firstMatch<T extends string>(rules: Rules<T>, text: string): T {
  return rules.find(([words]) => words.test(text))![1];
}

const REST = /(?:)/;

const AMMO: Rules<'shotgun' | 'sniper' | 'pistol' | 'rifle'> = [
  [/shotgun|schrot|12 cal/, 'shotgun'],
  [/sniper|scharf|7\.62|762|338/, 'sniper'],
  [/^(?!.*9x39).*(pistol|9 ?mm|\.45|45acp)/s, 'pistol'],
  [REST, 'rifle'],
];

const JUNK = [
  [/spray/, 'junk_spraycan'],
  [/plastic|(?<![a-z])pet(?![a-z])/, 'junk_pet'],
  [/bottle|flasche/, 'junk_bottle'],
  [/cardboard|carton|pappe/, 'junk_cardboard'],
  [/newspaper|zeitung|paper/, 'junk_newspaper'],
  [/batter/, 'junk_battery'],
  [/cable|wire|kabel|copper/, 'junk_cable'],
  [/phone|handy/, 'junk_phone'],
  [/watch|uhr/, 'junk_watch'],
  [REST, 'junk_can'],
] as const;

const CANS = [
  [/gold/, 'can_gold'],
  [REST, 'can_black'],
] as const;

const CAPS = [
  [/skinny|fine|thin|needle/, 'cap_skinny'],
  [/fat|wide|big/, 'cap_fat'],
  [/medium|normal/, 'cap_medium'],
  [REST, ''],
] as const;

const ROLLERS = [
  [/wide|breit/, 'roller_wide'],
  [REST, 'roller_std'],
] as const;

const BUCKETS = [
  [/closed|lid|deckel|sealed/, 'bucket_closed'],
  [REST, 'bucket_open'],
] as const;

const STICKERS = [
  [/sticker.*paper|paper.*sticker/s, 'sticker_paper'],
  [/sticker.*sheet|sheet.*sticker/s, 'sticker_sheet'],
  [/sticker/, 'sticker'],
  [REST, ''],
] as const;

const WEIGHTS = [
  [/heavy|schwer/, 'heavy'],
  [REST, ''],
] as const;

const wordsOf = (code = '', name = '') => `${code} ${name}`.toLowerCase();

export const ammoShapeOf = (code?: string, name?: string) => firstMatch(AMMO, wordsOf(code, name));
export const junkShapeOf = (code?: string, name?: string) => firstMatch(JUNK, wordsOf(code, name));
export const canDesignOf = (code?: string, name?: string) => firstMatch(CANS, wordsOf(code, name));
export const bucketDesignOf = (code?: string, name?: string) => firstMatch(BUCKETS, wordsOf(code, name));

/** Vests and helmets come in a light and a heavy model. */
export const isHeavy = (code?: string, name?: string) => firstMatch(WEIGHTS, wordsOf(code, name)) === 'heavy';

/** By name, else by the nozzle size in mm. */
export function capDesignOf(code?: string, name?: string, size = 0): CapDesign {
  const named = firstMatch(CAPS, wordsOf(code, name));
  if (named) return named;
  if (size !== 0 && size <= 3) return 'cap_skinny';
  return size >= 20 ? 'cap_fat' : 'cap_medium';
}

export function rollerDesignOf(code?: string, name?: string, widthCm = 0): 'roller_wide' | 'roller_std' {
  return widthCm >= 25 ? 'roller_wide' : firstMatch(ROLLERS, wordsOf(code, name));
}

/** The fields that decide an item's kind. */
export type KindFields = Pick<ItemLook, 'cat' | 'slot' | 'vehicle' | 'spray' | 'roller'> & { code?: string };

const KINDS: readonly ((item: Required<KindFields>) => IconKind | '' | false)[] = [
  (item) => item.vehicle && 'vehicle',
  (item) => oneOf(item.spray, ['can', 'cap']),
  (item) => oneOf(item.roller, ['roller', 'bucket', 'marker', 'ink', 'bar']),
  (item) => firstMatch(STICKERS, item.code.toLowerCase()),
  (item) => item.cat === 'Junk' && 'junk',
  (item) => item.slot.includes('harness') && 'harness',
  (item) => (/^climb_rope/i.test(item.code) || /^(klettern|climbing)$/i.test(item.cat.trim())) && 'rope',
  (item) => item.slot.includes('backpack') && 'backpack',
  (item) => item.slot.includes('helmet') && 'helmet',
  (item) => item.slot.includes('armor') && 'armor',
  (item) => item.slot.includes('device') && 'device',
  (item) => item.cat === 'Munition' && 'ammo',
];

/** The picture family of an item: the first rule that fits. */
export function iconKindOf(item: KindFields): IconKind {
  const { cat, slot, vehicle, spray, code, roller } = item;
  const fields = {
    cat: cat ?? '',
    slot: slot ?? '',
    vehicle: vehicle ?? '',
    spray: spray ?? '',
    code: code ?? '',
    roller: roller ?? '',
  };
  for (const rule of KINDS) {
    const kind = rule(fields);
    if (kind) return kind;
  }
  return 'other';
}

/** The same by single values, for callers that also know of a weapon's model. */
export function iconKind(
  cat?: string,
  hasWeaponModel?: boolean,
  slot?: string,
  vehicle?: string,
  spray?: string,
  code?: string,
  roller?: string,
): IconKind {
  return hasWeaponModel ? 'weapon' : iconKindOf({ cat, slot, vehicle, spray, code, roller });
}

function oneOf<K extends IconKind>(value: string, kinds: readonly K[]): K | false {
  return kinds.includes(value as K) && (value as K);
}
