import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, test } from 'vitest';
import { enter, openStage, SMALL, type Stage, square } from './harness';

let stage: Stage;
let page: Page;

beforeAll(async () => {
  stage = await openStage({ city: square() });
  page = await stage.play('ana', SMALL);
});
afterAll(() => stage.close());

test('city and map get as sharp as the display to which the window has moved', async () => {
  const isDrawnAt = (ratio: number) =>
    page.waitForFunction(
      (wanted) =>
        ['#view', '#mmHud canvas'].every((name) => {
          const canvas = document.querySelector<HTMLCanvasElement>(name)!;
          return canvas.width === wanted * canvas.offsetWidth;
        }),
      {},
      ratio,
    );
  for (const ratio of [2, 1]) {
    await page.setViewport({ ...SMALL, deviceScaleFactor: ratio });
    await isDrawnAt(ratio);
  }
});

/** Runs in the page before the game: the browser refuses it 3D, as it does after repeated faults of the card. */
function refuse3d() {
  const { getContext } = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...wanted: [string]) {
    const isRefused = wanted[0] === 'webgl2' && localStorage.getItem('refused');
    return isRefused ? null : getContext.apply(this, wanted);
  } as typeof getContext;
}

test('a picture that is lost for good is told, and the game comes back by itself', async () => {
  await page.evaluateOnNewDocument(refuse3d);
  await page.evaluate(() => {
    localStorage.setItem('refused', 'yes');
    const canvas = document.querySelector<HTMLCanvasElement>('#view')!;
    canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!.loseContext();
  });
  await page.waitForSelector('#noGraphics ::-p-text(graphics driver)', { visible: true });
  await page.evaluate(() => localStorage.removeItem('refused'));
  await page.waitForSelector('#login');
  await enter(page, 'ana');
});
