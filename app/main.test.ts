/*
 * Runs the shell from startShell against a real HTTP server on a local port and windows that
 * record what is done to them. Before a test, a fresh temporary folder gets a shipped game and the
 * launcher opens; afterwards all of it is closed and deleted. A test speaks as a page would: ask
 * goes into the bridge that the shell passed to openWindow, and the answer or the recorded calls
 * are checked. The variables answers, newsText and trouble are read anew at each request or window
 * step, so a test can switch them midway.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createUpdates } from '../devserver/updates';
import { serverAddresses } from './config';
import type { Host, HostWindow, WindowOptions } from './host/host';
import { type Shell, startShell } from './main';

let folder: string;
let server: Server;
let answers: boolean;
let newsText: string | undefined;
let shell: Shell;
let links: string[];
/**
 * By window name; a window opened again under the same name replaces the earlier record.
 */
let windows: Map<string, ReturnType<typeof fakeWindow>>;
/** What the game's window fails at. */
let trouble: 'opening' | 'loading' | undefined;

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'muralyx-shell-'));
  mkdirSync(join(folder, 'shell/game'), { recursive: true });
  writeFileSync(join(folder, 'shell/game/version.json'), '{"version":"0.1.267"}');
  mkdirSync(join(folder, 'data'));
  answers = true;
  newsText = undefined;
  trouble = undefined;
  // The patch folder does not exist, so there is no archive to offer and a successful update
  // reports applied: 0.
  const updates = createUpdates({ patchFolder: join(folder, 'none') });
  server = createServer((request, response) => {
    // News text set by a test wins even while answers is false, because this branch comes first.
    if (newsText && request.url === '/news.json') response.end(newsText);
    else if (!answers || !updates(request, response)) response.writeHead(500).end();
  });
  // Port 0 lets the system pick a free port; the real number can be read only once the server
  // listens.
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  const { port } = server.address() as AddressInfo;

  links = [];
  windows = new Map();
  shell = await startShell({
    config: {
      ...serverAddresses(`http://127.0.0.1:${port}`),
      publicKey: '',
      discordId: '',
      dataFolder: join(folder, 'data'),
      shellFolder: join(folder, 'shell'),
    },
    host: {
      async openWindow(options) {
        // Thrown before the window is recorded, so after this failure the map has no entry for the
        // game.
        if (options.name === 'game' && trouble === 'opening') throw new Error('No room.');
        const window = fakeWindow(options);
        windows.set(options.name, window);
        return window;
      },
    } satisfies Host,
    async openInSystemBrowser(url) {
      links.push(url);
      return !url.includes('unopened');
    },
  });
});

// Quitting is harmless where a test has already ended the shell, since a second quit returns at
// once.
afterEach(() => {
  shell.quit();
  server.close();
  rmSync(folder, { recursive: true, force: true });
});

function fakeWindow(options: WindowOptions) {
  const closing: (() => void)[] = [];
  const lines: ((line: string) => void)[] = [];
  const window = {
    closed: false,
    options,
    loaded: [] as unknown[],
    locked: [] as string[],
    // Takes the same way as a page's request, including the check of which window is asking.
    ask: (request: string, ...args: unknown[]) => options.bridge.answer(request, args),
    say: (line: string) => lines.forEach((listener) => void listener(line)),
    load: async (...args: unknown[]) => {
      if (options.name === 'game' && trouble === 'loading') throw new Error('No room.');
      window.loaded.push(args);
    },
    send: () => {},
    onClosed: (listener: () => void) => void closing.push(listener),
    onConsoleLine: (listener: (line: string) => void) => void lines.push(listener),
    close: async () => {
      window.closed = true;
      // splice empties the list first, so closing a window a second time doesn't call its
      // listeners again.
      for (const listener of closing.splice(0)) listener();
    },
    focus: async () => {},
    state: async () => 'normal' as const,
    setState: async () => {},
    bounds: async () => ({ left: 0, top: 0, width: 0, height: 0 }),
    setBounds: async () => {},
    workArea: async () => ({ left: 0, top: 0, width: 1920, height: 1080 }),
    lockPointer: async (id: string) => void window.locked.push(id),
  };
  // Checks the fake against HostWindow but keeps its own type, so tests can still reach ask, say,
  // loaded and locked.
  return window satisfies HostWindow;
}

test('the game starts only after a successful update, once, and takes the place of the launcher', async () => {
  const launcher = windows.get('launcher')!;
  // No update has succeeded yet, so this request must do nothing.
  await launcher.ask('start-game');
  answers = false;
  expect(await launcher.ask('run-update')).toEqual({ ok: false, error: 'Update server responded with 500' });
  // The failed update leaves the start barred, although a playable game is installed.
  await launcher.ask('start-game');
  expect(windows.has('game')).toBe(false);

  answers = true;
  expect(await launcher.ask('run-update')).toEqual({ ok: true, version: '0.1.267', applied: 0 });
  // Both requests arrive before a window exists; the second must be turned away by the flag that
  // the first sets before it waits for anything.
  await Promise.all([launcher.ask('start-game'), launcher.ask('start-game')]);
  const game = windows.get('game')!;
  const { port } = server.address() as AddressInfo;
  expect(game.loaded).toEqual([
    [join(folder, 'data/game'), 'index.html', { server: `ws://127.0.0.1:${port}`, v: '0.1.267' }],
  ]);
  expect(launcher.closed).toBe(true);

  // The line must match as a whole: with a word after it, it locks nothing, so one lock is
  // recorded and not two.
  game.say('@@muralyx:resume-lock later');
  game.say('@@muralyx:resume-lock');
  expect(game.locked).toEqual(['view']);
  await game.ask('quit-game');
  await shell.ended;
  expect(game.closed).toBe(true);
});

test.each(['opening', 'loading'] as const)(
  'a window that fails while %s says why, and Play works again',
  async (step) => {
    const launcher = windows.get('launcher')!;
    await launcher.ask('run-update');
    trouble = step;
    // Swallows the one error that the shell logs for the expected failure.
    vi.spyOn(console, 'error').mockImplementationOnce(() => {});
    expect(await launcher.ask('start-game')).toBe('The game could not open its window. No room.');
    // Undefined when opening failed, true when loading failed and the shell closed the window
    // again; false would mean a window left behind.
    expect(windows.get('game')?.closed).not.toBe(false);
    expect(launcher.closed).toBe(false);
    trouble = undefined;
    // The earlier update still counts, so Play needs no second one.
    expect(await launcher.ask('start-game')).toBeUndefined();
    expect(windows.get('game')?.loaded).toHaveLength(1);
    expect(launcher.closed).toBe(true);
  },
);

test('each window may ask only for what is its own', async () => {
  const launcher = windows.get('launcher')!;
  writeFileSync(join(folder, 'data/login.dat'), '{"name":"kite"}');
  // Far below the least size; the file must later hold 960 by 540 instead.
  const mode = { mode: 'maximized', width: 1, height: 1 };
  expect(await launcher.ask('cred-load')).toBeNull();
  expect(await launcher.ask('cred-save', 'a', 'b')).toBe(false);
  expect(await launcher.ask('win-get')).toBeNull();
  expect(await launcher.ask('win-set', mode)).toBe(false);
  // Ignored, as this request belongs to the game; the launcher must stay open.
  await launcher.ask('quit-game');
  expect(launcher.closed).toBe(false);

  await launcher.ask('run-update');
  await launcher.ask('start-game');
  const game = windows.get('game')!;
  expect(await game.ask('cred-load')).toEqual({ name: 'kite', pass: '' });
  // No neutral answer is set for this request, so a refusal is plain undefined.
  expect(await game.ask('run-update')).toBeUndefined();
  expect(await game.ask('win-set', mode)).toBe(true);
  expect(JSON.parse(readFileSync(join(folder, 'data/window.json'), 'utf8'))).toEqual({
    mode: 'maximized',
    width: 960,
    height: 540,
  });
});

test('only web addresses open in the browser', async () => {
  const launcher = windows.get('launcher')!;
  // Of these, the first alone is a web address; null becomes the text "null", which is no address
  // either.
  for (const url of [
    'https://muralyx.example/a b',
    'file:///etc/passwd',
    'javascript:alert(1)',
    '-x',
    null,
  ]) {
    await launcher.ask('open-link', url);
  }
  // The address is passed on in its parsed form, with the space written as %20.
  expect(links).toEqual(['https://muralyx.example/a%20b']);
  expect(await launcher.ask('open-link', 'https://unopened.example/')).toContain('https://unopened.example/');
});

test('news come cut to what the launcher shows, or as unavailable', async () => {
  const launcher = windows.get('launcher')!;
  expect(await launcher.ask('get-news')).toMatchObject({ ok: true, news: [{}, {}, {}], links: [{}, {}] });
  answers = false;
  expect(await launcher.ask('get-news')).toEqual({ ok: false });
  // Begins with a byte order mark and has no links, which must come out as an empty list and not
  // as a failure.
  newsText = '\uFEFF{"news":[{"title":"Snow"}]}';
  expect(await launcher.ask('get-news')).toMatchObject({ news: [{ title: 'Snow' }], links: [] });
});
