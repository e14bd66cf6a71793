import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { connectClient } from '../devserver/testClient';
import { cellsOf, drag, until } from './cells';
import { closeWindow, openStage, openWindow, type Stage, square } from './harness';

/** The own shelf at the start, then a banker, then the pizzeria and doors that wait for pizza. */
const city = square(
  { k: 'bank_vault', x: 1, z: 0 },
  { k: 'npc_banker', x: 3, z: 4 },
  { k: 'pizzeria', x: -3, z: 8 },
  ...[1, 1.2, 1.4, 1.6, 1.8].map((x) => ({ k: 'pizza_drop', x, z: 7 })),
);

let stage: Stage;
let page: Page;
beforeAll(async () => {
  stage = await openStage({ city });
  page = await stage.play('ana', { width: 640, height: 360 });
});
afterAll(() => stage.close());

const textOf = (selector: string) =>
  page.$eval(selector, ({ textContent }) => (textContent ?? '').replace(/\s+/g, ' '));
const press = (window: string, text: string) => page.locator(`${window} button ::-p-text(${text})`).click();

const open = (window: string) => openWindow(page, 'KeyF', window);
const close = (window: string) => closeWindow(page, 'Escape', window);

/** Walks ahead; the minimap tells how far. */
async function walkTo(z: number) {
  await page.keyboard.down('KeyW');
  await until(async () => Number((await textOf('#mmHud canvas ~ span:nth-of-type(2)')).split('Z')[1]) >= z);
  await page.keyboard.up('KeyW');
}

test('stacks go from the shelf to the backpack and back, by hand and by double click; a room is bought once', async () => {
  const shelf = cellsOf(page, '#zqstash [data-side="shelf"] [data-cells]');
  const backpack = cellsOf(page, '#zqstash [data-side="backpack"] [data-cells]');
  await until(async () => (await textOf('#reachlabel')).includes('Open'));
  await open('#zqstash');
  await until(async () => (await shelf.stackAt(0, 0)) !== undefined);
  const can = await shelf.stackAt(0, 0);

  await drag(page, await shelf.cell(0, 0), await backpack.cell(7, 5));
  await until(async () => (await backpack.stackAt(7, 5)) !== undefined);
  await until(async () => (await shelf.stackAt(0, 0)) === undefined);
  await drag(page, await backpack.cell(7, 5), await shelf.cell(5, 9));
  await until(async () => (await shelf.stackAt(5, 10)) !== undefined);
  expect(await shelf.stackAt(5, 9)).not.toBe(can);
  await page.mouse.click(...(await shelf.cell(5, 9)), { count: 2 });
  await until(async () => (await shelf.stackAt(5, 9)) === undefined);

  // While a room is being bought, the answer to something else doesn't sell the next one.
  await page.evaluate(`{
    const { send } = WebSocket.prototype;
    globalThis.bought = 0;
    WebSocket.prototype.send = function (data) {
      if (String(data).includes('buytab')) bought++;
      else send.call(this, data);
    };
  }`);
  await press('#zqstash', '2,500');
  await page.mouse.click(...(await shelf.cell(0, 0)), { count: 2 });
  await until(async () => (await shelf.stackAt(0, 0)) === undefined);
  await press('#zqstash', '2,500');
  expect(await page.evaluate('bought')).toBe(1);
  await close('#zqstash');
});

test('who walks away from the shelf has closed it', async () => {
  await open('#zqstash');
  await page.keyboard.down('KeyW');
  await page.waitForSelector('#zqstash', { hidden: true });
  await page.keyboard.up('KeyW');
});

test('without the HUD one still reads what F does, and in a window why something was refused', async () => {
  const mayBeSeen = () =>
    page.$$eval('#reachlabel, #toast, #mmHud', (signs) =>
      signs
        .filter((sign) => getComputedStyle(sign).visibility === 'visible')
        .map(({ id }) => id)
        .sort(),
    );
  await page.evaluate(() => document.body.classList.add('hidehud'));
  expect(await mayBeSeen()).toEqual(['reachlabel']);
  await open('#zqbank');
  expect(await mayBeSeen()).toEqual(['reachlabel', 'toast']);
  await close('#zqbank');
  await page.evaluate(() => document.body.classList.remove('hidehud'));
});

test('the banker takes what there is, once, and has time again as soon as money has moved', async () => {
  await open('#zqbank');
  await page.keyboard.type('4a8e0');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  await until(async () => (await textOf('#zqbank')).includes('balance$2,980'));
  await until(async () => {
    await page.keyboard.press('Enter');
    return (await textOf('#zqbank [role=status]')) === 'You do not have that much cash';
  });
  // While the window was open more came in than now goes out.
  const ben = await connectClient(stage.url, 'ben');
  ben.send({ t: 'bank', a: 'send', to: 'ana', amount: 500, note: '' });
  await ben.next('bank', ({ a }) => a === 'ok');
  ben.close();
  await press('#zqbank', 'Withdraw');
  await until(async () => (await textOf('#zqbank')).includes('balance$3,000'));
  expect(await page.$('#zqbank[data-busy]')).toBeNull();
  await close('#zqbank');
});

test('Tab goes round in a window and never out of the page, which would lose the keys', async () => {
  await open('#zqbank');
  const reached = new Set<string>();
  for (let i = 0; i < 12; i++) {
    await page.keyboard.press('Tab');
    reached.add(
      await page.evaluate(() => document.activeElement?.textContent || document.activeElement!.tagName),
    );
  }
  expect(reached).toContain('Close (Esc)');
  expect(reached).not.toContain('BODY');
  expect(await page.evaluate(() => document.hasFocus())).toBe(true);
  await close('#zqbank');
});

test('a pizza is taken, shown on the way, and delivered at its door', async () => {
  await walkTo(7);
  await open('#zqpizza');
  await press('#zqpizza', 'Take order');
  await page.waitForSelector('#zqpizza', { hidden: true });
  await until(async () => /^Pizza \d m · [01]:\d\d · \$16$/.test(await textOf('#pizzaHud')));
  await until(async () => (await textOf('#reachlabel')).includes('Deliver'));
  await page.keyboard.press('KeyF');
  await until(async () => (await textOf('#toast')).startsWith('Delivered: $16'));
  expect(await page.$('#pizzaHud:not([hidden])')).toBeNull();
});
