import type { Point } from '../../sim/types';

/** What an animal or a region drops: 0 the default, −1 nothing, else the number of a loot list. */
export type LootValue = number;

export interface LootListSummary {
  id: number;
  name: string;
  /** Entries. */
  n: number;
}

export interface NpcRegion extends Point {
  id: number;
  species: string;
  /** m */
  r: number;
  count: number;
  alive: number;
  loot: LootValue;
  /** A player is near. */
  active: boolean;
}

export interface SquadMember {
  /** Own behaviour; empty: the squad's. */
  beh: string;
  /** Indices of the patrol points that he walks; none: all. */
  wp: readonly number[];
  post: Point | null;
  /** By slot: an item code, "none", or nothing for a random one. */
  gear: Readonly<Record<string, string>>;
  skins: Readonly<Record<string, string>>;
  name: string;
}

export interface NpcSquad extends Point {
  id: number;
  faction: string;
  tier: string;
  behavior: string;
  /** m */
  r: number;
  /** Direction of view at a post, rad. */
  yaw: number;
  count: number;
  alive: number;
  /** Number of patrol points. */
  wps: number;
  active: boolean;
  pts: readonly Point[];
  members: readonly SquadMember[];
}

/** Opening hours in hours of the game day; both missing: all day. */
export interface Hours {
  from?: number | null;
  to?: number | null;
}

export interface CrowdArea extends Point, Hours {
  id: number;
  r: number;
  count: number;
  /** Share, 0 to 1. */
  hostile: number;
  /** Codes; none: those of the global lists. */
  skins: readonly string[];
  active: boolean;
  /** Inside its opening hours. */
  on: boolean;
}

export interface CityPed extends Point, Hours {
  id: number;
  faction: string;
  mode: string;
  pts: readonly Point[];
  /** Code; empty: a random one. */
  skin: string;
  active: boolean;
  on: boolean;
}

export interface NpcSkin {
  code: string;
  name: string;
}

type Choices = readonly (readonly [value: string, label: string])[];
/** With the text that explains a choice. */
type ExplainedChoices = readonly (readonly [value: string, label: string, hint: string])[];

export const TIERS: Choices = [
  ['rookie', 'Söldner (schwach)'],
  ['soldier', 'Soldat'],
  ['elite', 'Elite'],
];

export const FACTIONS: ExplainedChoices = [
  ['hostile', 'Feindlich', 'Greift Spieler an, sobald er sie bemerkt. Betritt keine Safezonen.'],
  [
    'friendly',
    'Freundlich',
    'Greift nie Spieler an und darf Safezonen betreten (z. B. dort patrouillieren oder wachen). Bekämpft feindliche Menschen und jagende Tiere, auch von der Safezone aus. Spieler können ihn nicht verletzen, er lässt keine Beute fallen.',
  ],
];

export const BEHAVIORS: ExplainedChoices = [
  ['patrol', 'Patrouille', 'Läuft die Patrouillenpunkte ab (ohne Punkte: zufällig im Radius).'],
  [
    'guard',
    'Wache',
    'Bleibt an seinem Platz, schaut sich um und kehrt nach Alarm oder Kampf dorthin zurück. Blickrichtung = die, in die du beim Setzen geschaut hast.',
  ],
  [
    'sentry',
    'Posten',
    'Wie Wache, schaut aber fest in eine Richtung (nur leichtes Hin und Her). Blickrichtung = die, in die du beim Setzen geschaut hast.',
  ],
  [
    'ambush',
    'Hinterhalt',
    'Wartet geduckt mit erhobener Waffe. Reagiert nicht auf Geräusche und greift erst an, wenn jemand näher als ca. 18 m kommt oder ihn trifft.',
  ],
];

export const MEMBER_BEHAVIORS: Choices = [
  ['', 'Wie Trupp'],
  ...BEHAVIORS.map(([value, label]) => [value, label] as const),
];

export const PED_TYPES: Choices = [
  ['friendly', 'Friendly'],
  ['hostile', 'Hostile'],
];

export const ROUTE_MODES: Choices = [
  ['loop', 'Loop (1 > 2 > 3 > 1)'],
  ['pingpong', 'Ping-pong (1 > 2 > 3 > 2 > 1)'],
];

export const labelOf = (choices: Choices | ExplainedChoices, value: string): string =>
  choices.find(([key]) => key === value)?.[1] ?? value;

export const hintOf = (choices: ExplainedChoices, value: string): string =>
  choices.find(([key]) => key === value)?.[2] ?? '';

/** The squad or one of its members walks. */
export const patrols = ({ behavior, members }: NpcSquad): boolean =>
  behavior === 'patrol' || members.some(({ beh }) => beh === 'patrol');

/** Some member does something else than the squad. */
export const isMixed = ({ behavior, members }: NpcSquad): boolean =>
  members.some(({ beh }) => beh && beh !== behavior);
