import { existsSync } from 'node:fs';
import { access, constants, mkdir, readFile, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { type Browser, type CDPSession, launch as launchBrowser, type Page } from 'puppeteer-core';
import { parseJson } from '../json';
import { browserWindow } from './browserWindow';
import { isProgram, ONE_PROCESS } from './findBrowser';
import type { Host, HostWindow, WindowOptions } from './host';
import { prepareWindow } from './inPage';
import { readPageFile } from './pageFiles';

export interface BrowserHostOptions {
  /** The Chromium-family browser that shows the windows. */
  program: string;
  /** Holds one browser profile for each window name. */
  profileFolder: string;
  headless?: boolean;
  launch?: typeof launchBrowser;
}

const ORIGIN = 'http://muralyx.localhost';
const BLANK = 'data:text/html,';
/** How long a window may stay away while its page starts, ms. */
const PAINT_TIME = 3000;
const NO_ANSWER =
  'The browser that shows it ended or gives no answer. If that goes on, restart the computer: an earlier one may hang.';

/**
 * Shows each window with an installed browser, as a process of its own. The page's files come through the
 * browser's private pipe: no port is opened, and nothing on this computer but the shell can answer for them.
 */
export function createBrowserHost(options: BrowserHostOptions): Host {
  const { program, profileFolder, headless = false, launch = launchBrowser } = options;
  return {
    async openWindow(window) {
      // Starting what is none would end the shell.
      if (!isProgram(program)) throw new Error(`There is no browser at ${program}.`);
      const profile = join(profileFolder, window.name);
      await prepareProfile(profile).catch((cause) => {
        const help = 'free some space or change the folder’s rights.';
        throw new Error(`It cannot write to ${profile}: ${help}`, { cause });
      });
      const browser = await launch({
        executablePath: program,
        args: browserArguments(profile, headless),
        ignoreDefaultArgs: true,
        pipe: true,
        headless,
        // A window that grows shows the system's ground first.
        env: { ...process.env, GTK_THEME: 'Adwaita:dark' },
        defaultViewport: null,
        // Otherwise every message between the game and its server would come through the pipe too.
        networkEnabled: false,
        handleSIGINT: false,
        handleSIGTERM: false,
        handleSIGHUP: false,
      }).catch(failPlainly);
      try {
        return await connectWindow(browser, window);
      } catch (error) {
        await browser.close();
        return failPlainly(error as Error);
      }
    },
  };
}

/** What is thrown here is read by players. */
function failPlainly(error: Error): never {
  // A remote session that ended leaves the name of its display behind.
  const isBlind = error.message.includes('X server');
  throw new Error(isBlind ? 'No display answers: see where the variable DISPLAY points.' : NO_ANSWER, {
    cause: error,
  });
}

async function connectWindow(browser: Browser, options: WindowOptions): Promise<HostWindow> {
  const [page] = await browser.pages();
  const session = await page.createCDPSession();
  closeOtherPages(browser, page);

  const { bridge } = options;
  await session.send('Runtime.enable');
  await session.send('Runtime.addBinding', { name: 'muralyxPost' });
  await session.send('Page.enable');
  await session.send('Page.setLifecycleEventsEnabled', { enabled: true });
  await session.send('Page.addScriptToEvaluateOnNewDocument', {
    // Some compilers wrap functions in a helper of this name.
    source: `{ const __name = (made) => made;
      (${prepareWindow})(${JSON.stringify(bridge.objects)}, ${JSON.stringify(bridge.events ?? {})}); }`,
  });

  const window = await browserWindow(browser, page, session, options);
  session.on('Runtime.bindingCalled', async ({ payload, executionContextId }) => {
    const { id, name, args } = JSON.parse(payload);
    if (name === 'resized') return window.onResized();
    if (name === 'focus') return window.onFocus(args[0]);
    const answer = await bridge.answer(name, args).catch((error) => console.error(`${name} failed:`, error));
    // Answered in the page that asked: after a reload the same number belongs to another question.
    await session
      .send('Runtime.callFunctionOn', {
        functionDeclaration: 'function (id, answer) { muralyxAnswer(id, answer); }',
        arguments: [{ value: id }, { value: answer }],
        executionContextId,
      })
      .catch(() => {});
  });

  // The mouse's back button is a game key too: there must be nothing to go back to.
  session.on('Page.domContentEventFired', () => {
    session.send('Page.resetNavigationHistory').catch(() => {});
  });

  let folder = '';
  session.on('Fetch.requestPaused', async ({ requestId, request }) => {
    const isOurs = request.url.startsWith(`${ORIGIN}/`);
    await (isOurs ? serve(session, requestId, request.url, folder, options) : refuse(session, requestId));
  });
  await session.send('Fetch.enable', {
    patterns: [{ urlPattern: `${ORIGIN}/*` }, { urlPattern: '*', resourceType: 'Document' }],
  });

  return Object.assign(window.controls, {
    async load(from: string, file: string, parameters: Record<string, string> = {}) {
      folder = from;
      const painted = new Promise<void>((done) => {
        session.on('Page.lifecycleEvent', ({ name }) => name === 'firstPaint' && done());
      });
      const url = `${ORIGIN}/${file}?${new URLSearchParams(parameters)}`;
      await session.send('Page.navigate', { url }).catch(failPlainly);
      await Promise.race([painted, wait(PAINT_TIME)]);
      if (window.controls.closed) throw new Error(NO_ANSWER);
    },
  });
}

async function serve(
  session: CDPSession,
  requestId: string,
  url: string,
  folder: string,
  options: WindowOptions,
) {
  const isIcon = new URL(url).pathname === '/favicon.ico';
  const file = isIcon
    ? { type: 'image/x-icon', body: await readFile(options.icon).catch(() => Buffer.alloc(0)) }
    : await readPageFile(folder, url);
  await session
    .send('Fetch.fulfillRequest', {
      requestId,
      responseCode: file ? 200 : 404,
      responseHeaders: [
        { name: 'content-type', value: file?.type ?? 'text/plain' },
        { name: 'content-security-policy', value: options.contentPolicy },
        { name: 'cache-control', value: 'no-store' },
      ],
      body: file?.body.toString('base64') ?? '',
    })
    .catch(() => {});
}

/** The window never leaves its own pages. */
async function refuse(session: CDPSession, requestId: string) {
  await session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' }).catch(() => {});
}

function closeOtherPages(browser: Browser, own: Page) {
  browser.on('targetcreated', async (target) => {
    const page = target.type() === 'page' ? await target.page().catch(() => null) : null;
    if (page && page !== own) await page.close().catch(() => {});
  });
}

/** The game's own "Remember me" keeps the login: the browser shouldn't ask as well. */
async function prepareProfile(profile: string) {
  const file = join(profile, 'Default', 'Preferences');
  await mkdir(dirname(file), { recursive: true });
  // Where a browser can't write it ends without a word.
  await access(profile, constants.W_OK);
  if (await holdsSettings(file)) return;
  const preferences = {
    credentials_enable_service: false,
    profile: { password_manager_enabled: false },
    translate: { enabled: false },
  };
  await writeFile(file, JSON.stringify(preferences));
}

/** A full disk leaves an empty file, with which the browser would open with a complaint. */
async function holdsSettings(file: string): Promise<boolean> {
  try {
    const settings = parseJson(await readFile(file));
    return Object(settings) === settings && !Array.isArray(settings);
  } catch (error) {
    // What another program holds for a moment is whole.
    return !(error instanceof SyntaxError) && (error as NodeJS.ErrnoException).code !== 'ENOENT';
  }
}

function browserArguments(profile: string, headless: boolean): string[] {
  return [
    `--app=${BLANK}`,
    `--user-data-dir=${profile}`,
    // Opened at its size, it would show an empty white page named by its source.
    '--window-size=1,1',
    '--class=MURALYX',
    '--force-dark-mode',
    '--no-first-run',
    '--no-default-browser-check',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-default-apps',
    '--disable-extensions',
    '--disable-search-engine-choice-screen',
    '--disable-sync',
    '--hide-crash-restore-bubble',
    ...ONE_PROCESS,
    // The game server may stand in the player's own network.
    '--disable-features=Translate,LocalNetworkAccessChecks,LocalNetworkAccessChecksWebSockets',
    // The browser's own vaults would ask for a password, and nothing secret is kept here.
    '--password-store=basic',
    '--use-mock-keychain',
    '--autoplay-policy=no-user-gesture-required',
    // Else a graphics card that fails twice within two minutes leaves the game without 3D for as long.
    '--disable-domain-blocking-for-3d-apis',
    '--enable-unsafe-swiftshader',
    ...(hasGraphicsCard() ? [] : ['--use-angle=swiftshader']),
    // Browsers refuse to start as root with their sandbox on; the second one hides the warning about it.
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
    ...(headless ? ['--headless=new'] : []),
  ];
}

/** Without one the browser first tries in vain, and the page would lose its first 3D context. */
function hasGraphicsCard(): boolean {
  return process.platform !== 'linux' || ['/dev/dri', '/dev/nvidiactl', '/dev/dxg'].some(existsSync);
}
