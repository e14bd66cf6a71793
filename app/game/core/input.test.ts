import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { Hold, WindowName } from '../ui/claims';
import type { Action } from '../ui/keys';
import { listenToUndo } from '../ui/undoKeys';
import { inventoryKey, rebind } from './bindings';
import { createInput, type InputEnv } from './input';
import { defaultSettings } from './settings';
import { createWindows } from './windows';

const page = new EventTarget();
vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
const pageState = { activeElement: null, pointerLockElement: null as object | null };
vi.stubGlobal('document', pageState);
vi.stubGlobal('navigator', { userAgent: '' });

class Field {
  type = 'text';
}
class List extends Field {}
for (const name of ['HTMLElement', 'HTMLInputElement', 'HTMLTextAreaElement']) vi.stubGlobal(name, Field);
vi.stubGlobal('HTMLSelectElement', List);

const openMenu = vi.fn();
let isLoading = false;
const settings = defaultSettings();
const windows = createWindows((keepWalking) => input.releaseInput(keepWalking));
const bindings = {
  capturing: null as Action | null,
  handleCapture: vi.fn(),
  inventoryKey: () => ({ code: inventoryKey(settings.binds), label: '' }),
};
const input = createInput({
  settings,
  bindings,
  windows,
  playing: () => true,
  isLoading: () => isLoading,
  openMenu,
} as unknown as InputEnv);

beforeEach(() => {
  openMenu.mockClear();
  isLoading = false;
  input.releaseInput();
  Object.assign(settings, defaultSettings());
});

function send(type: string, about: object): Event {
  const event = new Event(type, { cancelable: true });
  for (const [name, value] of Object.entries(about)) Object.defineProperty(event, name, { value });
  page.dispatchEvent(event);
  return event;
}

function open(name: WindowName, hold: Hold) {
  const close = vi.fn(() => claim.release());
  const claim = windows.window(name, hold, close);
  claim.take();
  return close;
}

test('a tap that begins and ends between two frames fires in one frame', () => {
  const frames = (count: number) => Array.from({ length: count }, () => input.takeFire());
  const tap = () => {
    for (const type of ['mousedown', 'mouseup']) send(type, { button: 0, detail: 1 });
  };
  tap();
  expect(frames(2)).toEqual([true, false]);
  send('mousedown', { button: 0, detail: 1 });
  expect(frames(2)).toEqual([true, true]);
  send('mouseup', { button: 0 });
  expect(frames(1)).toEqual([false]);
  // A window has opened meanwhile.
  tap();
  input.releaseInput();
  expect(frames(1)).toEqual([false]);
});

test('a press behind the loading screen is for nobody, and one that is held into it ends there', () => {
  const press = () => send('mousedown', { button: 0, detail: 1 });
  const feature = vi.fn(() => false);
  input.onPress(feature);
  press();
  isLoading = true;
  expect(input.takeFire()).toBe(false);
  press();
  isLoading = false;
  expect([input.takeFire(), feature.mock.calls.length]).toEqual([false, 1]);
  press();
  expect(input.takeFire()).toBe(true);
});

test.each([1, 2])(
  'a double click of which a feature takes %i leaves no paint, the next press does',
  (taken) => {
    let needs = taken;
    input.onPress(() => needs-- > 0);
    const fires = [1, 2, 3, 1, 2].map((detail) => {
      for (const type of ['mousedown', 'mouseup']) send(type, { button: 0, detail });
      return input.takeFire();
    });
    expect(fires).toEqual([false, false, true, true, true]);
  },
);

test('a click that brings the player back from another program is no paint, the next one is', () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValueOnce(0);
  send('focus', {});
  clock.mockRestore();
  const fires = [10, 1000].map((timeStamp) => {
    send('mousedown', { button: 0, detail: 1, timeStamp });
    send('mouseup', { button: 0 });
    return input.takeFire();
  });
  expect(fires).toEqual([false, true]);
});

test('a press of the left button right after one of the right button is paint', () => {
  input.onPress((button) => button === 'right');
  send('mousedown', { button: 2, detail: 1 });
  send('mousedown', { button: 0, detail: 2 });
  expect(input.takeFire()).toBe(true);
});

test('a key that is let go before the next command counts in that one', () => {
  const command = () => {
    const jumps = input.actionHeld('jump');
    input.commandMade();
    return jumps;
  };
  for (const type of ['keydown', 'keyup']) send(type, { code: 'Space', key: ' ' });
  expect([command(), command()]).toEqual([true, false]);
  send('keydown', { code: 'Space', key: ' ' });
  expect([command(), command()]).toEqual([true, true]);
  send('keyup', { code: 'Space', key: ' ' });
  expect(command()).toBe(false);
});

describe('one press of Escape closes the topmost thing and nothing else', () => {
  const hold = () => send('keydown', { code: 'Escape', key: 'Escape' });
  const letGo = () => send('keyup', { code: 'Escape', key: 'Escape' });
  const key = () => {
    hold();
    letGo();
  };
  const keyWithMouse = () => {
    pageState.pointerLockElement = {};
    key();
    pageState.pointerLockElement = null;
  };
  const lock = () => input.lockEnded();

  test.each([
    ['the browser keeps the press', [lock]],
    ['the press comes after the lost lock', [lock, key]],
    ['the press comes before the lost lock', [keyWithMouse, lock]],
    ['the mouse was free', [key]],
    ['the mouse was caught again before the release, which the browser takes for another', [hold, lock]],
  ])('%s', (_, press) => {
    const closePhone = open('phone', 'nothing');
    const closeSticker = open('sticker', 'nothing');
    const shown = () => [closeSticker, closePhone, openMenu].map((fn) => fn.mock.calls.length);
    for (const half of press) half();
    expect(shown()).toEqual([1, 0, 0]);
    for (const half of press) half();
    expect(shown()).toEqual([1, 1, 0]);
    for (const half of press) half();
    expect(shown()).toEqual([1, 1, 1]);
  });

  const nextKey = () => {
    send('keydown', { code: 'Escape', key: 'Escape', timeStamp: performance.now() + 150 });
    letGo();
  };

  test.each([
    ['the mouse was free and is caught again', [key, lock]],
    ['the browser has kept the first', [lock, nextKey]],
  ])('the next press may follow at once: %s', (_, presses) => {
    const close = open('phone', 'nothing');
    const seen = presses.map((press) => {
      press();
      return [close, openMenu].map((fn) => fn.mock.calls.length);
    });
    expect(seen).toEqual([
      [1, 0],
      [1, 1],
    ]);
  });
});

describe('after an Escape that the browser has kept it tells of no release until the next press', () => {
  const walks = () => input.held('KeyW');

  test.each([
    ['comes at once: the player walks on', 10, true],
    ['comes late: he may have let go meanwhile', 200, false],
  ])('which %s', (_, after, still) => {
    open('phone', 'nothing');
    send('keydown', { code: 'KeyW', key: 'w' });
    const now = performance.now();
    const clock = vi.spyOn(performance, 'now').mockReturnValue(now);
    input.lockEnded();
    send('mousedown', { button: 0, detail: 1 });
    clock.mockReturnValue(now + after);
    send('keydown', { code: '', key: '' });
    clock.mockRestore();
    input.takeFire();
    expect([walks(), input.takeFire()]).toEqual([still, true]);
  });

  test('which does not come where the mouse stays free', () => {
    const cursor = windows.window('modTool', 'nothing', () => cursor.take('mouse'));
    cursor.take();
    send('keydown', { code: 'KeyW', key: 'w' });
    input.lockEnded();
    expect([windows.pointerTaken, walks()]).toEqual([true, false]);
    cursor.release();
  });
});

test('a key held since before writes nothing into a field that has come up', () => {
  const [target, next] = [new Field(), new Field()];
  const isKept = (about: object) =>
    send('keydown', { code: 'KeyW', key: 'w', target, ...about }).defaultPrevented;
  expect([isKept({}), isKept({ repeat: true }), isKept({ repeat: true, target: next })]).toEqual([
    false,
    false,
    true,
  ]);
});

test('a modifier is chosen when it is let go, not when it leads to another program', () => {
  bindings.capturing = 'jump';
  const alt = (type: string) => send(type, { code: 'AltLeft', key: 'Alt' });
  alt('keydown');
  send('blur', {});
  alt('keyup');
  expect(bindings.handleCapture).not.toHaveBeenCalled();
  alt('keydown');
  alt('keyup');
  expect(bindings.handleCapture).toHaveBeenCalledWith('AltLeft');
  // Some systems tell of AltGr as two keys.
  for (const type of ['keydown', 'keyup'])
    for (const code of ['ControlLeft', 'AltRight']) send(type, { code });
  expect(bindings.handleCapture).toHaveBeenLastCalledWith('AltRight');
  bindings.capturing = null;
});

test('a mouse button that is a key presses nothing under the pointer', () => {
  bindings.capturing = 'jump';
  expect(send('mousedown', { button: 3 }).cancelBubble).toBe(true);
  expect(bindings.handleCapture).toHaveBeenCalledWith('Mouse3');
  bindings.capturing = null;
});

test('who leaves for another program finds no menu when he comes back, also where the lost lock is told first', () => {
  openMenu.mockImplementationOnce(() => open('menu', 'all'));
  input.lockEnded();
  expect(windows.isOpen('menu')).toBe(true);
  send('blur', {});
  expect(windows.isOpen('menu')).toBe(false);
});

test('a key with which an input method writes does nothing else, and the next one does', () => {
  const target = new Field();
  const write = (code: string, about: object) => send('keydown', { code, target, ...about });
  const close = open('phone', 'nothing');
  write('Escape', { key: 'Escape', isComposing: true });
  write('Escape', { key: 'Process', keyCode: 229 });
  expect(close).not.toHaveBeenCalled();
  // What is held goes on in the text when the word has been deleted.
  write('Backspace', { key: 'Process', keyCode: 229 });
  expect(write('Backspace', { key: 'Backspace', repeat: true }).defaultPrevented).toBe(false);
  write('Escape', { key: 'Escape', keyCode: 27 });
  expect(close).toHaveBeenCalledOnce();
  send('keydown', { code: 'KeyW', key: 'Process', keyCode: 229 });
  expect(input.held('KeyW')).toBe(true);
  send('keyup', { code: 'Escape' });
});

describe('what is bound', () => {
  const heard: string[] = [];
  const press = (code: string, modifiers = {}) => {
    heard.length = 0;
    send('keydown', { code, key: code, ...modifiers });
    send('keyup', { code });
    return heard.join();
  };

  for (const code of ['KeyF', 'KeyH', 'KeyU']) input.onKey(code, () => heard.push(code));
  input.onKey(
    () => inventoryKey(settings.binds),
    () => heard.push('bag'),
  );
  input.onAction('light', () => heard.push('light'));
  input.onAction('vehicle', () => heard.push('vehicle'));

  test.each(['KeyF', 'KeyH', 'KeyU'])('%s has its meaning again as soon as no action uses it', (code) => {
    for (const next of [code, 'KeyR']) rebind(settings.binds, 'vehicle', next);
    expect([press(code), press('KeyR')]).toEqual([code, 'vehicle']);
    expect(new Set(Object.values(settings.binds)).size).toBe(Object.keys(settings.binds).length);
  });

  test.each<[Action, string, string, object, string]>([
    ['crouch', 'KeyE', 'ControlLeft', { ctrlKey: true }, 'bag'],
    ['light', 'AltLeft', 'AltLeft', { altKey: true }, 'light'],
    ['light', 'MetaLeft', 'MetaLeft', { metaKey: true }, 'light'],
    ['light', 'KeyL', 'KeyL', { altKey: true }, ''],
    // Who crouches by holding Ctrl can still use his keys.
    ['light', 'KeyL', 'KeyL', { ctrlKey: true }, 'light'],
    ['crouch', 'KeyE', 'KeyL', { ctrlKey: true }, ''],
    ['sprint', 'ControlLeft', 'KeyL', { ctrlKey: true }, 'light'],
    ['sprint', 'AltLeft', 'KeyL', { altKey: true }, 'light'],
  ])('%s on %s: %s with %o does "%s"', (action, code, pressed, modifiers, does) => {
    rebind(settings.binds, action, code);
    expect(press(pressed, modifiers)).toBe(does);
  });

  test('a modifier that opens the inventory closes it when it is let go alone, not at a click with it', () => {
    const closed = vi.fn();
    input.onKey(() => inventoryKey(settings.binds), closed, { inWindows: true });
    rebind(settings.binds, 'sprint', 'KeyE');
    const close = open('inventory', 'walking');
    const withShift = (between: () => void) => {
      send('keydown', { code: 'ShiftLeft', key: 'Shift', shiftKey: true });
      between();
      send('keyup', { code: 'ShiftLeft', key: 'Shift' });
      return closed.mock.calls.length;
    };
    const click = () => send('mousedown', { button: 0, detail: 1 });
    expect([withShift(click), withShift(() => {})]).toEqual([0, 1]);
    close();
  });

  test('all walking keys act under the inventory', () => {
    const close = open('inventory', 'walking');
    for (const code of ['KeyW', 'ControlLeft']) {
      send('keydown', { code, key: code });
      expect([code, input.held(code)]).toEqual([code, true]);
      send('keyup', { code });
      expect([code, input.held(code)]).toEqual([code, false]);
    }
    close();
  });

  test('under the inventory Tab goes from control to control, and Space presses the one it has reached', () => {
    class Control {
      matches = () => true;
    }
    vi.stubGlobal('Element', Control);
    const isKept = (code: string, target?: object) =>
      send('keydown', { code, key: code, target }).defaultPrevented;
    expect(isKept('Tab')).toBe(true);
    const close = open('inventory', 'walking');
    expect([isKept('Tab'), isKept('Space', new Control()), input.actionHeld('jump')]).toEqual([
      false,
      false,
      false,
    ]);
    expect([isKept('Space'), input.actionHeld('jump')]).toEqual([true, true]);
    send('keyup', { code: 'Space' });
    close();
  });

  test('what is written into a field beside the game moves nobody', () => {
    const close = open('builder', 'pointer');
    const target = new Field();
    send('keydown', { code: 'KeyW', key: 'w', target });
    expect(input.actionHeld('up')).toBe(false);
    close();
  });
});

describe('a shortcut of a window that lets the player walk', () => {
  const steps: string[] = [];
  let close = () => {};
  const down = (code: string, key: string, more = {}) =>
    send('keydown', { code, key, ctrlKey: true, ...more });
  listenToUndo({
    listens: () => windows.isOpen('inventory'),
    undo: () => steps.push('undo'),
    redo: () => steps.push('redo'),
  });
  beforeEach(() => {
    steps.length = 0;
    input.crouchLatch = false;
    close = open('inventory', 'walking');
    return () => close();
  });

  test.each([
    ['English', 'KeyZ', 'z', {}, 'undo'],
    ['French', 'KeyW', 'z', {}, 'undo'],
    ['German', 'KeyY', 'z', {}, 'undo'],
    ['German', 'KeyZ', 'y', {}, 'redo'],
    ['Russian', 'KeyZ', 'я', {}, 'undo'],
    ['English', 'KeyZ', 'Z', { shiftKey: true }, 'redo'],
  ])('%s, %s with "%s" %o: %s', (_, code, key, more, step) => {
    send('keydown', { code: 'ControlLeft', key: 'Control', ctrlKey: true });
    down(code, key, more);
    send('keyup', { code, key });
    send('keyup', { code: 'ControlLeft', key: 'Control' });
    expect([steps, input.held(code), input.crouchLatch]).toEqual([[step], false, false]);
  });

  test.each([
    ['a list of choices', new List(), ['undo']],
    ['a text field', new Field(), []],
  ])('in %s', (_, target, expected) => {
    down('KeyZ', 'z', { target });
    expect(steps).toEqual(expected);
  });

  test('who crouches stays down at a click with Shift, and stands up to sprint', () => {
    const shift = (type: string) => send(type, { code: 'ShiftLeft', key: 'Shift' });
    input.crouchLatch = true;
    shift('keydown');
    send('mousedown', { button: 0, detail: 1 });
    shift('keyup');
    expect(input.crouchLatch).toBe(true);
    send('keydown', { code: 'KeyW', key: 'w' });
    shift('keydown');
    expect(input.crouchLatch).toBe(false);
    for (const code of ['ShiftLeft', 'KeyW']) send('keyup', { code });
  });

  test('Ctrl alone crouches, also while the key that has opened the window is let go', () => {
    send('keydown', { code: 'ControlLeft', key: 'Control' });
    send('keyup', { code: 'KeyE', key: 'e' });
    send('keyup', { code: 'ControlLeft', key: 'Control' });
    expect(input.crouchLatch).toBe(true);
  });
});

describe('a text field keeps its keys, only what leads out of the game is stopped', () => {
  const WINDOWS = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64)';
  const MAC = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)';
  const ctrl = { ctrlKey: true };
  const alt = { altKey: true };
  const meta = { metaKey: true };

  test.each([
    ['select all, French', WINDOWS, 'KeyQ', 'a', ctrl, false],
    ['quit, French', WINDOWS, 'KeyA', 'q', ctrl, true],
    ['copy, Dvorak', WINDOWS, 'KeyI', 'c', ctrl, false],
    ['paste, Dvorak', WINDOWS, 'Period', 'v', ctrl, false],
    ['close the window, Dvorak', WINDOWS, 'Comma', 'w', ctrl, true],
    ['copy, Russian', WINDOWS, 'KeyC', 'с', ctrl, false],
    ['close the window, Russian', WINDOWS, 'KeyW', 'ц', ctrl, true],
    ['inspect', WINDOWS, 'KeyC', 'C', { ctrlKey: true, shiftKey: true }, true],
    ['delete a word', WINDOWS, 'Backspace', 'Backspace', ctrl, false],
    ['delete the browser’s data', WINDOWS, 'Delete', 'Delete', { ctrlKey: true, shiftKey: true }, true],
    ['go back a page', WINDOWS, 'ArrowLeft', 'ArrowLeft', alt, true],
    ['open the browser’s menu, Russian', WINDOWS, 'KeyF', 'а', alt, true],
    ['@ with AltGr', WINDOWS, 'KeyQ', '@', { ctrlKey: true, altKey: true }, false],
    ['a character by its number', WINDOWS, 'Numpad1', '1', alt, false],
    ['@, German Mac', MAC, 'KeyL', '@', alt, false],
    ['go back a word, Mac', MAC, 'ArrowLeft', 'ArrowLeft', alt, false],
    ['paste, Mac', MAC, 'KeyV', 'v', meta, false],
    ['close the window, Mac', MAC, 'KeyW', 'w', meta, true],
  ])('%s', (_, userAgent, code, key, modifiers, isStopped) => {
    vi.stubGlobal('navigator', { userAgent });
    const event = send('keydown', { code, key, target: new Field(), ...modifiers });
    expect(event.defaultPrevented).toBe(isStopped);
  });
});
