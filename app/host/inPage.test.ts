/*
 * Sends one keydown at a time to the listeners that prepareWindow installs and checks whether the
 * event ends up cancelled. Plain stubs replace window, document and navigator, and the user agent
 * in each row decides whether the Mac rules apply.
 */
import { expect, test, vi } from 'vitest';
import { prepareWindow } from './inPage';

const WINDOWS = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64)';
const MAC = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)';

test.each([
  ['@ with AltGr', WINDOWS, 'KeyQ', '@', ['ctrlKey', 'altKey'], false],
  ['paste the bare text', WINDOWS, 'KeyV', 'V', ['ctrlKey', 'shiftKey'], false],
  ['inspect', WINDOWS, 'KeyC', 'C', ['ctrlKey', 'shiftKey'], true],
  ['inspect, Mac', MAC, 'KeyC', 'ç', ['metaKey', 'altKey'], true],
  ['go back a page', WINDOWS, 'ArrowLeft', 'ArrowLeft', ['altKey'], true],
  ['go back a word, Mac', MAC, 'ArrowLeft', 'ArrowLeft', ['altKey'], false],
])(
  '%s: what is the browser’s own is stopped, what belongs to a text is not',
  (_, userAgent, code, key, modifiers, isStopped) => {
    // prepareWindow returns at once where muralyxPost is absent, so without this empty method no
    // listener would exist and the rows that expect a stop would fail.
    const page = Object.assign(new EventTarget(), { muralyxPost() {} });
    vi.stubGlobal('window', page);
    vi.stubGlobal('document', { hasFocus: () => true });
    vi.stubGlobal('navigator', { userAgent });
    prepareWindow({}, {});
    // preventDefault has no effect on an event that isn't cancelable.
    const event = new Event('keydown', { cancelable: true });
    const held = Object.fromEntries(modifiers.map((modifier) => [modifier, true]));
    page.dispatchEvent(Object.assign(event, { code, key, ...held }));
    expect(event.defaultPrevented).toBe(isStopped);
  },
);
