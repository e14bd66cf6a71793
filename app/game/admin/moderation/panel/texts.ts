/** "250 g"; from 1 kg on "1,5 kg". */
export function ppKg(kg: number): string {
  return kg < 1 ? `${Math.round(kg * 1000)} g` : `${String(Number(kg.toFixed(2))).replace('.', ',')} kg`;
}

const EVENT_TIME = new Intl.DateTimeFormat('de-DE', { dateStyle: 'short', timeStyle: 'short' });

/** Milliseconds since the epoch as "24.12.26, 18:00"; "–" for none. */
export function fmtEv(ms: number): string {
  return ms ? EVENT_TIME.format(ms) : '–';
}

/** For a field of local date and time; empty for none. */
export function localInput(ms: number): string {
  if (!ms) return '';
  const date = new Date(ms);
  return new Date(ms - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
}

/** What such a field holds, in ms since the epoch; 0: it is empty. */
export function fromLocalInput(text: string): number {
  const ms = new Date(text).getTime();
  return Number.isFinite(ms) ? ms : 0;
}

/** A copied time, such as "24.12.26, 18:00" or "2026-12-24 18:00", for that field; nothing for any other text. */
export function pastedInput(text: string): string | undefined {
  const [, day, month, year, hour] = /^(\d\d)\.(\d\d)\.(\d\d|\d{4}),? (\d\d:\d\d)$/.exec(text.trim()) ?? [];
  const told = hour ? `${year.padStart(4, '20')}-${month}-${day}T${hour}` : text.trim().replace(' ', 'T');
  // The 31st of a short month reads as a day of the next one.
  return told && localInput(fromLocalInput(told)) === told ? told : undefined;
}
