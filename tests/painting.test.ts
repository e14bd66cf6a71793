import { createCanvas, loadImage } from '@napi-rs/canvas';
import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { decodePaintBatch, splitSurfaceId } from '../app/game/paint/paintProtocol';
import { connectClient, type TestClient } from '../devserver/testClient';
import { openStage, type Stage } from './harness';

/** Two dark walls that meet at x = 0, one step in front of the start. */
const city = {
  objects: [
    { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-6 },
    { id: 2, k: 'wall_brick', x: -2, z: 1.1 },
    { id: 3, k: 'wall_brick', x: 2, z: 1.1 },
  ],
  terrain: [],
  colliders: {},
};
/** The wall above the card and the figures. */
const CLIP = { x: 100, y: 0, width: 1080, height: 340 };

let stage: Stage;
beforeAll(async () => {
  stage = await openStage({ city });
});
afterAll(() => stage.close());

const rest = (ms: number) => new Promise((done) => setTimeout(done, ms));

/** The objects whose walls were painted. */
function paintedObjects({ frames }: TestClient): number[] {
  const ids = frames.map((frame) => splitSurfaceId(decodePaintBatch(frame)?.surfaceId ?? 0).oid);
  return [...new Set(ids)].sort();
}

/** Where something bright is on the dark wall, pixel by pixel; by day and by night. */
async function brightness(page: Page): Promise<boolean[]> {
  await page.mouse.click(900, 200);
  await rest(4000);
  const image = await loadImage(Buffer.from(await page.screenshot({ clip: CLIP })));
  const context = createCanvas(CLIP.width, CLIP.height).getContext('2d');
  context.drawImage(image, 0, 0);
  const { data } = context.getImageData(0, 0, CLIP.width, CLIP.height);
  const green = Array.from({ length: data.length / 4 }, (_, i) => data[i * 4 + 1]);
  const wall = green.toSorted((a, b) => a - b)[green.length >> 1];
  return green.map((value) => value > wall + 30);
}

test('a line across two walls is there for others, and the same after they come back', async () => {
  const witness = await connectClient(stage.url, 'witness');
  const ana = await stage.play('ana');
  // The white can goes onto the rack, and with it into the hand.
  await ana.keyboard.press('KeyE');
  await (await ana.waitForSelector('[data-cells] [data-stack]:nth-child(2)'))?.hover();
  await ana.keyboard.press('Digit1');
  await ana.keyboard.press('KeyE');
  await ana.waitForSelector('#graffitiHud', { visible: true });
  // From the skinny cap to the next.
  await ana.keyboard.press('KeyC');
  await ana.mouse.move(700, 200);
  await ana.mouse.down();
  // Where no GPU helps, a line takes its time.
  for (let turn = 0; turn < 400 && paintedObjects(witness).length < 2; turn++) {
    const swing = Math.sin(turn / 20) * 250;
    await ana.mouse.move(700 + swing, 200 - turn / 4);
    await rest(50);
  }
  await ana.mouse.up();
  expect(paintedObjects(witness)).toEqual([2, 3]);
  await rest(1000);
  await ana.browser().close();

  const first = await brightness(await stage.play('ben'));
  expect(first.filter(Boolean).length).toBeGreaterThan(2000);
  const second = await brightness(await stage.play('ben'));
  const different = first.filter((bright, i) => bright !== second[i]).length;
  expect(different / first.length).toBeLessThan(0.002);
  witness.close();
});
