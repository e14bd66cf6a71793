import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, launch, type Page } from 'puppeteer-core';
import { build } from 'vite';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { serverAddresses } from '../app/config';
import { createBrowserHost } from '../app/host/browserHost';
import { findBrowser } from '../app/host/findBrowser';
import { type Shell, startShell } from '../app/main';
import { ensureInstalled, readVersion } from '../app/patcher';
import news from '../devserver/news.json';
import { createUpdates } from '../devserver/updates';
import project from '../package.json';
import { buildSettings } from '../tools/buildSettings';
import { pack } from '../tools/pack';
import { keyPair, signArchive } from '../tools/sign';
import { makeZip } from './makeZip';

let folder: string;
let server: Server | undefined;
let shell: Shell | undefined;
let browsers: Browser[];

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'muralyx-launcher-'));
  browsers = [];
});

afterEach(async () => {
  shell?.quit();
  await shell?.ended;
  await Promise.all(browsers.map((browser) => browser.close().catch(() => {})));
  server?.close();
  // Windows keeps a browser's files locked for a moment after its end.
  rmSync(folder, { recursive: true, force: true, maxRetries: 20 });
});

function write(path: string, text: string | Uint8Array) {
  mkdirSync(join(folder, path, '..'), { recursive: true });
  writeFileSync(join(folder, path), text);
}

/** Nothing about what a server sends as news is certain; browsers refuse messages as deep as this one's date. */
const ODD_CARD = {
  title: { toString: 'none' },
  date: JSON.parse('['.repeat(1000) + ']'.repeat(1000)),
  text: 7,
};

/** As many as are shown, some without a label. */
const LINKS = Array.from({ length: 8 }, (_, i) => ({
  label: i % 3 ? 'Rules of the city' : '',
  url: `https://muralyx.example/forum?topic=${'1234567890'.repeat(12)}`,
}));

test('from the launcher through two updates into the game', async () => {
  const { publicKey, privateKey } = keyPair(join(folder, 'update.pem'));
  write('shell/game/version.json', '{"version":"0.1.267"}');
  write('shell/game/index.html', 'old');
  for (const [version, files] of [
    ['0.1.268', { 'index.html': '<script src="game.js"></script>' }],
    ['0.1.269', { 'game.js': 'document.title = "patched"' }],
  ] as const) {
    const archive = makeZip(files);
    write(`patches/${version}.zip`, archive);
    write(`patches/${version}.zip.sig`, signArchive(version, archive, privateKey));
  }
  await build({
    configFile: 'app/launcher/vite.config.ts',
    logLevel: 'warn',
    build: { outDir: join(folder, 'shell/launcher') },
  });
  const updates = createUpdates({ patchFolder: join(folder, 'patches') });
  const listening = createServer((request, response) => {
    if (request.url === '/news.json')
      response.end(JSON.stringify({ news: [ODD_CARD, ...news.news], links: LINKS }));
    else if (!updates(request, response)) response.writeHead(404).end();
  });
  server = listening;
  await new Promise<void>((done) => listening.listen(0, '127.0.0.1', done));
  const address = `127.0.0.1:${(listening.address() as AddressInfo).port}`;

  // As a full disk leaves them.
  write('windows/game/Default/Preferences', '');
  write('windows/game/Default/photos', 'kept');
  let program = findBrowser()!;

  shell = await startShell({
    config: {
      ...serverAddresses(`http://${address}`),
      publicKey,
      discordId: '',
      dataFolder: join(folder, 'data'),
      shellFolder: join(folder, 'shell'),
    },
    host: createBrowserHost({
      program,
      profileFolder: join(folder, 'windows'),
      headless: true,
      async launch(options) {
        const browser = await launch({ ...options, executablePath: program });
        browsers.push(browser);
        return browser;
      },
    }),
    openInSystemBrowser: async () => true,
  });

  const launcher = await onlyPage(browsers[0]);
  await launcher.waitForFunction(
    () => document.querySelector('section button:enabled')?.textContent === 'Play',
  );
  const text = await launcher.evaluate(() => document.body.textContent);
  for (const part of ['Update installed', 'Version 0.1.269', 'Snow over the rail yard', 'Rules']) {
    expect(text).toContain(part);
  }
  const hidden = await launcher.$eval('footer', (footer) => footer.scrollWidth - footer.clientWidth);
  expect(hidden).toBe(0);

  // Node.js knows none of a browser's arguments, and ends.
  program = process.execPath;
  await launcher.locator('section button').click();
  await launcher.waitForFunction(() =>
    document.body.textContent?.includes('The browser that shows it ended'),
  );
  program = findBrowser()!;
  await launcher.locator('section button').click();

  await expect.poll(() => browsers.length, { timeout: 30_000 }).toBe(2);
  const game = await onlyPage(browsers[1]);
  await game.waitForFunction(() => document.title === 'patched', { timeout: 30_000 });
  expect(Object.fromEntries(new URL(game.url()).searchParams)).toEqual({
    server: `ws://${address}`,
    v: '0.1.269',
  });
  await expect.poll(() => browsers[0].connected, { timeout: 30_000 }).toBe(false);
  const [preferences, photos] = ['Preferences', 'photos'].map((name) =>
    readFileSync(join(folder, 'windows/game/Default', name), 'utf8'),
  );
  expect(JSON.parse(preferences).credentials_enable_service).toBe(false);
  expect(photos).toBe('kept');

  // As after a lost connection.
  await game.reload();
  const bridges = await game.evaluate(async () => {
    const page = window as unknown as { credStore: { load(): unknown }; gameApp: { getWindow(): unknown } };
    return [await page.credStore.load(), await page.gameApp.getWindow(), 'launcher' in window];
  });
  expect(bridges).toEqual([null, { mode: 'windowed', width: 1280, height: 720 }, false]);
  await game.evaluate(() => {
    // After the answer to this call.
    setTimeout(() => (window as unknown as { gameApp: { quit(): void } }).gameApp.quit(), 100);
  });
  await shell.ended;
  expect(browsers[1].connected).toBe(false);
});

test('the packed shell runs by itself, and the next build reaches who has the first', async () => {
  const [outFolder, installed] = [join(folder, 'packed'), join(folder, 'data/game')];
  write('page/index.html', 'first');
  const options = { ...(await buildSettings()), gameFolder: join(folder, 'page'), outFolder };
  await pack(options);
  const start = (browser: string) => {
    const env = { PATH: '', MURALYX_DATA: join(folder, 'data'), MURALYX_BROWSER: browser };
    const program = join(outFolder, 'runtime/node');
    return spawnSync(program, [join(outFolder, 'muralyx.mjs')], { cwd: folder, env, encoding: 'utf8' });
  };
  const { status, stderr } = start(join(folder, 'none'));
  expect(stderr).toContain('MURALYX could not open its window');
  expect(status).toBe(1);
  // A Mac finds its browsers wherever PATH points.
  if (process.platform !== 'darwin') expect(start('').stderr).toContain('It needs Google Chrome');
  expect(await readVersion(installed)).toBe(project.version);
  const vault = "import('@napi-rs/keyring').then(({ AsyncEntry }) => new AsyncEntry('MURALYX', 'test'))";
  const loaded = spawnSync(join(outFolder, 'runtime/node'), ['-e', vault], {
    cwd: outFolder,
    encoding: 'utf8',
  });
  expect(loaded.stderr).toBe('');

  write('page/index.html', 'second');
  const version = project.version.replace(/\d+$/, (number) => String(Number(number) + 1));
  await pack({ ...options, version });
  expect(await ensureInstalled(join(outFolder, 'game'), installed)).toBe(version);
  expect(readFileSync(join(installed, 'index.html'), 'utf8')).toBe('second');
});

async function onlyPage(browser: Browser): Promise<Page> {
  const pages = await browser.pages();
  expect(pages).toHaveLength(1);
  return pages[0];
}
