import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { PlacedObject } from '../app/game/sim/types';
import type { Message } from '../app/game/wire';
import { connectClient, type TestClient } from '../devserver/testClient';
import { closeWindow, nextFrames, openStage, openWindow, type Stage, square } from './harness';

let stage: Stage;
let page: Page;
let other: TestClient;
beforeAll(async () => {
  const pile = [0, 1].map((y) => ({ k: 'crate', x: -6, z: -12, y }));
  stage = await openStage({ city: square(...pile), manner: 'late' });
  page = await stage.play('ana', { width: 640, height: 360 });
  other = await connectClient(stage.url, 'ben');
});
afterAll(async () => {
  other.close();
  await stage.close();
});

const press = async (text: string) => (await page.waitForSelector(`#wbPanel ::-p-text(${text})`))!.click();
/** A note goes away by itself, so it is waited for while its cause happens. */
const says = (text: string, cause: () => Promise<unknown>) =>
  Promise.all([
    page.waitForFunction(
      (wanted) => document.querySelector('#wbPanel [role=status]')?.textContent?.includes(wanted),
      { polling: 50 },
      text,
    ),
    cause(),
  ]);

async function click(x: number, y: number) {
  await page.mouse.move(x, y);
  await nextFrames(page);
  await page.mouse.click(x, y);
}

async function takeBack() {
  await page.keyboard.down('Control');
  await page.keyboard.press('z');
  await page.keyboard.up('Control');
}

test('everybody sees what is placed and paved, and what is taken back', async () => {
  await openWindow(page, 'F2', '#wbPanel');
  await page.type('#wbPanel input', 'curb box');
  await page.keyboard.press('Enter');
  const lift = '#wbPanel [aria-label="Höhe über Grund in Metern"]';
  await page.locator(lift).click({ count: 3 });
  await page.keyboard.type('0.123');
  await click(120, 200);
  expect(await page.$eval(lift, (field) => (field as HTMLInputElement).value)).toBe('0.12');
  const { o } = await other.next<Message & { o: PlacedObject }>('objadd');
  expect(o.k).toBe('mp_ledge');

  await press('Straße zeichnen');
  await says('Weiterklicken', () => click(60, 120));
  await says('Teile gesetzt', () => click(260, 120));
  const { add } = await other.next<Message & { add: PlacedObject[] }>('objbatch');
  expect(add.filter(({ k }) => k === 'road_end')).toHaveLength(2);
  // The first Escape ends the line, so that the builder stays open.
  await says('Linie beendet', () => page.keyboard.press('Escape'));

  // One step at a time, also after a choice with the keys.
  await page.focus('#wbPanel [aria-label=Straßenart]');
  await page.keyboard.press('ArrowDown');
  await says('Rückgängig gemacht', takeBack);
  const road = await other.next<Message & { del: number[] }>('objbatch');
  expect(road.del.toSorted()).toEqual(add.map(({ id }) => id).toSorted());
  await takeBack();
  expect((await other.next('objdel')).id).toBe(o.id);

  // Also while one writes into the search.
  await page.focus('#wbPanel input');
  await closeWindow(page, 'F2', '#wbPanel');
});

test('Tab steps through what stands at one spot, wherever it was pressed before', async () => {
  await openWindow(page, 'F2', '#wbPanel');
  await press('Löschen');
  const points = async (x: number, y: number, text: string) => {
    await page.mouse.move(x, y);
    await page.waitForFunction(
      (wanted) => document.querySelector('#builderTip')?.textContent?.includes(wanted),
      { polling: 50 },
      text,
    );
  };
  await page.keyboard.press('Tab');
  await points(256, 78, '(1/2)');
  await page.keyboard.press('Tab');
  await points(256, 78, '(2/2)');

  // A double click takes away one thing, not the next as well.
  await page.mouse.click(256, 78);
  await other.next('objdel');
  await page.waitForFunction(() => !document.querySelector('#builderTip')?.textContent?.includes('/2)'));
  other.inbox.length = 0;
  await page.mouse.click(256, 78, { clickCount: 2 });
  await takeBack();
  await other.next('objadd');
  expect(other.inbox.filter(({ t }) => t === 'objdel')).toEqual([]);
  await closeWindow(page, 'F2', '#wbPanel');
});
