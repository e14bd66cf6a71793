import { setDefaultAutoSelectFamilyAttemptTimeout } from 'node:net';

// A server may have several addresses. Node.js gives each but the last 250 ms to answer, too little for one that is far
// away or loses a packet; the last must still have its turn before a request gives up.
setDefaultAutoSelectFamilyAttemptTimeout(2500);

export class Unreachable extends Error {
  constructor() {
    super('Update server unreachable');
  }
}

class TooLarge extends Error {}

export interface Limits {
  /** Longest wait for the answer to begin, ms. */
  begin: number;
  /** Longest wait without a single byte, ms. */
  silence: number;
  /** Largest file, bytes. */
  most: number;
}

export interface Download {
  status: number;
  ok: boolean;
  body: Buffer;
}

/**
 * Fetches a whole file. `onShare` hears after each chunk how much of it has arrived, 0 to 1; always 0 when the
 * server doesn't announce a length.
 */
export async function download(
  url: string,
  limits: Limits,
  onShare: (share: number) => void = () => {},
): Promise<Download> {
  const abort = new AbortController();
  let timer = setTimeout(() => abort.abort(), limits.begin);
  const stillAlive = () => {
    clearTimeout(timer);
    timer = setTimeout(() => abort.abort(), limits.silence);
  };
  try {
    const answer = await fetch(url, { signal: abort.signal, cache: 'no-store' });
    stillAlive();
    const { status, ok } = answer;
    if (!ok) {
      await answer.body?.cancel();
      return { status, ok, body: Buffer.alloc(0) };
    }
    const length = Number(answer.headers.get('content-length')) || 0;
    const body = await readBody(answer, limits.most, (received) => {
      stillAlive();
      onShare(length > 0 ? Math.min(1, received / length) : 0);
    });
    return { status, ok, body };
  } catch (error) {
    if (error instanceof TooLarge) throw error;
    throw new Unreachable();
  } finally {
    clearTimeout(timer);
  }
}

/** A whole answer; a server that sends more than `most` bytes is cut off before it fills the memory. */
export async function readBody(
  answer: Response,
  most: number,
  onReceived: (bytes: number) => void = () => {},
): Promise<Buffer> {
  const chunks: Uint8Array[] = [];
  let received = 0;
  for await (const chunk of answer.body ?? []) {
    received += chunk.length;
    if (received > most) throw new TooLarge('Update server sent too much');
    chunks.push(chunk);
    onReceived(received);
  }
  return Buffer.concat(chunks);
}
