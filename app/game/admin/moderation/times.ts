const STAMP = new Intl.DateTimeFormat('en-GB', {
  day: '2-digit',
  month: '2-digit',
  year: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
});

/** Milliseconds since the epoch as "21/12/26, 17:42"; "–" for none. */
export function fmtTime(ms: number | undefined): string {
  return ms ? STAMP.format(ms) : '–';
}

/** A duration in ms: "a few seconds", "12 s", "5 min", "3 h 20 min", "2 d 4 h". */
export function mtDur(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000));
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  if (seconds < 5) return 'a few seconds';
  if (minutes < 1) return `${seconds} s`;
  if (hours < 1) return `${minutes} min`;
  if (hours < 24) return `${hours} h ${minutes % 60} min`;
  return `${Math.floor(hours / 24)} d ${hours % 24} h`;
}
