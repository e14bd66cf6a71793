/** When the messages came in that wait until what they belong to is built, ms; oldest first. */
const waiting: number[] = [];

/** Work that may have to wait and then counts as done when its message came in. */
export function keepArrival(work: () => void): () => void {
  waiting.push(performance.now());
  return () => {
    try {
      work();
    } finally {
      waiting.shift();
    }
  };
}

/** Everything that came in before has been heard. While a message is heard that waited, this is when it came in. */
export const heardUntil = (): number => waiting[0] ?? performance.now();
