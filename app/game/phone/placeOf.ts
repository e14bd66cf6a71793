/** Where a list has the entry with this id; the first place if it has none. New entries come in front of the others. */
export const placeOf = (list: readonly { id: unknown }[], id: unknown): number =>
  Math.max(
    0,
    list.findIndex((entry) => entry.id === id),
  );
