import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { build } from 'vite';
import { createCity } from '../devserver/city';
import { openStage } from './harness';

type Report = (name: string, value: number, unit: string) => void;

/** The sprint leads down the long street through the dense quarter. */
const START = { x: 0, z: -150 };
const WAY = 300;
const SPEED = 6.8;

/** A player looks at the login screen before he types, and types this fast, ms. */
const BEFORE_TYPING = 3000;
const KEY = 120;

/**
 * The whole game in the local server's city: how smooth the login is, how long it takes until one plays, and the main
 * thread's work in the frames of a sprint. Draw calls are dropped: without a graphics card they block the main thread.
 * Work is processor time: on a busy machine a frame also waits for other programs.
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
    const page = await stage.open({ eagerFrames: true });
    await page.evaluate(skipDrawing);
    await pause(BEFORE_TYPING);
    const [slowest] = await workOf(page, 'RunTask', async () => {
      await page.type('[name=name]', 'runner', { delay: KEY });
      await page.type('[name=pass]', 'test', { delay: KEY });
    });
    report('load: longest task while typing', slowest, 'ms');

    const start = performance.now();
    await page.keyboard.press('Enter');
    await page.waitForSelector('#login', { hidden: true });
    await page.waitForFunction(screenLifts, { timeout: 120_000 });
    report('load: login to playing', performance.now() - start, 'ms');
    await page.waitForSelector('#loading', { hidden: true });
    report('load: login to the end of the screen', performance.now() - start, 'ms');

    await page.keyboard.down('ShiftLeft');
    await page.keyboard.down('KeyW');
    const frames = await workOf(page, 'FireAnimationFrame', () => pause((WAY / SPEED) * 1000));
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

/** Runs in the page: the loading screen has begun to fade, and the city hears the player. */
function screenLifts(): boolean {
  return getComputedStyle(document.querySelector('#loading')!.firstElementChild!).pointerEvents === 'none';
}

const pause = (ms: number) => new Promise<void>((done) => setTimeout(done, ms));

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Processor time, µs. */
  tdur?: number;
  args: { name?: string };
}

/** Milliseconds of work of the main thread in each event of a name, longest first. */
async function workOf(page: Page, name: string, during: () => Promise<void>): Promise<number[]> {
  await page.tracing.start({ categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline'] });
  await during();
  const trace = JSON.parse(new TextDecoder().decode(await page.tracing.stop()));
  const events: TraceEvent[] = trace.traceEvents;
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  const isMain = (event: TraceEvent) => event.name === 'thread_name' && event.args.name === 'CrRendererMain';
  const main = new Set(events.filter(isMain).map(threadOf));
  return events
    .filter((event) => event.name === name && event.tdur !== undefined && main.has(threadOf(event)))
    .map(({ tdur }) => Number(tdur) / 1000)
    .sort((a, b) => b - a);
}
