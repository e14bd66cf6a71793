import { fmtHour } from '../../ui/format';
import { hourOf } from '../timeField';
import type { Hours } from './records';

const isSet = (hour: number | null | undefined): hour is number => hour !== null && hour !== undefined;

/** What stands in the two fields of an editor. */
export interface HourTexts {
  from: string;
  to: string;
}

export const hourTexts = ({ from, to }: Hours): HourTexts => ({
  from: isSet(from) ? fmtHour(from) : '',
  to: isSet(to) ? fmtHour(to) : '',
});

/** Both empty: all day. Undefined: one is missing, or is no time. */
export function hoursFrom({ from, to }: HourTexts): { from: number | null; to: number | null } | undefined {
  if (!from && !to) return { from: null, to: null };
  const [first, last] = [hourOf(from), hourOf(to)];
  return first === undefined || last === undefined ? undefined : { from: first, to: last };
}

export function hoursText({ from, to }: Hours): string {
  return isSet(from) && isSet(to) && from !== to ? `${fmtHour(from)} - ${fmtHour(to)}` : 'all day';
}
