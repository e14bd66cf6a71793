const keys = new WeakMap<object, number>();
let last = 0;

/** For rows of things without a number of their own: a row belongs to its thing, not to its place in the list. */
export function rowKey(thing: object): number {
  const key = keys.get(thing) ?? ++last;
  keys.set(thing, key);
  return key;
}
