/*
 * Checks how a stored window mode is cleaned, in which order a window is brought to it, and what
 * is kept when the system takes full screen back. A fake window stands in for the real one and
 * records the states and bounds it is given, so that the order of the steps can be compared.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';
import type { WindowMode } from './bridges';
import { serverAddresses } from './config';
import type { Area, HostWindow, WindowState } from './host/host';
import { applyMode, cleanMode, createKeptMode } from './windowMode';

// Sizes are rounded and then held within their limits: 100 becomes 960, 1600.4 becomes 1600 and
// 1e9 becomes 4320. What is not a finite number gets the default, and so does a bare string, which
// has no fields to read.
test.each([
  [{ mode: 'tiny', width: 100, height: 'x' }, 'windowed', 960, 720],
  [{ mode: 'maximized', width: 1600.4, height: 1e9 }, 'maximized', 1600, 4320],
  [{ mode: 'fullscreen', width: Number.NaN }, 'fullscreen', 1280, 720],
  [null, 'windowed', 1280, 720],
  ['windowed', 'windowed', 1280, 720],
])('%j is cleaned', (value, mode, width, height) => {
  expect(cleanMode(value)).toEqual({ mode, width, height });
});

function fakeWindow(state: WindowState) {
  const calls: unknown[] = [];
  const window = {
    closed: false,
    state: async () => state,
    setState: async (next: WindowState) => {
      // The state changes late, so a step that does not wait for it would be recorded in the wrong
      // order.
      await new Promise((done) => setTimeout(done, 5));
      state = next;
      calls.push(next);
    },
    bounds: async () => ({ width: 1280 }),
    workArea: async () => ({ left: 100, top: 30, width: 1800, height: 1000 }),
    setBounds: async (bounds: Area) => {
      calls.push(bounds);
    },
  };
  return { window: window as unknown as HostWindow, calls };
}

// For the first case left is 100 + (1800 - 1280) / 2 = 360 and top is 30 + (1000 - 720) / 2 = 170.
// In the second the height is cut to 1000 - 40 = 960, and half of the rest, 20, is raised to 40,
// which gives top 70.
test.each<[string, WindowState, WindowMode, unknown[]]>([
  [
    'full screen ends before the size is set',
    'fullscreen',
    { mode: 'windowed', width: 1280, height: 720 },
    ['normal', 'normal', { left: 360, top: 170, width: 1280, height: 720 }],
  ],
  [
    'a size above the work area is cut to it, and its title bar stays in reach',
    'normal',
    { mode: 'windowed', width: 2560, height: 1440 },
    ['normal', { left: 100, top: 70, width: 1800, height: 960 }],
  ],
  [
    'full screen to maximised',
    'fullscreen',
    { mode: 'maximized', width: 1280, height: 720 },
    ['normal', 'maximized'],
  ],
  ['full screen', 'maximized', { mode: 'fullscreen', width: 1280, height: 720 }, ['fullscreen']],
])('%s', async (_, state, mode, expected) => {
  const { window, calls } = fakeWindow(state);
  await applyMode(window, mode);
  expect(calls).toEqual(expected);
});

test.each([
  ['once', 1, 'fullscreen'],
  ['always', 9, 'windowed'],
])(
  'full screen that the system takes back %s is asked for again, and what is kept is true',
  async (_, times, kept) => {
    const file = join(mkdtempSync(join(tmpdir(), 'muralyx-mode-')), 'window.json');
    const { window } = fakeWindow('normal');
    const { setState } = window;
    let refusals = times;
    // One refusal is used up by the first try and the second holds. Nine outlast the three tries
    // of show, which then writes windowed to the file.
    window.setState = async (state) => setState(state === 'fullscreen' && refusals-- > 0 ? 'normal' : state);
    const mode = createKeptMode(file, 10);
    const wish = { mode: 'fullscreen', width: 1280, height: 720 } as const;
    await mode.write(wish);
    const told = await mode.show(window, wish);
    expect((await mode.read()).mode).toBe(kept);
    // show answers undefined when the mode has held, which here stands for full screen.
    expect(told?.mode ?? 'fullscreen').toBe(kept);
    rmSync(dirname(file), { recursive: true });
  },
);

test('server addresses', () => {
  expect(serverAddresses(' https://play.example:8443// ')).toEqual({
    base: 'https://play.example:8443',
    wsUrl: 'wss://play.example:8443',
  });
});
