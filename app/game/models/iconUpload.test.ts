import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { hashStr } from '../hash';
import { createIconUpload } from './iconUpload';

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const PNG = 'data:image/png;base64,';
const codes = [
  'can',
  'no picture',
  'broken',
  'glyph',
  'huge',
  ...Array.from({ length: 30 }, (_, i) => `it_${i}`),
];

/** A server that keeps pictures, and a client whose pictures take a while. */
function setup() {
  const stored = new Map([['it_0', hashStr(`${PNG}it_0`)]]);
  const sent: string[] = [];
  let drawing = 0;
  const pictures = new Map<string, string | null>([
    ['glyph', null],
    ['huge', PNG.padEnd(190_000, 'x')],
  ]);
  const upload = createIconUpload({
    send({ a, code, hash }) {
      if (a === 'iconput') {
        sent.push(String(code));
        stored.set(String(code), String(hash));
      }
      const answer = a === 'iconhave' ? { a, list: Object.fromEntries(stored) } : { a: 'iconok' };
      setTimeout(() => upload.iconSyncMsg({ t: 'tf', ...answer }), 5);
      return true;
    },
    async drawItemIcon(code) {
      expect(++drawing).toBeLessThanOrEqual(8);
      await new Promise((resolve) => setTimeout(resolve, 20));
      drawing--;
      if (code === 'broken') throw new Error('No 3D');
      return pictures.get(code) ?? (pictures.has(code) ? null : PNG + code);
    },
    codes: () => codes,
    ready: () => true,
  });
  return { upload, pictures, sent };
}

test('every picture that the server lacks is drawn and sent once, then those that have changed', async () => {
  const { upload, pictures, sent } = setup();
  upload.iconSyncSoon();
  await vi.runAllTimersAsync();
  expect(sent).toEqual(['can', ...codes.slice(6)]);
  pictures.set('it_0', `${PNG}new`);
  upload.iconSyncSoon();
  await vi.runAllTimersAsync();
  expect(sent.slice(30)).toEqual(['it_0']);
});
