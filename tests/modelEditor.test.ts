import type { ElementHandle, Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ModelMap } from '../app/game/models/types';
import type { Message } from '../app/game/wire';
import { connectClient, type TestClient } from '../devserver/testClient';
import { AS_IT_IS, enter, nextFrames, openStage, openWindow, type Stage, square } from './harness';

let stage: Stage;
let page: Page;
let second: TestClient;
beforeAll(async () => {
  stage = await openStage({ city: square(), admins: ['ana', 'cem'] });
  page = await stage.play('ana', { width: 1280, height: 720 });
  second = await connectClient(stage.url, 'ben');
});
afterAll(() => stage.close());

async function press(text: string) {
  await page.locator(`button::-p-text(${text})`).click();
  await nextFrames(page);
}
const shows = (text: string) => page.waitForSelector(`#modelEditor h1 ::-p-text(${text})`);

type Models = Message & { models: ModelMap };
/** The object as everybody gets it. */
async function saved(fits: (parts: number, x?: number) => boolean): Promise<void> {
  await second.next<Models>('models', ({ models }) =>
    Object.values(models.prop ?? {}).some(
      ({ name, parts }) => name === 'Bench' && fits(parts.length, parts.at(-1)?.x),
    ),
  );
}

/** Runs in the page: the next message of a type finds the line cut. */
function loseConnection(type: string) {
  const { send } = WebSocket.prototype;
  WebSocket.prototype.send = function cut(data) {
    if (!String(data).includes(`"t":"${type}"`)) return send.call(this, data);
    WebSocket.prototype.send = send;
    this.close();
  };
}

/** Runs in the page: the graphics card fails, and is there again. */
function loseCard(canvas: HTMLCanvasElement): Promise<unknown> {
  const card = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!;
  canvas.addEventListener('webglcontextlost', () => setTimeout(() => card.restoreContext()));
  return new Promise((back) => {
    canvas.addEventListener('webglcontextrestored', back);
    card.loseContext();
  });
}

test('a bench is built, saved for everybody, and its unsaved part outlives a lost connection', async () => {
  await openWindow(page, 'F4', '#modelEditor');
  await press('Objekte');
  await press('+ Neu');
  await (await page.waitForSelector('#modelEditor form input'))!.type('Bench');
  await page.keyboard.press('Enter');
  await shows('Bench');
  await press('NEUES TEIL');
  await press('+ Zylinder');
  await page.locator('#modelEditor [type=number][aria-label=X]').click({ count: 3 });
  await page.keyboard.type('150');
  await page.keyboard.press('Enter');
  await press('Neu anlegen');
  await saved((parts, x) => parts === 2 && x === 1.5);

  await page.waitForSelector('#modelEditor [aria-current=true] ::-p-text(mp_bench)');
  await press('+ Kugel');
  await page.waitForSelector('#modelEditor ::-p-text(Nicht gespeichert)');
  await page.evaluate(loseConnection, 'input');
  await page.waitForSelector('#login:not([hidden])');
  await enter(page, 'ana');
  // The line dies again before the editor has anything to show.
  await page.evaluate(loseConnection, 'md');
  await page.locator('button::-p-text(Weiterarbeiten)').click();
  await page.waitForSelector('#login:not([hidden])');
  // It is nobody else's work.
  await enter(page, 'cem');
  await openWindow(page, 'F4', '#modelEditor');
  await page.reload();
  await enter(page, 'ana');
  await press('Weiterarbeiten');
  await shows('Bench');
  await press('Speichern *');
  await saved((parts) => parts === 3);
  expect(await page.$eval('#modelEditor', ({ textContent }) => textContent)).toContain('Kugel');
});

test('a group goes as far as its field was stepped, and Enter leaves the keys with the field', async () => {
  await press('+ Neu');
  await (await page.waitForSelector('#modelEditor form input'))!.type('Lamp');
  await page.keyboard.press('Enter');
  await shows('Lamp');
  await press('NEUES TEIL');
  await press('+ Zylinder');
  await press('Alle auswählen');
  const [place, way] = (await page.$$(
    '#modelEditor [type=number][aria-label=X]',
  )) as ElementHandle<HTMLInputElement>[];
  await way.focus();
  for (let step = 0; step < 4; step++) await page.keyboard.press('ArrowUp');
  await page.waitForFunction(({ value }) => value === '2', {}, place);
  expect(await way.evaluate(({ value }) => value)).toBe('0');

  await page.keyboard.press('Enter');
  await page.keyboard.press('Backspace');
  expect(await page.$$('#modelEditor [role=option]')).toHaveLength(2);
});

test('the preview comes back by itself after the graphics card has failed', async () => {
  const canvas = (await page.$('#modelEditor canvas'))!;
  const picture = () => canvas.screenshot({ encoding: 'base64', ...AS_IT_IS });
  const before = await picture();
  await canvas.evaluate(loseCard);
  await nextFrames(page);
  expect((await picture()) === before).toBe(true);
});

test('a sticker lies flat on a slope, one for each double click', async () => {
  await press('+ Neu');
  await press('Verwerfen');
  await (await page.waitForSelector('#modelEditor form input'))!.type('Ramp');
  await page.keyboard.press('Enter');
  await shows('Ramp');
  await page.select('#modelEditor [aria-label=Form]', 'wedge');
  await page.locator('#modelEditor [type=number][aria-label=Länge]').click({ count: 3 });
  await page.keyboard.type('800');
  await page.keyboard.press('Enter');
  await press('Oben');
  await press('AUFKLEBER');
  await press('Aufkleber setzen');
  await page.locator('#modelEditor canvas').click({ count: 2 });
  await page.waitForSelector('#modelEditor ::-p-text(Aufkleber gesetzt)');
  await nextFrames(page);
  expect(await page.$$('#modelEditor [role=option]')).toHaveLength(2);
  const angles = await page.$$eval('#modelEditor [type=number][aria-label=X]', (fields) =>
    fields.map((field) => Number((field as HTMLInputElement).value)),
  );
  // 2 m high and 8 m long.
  expect(angles[1]).toBeCloseTo((-Math.atan2(8, 2) * 180) / Math.PI, 1);
});
