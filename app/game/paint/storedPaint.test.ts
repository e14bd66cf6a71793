import { expect, test } from 'vitest';
import { hashStr } from '../hash';
import { recordContext } from './recordContext';
import { decodeStrokeStandalone, strokeSeed } from './StrokeCodec';
import { drawStrokeEnd, drawStrokePoint, makeSpriteCache } from './sprayRender';
import { createRng, surfaceLayout } from './strokeShape';

/** All that a stored stroke draws on a wall, its sprites too, as one text. */
function drawing(hex: string): string {
  const stroke = decodeStrokeStandalone(Buffer.from(hex, 'hex'));
  const { W, H, pxPerM } = surfaceLayout(3, 2.5);
  const context = recordContext();
  const note = (...given: unknown[]) => void context.calls.push(given.join(' '));
  const getSprite = makeSpriteCache(() => ({
    getContext: () => ({ createRadialGradient: () => ({ addColorStop: note }), fillRect() {} }),
  }));
  const rng = createRng(strokeSeed(stroke), 2049);
  for (let i = 0; i < stroke.n; i++) drawStrokePoint(context, W, H, pxPerM, getSprite, stroke, i, rng);
  drawStrokeEnd(context, W, H, pxPerM, stroke);
  // Browsers and versions of Node.js differ in the last digits of sines and powers.
  return context.calls.join('\n').replace(/-?\d+(\.\d+)?(e-\d+)?/g, (n) => `${Math.round(+n * 1000) / 1000}`);
}

/**
 * Players' walls are stored as strokes like these and drawn anew wherever somebody passes. Red means: what is on the
 * walls already would look different. Mend the drawing then; a new fingerprint belongs here only when all walls are
 * to change, and together with a game server that draws them the same way.
 */
test.each([
  [
    'the stock cap, with a drip',
    'c5dc26260cff0b401f28230c7f7f12280200001228010000124f02000012280100001228020000124f01000012280200001228010000f017b80d1a2e35f015d71d466413',
    '0ea0f1b2',
  ],
  [
    'a fat cap, from a line into mist',
    'c1dc262614c803b80b2823287f7fb022e8078c0185012ee02be707b4013b2d',
    '8f58f1d8',
  ],
  ['a thin line without directions', '00dc2626038003b80bb80b05d00fa01f1ea01f900350', '94f63a88'],
  ['calligraphy', 'c3dc26260a5a03b80b28230f7f7fb022e8071e0000c00c8727001a0d', '4aac0bf5'],
  [
    'a marker, with a drip',
    '86f2dc262608ff0b70172823052818002818004f18002818002818004f18002818002818004f1800f02e900600',
    '1a7bacc0',
  ],
  ['a roller', '87dc26265adc03b80bb80b05d804e05d00982a0000', '106d97b9'],
  ['an upright roller', 'c7dc26265adc03b80bb80b057f7fd804e05d000000982a00000000', '75acbe99'],
])('%s draws what it always drew', (_, stroke, fingerprint) => {
  expect(hashStr(drawing(stroke))).toBe(fingerprint);
});
