import type { ItemType } from '../../items/itemTypes';
import type {
  CityPed,
  CrowdArea,
  LootListSummary,
  LootValue,
  NpcRegion,
  NpcSkin,
  NpcSquad,
  SquadMember,
} from './records';

export const SKIN_GROUPS = [
  ['friendly', 'Friendly pedestrians'],
  ['hostile', 'Hostile pedestrians'],
  ['cop', 'Police'],
] as const;

export type SkinGroup = (typeof SKIN_GROUPS)[number][0];

/** The lists of the panel by their rows. */
export interface NpcRows {
  regions: NpcRegion;
  squads: NpcSquad;
  areas: CrowdArea;
  peds: CityPed;
}

export type NpcLists = { readonly [List in keyof NpcRows]: readonly NpcRows[List][] };

/** What the server has told last, and what was changed since. The panel alone writes it. */
export interface NpcNews extends NpcLists {
  /** Hour of the game day. */
  readonly hour: number | undefined;
  readonly skinCfg: Readonly<Record<SkinGroup, readonly string[]>>;
  readonly lootLists: readonly LootListSummary[];
  readonly speciesLoot: ReadonlyMap<string, LootValue>;
  /** Equipment of the nearest test human, a line for each item. */
  readonly equipment: { readonly title: string; readonly lines: readonly string[] } | undefined;
}

/** What the tabs of the panel share. */
export interface NpcDesk {
  readonly news: NpcNews;
  /** A row as it is now: a list stays drawn while one of its fields is in use, and may have been replaced since. */
  row<List extends keyof NpcRows>(list: List, id: number): NpcRows[List] | undefined;
  /** Shows what was sent, until the server tells what became of it. */
  keep(change: Partial<NpcNews>): void;
  /** The same for one row of a list. */
  edit<List extends keyof NpcRows>(list: List, id: number, change: Partial<NpcRows[List]>): void;
  /** One `mob` message. */
  command(a: string, fields?: Record<string, unknown>): void;
  /** One however often it is pressed at once: nobody means to make or delete something twice. True: it was sent. */
  once(a: string, fields?: Record<string, unknown>): boolean;
  note(text: string, ok: boolean): void;
  redraw(): void;
  /** Creatures that this client holds. */
  visibleCount(): number;
  species: readonly { key: string; name: string }[];
  npcSkins(): readonly NpcSkin[];
  itemTypes(): ReadonlyMap<string, ItemType>;
  /** Address of an item's picture; null: there is none, or not yet. */
  pictureOf(code: string): string | null;
}

/** Changes one member of a squad, as he is now. Answers him; undefined: he is gone. */
export function editMember(
  desk: NpcDesk,
  squad: number,
  i: number,
  change: (member: SquadMember) => SquadMember,
): SquadMember | undefined {
  const members = desk.row('squads', squad)?.members;
  if (!members?.[i]) return undefined;
  const member = change(members[i]);
  desk.edit('squads', squad, { members: members.with(i, member) });
  return member;
}
