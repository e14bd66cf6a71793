/** "450 g", from 1 kg on "1.5 kg". */
export function fmtKg(kg: number): string {
  return kg < 1 ? `${Math.round(kg * 1000)} g` : `${kg.toFixed(1)} kg`;
}

/** "$ 1,250" */
export function fmtMoney(dollars: number): string {
  return `$ ${String(dollars).replace(/\B(?<!\.\d*)(?=(\d{3})+(?!\d))/g, ',')}`;
}

/** Rounded to a whole number: "1,250". */
export function fmtWhole(value: number): string {
  return Math.round(value).toLocaleString('en-US');
}

/** Seconds as minutes: "2:05". */
export function fmtClock(seconds: number): string {
  const whole = Math.round(seconds);
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

const clock = (minute: number) =>
  [Math.floor(minute / 60) % 24, minute % 60].map((part) => String(part).padStart(2, '0')).join(':');

/** The city's clock from the phase of its day, 0 to 1: the minute that has begun, "23:58". */
export const fmtPhase = (phase: number): string => clock(Math.floor(phase * 1440));

/** An hour of the city's day, 0 to 24, to the nearest minute: 6.5 is "06:30". */
export const fmtHour = (hour: number): string => clock(Math.round(hour * 60));

/** How long ago a time in seconds since the epoch was: "now", "5m", "3h", "12d" */
export function ago(ts: number, now = Date.now() / 1000): string {
  const age = Math.max(0, Math.floor(now - ts));
  if (age < 60) return 'now';
  if (age < 3600) return `${Math.floor(age / 60)}m`;
  return age < 86_400 ? `${Math.floor(age / 3600)}h` : `${Math.floor(age / 86_400)}d`;
}

/**
 * A player's name or text within a sentence that is written as one text: what stands beside it keeps its place, also
 * when it runs from right to left. In elements `<bdi>` does the same.
 */
export const apart = (text: string) => (FROM_THE_RIGHT.test(text) ? `\u2068${text}\u2069` : text);

/** Letters of Hebrew, Arabic and the scripts beside them, and invisible signs that turn any others round. */
const FROM_THE_RIGHT =
  /[\u0590-\u08ff\u200f\u202b\u202e\u2067\ufb1d-\ufdff\ufe70-\ufefc\ud802\ud803\ud83a\ud83b]/;

/** At most `decimals` decimals, without trailing zeros. */
export function fmtShort(value: number, decimals = 1): string {
  return String(Number(value.toFixed(decimals)));
}

/** Two decimals the German way: "12,50". */
export function fmt2(value: number): string {
  return value.toFixed(2).replace('.', ',');
}

/** "1,234.50" */
export function fmtCents(value: number): string {
  return value.toLocaleString('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 });
}
