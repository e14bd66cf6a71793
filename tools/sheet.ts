/**
 * Runs a module in a real page and takes a picture of what it draws:
 *   npx tsx tools/sheet.ts <module.ts> <out.png> [width height] [argument]
 * The module's default export is `async (argument: string) => void`; it draws into document.body.
 */
import { resolve } from 'node:path';
import { createServer } from 'vite';
import { openBrowser } from './browser';

const [module, out, width = '1600', height = '1000', argument = ''] = process.argv.slice(2);
if (!module || !out)
  throw new Error('Usage: npx tsx tools/sheet.ts <module.ts> <out.png> [width height] [argument]');

const root = resolve(import.meta.dirname, '..');
const source = `/@fs/${resolve(module)}`;
const server = await createServer({
  root,
  configFile: false,
  logLevel: 'error',
  publicDir: resolve(root, 'app/game/public'),
  cacheDir: `node_modules/.vite-sheet-${process.pid}`,
  server: { port: 0, host: '127.0.0.1', hmr: false, watch: null, fs: { strict: false } },
  optimizeDeps: {
    include: ['three', 'preact', 'preact/hooks', 'preact/jsx-runtime', 'preact/jsx-dev-runtime'],
    noDiscovery: true,
  },
  plugins: [
    {
      name: 'sheet-page',
      configureServer(vite) {
        vite.middlewares.use('/sheet', (_request, response) => {
          response.setHeader('content-type', 'text/html');
          response.end('<!doctype html><meta charset="utf-8"><body style="margin:0"></body>');
        });
      },
    },
  ],
});
await server.listen();
const address = server.resolvedUrls?.local[0];
const browser = await openBrowser({ defaultViewport: { width: Number(width), height: Number(height) } });
try {
  const page = await browser.newPage();
  page.on('console', (line) => console.log(line.text()));
  page.on('pageerror', (error) => console.error(error));
  await page.goto(`${address}sheet`);
  await page.evaluate(
    async (url, text) => {
      const loaded = await import(url);
      await loaded.default(text);
    },
    source,
    argument,
  );
  await page.screenshot({ path: out as `${string}.png`, fullPage: true });
  console.log(`written ${out}`);
} finally {
  await browser.close();
  await server.close();
  const { rm } = await import('node:fs/promises');
  await rm(resolve(root, `node_modules/.vite-sheet-${process.pid}`), { recursive: true, force: true });
}
