/*
 * Starts a Vite server on a free local port and opens its blank page in a browser, so that a
 * caller can run source modules there. Callers import through sourceUrl and must end with close(),
 * or browser, server and cache folder stay behind.
 */
import { rm } from 'node:fs/promises';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Page } from 'puppeteer-core';
import { createServer } from 'vite';
import { openBrowser } from './browser';
import { ROOT } from './steps';

export interface ModulePage {
  page: Page;
  /** The address under which the page imports a source file. */
  sourceUrl(file: string): string;
  close(): Promise<void>;
}

/** An empty page in a real browser that can import the project's sources as they are. */
export async function openModulePage(width: number, height: number): Promise<ModulePage> {
  // One folder for each process: runs at the same time don't write into each other's cache.
  const cacheDir = resolve(ROOT, `node_modules/.vite-page-${process.pid}`);
  const server = await createServer({
    root: ROOT,
    configFile: false,
    logLevel: 'error',
    publicDir: resolve(ROOT, 'app/game/public'),
    cacheDir,
    server: { port: 0, host: '127.0.0.1', hmr: false, watch: null, fs: { strict: false } },
    optimizeDeps: {
      include: ['three', 'preact', 'preact/hooks', 'preact/jsx-runtime', 'preact/jsx-dev-runtime'],
      noDiscovery: true,
    },
    plugins: [
      {
        name: 'empty-page',
        configureServer(vite) {
          // No script is on the page; the empty icon saves the browser a request for one.
          vite.middlewares.use('/empty', (_request, response) => {
            response.setHeader('content-type', 'text/html');
            response.end(
              '<!doctype html><meta charset="utf-8"><link rel="icon" href="data:,"><body style="margin:0">',
            );
          });
        },
      },
    ],
  });
  await server.listen();
  const browser = await openBrowser({ defaultViewport: { width, height } });
  const page = await browser.newPage();
  page.on('console', (line) => console.log(line.text()));
  page.on('pageerror', (error) => console.error(error));
  await page.goto(`${server.resolvedUrls?.local[0]}empty`);
  return {
    page,
    sourceUrl: (file) => `/@fs${pathToFileURL(file).pathname}`,
    async close() {
      // The browser goes first, while its server still answers; the cache goes last, when the
      // server no longer uses it.
      await browser.close();
      await server.close();
      await rm(cacheDir, { recursive: true, force: true });
    },
  };
}
