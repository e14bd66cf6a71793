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

/**
 * The whole game in the local server's city: how long the loading screen stays, and the main thread's work in the
 * frames of a sprint. Draw calls are dropped: without a graphics card they block the main thread. Work is processor
 * time: on a busy machine a frame also waits for other programs.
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
    await page.evaluate(skipDrawing);
    const start = performance.now();
    await login(page, 'runner');
    await page.waitForSelector('#login', { hidden: true });
    await page.waitForSelector('#loading', { hidden: true, timeout: 120_000 });
    report('load: login to the end of the screen', performance.now() - start, 'ms');

    await page.keyboard.down('ShiftLeft');
    await page.keyboard.down('KeyW');
    const frames = await frameWork(page, (WAY / SPEED) * 1000);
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
function skipDrawing(): void {
  const gl = document.querySelector<HTMLCanvasElement>('#view')!.getContext('webgl2')!;
  for (const owner of [WebGL2RenderingContext.prototype, gl.getExtension('WEBGL_multi_draw')]) {
    const calls = owner as unknown as Record<string, () => void>;
    for (const name in calls) if (/^(multiD|d)raw(Arrays|Elements)/.test(name)) calls[name] = () => {};
  }
}

/** Milliseconds of work of the main thread in each frame of the next `duration` ms, longest first. */
async function frameWork(page: Page, duration: number): Promise<number[]> {
  await page.tracing.start({ categories: ['devtools.timeline'] });
  await new Promise((done) => setTimeout(done, duration));
  const trace = JSON.parse(new TextDecoder().decode(await page.tracing.stop()));
  const events = trace.traceEvents as { name: string; tdur?: number }[];
  return events
    .filter(({ name, tdur }) => name === 'FireAnimationFrame' && tdur !== undefined)
    .map(({ tdur }) => Number(tdur) / 1000)
    .sort((a, b) => b - a);
}
