import { isRecord, rowsOf } from '../../../reading';
import { toNumber } from '../../../sim/math';
import { textOf } from '../../reading';

/** One weather of a list: how long it lasts (minutes), and how often it comes. */
export interface WeatherListEntry {
  w: string;
  min: number;
  max: number;
  weight: number;
}

export interface WeatherList {
  /** 0: not stored yet. */
  id: number;
  name: string;
  entries: WeatherListEntry[];
}

export const MAX_ENTRIES = 30;
export const MAX_LIST_NAME = 40;

export const newEntry = (): WeatherListEntry => ({ w: 'clear', min: 5, max: 10, weight: 1 });
export const newList = (): WeatherList => ({ id: 0, name: 'Neue Liste', entries: [newEntry()] });
export const copyOf = (list: WeatherList): WeatherList => ({
  ...list,
  entries: list.entries.map((entry) => ({ ...entry })),
});

/** What a list that was sent has become: a new one is not among those known before. Nothing: it is not there yet. */
export function savedAs(
  sent: WeatherList,
  lists: readonly WeatherList[],
  known: readonly WeatherList[],
): WeatherList | undefined {
  const isIt = ({ id }: WeatherList) => (sent.id ? id === sent.id : !known.some((other) => other.id === id));
  const text = JSON.stringify(sent.entries);
  return lists.find((list) => isIt(list) && JSON.stringify(list.entries) === text);
}

/** What keeps a list from being saved; nothing: it is fine. */
export function faultOf({ name, entries }: WeatherList): string | undefined {
  if (!name.trim()) return 'Bitte einen Namen für die Liste angeben';
  if (entries.length === 0) return 'Eine Liste braucht mindestens einen Eintrag';
  const isGood = ({ min, max, weight }: WeatherListEntry) =>
    [min, max, weight].every(Number.isFinite) && min >= 0.5 && max >= 0.5 && weight >= 1;
  return entries.every(isGood) ? undefined : 'Dauer: mindestens 0,5 Minuten · Gewicht: mindestens 1';
}

/** How often each entry comes, in percent. */
export function sharesOf(entries: readonly WeatherListEntry[]): number[] {
  const weights = entries.map(({ weight }) => toNumber(weight));
  const total = weights.reduce((sum, weight) => sum + Math.max(0, weight), 0) || 1;
  return weights.map((weight) => Math.round((weight / total) * 100));
}

/** The weather as administrators see it. */
export interface WeatherAdminState {
  w: string;
  /** Seconds until the change, when it was sent. */
  left: number;
  auto: boolean;
  /** Id of the list that is run through. */
  active: number;
  lists: readonly WeatherList[];
  fx: { sight: boolean; grip: boolean } | undefined;
  /** The list of a running event holds instead. */
  evOver: { list: string; event: string } | undefined;
}

export function readWeather(wx: unknown): WeatherAdminState | undefined {
  if (!isRecord(wx)) return undefined;
  const { fx, evOver } = wx;
  return {
    w: textOf(wx.w),
    left: toNumber(wx.left),
    auto: Boolean(wx.auto),
    active: toNumber(wx.active),
    lists: rowsOf(wx.lists, (row) => ({
      id: toNumber(row.id),
      name: textOf(row.name),
      entries: rowsOf(row.entries, ({ w, min, max, weight }) => ({
        w: textOf(w),
        min: toNumber(min),
        max: toNumber(max),
        weight: toNumber(weight),
      })),
    })),
    fx: isRecord(fx) ? { sight: Boolean(fx.sight), grip: Boolean(fx.grip) } : undefined,
    evOver: isRecord(evOver) ? { list: textOf(evOver.list), event: textOf(evOver.event) } : undefined,
  };
}

/** Whole minutes and seconds left: "4:05". */
export function countdown(seconds: number): string {
  const left = Math.max(0, Math.floor(seconds));
  return `${Math.floor(left / 60)}:${String(left % 60).padStart(2, '0')}`;
}
