export class Unreachable extends Error {
  constructor() {
    super('Update server unreachable');
  }
}

export interface Waits {
  /** For the answer to begin, ms. */
  begin: number;
  /** Without a single byte, ms. */
  silence: number;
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
  waits: Waits,
  onShare: (share: number) => void = () => {},
): Promise<Download> {
  const abort = new AbortController();
  let timer = setTimeout(() => abort.abort(), waits.begin);
  const stillAlive = () => {
    clearTimeout(timer);
    timer = setTimeout(() => abort.abort(), waits.silence);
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
    const chunks: Uint8Array[] = [];
    let received = 0;
    for await (const chunk of answer.body ?? []) {
      stillAlive();
      chunks.push(chunk);
      received += chunk.length;
      onShare(length > 0 ? Math.min(1, received / length) : 0);
    }
    return { status, ok, body: Buffer.concat(chunks) };
  } catch {
    throw new Unreachable();
  } finally {
    clearTimeout(timer);
  }
}
