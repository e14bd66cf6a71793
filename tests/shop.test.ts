import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { connectClient } from '../devserver/testClient';
import { closeWindow, enter, openStage, openWindow, type Stage, sprayedColour, square } from './harness';

/** A wall in front, a trader at the side, and a step back a large trading station that reaches far. */
const city = square(
  { k: 'wall_brick', x: 0, z: 1.1 },
  { k: 'npc_trader', x: 1, z: 0 },
  { k: 'trade_station', x: 0, z: -1.4, s: 3 },
);

let stage: Stage;
let page: Page;
beforeAll(async () => {
  stage = await openStage({ city });
  page = await stage.play('ana', { width: 640, height: 360 });
});
afterAll(() => stage.close());

const shows = (selector: string, text: string) =>
  page.waitForFunction(
    (place, part) => document.querySelector(place)?.textContent?.includes(part),
    {},
    selector,
    text,
  );
const press = async (selector: string) => (await page.waitForSelector(selector))!.click();
const dollars = async (selector: string) =>
  Number((await page.$eval(selector, (element) => element.textContent ?? '')).replace(/\D/g, ''));

test('a can is found by its colour, bought with Enter, racked and sprayed', async () => {
  const witness = await connectClient(stage.url, 'witness');
  await openWindow(page, 'KeyF', '#zqshop');
  await page.type('#zqshop input', 'ruzev sky blue 400');
  // A list that a second click has closed doesn't keep the next key.
  for (let click = 0; click < 2; click++) await press('#zqshop [aria-label=Sort]');
  await page.waitForFunction(() => !document.querySelector('#zqshop :focus'));
  await press('#zqshop article');
  await press('#zqshop ::-p-text(Add to cart)');
  await page.keyboard.press('Enter');
  await shows('#zqshop [role=status]', '1 item bought for $ 12');
  await closeWindow(page, 'KeyF', '#zqshop');
  await openWindow(page, 'KeyE', '#inventory');
  await page.type('#inventory input', 'sky blue');
  await (await page.waitForSelector('[data-cells] [data-stack]:not([data-faint])'))!.hover();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Digit1');
  await closeWindow(page, 'KeyE', '#inventory');
  expect(await sprayedColour(page, witness)).toBe('7cc4ff');
  witness.close();
});

/** Runs in the page: `then` hears the socket as soon as the next receipt has been sent. */
const whenSold = (then: string) =>
  page.evaluate(`{
    const { send } = WebSocket.prototype;
    WebSocket.prototype.send = function (data) {
      send.call(this, data);
      if (!String(data).includes('sellbatch')) return;
      WebSocket.prototype.send = send;
      (${then})(this);
    };
  }`);

test('everything that may go is sold at once; a payout whose answer is lost happens once', async () => {
  await page.keyboard.down('KeyS');
  await shows('#reachlabel', 'Trade');
  await page.keyboard.up('KeyS');
  await openWindow(page, 'KeyF', '#zqtrade');
  await press('#zqtrade [title^="Put everything"]');
  const total = await dollars('#zqtrade dd:last-child');
  expect(total).toBeGreaterThan(50);
  await whenSold(`(socket) =>
    socket.addEventListener('message', (event) => /"npc".*"ok"/.test(event.data) && event.stopImmediatePropagation(), {
      capture: true,
    })`);
  await page.keyboard.press('Enter');
  await shows('#zqtrade header b', `$${468 + total}`);
  // The next receipt is out, whatever the server has to say.
  await shows('#zqtrade [data-state=rest]', 'The receipt is empty.');

  await closeWindow(page, 'KeyF', '#zqtrade');
  await openWindow(page, 'KeyF', '#zqtrade');
  await press('#zqtrade ::-p-text(Hide items still in use)');
  await press('#zqtrade [title^="Tour Backpack"]');
  const rest = await dollars('#zqtrade dd:last-child');
  await whenSold('(socket) => socket.close()');
  await Promise.all([page.waitForNavigation(), page.keyboard.press('Enter')]);
  await enter(page, 'ana');
  await openWindow(page, 'KeyE', '#inventory');
  await shows('#inventory header', `$ ${468 + total + rest}`);
});
