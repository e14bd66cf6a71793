import { toNumber } from '../../sim/math';
import type { PhonePhoto } from '../photoStore';
import { prepared } from './pictures';
import type { TradeSpec } from './trade/offers';

export interface UploadsEnv {
  /** False: not sent. */
  tx(fields: Record<string, unknown>): boolean;
  /** The upload has ended without a post; the choice stays for another try. */
  failed(text: string): void;
}

export interface Uploads {
  /** Answers in time: the caption may still be written while pictures are on their way. */
  share(photos: readonly PhonePhoto[], caption: () => string, trade: TradeSpec | undefined): Promise<void>;
  /** The server has a picture. */
  onImgOk(i: unknown): void;
  /** An answer has ended it, or is missing. */
  end(): void;
}

/** Sends the pictures of a post one by one, each after the server's word on the one before. */
export function createUploads({ tx, failed }: UploadsEnv): Uploads {
  let job: { imgs: readonly string[]; i: number; caption(): string; trade: TradeSpec | undefined } | null =
    null;
  /** Counts the uploads and their ends: one that ended while its pictures were prepared sends nothing. */
  let turns = 0;

  function end() {
    job = null;
    turns++;
  }

  function send(fields: Record<string, unknown>) {
    if (tx(fields)) return;
    end();
    failed('Not connected to the server');
  }

  return {
    end,
    async share(photos, caption, trade) {
      const turn = ++turns;
      const imgs: string[] = [];
      for (const { data } of photos) {
        const bytes = await prepared(data);
        if (turn !== turns) return;
        if (!bytes) return failed('Photo failed');
        imgs.push(bytes);
      }
      job = { imgs, i: 0, caption, trade };
      send({ a: 'postimg', i: 0, data: imgs[0] });
    },
    onImgOk(i) {
      if (!job || toNumber(i) !== job.i) return;
      job.i++;
      const { imgs, caption, trade } = job;
      if (job.i < imgs.length) send({ a: 'postimg', i: job.i, data: imgs[job.i] });
      else {
        job = null;
        send({ a: 'post', n: imgs.length, caption: caption(), ...(trade && { trade }) });
      }
    },
  };
}
