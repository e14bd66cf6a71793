import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { PlacedObject } from '../app/game/sim/types';
import { FAMILIES } from '../devserver/families';
import { cityFamily } from '../devserver/families/city';
import type { Family, FamilyMaker, Game } from '../devserver/family';
import { connectClient } from '../devserver/testClient';
import { openStage, openWindow, type Stage, square } from './harness';

/** What only an administrator or bad luck could bring about. */
function fateFamily(game: Game): Family {
  return {
    messages: {
      place: (_, { o }) => game.use(cityFamily).change([], [o as PlacedObject]),
      hurt(_, { hp }) {
        for (const player of game.players.values()) player.hp = Number(hp);
      },
      carry(_, { x, z }) {
        for (const { move } of game.players.values()) Object.assign(move, { x, z });
      },
    },
  };
}

let stage: Stage;
beforeAll(async () => {
  (FAMILIES as FamilyMaker[]).push(fateFamily);
  stage = await openStage({ city: square() });
});
afterAll(() => stage.close());

/** All that can be read in the frame. */
const text = (page: Page) =>
  page.$$eval('#mmHud span', (spans) =>
    spans
      .filter((span) => span.checkVisibility())
      .map((span) => span.textContent)
      .join(' '),
  );
const says = (page: Page, pattern: RegExp) =>
  expect.poll(() => text(page), { interval: 200 }).toMatch(pattern);
/** Colour of the map so many pixels right of and below the player. */
const colour = (page: Page, right: number, down: number) =>
  page.$eval(
    '#mmHud canvas',
    (canvas, x, y) => {
      const { data } = (canvas as HTMLCanvasElement).getContext('2d')!.getImageData(100 + x, 52 + y, 1, 1);
      return [...data.slice(0, 3)].join();
    },
    right,
    down,
  );

test('the frame tells where the player is and how he does; a new object shows on every map', async () => {
  const fate = await connectClient(stage.url, 'fate');
  const pages = await Promise.all(['ana', 'ben'].map((name) => stage.play(name)));
  const [ana] = pages;
  await says(ana, /^100 100 N X 0 · Z 0 120 m$/);

  const before = await colour(ana, 30, 0);
  fate.send({ t: 'place', o: { id: 50, k: 'water_d', x: 18, z: 0 } });
  for (const page of pages) await expect.poll(() => colour(page, 30, 0)).not.toBe(before);
  expect(await colour(ana, 30, 0)).toBe('31,90,134');

  await ana.keyboard.press('NumpadAdd');
  await says(ana, /60 m/);
  await ana.keyboard.press('NumpadAdd');
  await ana.keyboard.press('NumpadSubtract');
  await ana.keyboard.press('NumpadSubtract');
  await says(ana, /200 m/);

  await ana.keyboard.down('ShiftLeft');
  await ana.keyboard.down('KeyW');
  await says(ana, /^100 \d\d N X 0 · Z [1-9]/);
  await ana.keyboard.up('KeyW');
  await ana.keyboard.up('ShiftLeft');

  fate.send({ t: 'hurt', hp: 25 });
  await says(ana, /^25 /);
  fate.send({ t: 'carry', x: 528, z: 16 });
  await says(ana, /^25 \d+$/);

  const aim = () =>
    ana.$eval('#xhair', (dot) => [dot.checkVisibility(), getComputedStyle(document.body).cursor]);
  expect(await aim()).toEqual([true, 'none']);
  await openWindow(ana, 'Escape', '#menu');
  await expect.poll(aim).toEqual([false, 'auto']);
  fate.close();
});
