import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import { connectClient, type TestClient } from '../devserver/testClient';
import { cellsOf, drag, until } from './cells';
import {
  closeWindow,
  enter,
  login,
  nextFrames,
  openStage,
  openWindow,
  type Stage,
  sprayedColour,
  square,
} from './harness';

/** A wall one step in front of the start. */
const city = square({ k: 'wall_brick', x: 0, z: 1.1 });

let stage: Stage;
let page: Page;
let cells: ReturnType<typeof cellsOf>;
beforeAll(async () => {
  stage = await openStage({ city });
  // Small, because without a GPU every pixel takes its time.
  page = await stage.play('ana', { width: 640, height: 360 });
  cells = cellsOf(page, '#inventory [data-cells]');
  await openWindow(page, 'KeyE', '#inventory [data-stack]');
});
afterAll(() => stage.close());

const rest = (ms: number) => new Promise((done) => setTimeout(done, ms));
const textOf = (selector: string) => page.$eval(selector, (element) => element.textContent ?? '');

/** The messages that the page has sent since the call before. */
async function sent(): Promise<Message[]> {
  const texts = await page.evaluate(() => {
    const log = (globalThis as { sentLog?: unknown[] }).sentLog;
    if (log) return log.splice(0).map((data) => (typeof data === 'string' ? data : '{"t":"stroke"}'));
    const fresh: unknown[] = [];
    Object.assign(globalThis, { sentLog: fresh });
    const send = WebSocket.prototype.send;
    WebSocket.prototype.send = function (data) {
      fresh.push(data);
      send.call(this, data);
    };
    return [];
  });
  const messages: Message[] = texts.map((text) => JSON.parse(text));
  return messages.filter(({ t }) => ['inv', 'sticker', 'stroke'].includes(t));
}

test('a stack moves where there is room, and a refused place sends nothing', async () => {
  await sent();
  const can = await cells.stackAt(0, 0);
  await drag(page, await cells.cell(0, 0), await cells.cell(7, 5));
  await until(async () => (await cells.stackAt(7, 5)) === can);
  expect(await sent()).toEqual([{ t: 'inv', a: 'move', id: Number(can), col: 8, row: 6 }]);
  await drag(page, await cells.cell(7, 5), await cells.cell(3, 1));
  await page.keyboard.press('KeyR');
  await rest(300);
  expect(await sent()).toEqual([]);
  expect(await cells.stackAt(7, 5)).toBe(can);
});

test('a stack is split by the question, which keeps the keys from the window', async () => {
  await page.mouse.click(...(await cells.cell(7, 5)), { button: 'right' });
  await (await page.waitForSelector('#inventoryMenu ::-p-text(Split)'))!.click();
  await page.keyboard.type('e99');
  await page.keyboard.press('Enter');
  await until(async () => (await cells.stackAt(0, 0)) !== undefined);
  const part = await cells.stackAt(0, 0);
  expect(await textOf(`[data-cells] [data-stack="${part}"]`)).toBe('2');
});

test('a larger backpack opens more rows; the tooltip names the one that lies under the pointer now', async () => {
  expect(await textOf('#inventory')).toContain('Daypack · ');
  await page.mouse.click(...(await cells.cell(0, 2)), { count: 2 });
  await until(async () => (await textOf('#inventory')).includes('Tour Backpack · '));
  expect(await textOf('#inventory')).toContain(' / 88 slots');
  expect(await textOf('#inventoryTip')).toContain('Daypack');
});

test('cans on the rack paint with their keys, also after a reload', async () => {
  const witness = await connectClient(stage.url, 'witness');
  for (const [place, col] of [1, 3, 4].entries()) {
    await page.mouse.move(...(await cells.cell(col, 0)));
    await page.keyboard.press(`Digit${place + 1}` as 'Digit1');
  }
  await closeWindow(page, 'KeyE', '#inventory');
  expect(await sprayed(witness)).toEqual(['dc2626', 'fad61e', 'f2f2ec']);
  await page.reload();
  await enter(page, 'ana');
  expect(await sprayed(witness)).toEqual(['dc2626', 'fad61e', 'f2f2ec']);
  witness.close();
});

test('a double click sticks one sticker from the backpack, the next press is paint again', async () => {
  const line = '#stickerLine:not([hidden])';
  await openWindow(page, 'KeyE', '#inventory');
  await page.mouse.click(...(await cells.cell(4, 5)), { count: 2 });
  await page.waitForSelector(line);
  expect(await page.$('#inventory:not([hidden])')).toBeNull();
  await sent();
  await page.mouse.click(320, 150, { count: 2 });
  await page.waitForFunction((selector) => !document.querySelector(selector), {}, line);
  await page.mouse.down({ clickCount: 3 });
  // Paint is sent when its stroke ends.
  await nextFrames(page);
  await page.mouse.up({ clickCount: 3 });
  const types: string[] = [];
  await until(async () => {
    types.push(...(await sent()).map(({ t }) => t));
    return types.includes('stroke');
  });
  expect(types).toEqual(['sticker', 'stroke']);
});

test('a press behind the loading screen paints nothing, also when it is held until the city shows', async () => {
  const strokes = async () => (await sent()).filter(({ t }) => t === 'stroke').length;
  const release = async () => {
    await nextFrames(page);
    await page.mouse.up();
    await nextFrames(page);
  };
  await page.reload();
  await login(page, 'ana');
  await page.waitForSelector('#login', { hidden: true });
  await strokes();
  await page.mouse.move(320, 150);
  await page.mouse.down();
  await page.waitForSelector('#loading', { hidden: true });
  await release();
  expect(await strokes()).toBe(0);
  await page.mouse.down();
  await release();
  await until(async () => (await strokes()) > 0);
});

test('who walks goes on when the window opens, and stops with the key', async () => {
  const witness = await connectClient(stage.url, 'witness');
  const place = async () => {
    witness.inbox.length = 0;
    const { players } = await witness.next<Message & { players: { name: string; z: number }[] }>('state');
    return players.find(({ name }) => name === 'ana')?.z ?? Number.NaN;
  };
  await page.keyboard.down('KeyS');
  await openWindow(page, 'KeyE', '#inventory');
  const from = await place();
  await until(async () => Math.abs((await place()) - from) > 1);
  await page.keyboard.up('KeyS');
  await until(async () => {
    const end = await place();
    await rest(1000);
    return Math.abs((await place()) - end) < 0.005;
  });
  witness.close();
});

/** The colours that keys 2, 3 and 1 leave on the wall; the can of key 1 is in the hand at first. */
async function sprayed(witness: TestClient): Promise<string[]> {
  const colours: string[] = [];
  await page.waitForSelector('#graffitiHud', { visible: true });
  for (const key of ['Digit2', 'Digit3', 'Digit1'] as const) {
    await page.keyboard.press(key);
    colours.push(await sprayedColour(page, witness));
  }
  return colours;
}
