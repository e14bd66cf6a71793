import { expect, test, vi } from 'vitest';
import { createLook, type LookEnv } from './look';

class Spot {
  constructor(private readonly isButton: boolean) {}
  closest = () => (this.isButton ? this : null);
}

const page = new EventTarget();
vi.useFakeTimers();
vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
const browser = Object.assign(new EventTarget(), {
  pointerLockElement: null as object | null,
  hasFocus: () => true as boolean,
  exitPointerLock() {},
});
vi.stubGlobal('document', browser);
vi.stubGlobal('Element', Spot);

const requestPointerLock = vi.fn(async () => {});
let isEscapeHeld = false;
const canvas = { requestPointerLock };
const windows = { pointerTaken: false };
const lockEnded = vi.fn();
const look = createLook({
  canvas,
  windows,
  lockEnded,
  keys: { onAction() {} },
  playing: () => true,
  own: () => ({ vh: null }),
  escapeHeld: () => isEscapeHeld,
} as unknown as LookEnv);

test('the mouse is not asked for before Escape is let go, which would end the lock again', async () => {
  const line = vi.spyOn(console, 'log').mockImplementation(() => {});
  await vi.advanceTimersByTimeAsync(5000);
  const asked = [true, false].map((held) => {
    isEscapeHeld = held;
    look.stepLock(performance.now());
    return [requestPointerLock, line].map((ask) => ask.mock.calls.length);
  });
  expect(asked).toEqual([
    [0, 0],
    [1, 1],
  ]);
  line.mockRestore();
});

test('a page in the background leaves the mouse to others, and asks for it as soon as the player is back', async () => {
  const line = vi.spyOn(console, 'log').mockImplementation(() => {});
  const asked = [false, true].map((hasFocus) => {
    browser.hasFocus = () => hasFocus;
    look.stepLock(performance.now());
    return line.mock.calls.length;
  });
  expect(asked).toEqual([0, 1]);
  line.mockRestore();
});

test.each([
  ['the game has given up is no press of Escape', true, 0, canvas],
  ['the player has ended under a window that is just opening is one', false, 1, canvas],
  ['the player has ended before the page was told of it is one', false, 1, null],
])('a lock that %s', (_, givesUp, presses, firstSeen) => {
  const lock = (element: object | null) => {
    browser.pointerLockElement = element;
    browser.dispatchEvent(new Event('pointerlockchange'));
  };
  lockEnded.mockClear();
  lock(firstSeen);
  windows.pointerTaken = true;
  if (givesUp) look.stepLock(performance.now());
  lock(null);
  windows.pointerTaken = false;
  expect(lockEnded).toHaveBeenCalledTimes(presses);
});

test('the free mouse stays free at a button of the page, until it presses something else', async () => {
  /** How often the mouse is asked for, within a second from the press on. */
  async function press(isButton: boolean): Promise<number> {
    requestPointerLock.mockClear();
    const event = new Event('mousedown');
    Object.defineProperty(event, 'target', { value: new Spot(isButton) });
    page.dispatchEvent(event);
    await vi.advanceTimersByTimeAsync(1000);
    look.stepLock(performance.now());
    return requestPointerLock.mock.calls.length;
  }
  await vi.advanceTimersByTimeAsync(5000);
  look.stepLock(performance.now());
  await vi.advanceTimersByTimeAsync(1000);
  expect([await press(false), await press(true), await press(false)]).toEqual([2, 0, 2]);
});
