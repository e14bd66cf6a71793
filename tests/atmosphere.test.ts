import { afterAll, beforeAll, expect, test } from 'vitest';
import { HIDE } from '../app/game/sim/bounds';
import { type ModulePage, openModulePage } from '../tools/modulePage';

let modules: ModulePage;
beforeAll(async () => {
  modules = await openModulePage(400, 300);
});
afterAll(() => modules?.close());

function inPage<Result>(call: string): Promise<Result> {
  const url = modules.sourceUrl('tests/atmospherePage.ts');
  return modules.page.evaluate(
    `import(${JSON.stringify(url)}).then((page) => page.${call})`,
  ) as Promise<Result>;
}

const lit = (...values: unknown[]) => inPage<number[]>(`litWindows(${values.join()})`);

const snowOn = (x: number, z: number) => inPage<{ before: number[]; after: number[] }>(`snowOn(${x}, ${z})`);

test('snow lies on what faces up, as much as the material takes, and not under roofs', async () => {
  const { before, after } = await snowOn(0, 0);
  expect(Math.max(...before)).toBeLessThan(60);
  const [flat, road, marking, slope, steep, room, clear] = after;
  expect(Math.min(flat, slope)).toBeGreaterThan(220);
  expect(road).toBeGreaterThan(before[1] + 50);
  expect(road).toBeLessThan(flat - 40);
  expect([marking, steep, room, clear]).toEqual([before[2], before[4], before[5], before[6]]);
});

test('no snow lies in the hideout, which has no roof of its own', async () => {
  const { before, after } = await snowOn(HIDE.x0 + 1, HIDE.z1 - 1);
  expect(after).toEqual(before);
});

test('a stairwell is lit for everybody in the same minute', async () => {
  const minute = 29_000_003 * 60_000 + 30_000;
  const seen = await lit(true, 1, 22, minute, 1000);
  expect(seen.length).toBeGreaterThan(5);
  expect(seen.length).toBeLessThan(60);
  expect(await lit(true, 1, 22, minute + 20_000, 987_654)).toEqual(seen);
  expect(await lit(true, 1, 22, minute + 60_000, 1000)).not.toEqual(seen);
});

test('people come home, go to bed and get up', async () => {
  const at = async (hour: number, night = 1) => (await lit(false, night, hour, 0, 0)).length;
  expect(await at(12, 0)).toBe(0);
  const [evening, midnight, late, early] = [await at(20), await at(0), await at(4), await at(6)];
  expect(evening).toBeGreaterThan(100);
  expect(midnight).toBeLessThan(evening / 2);
  expect(late).toBeLessThan(midnight);
  expect(early).toBeGreaterThan(late);
});

test('fog is as thick at the side of the picture as ahead, and leaves the sides clear from above', async () => {
  const [ahead, aside] = await inPage<number[]>('fogAround(false)');
  expect(ahead).toBeGreaterThan(100);
  expect(ahead).toBeLessThan(220);
  expect(Math.abs(aside - ahead)).toBeLessThan(5);
  expect((await inPage<number[]>('fogAround(true)'))[1]).toBeLessThan(ahead / 2);
});

test('what vanishes in the fog takes the colour of the sky behind it', async () => {
  for (const [phase, weather] of [
    [0.5, 'clear'],
    [0.26, 'clear'],
    [0.5, 'storm'],
  ] as const)
    expect(await inPage<number>(`wallInFog(${phase}, '${weather}')`), `${phase} ${weather}`).toBeLessThan(16);
});
