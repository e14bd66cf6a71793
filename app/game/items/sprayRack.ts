import { type Stack, type StackId, sameId } from './backpackGrid';

/** The cans on the number keys: place 0 belongs to key 1, place 9 to key 0. */
export type Rack = readonly (StackId | null)[];

export const RACK_PLACES = 10;
export const EMPTY_RACK: Rack = Array(RACK_PLACES).fill(null);

const STORE_KEY = 'muralyx_rack';

export const rackKey = (place: number): string => String((place + 1) % RACK_PLACES);

/** The place a stack lies on; −1: not on the rack. */
export const rackPlaceOf = (rack: Rack, id: StackId): number => rack.findIndex((entry) => sameId(entry, id));

/** Exactly ten places from a list of any length. */
export function readRack(list: unknown): Rack {
  const entries: readonly unknown[] = Array.isArray(list) ? list : [];
  return EMPTY_RACK.map((_, place) => {
    const entry = entries[place];
    return typeof entry === 'number' || typeof entry === 'string' ? entry : null;
  });
}

/** Puts a stack, or nothing, on a place; no stack lies on two. */
export function withEntry(rack: Rack, place: number, id: StackId | null): Rack {
  return rack.map((entry, at) => (at === place ? id : sameId(entry, id) ? null : entry));
}

/** Only what still lies in the backpack stays on the rack. */
export function pruneRack(rack: Rack, items: readonly Stack[]): Rack {
  return rack.map((entry) => (items.some(({ id, slot }) => !slot && sameId(id, entry)) ? entry : null));
}

export function loadRack(): Rack {
  try {
    return readRack(JSON.parse(localStorage.getItem(STORE_KEY) ?? '[]'));
  } catch {
    return EMPTY_RACK;
  }
}

export function saveRack(rack: Rack): void {
  try {
    localStorage.setItem(STORE_KEY, JSON.stringify(rack));
  } catch {
    // Without storage the rack lasts for this visit.
  }
}
