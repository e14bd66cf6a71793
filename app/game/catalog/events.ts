/**
 * Seasonal events. The code is lower-case letters and digits, equal to the server's, and stands in the
 * kind keys of the event's objects: `ev_<code>_…`.
 */
export const EVENTS: readonly { code: string; name: string }[] = [
  { code: 'halloween', name: 'Halloween' },
  { code: 'weihnachten', name: 'Weihnachten' },
];

/** Builder category of an event's objects. */
export function evCat(code: string): string {
  return `Event: ${EVENTS.find((event) => event.code === code)?.name ?? code}`;
}

/** The event a kind belongs to; its objects are there only while that event runs. */
export function evOfKind(kind: string): string | undefined {
  return /^ev_([a-z0-9]+)_/.exec(kind)?.[1];
}
