import type { Hours } from './records';

const two = (value: number) => String(value).padStart(2, '0');

/** An hour of the game day as "HH:MM". */
export function clockText(hour: number): string {
  const minutes = Math.round(hour * 60) % 1440;
  return `${two(Math.floor(minutes / 60))}:${two(minutes % 60)}`;
}

/** "HH:MM" as an hour of the game day. */
export function hourOf(text: string): number | undefined {
  const [, hours, minutes] = /^(\d{1,2}):(\d{2})/.exec(text) ?? [];
  return hours === undefined ? undefined : Number(hours) + Number(minutes) / 60;
}

const isSet = (hour: number | null | undefined): hour is number => hour !== null && hour !== undefined;

/** What stands in the two fields of an editor. */
export interface HourTexts {
  from: string;
  to: string;
}

export const hourTexts = ({ from, to }: Hours): HourTexts => ({
  from: isSet(from) ? clockText(from) : '',
  to: isSet(to) ? clockText(to) : '',
});

/** Both empty: all day. Undefined: one is missing. */
export function hoursFrom({ from, to }: HourTexts): { from: number | null; to: number | null } | undefined {
  if (!from && !to) return { from: null, to: null };
  const [first, last] = [hourOf(from), hourOf(to)];
  return first === undefined || last === undefined ? undefined : { from: first, to: last };
}

export function hoursText({ from, to }: Hours): string {
  return isSet(from) && isSet(to) && from !== to ? `${clockText(from)} - ${clockText(to)}` : 'all day';
}
