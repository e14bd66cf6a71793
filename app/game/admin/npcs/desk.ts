import type { ItemType } from '../../items/itemTypes';
import type { CityPed, CrowdArea, LootListSummary, LootValue, NpcRegion, NpcSkin, NpcSquad } from './records';

export const SKIN_GROUPS = [
  ['friendly', 'Friendly pedestrians'],
  ['hostile', 'Hostile pedestrians'],
  ['cop', 'Police'],
] as const;

export type SkinGroup = (typeof SKIN_GROUPS)[number][0];

/** What the server has told last. The panel alone writes it. */
export interface NpcNews {
  readonly regions: readonly NpcRegion[];
  readonly squads: readonly NpcSquad[];
  readonly areas: readonly CrowdArea[];
  readonly peds: readonly CityPed[];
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
  /** One `mob` message. */
  command(a: string, fields?: Record<string, unknown>): void;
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
