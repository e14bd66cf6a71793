import type { InputClaims } from '../ui/claims';
import { hearKeys } from '../ui/keyOrder';
import { isHeldBeside, isTyping, letGo, moveFocus } from '../ui/keys';
import { mountView } from '../ui/view';
import { inPixels } from '../ui/wheel';
import type { AppApi, AppInstance, PhoneApp, PhoneContext } from './appTypes';
import { BUILTIN_APPS } from './builtinApps';
import { createCamera, type Grab } from './camera';
import { APP_CELLS, cellBeside, withApp } from './homeGrid';
import styles from './phone.module.css';
import { createPhotoStore, MAX_PHOTOS, type PhotoDisk } from './photoStore';

/** The phone without magnification, layout pixels. */
const WIDTH = 232;
const HEIGHT = 456;
const BIG_MAX = 2.4;
const REFRESH_MS = 400;
/** How long the phone takes to slide out of sight, ms. */
const SLIDE_MS = 320;
const HOME_HINT = '←↑↓→ Enter · Tab Big · ⌫ Close';
const BACK_HINT = '⌫ Back';
const ARROWS = /^Arrow(Up|Down|Left|Right)$/;
const USED = /^(Arrow(Up|Down|Left|Right)|Enter|NumpadEnter|Backspace)$/;

export interface PhoneEnv {
  input: InputClaims;
  disk: PhotoDisk;
  /** The code of the key that takes the phone out. */
  openKey(): string;
  /** Nothing else holds the screen, and the arrow keys don't steer. */
  canOpen(): boolean;
  getContext(): PhoneContext;
  grab: Grab;
  /** For the shutter, 0 .. 1. */
  volume(): number;
}

export interface Phone {
  readonly isEquipped: boolean;
  /** The viewfinder is up: hand and tool stay out of the picture. */
  readonly isCamera: boolean;
  /** A flashlight goes on shining in the pocket. */
  readonly isLight: boolean;
  /** Without a phone in the equipment it closes and goes dark. */
  setEquipped(equipped: boolean): void;
  close(): void;
  toggleLight(): void;
  /** Zoom of the camera; 1 while it is down. */
  getZoom(): number;
  /** A press of the left mouse button; true: it was for the camera. */
  takePress(target: EventTarget | null): boolean;
  /** Apps of the game; the ones that come with the phone are there. */
  registerApp(app: PhoneApp): void;
}

interface OpenApp {
  app: PhoneApp;
  area: HTMLElement;
  instance: AppInstance | undefined;
}

export function createPhone(env: PhoneEnv): Phone {
  const view = mountView('phHud', 'hud');
  const { root } = view;
  root.classList.add(styles.phone);
  const backdrop = document.createElement('div');
  backdrop.id = 'phBack';
  backdrop.className = styles.backdrop;
  backdrop.hidden = true;
  root.before(backdrop);

  const claim = env.input.window('phone', 'nothing', close);
  const store = createPhotoStore(env.disk, redraw);
  const camera = createCamera({
    store,
    grab: env.grab,
    volume: env.volume,
    openPhotos: showPhotos,
    close: () => setCamera(false),
  });
  let apps: readonly PhoneApp[] = BUILTIN_APPS;
  let isEquipped = false;
  let isOpen = false;
  let isBig = false;
  let isLight = false;
  let selected = 0;
  let current: OpenApp | null = null;
  let hint = HOME_HINT;
  /** The last key pressed while the phone was out: what is held since before goes on acting in the game. */
  let pressed = '';
  let context = env.getContext();
  let refreshing: ReturnType<typeof setInterval> | undefined;
  let hiding: ReturnType<typeof setTimeout> | undefined;

  const api: AppApi = {
    photos: () => store.photos,
    maxPhotos: MAX_PHOTOS,
    delPhoto: store.remove,
    camera: setCamera,
    toggleLight,
    setHint(text) {
      hint = text;
      redraw();
    },
    get isBig() {
      return isBig;
    },
    get isOpen() {
      return isOpen;
    },
  };

  function open() {
    if (isOpen || !isEquipped || !env.canOpen()) return;
    isOpen = true;
    clearTimeout(hiding);
    selected = Math.max(0, Math.min(selected, apps.length - 1));
    claim.take('nothing');
    view.show();
    goHome();
    refreshing = setInterval(refresh, REFRESH_MS);
  }

  function close() {
    if (!isOpen) return;
    clearInterval(refreshing);
    camera.set(false);
    isOpen = false;
    isBig = false;
    claim.release();
    redraw();
    hiding = setTimeout(view.hide, SLIDE_MS);
  }

  function setBig(big: boolean) {
    if (!isOpen || big === isBig) return;
    isBig = big;
    claim.take(big ? 'all' : 'nothing');
    // Keys typed into a field of the large phone are the game's again.
    if (!big) letGo();
    redraw();
  }

  function setCamera(up: boolean) {
    if (!isOpen) return;
    if (up) setBig(false);
    camera.set(up);
    redraw();
  }

  function toggleLight() {
    isLight = isEquipped && !isLight;
    redraw();
  }

  /** What keeps the phone in the pocket puts the small one back, such as a helicopter's stick. */
  function yields(): boolean {
    if (isBig || env.canOpen()) return false;
    close();
    return true;
  }

  function refresh() {
    if (yields()) return;
    context = env.getContext();
    if (!current) redraw();
    else {
      attempt(() => current?.instance?.update?.(context));
      redraw();
    }
  }

  function goHome() {
    current = null;
    hint = HOME_HINT;
    refresh();
  }

  function openCell(cell: number) {
    const app = apps[cell];
    if (!app) return;
    if (app.start) {
      app.start(api);
      return;
    }
    const area = document.createElement('div');
    area.className = styles.area;
    current = { app, area, instance: undefined };
    redraw();
    try {
      current.instance = app.render?.(area, env.getContext(), api);
    } catch (error) {
      area.textContent = `Error: ${error instanceof Error ? error.message : error}`;
    }
    if (!app.keepHint) hint = BACK_HINT;
    redraw();
  }

  function showPhotos() {
    const cell = apps.findIndex(({ id }) => id === 'photos');
    if (cell < 0) return;
    setCamera(false);
    selected = cell;
    openCell(cell);
  }

  function homeKey({ code, repeat }: KeyboardEvent) {
    if (ARROWS.test(code)) {
      selected = cellBeside(selected, code);
      redraw();
    } else if (repeat) return;
    else if (code === 'Backspace') close();
    else openCell(selected);
  }

  function appKey(event: KeyboardEvent) {
    const used = attempt(() => current?.instance?.key?.(event)) === true;
    if (!used && event.code === 'Backspace' && !event.repeat) goHome();
  }

  /** True: the key is the phone's, and the game doesn't see it. */
  function onKey(event: KeyboardEvent): boolean {
    const { code, repeat } = event;
    if (event.type === 'keyup') return isOpen && ARROWS.test(code);
    if (isHeldBeside(event, 'Control', 'Alt', 'Meta')) return false;
    const focused = document.activeElement;
    // The focus stands on a control of the app, and Enter presses it.
    if (current?.area.contains(focused)) {
      // Tab leaves a field for the next control. Only between several fields it goes on from there.
      if (code === 'Tab' && (isTyping(event) || current.area.querySelectorAll('input').length > 1)) {
        event.preventDefault();
        moveFocus(current.area, event.shiftKey ? -1 : 1);
        return true;
      }
      if (focused instanceof HTMLButtonElement && code.endsWith('Enter')) return false;
    }
    if (isTyping(event)) return false;
    if (!isOpen) {
      if (code !== env.openKey() || !isEquipped || !env.canOpen()) return false;
      event.preventDefault();
      if (!repeat) open();
      return true;
    }
    if (yields()) return false;
    if (!repeat) pressed = code;
    else if (code !== pressed) return false;
    const isCamera = camera.up;
    const used = isCamera
      ? camera.key(event)
      : code === 'Tab' || USED.test(code) || (code === 'Delete' && current !== null);
    if (!used) return false;
    event.preventDefault();
    // The key that puts the viewfinder down is done with that.
    if (isCamera) return true;
    if (code === 'Tab') {
      if (!repeat) setBig(!isBig);
    } else if (current) appKey(event);
    else homeKey(event);
    return true;
  }

  function redraw() {
    if (!view.shown) return;
    camera.redraw();
    root.classList.toggle(styles.up, isOpen && !camera.up);
    root.classList.toggle(styles.big, isBig);
    root.classList.toggle('big', isBig);
    root.classList.toggle('cam', camera.up);
    root.style.setProperty('--scale', String(bigScale(innerWidth, innerHeight)));
    backdrop.hidden = !isBig;
    view.draw(
      <>
        <header class={styles.status}>
          <span>{context.time || '--:--'}</span>
          <i class={styles.signal} />
          <i class={styles.battery} />
        </header>
        <div
          class={styles.screen}
          onClick={(event) => {
            const target = event.target as Element;
            if (isBig && current) attempt(() => current?.instance?.click?.(target, event));
          }}
          onWheel={(event) => {
            // A sideways turn is for the pictures of a post.
            if (!isBig || Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
            event.stopPropagation();
            event.preventDefault();
            const dy = inPixels(event, event.deltaY, event.currentTarget.clientHeight);
            if (current) attempt(() => current?.instance?.wheel?.(dy, event));
          }}
        >
          {current ? <Area key="app" area={current.area} /> : home()}
        </div>
        <footer class={styles.hint}>{hint}</footer>
        <button type="button" class={styles.home} title="Home" onClick={goHome} />
      </>,
    );
  }

  const home = () => (
    <div class={styles.desk}>
      <b class={styles.clock}>{context.time || '--:--'}</b>
      <span class={styles.owner}>
        <bdi>{context.name || 'Phone'}</bdi>
      </span>
      <div class={styles.grid}>
        {Array.from({ length: APP_CELLS }, (_, cell) => {
          const app = apps[cell];
          const isLit = app?.id === 'flash' && isLight;
          return (
            <button
              type="button"
              key={cell}
              class={styles.tile}
              data-selected={cell === selected}
              data-lit={isLit}
              onMouseMove={() => {
                if (cell === selected) return;
                selected = cell;
                redraw();
              }}
              onClick={() => openCell(cell)}
            >
              <i style={{ background: isLit ? '#ffe14d' : app && (app.color || '#3a4456') }}>
                {app && (app.icon || '▣')}
              </i>
              <span>{app?.name}</span>
            </button>
          );
        })}
      </div>
    </div>
  );

  hearKeys('phone', onKey);
  backdrop.addEventListener('mousedown', close);
  addEventListener('resize', redraw);

  return {
    get isEquipped() {
      return isEquipped;
    },
    get isCamera() {
      return camera.up;
    },
    get isLight() {
      return isLight;
    },
    setEquipped(equipped) {
      isEquipped = equipped;
      if (equipped) return;
      close();
      isLight = false;
    },
    close,
    toggleLight,
    getZoom: () => camera.zoom,
    takePress: camera.press,
    registerApp(app) {
      apps = withApp(apps, app);
      redraw();
    },
  };
}

/** The app's own area, which it draws itself. */
const Area = ({ area }: { area: HTMLElement }) => (
  <div
    class={styles.frame}
    ref={(frame) => {
      if (frame && frame.firstChild !== area) frame.replaceChildren(area);
    }}
  />
);

/** A broken app blocks neither Backspace nor Escape. */
function attempt<T>(run: () => T): T | undefined {
  try {
    return run();
  } catch (error) {
    console.error('Phone app failed:', error);
    return undefined;
  }
}

function bigScale(width: number, height: number): number {
  const scale = Math.max(1, Math.min(BIG_MAX, (height - 50) / HEIGHT, (width - 40) / WIDTH));
  return Math.round(scale * 1000) / 1000;
}
