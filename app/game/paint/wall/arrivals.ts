/** How long the server takes to answer, ms. While the line flows, that tells best what it has had. */
export const paintLatency = { ms: 0 };
/** Longer answers come from a stall, ms. */
const LONGEST_MS = 500;
/** About the time between two of the server's words, ms: where they fall further behind than that, the line has stalled. */
const WORD_MS = 50;

/** The last word of the server: it had all that was sent until `sent`, and that was heard `at`; ms. 0: none yet. */
const word = { sent: 0, at: 0 };
/** When the messages came in that wait until what they belong to is built, with `hadUntil` of then; oldest first. */
const waiting: { at: number; had: number }[] = [];

/** An answer of the server shows that it has had all that was sent until then, ms. */
export function serverHad(sent: number): void {
  const now = performance.now();
  if (sent <= word.sent || sent > now) return;
  word.sent = sent;
  word.at = now;
}

/** Work that may have to wait and then counts as done when its message came in. */
export function keepArrival(work: () => void): () => void {
  const at = performance.now();
  waiting.push({ at, had: hadBy(at) });
  return () => {
    try {
      work();
    } finally {
      waiting.shift();
    }
  };
}

/** Everything that came in before has been heard. While a message is heard that waited, this is when it came in. */
export const heardUntil = (): number => waiting[0]?.at ?? performance.now();

/** What was sent until then had reached the server before it sent what is heard now. */
export const hadUntil = (): number => waiting[0]?.had ?? hadBy(performance.now());

function hadBy(now: number): number {
  const usual = now - Math.min(paintLatency.ms, LONGEST_MS);
  if (word.sent === 0) return usual;
  const told = word.sent + Math.min(now - word.at, WORD_MS);
  return usual - told < WORD_MS ? Math.max(usual, told) : told;
}
