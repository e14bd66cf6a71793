import { afterAll, beforeAll, expect, test } from 'vitest';
import { encodeStrokeStandalone } from '../app/game/paint/StrokeCodec';
import { SAMPLE_WALL, sampleStrokes } from '../app/game/paint/sampleWall';
import { drawWall } from '../devserver/wallPictures';
import { type ModulePage, openModulePage } from '../tools/modulePage';

let modules: ModulePage;
beforeAll(async () => {
  modules = await openModulePage(800, 600);
});
afterAll(() => modules?.close());

function inPage<Result>(call: string): Promise<Result> {
  const url = modules.sourceUrl('tests/paintPage.ts');
  return modules.page.evaluate(
    `import(${JSON.stringify(url)}).then((page) => page.${call})`,
  ) as Promise<Result>;
}

const TILE = 16;

/** Per tile of 16 × 16 pixels the average difference of what is seen, in steps of 0 to 255; the largest first. */
function tileDifferences(a: Uint8Array, b: Uint8Array, width: number): number[] {
  const sums = new Map<number, number>();
  for (let p = 0; p < a.length; p += 4) {
    let most = Math.abs(a[p + 3] - b[p + 3]);
    // The colour of a faint pixel counts as little as it is seen.
    for (let channel = p; channel < p + 3; channel++) {
      most = Math.max(most, Math.abs(a[channel] * a[p + 3] - b[channel] * b[p + 3]) / 255);
    }
    const x = (p / 4) % width;
    const y = Math.floor(p / 4 / width);
    const tile = Math.floor(y / TILE) * width + Math.floor(x / TILE);
    sums.set(tile, (sums.get(tile) ?? 0) + most / TILE ** 2);
  }
  return [...sums.values()].sort((one, other) => other - one);
}

async function serverPixels(count: number) {
  const canvas = await drawWall(SAMPLE_WALL, sampleStrokes(count).map(encodeStrokeStandalone));
  const { data, width } = canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height);
  return { pixels: new Uint8Array(data.buffer), width };
}

test('browser and server draw the same wall', async () => {
  const browser = Buffer.from(await inPage<string>('samplePixels(150)'), 'base64');
  const { pixels, width } = await serverPixels(150);
  expect(browser.length).toBe(pixels.length);
  // Smoothed edges may differ a little from one version of a drawing library to the next, but not a whole tile.
  expect(tileDifferences(browser, pixels, width)[0]).toBeLessThan(3);
  // A single stroke that is missing shows.
  const without = await serverPixels(149);
  expect(tileDifferences(browser, without.pixels, width)[0]).toBeGreaterThan(10);
});

test('changes copied into a texture look like a complete upload', async () => {
  type Result = { difference: number; wholeUploads: number };
  const { difference, wholeUploads } = await inPage<Result>('partsAgainstWhole()');
  // Of 30 strokes, only the first and some large ones.
  expect(wholeUploads).toBeLessThan(5);
  expect(difference).toBeLessThanOrEqual(1);
});

test('a wall that was painted over out of sight is whole from near and far', async () => {
  expect(await inPage('afterHiding()')).toBeLessThanOrEqual(1);
});

test('a wall that rested out of sight comes back as it was', async () => {
  expect(await inPage('afterRest()')).toEqual({ difference: 0, packed: true });
});

test('a packed wall comes back after the graphics card was lost', async () => {
  expect(await inPage('afterLostContext()')).toBe(0);
});
