import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { connectClient } from '../devserver/testClient';
import { openStage, pixelsOf, type Stage } from './harness';

/** Level ground and nothing on it. */
const city = { objects: [{ id: 1, k: 'spawn_pt', x: 5, z: 5, s: 1e-6 }], terrain: [], colliders: {} };
/** Straight ahead, between the card and the tool in hand. */
const CLIP = { x: 500, y: 340, width: 240, height: 260 };

let stage: Stage;
beforeAll(async () => {
  stage = await openStage({ city, admins: ['ben'] });
});
afterAll(() => stage.close());

/** Pixels in a colour that nothing else in the city has. */
async function magenta(page: Page): Promise<number> {
  const data = await pixelsOf(page, CLIP);
  let count = 0;
  for (let i = 0; i < data.length; i += 4) {
    if (data[i] > 50 && data[i + 2] > 50 && data[i + 1] < data[i] / 3) count++;
  }
  return count;
}

test('an administrator changes a backpack, and others see it on whoever wears it', async () => {
  const ana = await stage.play('ana');
  const ben = await connectClient(stage.url, 'ben');
  // A few steps ahead, his back to her.
  for (let i = 0; i < 40; i++) ben.input({ dz: 1, rel: false });
  expect(await magenta(ana)).toBe(0);
  const pack = { kind: 'backpack', code: 'pack_day' };
  const parts = [{ s: 'box', c: '#ff00ff', x: 0, y: 1, z: -0.3, sx: 0.5, sy: 0.6, sz: 0.2 }];
  ben.send({ t: 'md', a: 'save', ...pack, model: { parts } });
  await expect.poll(() => magenta(ana)).toBeGreaterThan(500);
  ben.send({ t: 'md', a: 'reset', ...pack });
  await expect.poll(() => magenta(ana)).toBe(0);
  ben.close();
});
