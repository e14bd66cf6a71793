import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { FAMILIES } from '../devserver/families';
import { eventsFamily } from '../devserver/families/events';
import { weatherFamily } from '../devserver/families/weather';
import type { FamilyMaker } from '../devserver/family';
import { connectClient } from '../devserver/testClient';
import { enter, openStage, pixelsOf, SMALL, type Stage, square } from './harness';

/** Lies among the game's files, but no sound of its own names it. */
const SOUND = 'sounds/m4_single_shot.ogg';

let stage: Stage;
beforeAll(async () => {
  (FAMILIES as FamilyMaker[]).push((game) => {
    const events = game.use(eventsFamily);
    game.use(weatherFamily).change('rain');
    events.set(['weihnachten']);
    return {
      messages: {
        thaw() {
          events.set([]);
          game.broadcast({ t: 'weather', wx: { w: 'clear' } });
        },
      },
    };
  });
  stage = await openStage({ city: { ...square(), day: { ph: 0, paused: true } } });
});
afterAll(() => stage.close());

/** How bright the ground is, and how much stands out from the sky. */
async function look(page: Page): Promise<{ ground: number; drops: number }> {
  const { width, height } = SMALL;
  const data = await pixelsOf(page, { x: 0, y: 0, width, height });
  const green = Array.from({ length: width * height }, (_, i) => data[4 * i + 1]);
  const sky = green.slice(0, width * Math.floor(0.45 * height));
  const ground = green.slice(width * Math.ceil(0.55 * height));
  return {
    ground: ground.reduce((sum, value) => sum + value, 0) / ground.length,
    drops: sky.filter((value, i) => value > sky[i - 1] + 8).length,
  };
}

test('who comes on a wet Christmas night sees snow and rain, until both are over, and hears stored sounds', async () => {
  const admin = await connectClient(stage.url, 'admin');
  admin.send({ t: 'snd', a: 'save', id: 'step', def: { file: SOUND } });
  await admin.next('snd');
  const page = await stage.open(SMALL);
  await Promise.all([page.waitForRequest((request) => request.url().endsWith(SOUND)), enter(page, 'ana')]);
  await page.evaluate(() => document.body.classList.add('hidehud'));

  const seen = (what: 'ground' | 'drops') =>
    expect.poll(async () => (await look(page))[what], { interval: 500 });
  await seen('ground').toBeGreaterThan(20);
  await seen('drops').toBeGreaterThan(800);
  admin.send({ t: 'thaw' });
  await seen('drops').toBeLessThan(200);
  await seen('ground').toBeLessThan(12);
  admin.close();
});
