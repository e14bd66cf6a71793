/** One weather of a list: how long it lasts at a time (minutes), and how often it comes. */
export interface WeatherEntry {
  w: string;
  min: number;
  max: number;
  weight: number;
}

export interface WeatherList {
  id: number;
  name: string;
  entries: readonly WeatherEntry[];
}

const MAX_NAME = 40;
const MAX_ENTRIES = 30;

export const START_LIST: WeatherList = {
  id: 1,
  name: 'Stadt',
  entries: ['clear', 'cloudy', 'rain', 'storm', 'fog'].map((w) => ({ w, min: 10, max: 20, weight: 1 })),
};

/** Draws the next weather: another one than now, if the list has one. */
export function drawNext({ entries }: WeatherList, now: string, random = Math.random): WeatherEntry {
  const others = entries.filter(({ w }) => w !== now);
  const from = others.length > 0 ? others : entries;
  let left = random() * from.reduce((sum, { weight }) => sum + weight, 0);
  return (
    from.find(({ weight }) => {
      left -= weight;
      return left < 0;
    }) ?? from[0]
  );
}

/** A list as an administrator sends it; nothing when it can't be run. */
export function readList(value: unknown, types: object): WeatherList | undefined {
  const { id, name, entries } = (value ?? {}) as Record<string, unknown>;
  if (typeof id !== 'number' || typeof name !== 'string' || !Array.isArray(entries)) return undefined;
  const title = name.trim().slice(0, MAX_NAME);
  const isEntry = ({ w, min, max, weight }: WeatherEntry) =>
    Object.hasOwn(types, w) && min >= 0.5 && max >= 0.5 && weight >= 1 && min + max + weight < 1e6;
  const isGood = title && entries.length > 0 && entries.length <= MAX_ENTRIES && entries.every(isEntry);
  if (!isGood) return undefined;
  const rows = (entries as WeatherEntry[]).map(({ w, min, max, weight }) => ({ w, min, max, weight }));
  return { id, name: title, entries: rows };
}
