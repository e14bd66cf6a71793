import { hearKeys } from '../ui/keyOrder';
import {
  type Action,
  type ActionKeyOptions,
  type ActionKeys,
  isHeldBeside,
  isModifier,
  isTyping,
  letGo,
} from '../ui/keys';
import { type Bindings, isBound } from './bindings';
import { leadsAway } from './browserKeys';
import { createEscape } from './escape';
import type { Settings } from './settings';
import type { Windows } from './windows';

const STEPS: readonly Action[] = ['up', 'down', 'left', 'right'];
const WALKING: readonly Action[] = [...STEPS, 'sprint', 'jump', 'crouch'];

/** A mouse press so soon after the page has got the focus has brought the player back, ms. */
const BACK_MS = 50;

/** Mouse buttons that act like keys, by their number in mouse events. */
const BUTTON_CODES = new Map([
  [1, 'Mouse1'],
  [3, 'Mouse3'],
  [4, 'Mouse4'],
]);

export type PressHandler = (button: 'left' | 'right', target: EventTarget | null) => boolean;

export interface InputEnv {
  settings: Settings;
  bindings: Bindings;
  windows: Windows;
  playing(): boolean;
  /** The loading screen hides the city: a press there is for nothing behind it. */
  isLoading(): boolean;
  openMenu(): void;
}

export interface Input extends ActionKeys {
  /** Once per frame: whether the left button is held, or was pressed since the frame before, however shortly. */
  takeFire(): boolean;
  /** Right button held: aim. */
  readonly rightDown: boolean;
  /** Crouch state while the crouch key toggles. */
  crouchLatch: boolean;
  /** The next key is for an action that waits for it in the settings. */
  readonly capturing: boolean;
  held(code: string): boolean;
  /** Held, or pressed since the last command, however shortly. */
  actionHeld(action: Action): boolean;
  /** A command has been made of what is held. */
  commandMade(): void;
  /** Escape is held: its release would end a new pointer lock at once. */
  readonly escapeHeld: boolean;
  /** The player has ended the pointer lock, which only Escape does. */
  lockEnded(): void;
  /** Lets go of everything; the walking keys stay held where a window lets the player walk on. */
  releaseInput(keepWalking?: boolean): void;
  /**
   * Features that take a mouse press for themselves, and with it the second one of a double click; asked in order, the
   * first that answers true has it.
   */
  onPress(handler: PressHandler, place?: 'first'): void;
}

export function createInput(env: InputEnv): Input {
  const { settings, bindings, windows } = env;
  const keys = new Set<string>();
  /** Keys pressed since the last command: they count in the next one, also when they are let go before. */
  const tapped = new Set<string>();
  const pressHandlers: PressHandler[] = [];
  const keyHandlers: {
    matches(code: string): boolean;
    run(event: KeyboardEvent): void;
    options: ActionKeyOptions;
  }[] = [];
  let mouseDown = false;
  let wasPressed = false;
  let rightDown = false;
  /** The button of the last press, where a feature has taken it and it may be the first half of a double click. */
  let halfTaken: 'left' | 'right' | null = null;
  let crouchLatch = false;
  /**
   * A modifier that was pressed under a window, and nothing since: it may begin a shortcut, a click with it, or the way
   * to another program.
   */
  let lone = '';
  let focusedAt = Number.NEGATIVE_INFINITY;
  /** What had the focus when the last key was pressed. */
  let pressedIn: EventTarget | null = null;

  const codeOf = (action: Action) => settings.binds[action];

  const escapeKey = createEscape({ windows, openMenu: env.openMenu, forgetKeys: () => keys.clear() });

  const isWalkingKey = (code: string) => WALKING.some((action) => codeOf(action) === code);

  /** What the player crouches or sprints with is no modifier: his other keys act meanwhile. */
  const modHeld = (event: KeyboardEvent) =>
    (['Alt', 'Control', 'Meta'] as const).some(
      (modifier) =>
        isHeldBeside(event, modifier) &&
        !isWalkingKey(`${modifier}Left`) &&
        !isWalkingKey(`${modifier}Right`),
    );

  function releaseInput(keepWalking = false) {
    for (const held of [keys, tapped])
      for (const code of held) if (!keepWalking || !isWalkingKey(code)) held.delete(code);
    mouseDown = false;
    wasPressed = false;
    rightDown = false;
  }

  function keepFromBrowser(event: KeyboardEvent) {
    const modified = event.ctrlKey || event.metaKey || event.altKey;
    const typing = isTyping(event);
    if (typing ? leadsAway(event) : modified) event.preventDefault();
    // A key that is held down presses a button once.
    if (event.repeat && /Enter$|^Space$/.test(event.code) && event.target instanceof HTMLButtonElement)
      event.preventDefault();
    if (!env.playing()) return;
    if (/^F\d+$/.test(event.code)) event.preventDefault();
    // In windows it goes from control to control.
    if (event.code === 'Tab' && !windows.menuOpen) event.preventDefault();
    const scrolls = event.code === 'Space' || event.code.startsWith('Arrow');
    if (scrolls && !typing && !windows.menuOpen) event.preventDefault();
  }

  function changeStance(code: string) {
    if (!env.playing() || !settings.crouchToggle) return;
    if (code === codeOf('crouch')) crouchLatch = !crouchLatch;
    else if (code === codeOf('sprint')) crouchLatch = false;
  }

  function runKeyHandlers(event: KeyboardEvent) {
    if (!env.playing() || modHeld(event) || isTyping(event)) return;
    if (event.type === 'keydown' && windows.pointerTaken && isModifier(event.code)) {
      if (!event.repeat) lone = event.code;
      return;
    }
    for (const { matches, run, options } of keyHandlers) {
      if (!matches(event.code) || (event.repeat && !options.repeats)) continue;
      if (windows.keysTaken && !options.inWindows) continue;
      run(event);
    }
  }

  function onKeyDown(event: KeyboardEvent) {
    keepFromBrowser(event);
    if (bindings.capturing) {
      event.preventDefault();
      if (event.repeat) return;
      if (isModifier(event.code)) lone = event.code;
      else bindings.handleCapture(event.code);
      return;
    }
    if (event.code === 'Escape') {
      if (env.playing() && !event.repeat) escapeKey.press(event.timeStamp);
      return;
    }
    if (!windows.menuOpen && !isTyping(event)) hold(event);
    runKeyHandlers(event);
  }

  function hold({ code, repeat }: KeyboardEvent) {
    keys.add(code);
    if (repeat) return;
    if (env.playing()) tapped.add(code);
    // Whoever walks and presses Shift wants to run.
    const runs = !code.startsWith('Control') && STEPS.some((action) => keys.has(codeOf(action)));
    if (windows.pointerTaken && isModifier(code) && !runs) lone = code;
    else changeStance(code);
  }

  /**
   * While a window lets the player walk, a walking key is for his feet alone: it presses and scrolls nothing. Only
   * Space presses a control that Tab has gone to; after a click none has the focus.
   */
  function walkUnderWindow(event: KeyboardEvent): boolean {
    const { type, code, target } = event;
    const walks = windows.pointerTaken && windows.mayWalk && isWalkingKey(code) && !isTyping(event);
    if (type !== 'keydown' || !env.playing() || !walks) return false;
    if (code === 'Space' && target instanceof Element && target.matches('button, input')) return false;
    event.preventDefault();
    hold(event);
    return true;
  }

  function onMouseDown(event: MouseEvent) {
    lone = '';
    const code = BUTTON_CODES.get(event.button);
    if (code) {
      event.preventDefault();
      // A key presses nothing under the pointer, such as the ground beside a window, which closes it.
      event.stopPropagation();
      if (bindings.capturing) bindings.handleCapture(code);
      else if (env.playing()) sendKey('keydown', code, event);
      return;
    }
    if (windows.menuOpen || env.isLoading()) return;
    const button = event.button === 0 ? 'left' : 'right';
    // Neither paint nor a thing that is placed: who comes back with a click wants only that.
    if (event.timeStamp < focusedAt + BACK_MS) {
      halfTaken = button;
      return;
    }
    const isTaken = env.playing() && pressHandlers.some((handler) => handler(button, event.target));
    if (isTaken) event.preventDefault();
    // The second half of a double click is no paint, also where its feature had enough with the first.
    const isLeftOver = halfTaken === button && event.detail > 1;
    halfTaken = isTaken && !isLeftOver ? button : null;
    if (isTaken || isLeftOver || windows.pointerTaken) return;
    if (button === 'left') mouseDown = wasPressed = true;
    else rightDown = true;
  }

  function onMouseUp(event: MouseEvent) {
    const code = BUTTON_CODES.get(event.button);
    if (code) {
      event.preventDefault();
      if (env.playing()) sendKey('keyup', code, event);
    } else if (event.button === 0) mouseDown = false;
    else rightDown = false;
  }

  function onWheel(event: WheelEvent) {
    lone = '';
    if (event.ctrlKey) event.preventDefault();
  }

  /** After a click with the mouse the next Space, meant for a jump, must not press the same button again. */
  function onClick({ detail, target }: MouseEvent) {
    const { activeElement: focused } = document;
    const isPressed = focused instanceof HTMLButtonElement && focused.contains(target as Node);
    if (detail > 0 && env.playing() && isPressed) letGo();
  }

  function hearFirst(event: KeyboardEvent): boolean {
    const { type, code, repeat, target } = event;
    escapeKey.follow(event);
    if (type === 'keyup') {
      keys.delete(code);
      // A Mac doesn't tell of keys that are let go while Cmd is held.
      if (code.startsWith('Meta')) keys.clear();
      if (code === lone && bindings.capturing) bindings.handleCapture(code);
      else if (code === lone) {
        changeStance(code);
        runKeyHandlers(event);
      }
    }
    // What was held before may be let go meanwhile.
    if (code === lone || (type === 'keydown' && !repeat)) lone = '';
    if (type === 'keydown' && !repeat) pressedIn = target;
    // A key held since before writes nothing into a field that has come up, and presses no button there.
    if (repeat && target !== pressedIn && code !== 'Tab') event.preventDefault();
    return false;
  }

  hearKeys('held', hearFirst);
  hearKeys('walking', walkUnderWindow);
  addEventListener('keydown', onKeyDown);
  addEventListener('mousedown', onMouseDown, { capture: true });
  addEventListener('mouseup', onMouseUp, { capture: true });
  addEventListener('click', onClick, { capture: true });
  addEventListener('auxclick', (event) => event.preventDefault(), { capture: true });
  addEventListener('contextmenu', (event) => event.preventDefault());
  addEventListener('wheel', onWheel, { passive: false });
  addEventListener('focus', () => {
    focusedAt = performance.now();
  });
  addEventListener('blur', () => {
    lone = '';
    releaseInput();
    escapeKey.pageLeft();
  });

  return {
    takeFire() {
      // Whoever holds the button as the screen comes must press it anew in the city.
      if (env.isLoading()) mouseDown = wasPressed = false;
      const fires = mouseDown || wasPressed;
      wasPressed = false;
      return fires;
    },
    get rightDown() {
      return rightDown;
    },
    get crouchLatch() {
      return crouchLatch;
    },
    set crouchLatch(on) {
      crouchLatch = on;
    },
    get capturing() {
      return bindings.capturing !== null;
    },
    held: (code) => keys.has(code),
    actionHeld: (action) => keys.has(codeOf(action)) || tapped.has(codeOf(action)),
    commandMade: () => tapped.clear(),
    get escapeHeld() {
      return escapeKey.held;
    },
    lockEnded: escapeKey.lockEnded,
    releaseInput,
    onPress(handler, place) {
      if (place === 'first') pressHandlers.unshift(handler);
      else pressHandlers.push(handler);
    },
    onAction: (action, run, options = {}) =>
      keyHandlers.push({ matches: (code) => code === codeOf(action), run, options }),
    onKey: (fixed, run, options = {}) =>
      keyHandlers.push({
        matches: (code) =>
          code === (typeof fixed === 'string' ? fixed : fixed()) &&
          (options.evenBound || !isBound(settings.binds, code)),
        run,
        options,
      }),
    label: bindings.label,
    codeLabel: bindings.codeLabel,
    isBound: (code) => isBound(settings.binds, code),
    inventoryKey: bindings.inventoryKey,
    phoneKey: bindings.phoneKey,
  };
}

/** Lets an extra mouse button pass every key handler like a key, also one that is pressed in a text field. */
function sendKey(type: 'keydown' | 'keyup', code: string, event: MouseEvent) {
  const { altKey, ctrlKey, metaKey, shiftKey } = event;
  const about = { code, altKey, ctrlKey, metaKey, shiftKey, bubbles: true, cancelable: true };
  (document.activeElement ?? window).dispatchEvent(new KeyboardEvent(type, about));
}
