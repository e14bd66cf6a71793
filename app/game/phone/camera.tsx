import { clamp } from '../sim/math';
import { mountView } from '../ui/view';
import { notchesOf } from '../ui/wheel';
import { Icon, PICTURE } from './builtinApps';
import styles from './camera.module.css';
import { isJpeg, MAX_PHOTOS, type PhotoStore } from './photoStore';

/** The longest side of a photo, px. */
const LONGEST = 1400;
const QUALITY = 0.86;
/** How long a frame of the game is waited for, ms. */
const PATIENCE = 1500;
const NOTE_MS = 1600;
const ZOOM = { max: 5, step: 0.2 };

/** Gets the 3D view's surface once, right after the next picture was drawn and before the hand is. */
export type Grab = (take: (surface: HTMLCanvasElement) => void) => void;

export interface CameraEnv {
  store: PhotoStore;
  grab: Grab;
  /** 0 .. 1 */
  volume(): number;
  openPhotos(): void;
  close(): void;
}

export interface Viewfinder {
  readonly up: boolean;
  /** 1 while it is down. */
  readonly zoom: number;
  set(up: boolean): void;
  /** A key press; true: it was the camera's. */
  key(event: KeyboardEvent): boolean;
  /** A press of the left button somewhere in the page; true: it was a shot or one of the buttons. */
  press(target: EventTarget | null): boolean;
  /** Draws the newest state, after the photos or the size of the page have changed. */
  redraw(): void;
}

export interface Frame {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** What the photo will show, in pixels of the page. */
export function photoFrame(width: number, height: number, land: boolean): Frame {
  const h = land ? 0 : Math.min(0.84 * height, (0.9 * width * 4) / 3);
  const w = land ? Math.min(0.72 * width, (0.84 * height * 4) / 3) : (h * 3) / 4;
  const tall = land ? (w * 3) / 4 : h;
  return { width: w, height: tall, left: (width - w) / 2, top: (height - tall) / 2 };
}

/** Size of the stored photo: never larger than what was seen. */
export function photoSize(width: number, height: number): [width: number, height: number] {
  const scale = Math.min(1, LONGEST / Math.max(width, height));
  return [Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale))];
}

export function zoomed(zoom: number, by: number): number {
  return clamp(Math.round((zoom + by) * 10) / 10, 1, ZOOM.max);
}

export function createCamera(env: CameraEnv): Viewfinder {
  const { store } = env;
  const view = mountView('phCam');
  view.root.classList.add(styles.camera);
  let land = false;
  let zoom = 1;
  let busy = false;
  let note = '';
  let flashes = 0;
  let noteTimer: ReturnType<typeof setTimeout> | undefined;

  function say(text: string) {
    clearTimeout(noteTimer);
    note = text;
    noteTimer = setTimeout(() => say(''), NOTE_MS);
    if (!text) clearTimeout(noteTimer);
    redraw();
  }

  function set(up: boolean) {
    if (up === view.shown) return;
    zoom = 1;
    // The last photo's flash would light up again.
    flashes = 0;
    document.body.classList.toggle('phcam', up);
    if (up) view.show();
    else view.hide();
    redraw();
  }

  function turnZoom(by: number) {
    zoom = zoomed(zoom, by);
    redraw();
  }

  function rotate() {
    land = !land;
    redraw();
  }

  async function shoot() {
    if (!view.shown || busy) return;
    const count = store.photos.length;
    if (count >= MAX_PHOTOS) {
      say(`Storage full (${count}/${MAX_PHOTOS}) - delete photos in Photos`);
      return;
    }
    busy = true;
    const across = land;
    const data = await picture(photoFrame(innerWidth, innerHeight, across), env.grab).catch((error) => {
      console.warn('Photo failed:', error);
      return '';
    });
    busy = false;
    if (!isJpeg(data)) {
      say('Photo failed');
      return;
    }
    const t = Date.now();
    const id = t.toString(36) + Math.floor(Math.random() * 1296).toString(36);
    if (!(await store.add({ id, data, land: across, t }))) {
      say('Storage full');
      return;
    }
    flashes++;
    playShutter(env.volume());
    say('Saved to Photos');
  }

  const KEYS: Readonly<Record<string, () => void>> = {
    Enter: shoot,
    NumpadEnter: shoot,
    Tab: rotate,
    ArrowLeft: env.openPhotos,
    Backspace: env.close,
  };

  function redraw() {
    if (!view.shown) return;
    const frame = photoFrame(innerWidth, innerHeight, land);
    const count = store.photos.length;
    const [newest] = store.photos;
    view.draw(
      <>
        <div
          class={styles.frame}
          style={{
            left: `${frame.left}px`,
            top: `${frame.top}px`,
            width: `${frame.width}px`,
            height: `${frame.height}px`,
          }}
        >
          <span class={styles.count} data-full={count >= MAX_PHOTOS}>
            PHOTO {count}/{MAX_PHOTOS}
          </span>
          <span class={styles.zoom}>{zoom.toFixed(1)}x</span>
          {note && (
            <p class={styles.note} role="status">
              {note}
            </p>
          )}
        </div>
        <div class={styles.buttons}>
          <button type="button" title="Photos" onClick={env.openPhotos}>
            {newest ? <img src={newest.data} alt="" /> : <Icon path={PICTURE} />}
          </button>
          <button type="button" title="Shutter" class={styles.shutter} onClick={shoot} />
          <button type="button" title="Rotate (portrait / landscape)" onClick={rotate}>
            ⟳
          </button>
          <button type="button" title="Close camera" onClick={env.close}>
            ✕
          </button>
        </div>
        <p class={styles.hint}>
          Click / Enter Shutter · Tab Portrait/Landscape · ↑↓ / Wheel Zoom · ← Photos · ⌫ Exit
        </p>
        {flashes > 0 && <div key={flashes} class={styles.flash} />}
      </>,
    );
  }

  addEventListener(
    'wheel',
    (event) => {
      if (!view.shown) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      turnZoom(-notchesOf(event) * ZOOM.step);
    },
    { capture: true, passive: false },
  );

  return {
    get up() {
      return view.shown;
    },
    get zoom() {
      return zoom;
    },
    set,
    redraw,
    key(event) {
      const { code, repeat } = event;
      if (code === 'ArrowUp' || code === 'ArrowDown') turnZoom(code === 'ArrowUp' ? ZOOM.step : -ZOOM.step);
      else if (!Object.hasOwn(KEYS, code)) return false;
      else if (!repeat) KEYS[code]();
      return true;
    },
    press(target) {
      if (!view.shown) return false;
      if (!(target instanceof Element && target.closest(`.${styles.buttons}`))) shoot();
      return true;
    },
  };
}

/** Cuts the frame out of the game's next picture. It is scaled and encoded beside the game. */
function picture(frame: Frame, grab: Grab): Promise<string> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('No picture was drawn')), PATIENCE);
    grab((surface) => {
      clearTimeout(timer);
      const shown = surface.getBoundingClientRect();
      const [kx, ky] = [surface.width / shown.width, surface.height / shown.height];
      const [width, height] = [frame.width * kx, frame.height * ky];
      const [resizeWidth, resizeHeight] = photoSize(width, height);
      createImageBitmap(
        surface,
        (frame.left - shown.left) * kx,
        (frame.top - shown.top) * ky,
        width,
        height,
        {
          resizeWidth,
          resizeHeight,
          resizeQuality: 'high',
        },
      )
        .then(encoded)
        .then(resolve, reject);
    });
  });
}

async function encoded(image: ImageBitmap): Promise<string> {
  const surface = new OffscreenCanvas(image.width, image.height);
  surface.getContext('bitmaprenderer')!.transferFromImageBitmap(image);
  const blob = await surface.convertToBlob({ type: 'image/jpeg', quality: QUALITY });
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });
}

/** A short click of noise. */
function playShutter(volume: number) {
  if (!(volume > 0)) return;
  try {
    const output = new AudioContext();
    const count = Math.floor(0.09 * output.sampleRate);
    const buffer = output.createBuffer(1, count, output.sampleRate);
    const samples = buffer.getChannelData(0);
    for (let k = 0; k < count; k++) {
      samples[k] = (Math.random() * 2 - 1) * (1 - k / count) ** 3 * (k % 600 >= 300 ? 0.5 : 1);
    }
    const source = new AudioBufferSourceNode(output, { buffer });
    source.connect(new GainNode(output, { gain: 0.25 * Math.min(1, volume) })).connect(output.destination);
    source.start();
    setTimeout(() => output.close(), 400);
  } catch {
    // a photo without a click
  }
}
