import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, CDPSession, Page } from 'puppeteer-core';
import type { Area, HostWindow, WindowOptions, WindowState } from './host';

/** How long the system may take to follow a change of the window, ms. */
const SETTLE_TIME = 3000;
const SETTLE_STEP = 50;
/** Window managers round sizes, px. */
const SIZE_SLACK = 8;
const ANSWER_TIME = 200;
/** Quiet time after which a size counts as chosen, ms. */
const RESIZE_PAUSE = 300;
/** After Escape the browser refuses the pointer lock for about a second. */
const LOCK_TIME = 2500;
const LOCK_STEP = 150;

/** Size, state and focus of the window that holds the page. */
export async function browserWindow(
  browser: Browser,
  page: Page,
  session: CDPSession,
  options: WindowOptions,
) {
  const { windowId } = await session.send('Browser.getWindowForTarget');
  const closedListeners: (() => void)[] = [];
  let closed = false;
  let resizeTimer: NodeJS.Timeout | undefined;
  let locking = false;
  let focused = false;

  function onClosed() {
    if (closed) return;
    closed = true;
    clearTimeout(resizeTimer);
    // On some systems the browser stays when its last window has gone.
    void browser.close().catch(() => {});
    for (const listener of closedListeners) listener();
  }
  page.once('close', onClosed);
  browser.once('disconnected', onClosed);

  async function readWorkArea(): Promise<Area> {
    const { result } = await session.send('Runtime.evaluate', {
      expression:
        '({ left: screen.availLeft, top: screen.availTop, width: screen.availWidth, height: screen.availHeight })',
      returnByValue: true,
    });
    return result.value;
  }
  let area = await readWorkArea();

  async function currentBounds() {
    const { bounds } = await session.send('Browser.getWindowBounds', { windowId });
    const { left = 0, top = 0, width = 0, height = 0, windowState = 'normal' } = bounds;
    return { left, top, width, height, windowState };
  }

  /** Asks again until the window has followed; a window manager may also never do so. */
  async function change({ windowState, ...area }: Partial<Area> & { windowState?: WindowState }) {
    const bounds = { ...area, windowState };
    for (let time = 0; time < SETTLE_TIME; time += SETTLE_STEP) {
      const now = await currentBounds();
      const near = (wanted: number | undefined, size: number) =>
        Math.abs((wanted ?? size) - size) <= SIZE_SLACK;
      const followed = near(area.width, now.width) && near(area.height, now.height);
      if (time > 0 && followed && (windowState ?? now.windowState) === now.windowState) return;
      // Every half second: the answer to the first request may still be on its way.
      if (time % 500 === 0)
        await session.send('Browser.setWindowBounds', { windowId, bounds }).catch(() => {});
      await wait(SETTLE_STEP);
    }
  }

  async function correctSize() {
    const { width, height, minWidth = 0, minHeight = 0, fixedSize } = options;
    const now = await currentBounds();
    if (now.windowState === 'minimized') return;
    if (fixedSize) {
      if (now.windowState !== 'normal') await change({ windowState: 'normal' });
      if (now.width !== width || now.height !== height) await change({ width, height });
    } else if (now.windowState === 'normal' && (now.width < minWidth || now.height < minHeight)) {
      await change({ width: Math.max(now.width, minWidth), height: Math.max(now.height, minHeight) });
    }
  }

  const controls: Omit<HostWindow, 'load'> = {
    get closed() {
      return closed;
    },
    send(event, value) {
      const expression = `window.muralyxEvent?.(${JSON.stringify(event)}, ${JSON.stringify(value)})`;
      session.send('Runtime.evaluate', { expression }).catch(() => {});
    },
    onClosed(listener) {
      closedListeners.push(listener);
    },
    onConsoleLine(listener) {
      session.on('Runtime.consoleAPICalled', ({ args }) => {
        if (args.length === 1 && args[0].type === 'string') listener(args[0].value);
      });
    },
    async close() {
      await browser.close().catch(() => {});
    },
    async focus() {
      if ((await currentBounds()).windowState === 'minimized') await change({ windowState: 'normal' });
      await session.send('Page.bringToFront');
    },
    async state() {
      return (await currentBounds()).windowState;
    },
    async setState(state) {
      const current = await this.state();
      if (current === state) return;
      // The browser only goes from one special state to another by way of the normal one.
      if (current !== 'normal' && state !== 'normal') await change({ windowState: 'normal' });
      await change({ windowState: state });
    },
    bounds: currentBounds,
    setBounds: (bounds) => change(bounds),
    async workArea() {
      // A page that is still starting answers late.
      area = await Promise.race([readWorkArea(), wait(ANSWER_TIME, area)]);
      return area;
    },
    async lockPointer(elementId) {
      // A key press from here would make a page in the background believe that it has the focus.
      if (locking || !focused) return;
      locking = true;
      const id = JSON.stringify(elementId);
      const expression = `(async () => {
        if (!document.hasFocus() || document.pointerLockElement) return true;
        await document.getElementById(${id}).requestPointerLock();
        return document.pointerLockElement !== null;
      })().catch(() => false)`;
      const command = { expression, userGesture: true, awaitPromise: true, returnByValue: true };
      try {
        // After an Escape that ended the lock the browser tells of no key that is let go until the next press. This one
        // has no other meaning.
        await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown' });
        for (let time = 0; time < LOCK_TIME && !closed; time += LOCK_STEP) {
          const { result } = await session.send('Runtime.evaluate', command);
          if (result.value) return;
          await wait(LOCK_STEP);
        }
      } catch {
        // the page is reloading or gone
      } finally {
        locking = false;
      }
    },
  };

  return {
    controls,
    /** As the page tells it, in order with its console lines. */
    onFocus(has: boolean) {
      focused = has;
    },
    onResized() {
      clearTimeout(resizeTimer);
      if (!closed) resizeTimer = setTimeout(() => void correctSize().catch(() => {}), RESIZE_PAUSE);
    },
  };
}
