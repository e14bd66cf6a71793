/*
 * Plays through what the F key reaches near the start: a fire, a bag that another player drops,
 * and a fuel pump. The tests share one page and one player, so position and open windows carry
 * over from one to the next. Ben is a client without a page who drops the bag and hears when it is
 * gone.
 */
import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import { connectClient, type TestClient } from '../devserver/testClient';
import { closeWindow, openStage, openWindow, type Stage, square } from './harness';

/** A fire ahead, and behind the start a place to buy fuel. */
const city = square(
  { k: 'firestation', x: 0, z: 3 },
  { k: 'fuel_zone', x: 0, z: -3.5 },
  { k: 'gas_pump', x: 6, z: -3.5 },
);

let stage: Stage;
let page: Page;
let other: TestClient;
beforeAll(async () => {
  stage = await openStage({ city });
  page = await stage.play('ana', { width: 480, height: 270 });
  other = await connectClient(stage.url, 'ben');
});
afterAll(async () => {
  other.close();
  await stage.close();
});

/**
 * The whole label has to match, so this also waits for an earlier label to give way.
 */
const label = (text: string) =>
  page.waitForFunction((wanted) => document.querySelector('#reachlabel')?.textContent === wanted, {}, text);

test('what another player drops is found, taken out with one key, and the empty bag closes by itself', async () => {
  await label('F · Cook');
  const { items } = await other.next<Message & { items: { id: number; code: string }[] }>('inv');
  other.send({ t: 'inv', a: 'drop', id: items.find(({ code }) => code === 'can_lime')?.id });
  await label('F · Search');
  await openWindow(page, 'KeyF', '#lootPanel ::-p-text(Toxic Lime)');
  await page.keyboard.press('KeyX');
  await page.waitForSelector('#lootPanel', { hidden: true });
  // The bag has to be gone for the other player too, not just from this screen.
  await other.next('drops', ({ a }) => a === 'del');
  await label('F · Cook');
});

test('F opens the inventory at the fire and closes it again; so does walking away, and F leaves a plain one open', async () => {
  await openWindow(page, 'KeyF', '#inventory');
  await closeWindow(page, 'KeyF', '#inventory');
  await openWindow(page, 'KeyF', '#inventory');
  await page.keyboard.down('KeyS');
  await page.waitForSelector('#inventory', { hidden: true });
  await page.keyboard.up('KeyS');
  await openWindow(page, 'KeyE', '#inventory');
  await page.keyboard.press('KeyF');
  // Nothing is expected to happen, so there is no change to wait for, and a wrong closing gets 200
  // ms to show.
  await new Promise((done) => setTimeout(done, 200));
  expect(await page.$('#inventory:not([hidden])')).not.toBeNull();
});

test('under the inventory no key reaches the pump, where one would buy fuel unseen', async () => {
  await closeWindow(page, 'KeyE', '#inventory');
  await page.keyboard.down('KeyS');
  await label('F · Open');
  await page.keyboard.up('KeyS');
  await openWindow(page, 'KeyF', '#fuelPanel');
  await page.keyboard.press('Tab');
  await openWindow(page, 'KeyE', '#inventory');
  const reached = new Set<string | undefined>();
  for (let i = 0; i < 25; i++) {
    await page.keyboard.press('Tab');
    // Focus outside any layer is recorded as undefined and fails the comparison too.
    reached.add(await page.evaluate(() => document.activeElement?.closest('[data-layer]')?.id));
  }
  expect([...reached]).toEqual(['inventory']);
});
