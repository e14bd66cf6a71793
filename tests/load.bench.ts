import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { build } from 'vite';
import { createCity } from '../devserver/city';
import { login, openStage } from './harness';

type Report = (name: string, value: number, unit: string) => void;

/** The sprint leads down the long street through the dense quarter. */
const START = { x: 0, z: -150 };
const WAY = 300;
const SPEED = 6.8;

declare global {
  /** Main-thread milliseconds of every frame. */
  var frameTimes: number[];
}

/**
 * The whole game in the local server's city: how long the loading screen stays, and the main thread's work in the
 * frames of a sprint. Draw calls are dropped: without a graphics card they block the main thread.
 */
export default async function (report: Report): Promise<void> {
  const outDir = await mkdtemp(join(tmpdir(), 'muralyx-'));
  await build({ logLevel: 'error', build: { outDir, emptyOutDir: true } });
  const plan = createCity();
  const objects = plan.objects.filter(({ k }) => !String(k).startsWith('spawn_'));
  objects.push({ id: 1e6, k: 'spawn_pt', ...START, s: 1e-6 });
  // Nothing stands in the way.
  const stage = await openStage({ city: { ...plan, objects, colliders: {} } }, outDir);
  try {
    const page = await stage.open();
    await page.evaluate(watchFrames);
    const start = performance.now();
    await login(page, 'runner');
    await page.waitForSelector('#login', { hidden: true });
    await page.waitForSelector('#loading', { hidden: true, timeout: 120_000 });
    report('load: login to the end of the screen', performance.now() - start, 'ms');

    await takeFrames(page);
    await page.keyboard.down('ShiftLeft');
    await page.keyboard.down('KeyW');
    await new Promise((done) => setTimeout(done, (WAY / SPEED) * 1000));
    const frames = await takeFrames(page);
    const { drawCalls, objects: loaded } = await page.evaluate(() => window.zqPerf());
    report('load: sprint, median frame', frames[Math.floor(frames.length / 2)], 'ms');
    report('load: sprint, 1 of 100 frames is longer than', frames[Math.floor(frames.length / 100)], 'ms');
    report('load: sprint, longest frame', frames[0], 'ms');
    report('load: sprint, frames over 50 ms', frames.filter((ms) => ms > 50).length, `of ${frames.length}`);
    report('load: draw calls at the end', drawCalls, '');
    report('load: objects around the end', loaded, '');
  } finally {
    await stage.close();
    await rm(outDir, { recursive: true });
  }
}

/** Runs in the page, before the game draws its first frame. */
function watchFrames(): void {
  const gl = document.querySelector<HTMLCanvasElement>('#view')!.getContext('webgl2')!;
  for (const owner of [WebGL2RenderingContext.prototype, gl.getExtension('WEBGL_multi_draw')]) {
    const calls = owner as unknown as Record<string, () => void>;
    for (const name in calls) if (/^(multiD|d)raw(Arrays|Elements)/.test(name)) calls[name] = () => {};
  }
  globalThis.frameTimes = [];
  const { requestAnimationFrame } = globalThis;
  globalThis.requestAnimationFrame = (draw) =>
    requestAnimationFrame((now) => {
      const start = performance.now();
      draw(now);
      frameTimes.push(performance.now() - start);
    });
}

/** Longest first; starts a new list. */
async function takeFrames(page: Page): Promise<number[]> {
  const frames = await page.evaluate(() => frameTimes.splice(0));
  return frames.sort((a, b) => b - a);
}
