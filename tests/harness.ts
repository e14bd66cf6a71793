import { createCanvas, loadImage } from '@napi-rs/canvas';
import type { Browser, KeyInput, Page, ScreenshotClip } from 'puppeteer-core';
import { type PreviewServer, preview } from 'vite';
import { decodePaintBatch } from '../app/game/paint/paintProtocol';
import { decodeStrokeStandalone } from '../app/game/paint/StrokeCodec';
import type { PlacedObject } from '../app/game/sim/types';
import type { City } from '../devserver/city/types';
import { createDevServer } from '../devserver/server';
import type { TestClient } from '../devserver/testClient';
import { openBrowser } from '../tools/browser';

type ServerOptions = Parameters<typeof createDevServer>[0];

/** An open square with these things on it, numbered from 2 on; players start at 0, 0 and look along z. */
export function square(...things: Omit<PlacedObject, 'id'>[]): City {
  const start = { k: 'spawn_pt', x: 0, z: 0, s: 1e-6 };
  const objects = [start, ...things].map((thing, i) => ({ ...thing, id: i + 1 }));
  return { objects, terrain: [], colliders: {} };
}

export interface PageOptions {
  width?: number;
  height?: number;
  /** Draws as often as the browser can, which leaves other pages no time. */
  eagerFrames?: boolean;
}

/** A view for tests that draw much: without a GPU every pixel takes its time. */
export const SMALL = { width: 480, height: 270 };

/** The built game page, a server of its own and browsers to play it with. */
export interface Stage {
  /** The game server's WebSocket address. */
  url: string;
  /** Opens the game page in a browser of its own: a page in the background would stand still. */
  open(options?: PageOptions): Promise<Page>;
  /** Opens the page and logs in; answers once the loading screen is gone. */
  play(name: string, options?: { width?: number; height?: number }): Promise<Page>;
  close(): Promise<void>;
}

/** `outDir` is where the game page was built. */
export async function openStage(options: ServerOptions = {}, outDir?: string): Promise<Stage> {
  const server = await createDevServer({ port: 0, ...options });
  const pages: PreviewServer = await preview({
    logLevel: 'error',
    preview: { port: 0, host: '127.0.0.1' },
    build: { outDir },
  });
  const address = pages.resolvedUrls?.local[0];
  const browsers: Browser[] = [];

  async function open({ width = 1280, height = 720, eagerFrames }: PageOptions = {}): Promise<Page> {
    const browser = await openBrowser({ defaultViewport: { width, height } });
    browsers.push(browser);
    const [page] = await browser.pages();
    page.setDefaultTimeout(60_000);
    page.on('pageerror', (error) => console.error(error));
    page.on('console', (line) => {
      if (line.type() === 'error' || line.type() === 'warn') console.log(line.text());
    });
    if (!eagerFrames) await page.evaluateOnNewDocument(DRAW_SELDOM);
    // A page without the focus is never given the mouse.
    await page.bringToFront();
    await page.goto(`${address}?server=${encodeURIComponent(server.url)}&v=0.0.0`);
    return page;
  }

  async function play(name: string, size = {}): Promise<Page> {
    const page = await open(size);
    await enter(page, name);
    return page;
  }

  return {
    url: server.url,
    open,
    play,
    async close() {
      await Promise.all(browsers.map((browser) => browser.close()));
      await pages.close();
      await server.close();
    },
  };
}

/**
 * Runs in the page before the game. Without a graphics card a page would draw as often as it can and leave the others
 * no time: here a frame waits until the last one is 60 ms old, and as long again as the browser has taken over it. As
 * ever, all that was asked for by then is called in the same frame, in order.
 */
const DRAW_SELDOM = `{
  const next = requestAnimationFrame.bind(window);
  const callbacks = new Map();
  let id = 0;
  let last = 0;
  let isWaiting = false;
  const run = (now) => {
    last = now;
    isWaiting = false;
    for (const [key, callback] of [...callbacks]) {
      if (!callbacks.delete(key)) continue;
      try {
        callback(now);
      } catch (error) {
        reportError(error);
      }
    }
  };
  window.requestAnimationFrame = (callback) => {
    callbacks.set(++id, callback);
    if (!isWaiting) {
      isWaiting = true;
      const asked = performance.now();
      next((now) => setTimeout(next, Math.max(60 - (now - last), now - asked), run));
    }
    return id;
  };
  window.cancelAnimationFrame = (key) => callbacks.delete(key);
}`;

export async function login(page: Page, name: string, pass = 'test'): Promise<void> {
  await page.type('[name=name]', name);
  await page.type('[name=pass]', pass);
  await page.keyboard.press('Enter');
}

/** Logs in; answers once the loading screen is gone and the game, or a question that it begins with, has the mouse. */
export async function enter(page: Page, name: string): Promise<void> {
  await login(page, name);
  for (const screen of ['#login', '#loading']) {
    await page.waitForSelector(screen, { hidden: true, timeout: 60_000 });
  }
  await page.waitForFunction(() => document.pointerLockElement || document.querySelector('[role=dialog]'));
}

/** Presses the key of a window and waits until it has the mouse: a click before that would go to the city. */
export async function openWindow(page: Page, key: KeyInput, selector: string): Promise<void> {
  await page.keyboard.press(key);
  await page.waitForSelector(selector, { visible: true });
  await page.waitForFunction(() => !document.pointerLockElement);
}

/** Presses the key that closes the last open window and waits until the game has the mouse again. */
export async function closeWindow(page: Page, key: KeyInput, selector: string): Promise<void> {
  await page.keyboard.press(key);
  await page.waitForSelector(selector, { hidden: true });
  await page.waitForFunction(() => document.pointerLockElement);
}

/** Windows and city follow a click or a key with one of the next two frames. */
export const nextFrames = (page: Page) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))));

/** For pictures of a part: otherwise the page is resized for them, and its canvas is empty until the next frame. */
export const AS_IT_IS = { captureBeyondViewport: false };

/** What is seen in a part of the page: red, green, blue and opacity of each pixel, row by row. */
export async function pixelsOf(page: Page, clip: ScreenshotClip): Promise<Uint8ClampedArray> {
  const { width, height } = clip;
  const context = createCanvas(width, height).getContext('2d');
  context.drawImage(await loadImage(Buffer.from(await page.screenshot({ clip, ...AS_IT_IS }))), 0, 0);
  return context.getImageData(0, 0, width, height).data;
}

/** The colour that the gear in the hand leaves on the wall in view, as a witness sees it. */
export async function sprayedColour(page: Page, witness: TestClient): Promise<string> {
  witness.frames.length = 0;
  const { width, height } = page.viewport()!;
  await page.mouse.move(width / 2, height / 4);
  await page.mouse.down();
  await nextFrames(page);
  await page.mouse.up();
  const deadline = Date.now() + 15_000;
  while (witness.frames.length === 0 && Date.now() < deadline) await witness.soon();
  if (witness.frames.length === 0) throw new Error('Nobody saw any paint');
  const [bytes] = decodePaintBatch(witness.frames[0])?.strokes ?? [];
  const { r, g, b } = decodeStrokeStandalone(bytes);
  return [r, g, b].map((part) => part.toString(16).padStart(2, '0')).join('');
}
