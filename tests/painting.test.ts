import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { decodePaintBatch, splitSurfaceId } from '../app/game/paint/paintProtocol';
import { connectClient, type TestClient } from '../devserver/testClient';
import { closeWindow, enter, openStage, openWindow, pixelsOf, SMALL, type Stage, square } from './harness';

/** Two dark walls that meet at x = 0, one step in front of the start. */
const city = square({ k: 'wall_brick', x: -2, z: 1.1 }, { k: 'wall_brick', x: 2, z: 1.1 });
/** The wall above the card and the figures. */
const CLIP = { x: 0, y: 0, width: 480, height: 120 };

let stage: Stage;
beforeAll(async () => {
  stage = await openStage({ city });
});
afterAll(() => stage.close());

const nextFrame = (page: Page) => page.evaluate(() => new Promise((done) => requestAnimationFrame(done)));

/** The objects whose walls were painted. */
function paintedObjects({ frames }: TestClient): number[] {
  const ids = frames.map((frame) => splitSurfaceId(decodePaintBatch(frame)?.surfaceId ?? 0).oid);
  return [...new Set(ids)].sort();
}

/** Where something bright is on the dark wall, pixel by pixel; by day and by night. */
async function brightness(page: Page): Promise<boolean[]> {
  const data = await pixelsOf(page, CLIP);
  const green = Array.from({ length: data.length / 4 }, (_, i) => data[i * 4 + 1]);
  const wall = green.toSorted((a, b) => a - b)[green.length >> 1];
  return green.map((value) => value > wall + 30);
}

test('a line across two walls is seen by others at once, and is the same when they come back', async () => {
  const witness = await connectClient(stage.url, 'witness');
  const [ana, ben] = await Promise.all([stage.play('ana', SMALL), stage.play('ben', SMALL)]);
  // The white can goes onto the rack, and with it into the hand.
  await openWindow(ana, 'KeyE', '[data-cells] [data-stack]:nth-child(2)');
  await ana.hover('[data-cells] [data-stack]:nth-child(2)');
  await ana.keyboard.press('Digit1');
  await closeWindow(ana, 'KeyE', '#inventory');
  await ana.waitForSelector('#graffitiHud', { visible: true });
  // The phone grows with a key that is the hand's otherwise: the can stays in it.
  await ana.keyboard.press('ArrowUp');
  await openWindow(ana, 'Tab', '#phHud.big');
  await closeWindow(ana, 'Escape', '#phHud.big');
  await ana.waitForSelector('#graffitiHud', { visible: true });

  // From the seam to the left, then back and over it.
  await ana.mouse.move(240, 130);
  await ana.mouse.down();
  await ana.waitForFunction(() => document.pointerLockElement);
  for (let step = 1; step <= 24; step++) {
    await ana.mouse.move(step < 8 ? 240 - step * 15 : 15 + step * 15, 130 - step * 2);
    await nextFrame(ana);
  }
  await ana.mouse.up();
  await expect.poll(() => paintedObjects(witness)).toEqual([2, 3]);
  await ana.browser().close();

  const paint = async () => (await brightness(ben)).filter(Boolean).length;
  await expect.poll(paint).toBeGreaterThan(400);
  const first = await brightness(ben);
  await ben.reload();
  await enter(ben, 'ben');
  await nextFrame(ben);
  const second = await brightness(ben);
  const different = first.filter((bright, i) => bright !== second[i]).length;
  expect(different / first.length).toBeLessThan(0.002);
  witness.close();
});
