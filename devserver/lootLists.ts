/*
 * Holds the loot lists and rolls what a container holds from one of them. A roll changes nothing
 * in its list, so each call starts afresh.
 */
import type { LootEntry, LootList } from '../app/game/admin/lootLists';

/**
 * Without a max it equals min, so an entry with neither always yields a single piece.
 */
const entry = (code: string, chance: number, min = 1, max = min): LootEntry => ({ code, chance, min, max });

export const LOOT_LISTS: readonly LootList[] = [
  {
    ...{ id: 1, name: 'Bedroom', respawn: 240, respawnMax: 600, max: 4 },
    entries: [
      entry('junk_paper', 45, 1, 3),
      entry('junk_watch', 20),
      entry('helmet_cap', 12),
      entry('vest_1', 8),
      entry('marker_8', 25),
      entry('sticker_paper', 30, 1, 3),
      entry('pack_day', 4),
    ],
  },
  {
    ...{ id: 2, name: 'Food', respawn: 120, respawnMax: 300, max: 3 },
    entries: [
      entry('energy_drink', 60, 1, 2),
      entry('snack', 60, 1, 3),
      entry('junk_bottle', 50, 1, 4),
      entry('first_aid', 8),
    ],
  },
  {
    ...{ id: 3, name: 'Till', respawn: 300, respawnMax: 900, max: 3 },
    entries: [
      entry('junk_watch', 30),
      entry('junk_battery', 50, 1, 4),
      entry('cap_skinny', 35, 1, 2),
      entry('cap_fat', 25),
      entry('gold_red', 10),
      entry('phone_1', 5),
    ],
  },
  {
    ...{ id: 4, name: 'Workshop', respawn: 180, respawnMax: 420, max: 5 },
    entries: [
      entry('can_black', 35, 1, 2),
      entry('can_chrome', 25, 1, 2),
      entry('can_orange', 25),
      entry('junk_wire', 55, 1, 5),
      entry('junk_can', 60, 1, 5),
      entry('bucket_white', 12),
      entry('climb_rope', 15),
      entry('repair_kit', 10),
      entry('fuel_can', 8),
    ],
  },
  {
    ...{ id: 5, name: 'Jerrycans', respawn: 120, respawnMax: 0, max: 0 },
    entries: [entry('fuel_can', 100)],
  },
];

/** What one container holds: each entry is rolled on its own, up to the list's cap. */
export function rollList(list: LootList | undefined): { code: string; qty: number }[] {
  const found: { code: string; qty: number }[] = [];
  // An unknown list counts as empty and gives no loot.
  for (const { code, chance, min, max } of list?.entries ?? []) {
    // Math.random stays below 1, so a chance of 100 always hits and 0 never does. The cap counts
    // entries, not pieces, and 0 means no cap, as with the Jerrycans. Entries are tried in order,
    // so once the Workshop has 5 finds, the later ones, such as fuel_can, are left out.
    if (Math.random() * 100 >= chance || (list?.max && found.length >= list.max)) continue;
    // Both ends are possible: with 1 and 3, the floor gives 0 to 2 and the quantity 1 to 3.
    found.push({ code, qty: min + Math.floor(Math.random() * (max - min + 1)) });
  }
  return found;
}
