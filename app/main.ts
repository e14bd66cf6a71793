/*
 * Runs the desktop application: a launcher window that updates the game, then a game window that
 * takes its place. startShell installs the shipped game, opens the launcher and gives each window
 * a bridge, whose requests all go through one table that checks which window asks. The functions
 * inside startShell share its variables: a successful update sets updateOk, without which the game
 * doesn't start, and launcher and game hold the windows now open. Once neither is open and no game
 * is being opened, the shell quits and ended settles.
 */
import { join } from 'node:path';
import { type NewsAnswer, RESUME_LOCK_LINE, type UpdateAnswer, type WindowMode } from './bridges';
import type { Config } from './config';
import { createPresence } from './discordPresence';
import { readBody } from './download';
import type { Bridge, Host, HostWindow } from './host/host';
import { parseJson } from './json';
import { createLoginStore } from './loginStore';
import { ensureInstalled, readVersion, update } from './patcher';
import { applyMode, cleanMode, createKeptMode, LEAST_HEIGHT, LEAST_WIDTH } from './windowMode';

export interface ShellEnv {
  config: Config;
  host: Host;
  /** Answers whether the system can. */
  openInSystemBrowser(url: string): Promise<boolean>;
}

export interface Shell {
  /** Brings the window that is open to the front. */
  focus(): void;
  /**
   * Returns at once; wait for ended to know that the windows are closed.
   */
  quit(): void;
  /** Settles when the application has ended. */
  ended: Promise<void>;
}

type WindowName = 'launcher' | 'game';

/**
 * One entry of the table in startShell: who may ask, what others get, and the function that does
 * the work.
 */
interface Request {
  /** The only window that may ask; absent: any. Others get the neutral answer and change nothing. */
  from?: WindowName;
  /**
   * Absent, a refused window gets undefined. The launcher asking for cred-save gets false, for
   * cred-load null.
   */
  neutral?: null | false;
  answer(...args: unknown[]): unknown;
}

const LAUNCHER_SIZE = { width: 940, height: 580 };
/**
 * Milliseconds for the whole exchange, the body included, as one signal covers both.
 */
const NEWS_WAIT = 6000;
/** Bytes. */
const NEWS_SIZE = 1e6;
const MOST_NEWS = 20;
const MOST_LINKS = 8;

/**
 * The request names on the right must be keys of the table in startShell: an unknown one is
 * answered with undefined and raises no error. The event names must likewise match those given to
 * send.
 */
const LAUNCHER_BRIDGE = {
  objects: {
    launcher: {
      getState: 'get-state',
      update: 'run-update',
      getNews: 'get-news',
      openLink: 'open-link',
      start: 'start-game',
    },
  },
  events: { launcher: { onProgress: 'progress' } },
};
const GAME_BRIDGE = {
  objects: {
    credStore: { load: 'cred-load', save: 'cred-save', clear: 'cred-clear' },
    gameApp: { quit: 'quit-game', getWindow: 'win-get', setWindow: 'win-set' },
  },
  events: { gameApp: { onWindow: 'window-mode' } },
};

/**
 * Resolves when the launcher is loaded, not when the application ends. It rejects if the launcher
 * can't be opened or loaded.
 */
export async function startShell({ config, host, openInSystemBrowser }: ShellEnv): Promise<Shell> {
  const { base, wsUrl, dataFolder, shellFolder } = config;
  const gameFolder = join(dataFolder, 'game');
  const keptMode = createKeptMode(join(dataFolder, 'window.json'));
  const icon = join(shellFolder, 'icon.ico');
  const login = createLoginStore(join(dataFolder, 'login.dat'));
  const presence = createPresence({ applicationId: config.discordId });

  let launcher: HostWindow | undefined;
  let game: HostWindow | undefined;
  // True from the request to start until the attempt has ended. It bars a second start, and keeps
  // the shell alive if the launcher is closed meanwhile.
  let openingGame = false;
  let updateOk = false;
  // The update now running, shared by those who ask for one in the meantime.
  let updating: Promise<UpdateAnswer> | undefined;
  let hasEnded = false;
  let end: () => void;
  // The promise runs its function at once, so end is set before anything can call quit.
  const ended = new Promise<void>((resolve) => {
    end = resolve;
  });

  const requests = new Map<string, Request>([
    ['get-state', { answer: async () => ({ version: await readVersion(gameFolder) }) }],
    ['get-news', { answer: () => fetchNews(base) }],
    ['open-link', { answer: (url) => openLink(url) }],
    // Not from the game: an update must not change files under a running game.
    ['run-update', { from: 'launcher', answer: () => runUpdate() }],
    ['start-game', { from: 'launcher', answer: () => startGame() }],
    ['cred-load', { from: 'game', neutral: null, answer: () => login.load() }],
    [
      'cred-save',
      { from: 'game', neutral: false, answer: (name, pass) => login.save(name as string, pass as string) },
    ],
    ['cred-clear', { from: 'game', answer: () => login.clear() }],
    ['quit-game', { from: 'game', answer: () => quit() }],
    ['win-get', { from: 'game', neutral: null, answer: () => keptMode.read() }],
    ['win-set', { from: 'game', neutral: false, answer: (mode) => setMode(mode) }],
  ]);

  // Binds a window's name to its bridge here, so a page can't claim to be the other window.
  function bridgeFor(name: WindowName, bridge: Omit<Bridge, 'answer'>): Bridge {
    return {
      ...bridge,
      async answer(requestName, args) {
        const request = requests.get(requestName);
        if (!request || (request.from && request.from !== name)) return request?.neutral;
        return request.answer(...args);
      },
    };
  }

  async function openLauncher() {
    const window = await host.openWindow({
      name: 'launcher',
      ...LAUNCHER_SIZE,
      fixedSize: true,
      icon,
      contentPolicy: "default-src 'self'; img-src 'self' data:; object-src 'none'; frame-src 'none'",
      bridge: bridgeFor('launcher', LAUNCHER_BRIDGE),
    });
    // Kept before loading, so that quit can already reach the window.
    launcher = window;
    window.onClosed(() => {
      launcher = undefined;
      quitAfterLastWindow();
    });
    await window.load(join(shellFolder, 'launcher'), 'index.html');
    await applyMode(window, { mode: 'windowed', ...LAUNCHER_SIZE });
  }

  // Two calls at the same time get the same promise, so two updates never write to the game folder
  // together. updateOk falls at once and rises again only if the update succeeds.
  function runUpdate(): Promise<UpdateAnswer> {
    updateOk = false;
    updating ??= updateGame().finally(() => {
      updating = undefined;
    });
    return updating;
  }

  async function updateGame(): Promise<UpdateAnswer> {
    try {
      // Again, because at the start it may have failed; here the player sees why.
      await ensureInstalled(join(shellFolder, 'game'), gameFolder);
      // Looks up the launcher at each report, so progress after it has closed is dropped.
      const onProgress = (progress: unknown) => launcher?.send('progress', progress);
      const result = await update(base, gameFolder, onProgress, { publicKey: config.publicKey });
      updateOk = true;
      return { ok: true, ...result };
    } catch (error) {
      return { ok: false, error: (error as Error).message };
    }
  }

  /** Answers only when the window didn't open: why. */
  async function startGame(): Promise<string | undefined> {
    // The flag is set before the first await; of two quick clicks, the second already finds it and
    // gets undefined.
    if (game || openingGame || !updateOk) return undefined;
    openingGame = true;
    try {
      const mode = await keptMode.read();
      const window = await host.openWindow({
        name: 'game',
        width: mode.width,
        height: mode.height,
        minWidth: LEAST_WIDTH,
        minHeight: LEAST_HEIGHT,
        icon,
        contentPolicy: "object-src 'none'; frame-src 'none'",
        bridge: bridgeFor('game', GAME_BRIDGE),
      });
      // Kept before loading, so that the catch below can close a window whose page failed to load.
      game = window;
      window.onClosed(() => {
        game = undefined;
        presence.setPresence({ state: 'Closing the game' });
        quitAfterLastWindow();
      });
      presence.attach(window);
      window.onConsoleLine((line) => {
        if (line === RESUME_LOCK_LINE) void window.lockPointer('view');
      });
      const version = (await readVersion(gameFolder)) ?? '?';
      await window.load(gameFolder, 'index.html', { server: wsUrl, v: version });
      // Not awaited: a slow or failing change of mode must not hold up the launcher's closing.
      void showMode(window, mode);
      // Closed last, so a failure before this leaves the launcher to show the reason. As game is
      // set by now, this doesn't count as closing the last window.
      await launcher?.close();
      return undefined;
    } catch (error) {
      console.error('The game window did not open:', error);
      // Nothing to close if openWindow itself failed. Otherwise the closed listener clears game,
      // which lets Play work again.
      await game?.close();
      return `The game could not open its window. ${(error as Error).message}`;
    } finally {
      openingGame = false;
      // If the player closed the launcher during a failed start, openingGame held the quitting
      // back then; it is made up for here, after the flag is cleared.
      quitAfterLastWindow();
    }
  }

  // Tells the page the mode that show answers with, which may differ from the one asked for. If
  // showing fails, the page hears nothing.
  async function showMode(window: HostWindow, mode: WindowMode) {
    const kept = await keptMode.show(window, mode).catch(() => undefined);
    if (kept) window.send('window-mode', kept);
  }

  // Brings the page's value into a valid form first: a width and height of 1 are kept as 960 and
  // 540. The answer waits for the file, not for the window.
  async function setMode(value: unknown): Promise<true> {
    const mode = cleanMode(value);
    if (game) void showMode(game, mode);
    await keptMode.write(mode);
    return true;
  }

  /** Answers only when it failed: why. */
  async function openLink(url: unknown): Promise<string | undefined> {
    const address = URL.canParse(String(url)) ? new URL(String(url)) : null;
    // Also stops text that is no address, since null has no protocol. Other schemes such as file:
    // are dropped without a message.
    if (address?.protocol !== 'http:' && address?.protocol !== 'https:') return undefined;
    const isOpen = await openInSystemBrowser(address.href);
    return isOpen ? undefined : `No program here opens links. The address is ${address.href}`;
  }

  function quitAfterLastWindow() {
    if (!launcher && !game && !openingGame) void quit();
  }

  async function quit() {
    if (hasEnded) return;
    // Set before the windows close, because their closed listeners lead back into quit.
    hasEnded = true;
    presence.stop();
    await Promise.all([launcher?.close(), game?.close()]);
    end();
  }

  // Comes before the launcher, so that its page finds an installed version to show. A failure here
  // doesn't stop the start, as run-update tries again.
  await ensureInstalled(join(shellFolder, 'game'), gameFolder).catch(() => {});
  await openLauncher();
  presence.start();

  return {
    // While the game loads, both windows are open; the game then comes first.
    focus: () => void (game ?? launcher)?.focus().catch(() => {}),
    quit: () => void quit(),
    ended,
  };
}

/**
 * Never rejects: a timeout, an error status, too large a body or broken JSON all give ok: false.
 */
async function fetchNews(base: string): Promise<NewsAnswer> {
  try {
    const answer = await fetch(`${base}/news.json`, { signal: AbortSignal.timeout(NEWS_WAIT) });
    if (!answer.ok) return { ok: false };
    const { news, links } = parseJson(await readBody(answer, NEWS_SIZE));
    // Anything but a list counts as empty, so news without links still appear.
    const first = (list: unknown, most: number) => (Array.isArray(list) ? list.slice(0, most) : []);
    return {
      ok: true,
      news: first(news, MOST_NEWS).map((card) => textsOf(card, 'title', 'date', 'text')),
      links: first(links, MOST_LINKS).map((link) => textsOf(link, 'label', 'url')),
    };
  } catch {
    return { ok: false };
  }
}

/** The server may send anything in their place, also what can't be handed on to a page. */
function textsOf<Field extends string>(value: unknown, ...fields: Field[]): Record<Field, string> {
  const texts = fields.map((field) => {
    // Object turns null and undefined into an empty object, so reading a field can't throw. A card
    // { title: 5, date: null } gives title "5" and empty date and text.
    const text = Object(value)[field];
    return [field, typeof text === 'string' || typeof text === 'number' ? String(text) : ''];
  });
  return Object.fromEntries(texts);
}
