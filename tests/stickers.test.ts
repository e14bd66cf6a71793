import { createHash } from 'node:crypto';
import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { connectClient } from '../devserver/testClient';
import { enter, openStage, openWindow, type Stage, square } from './harness';

const city = square({ k: 'sticker_pc', x: 0, z: 1.5 });

let stage: Stage;
let page: Page;
beforeAll(async () => {
  stage = await openStage({ city });
  page = await stage.play('ana', { width: 1200, height: 400 });
});
afterAll(() => stage.close());

const studio = '#zqsticker:not([hidden])';
const button = async (text: string) =>
  (await page.waitForSelector(`${studio} ::-p-xpath(.//button[. = "${text}"])`))!;
/** A picture of the sheet, as a short text. */
async function pixels(): Promise<string> {
  const url = await page.$eval(`${studio} canvas`, (canvas) => (canvas as HTMLCanvasElement).toDataURL());
  return createHash('sha1').update(url).digest('hex');
}

/** A pen goes over the sheet, from and to shares of its edge. */
async function stroke(...places: [number, number][]) {
  const box = (await (await page.$(`${studio} canvas`))!.boundingBox())!;
  const browser = await page.createCDPSession();
  const pen = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', [u, v]: [number, number]) =>
    browser.send('Input.dispatchMouseEvent', {
      ...{ type, x: box.x + u * box.width, y: box.y + v * box.height },
      ...{ button: 'left', buttons: type === 'mouseReleased' ? 0 : 1, clickCount: 1, pointerType: 'pen' },
    });
  await pen('mousePressed', places[0]);
  for (const place of places.slice(1)) await pen('mouseMoved', place);
  await pen('mouseReleased', places.at(-1)!);
}

async function enterStudio() {
  await page.waitForSelector('#reachlabel ::-p-text(Design)');
  await openWindow(page, 'KeyF', studio);
}

test('what a pen draws is saved once, however often one clicks, and comes back pixel by pixel', async () => {
  await enterStudio();
  const empty = await pixels();
  await stroke([0.2, 0.7], [0.4, 0.2], [0.6, 0.7]);
  await (await button('Fat')).click();
  await stroke([0.3, 0.5], [0.7, 0.5]);
  const drawn = await pixels();
  await page.keyboard.down('Control');
  for (const key of ['KeyZ', 'KeyZ'] as const) await page.keyboard.press(key);
  expect(await pixels()).toBe(empty);
  for (const key of ['KeyY', 'KeyY'] as const) await page.keyboard.press(key);
  await page.keyboard.up('Control');
  expect(await pixels()).toBe(drawn);

  await page.type('[aria-label="Design name"]', 'Tag');
  await (await button('Save')).click({ count: 2 });
  const saved = await page.waitForSelector(`${studio} li`);
  expect(await saved!.evaluate((entry) => entry.textContent)).toContain('Tag25 cm · 2 strokes');
  await (await button('New design')).click();
  expect(await pixels()).toBe(empty);
  await (await button('Open')).click();
  // Long designs are drawn over several frames.
  await expect.poll(pixels).toBe(drawn);
  expect((await page.$$(`${studio} li`)).length).toBe(1);
});

test('what is being drawn outlives a lost connection, for who has drawn it', async () => {
  async function loseConnection(name: string) {
    // The page that goes shows its login once more.
    const begun = page.waitForNavigation();
    const elsewhere = await connectClient(stage.url, name);
    await begun;
    elsewhere.close();
  }
  const saved = await pixels();
  await stroke([0.2, 0.2], [0.8, 0.2]);
  const drawn = await pixels();
  await loseConnection('ana');
  await enter(page, 'ben');
  await enterStudio();
  expect(await page.$eval('[aria-label="Design name"]', (field) => (field as HTMLInputElement).value)).toBe(
    '',
  );
  await loseConnection('ben');
  await enter(page, 'ana');
  await enterStudio();
  await expect.poll(pixels).toBe(drawn);
  await (await page.$(`${studio} [title=Undo]`))!.click();
  await expect.poll(pixels).toBe(saved);
  await stroke([0.2, 0.8], [0.8, 0.8]);
  await (await button('Save')).click();
  await page.waitForSelector(`${studio} li ::-p-text(3 strokes)`);
  expect((await page.$$(`${studio} li`)).length).toBe(1);
});
