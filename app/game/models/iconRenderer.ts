import {
  Box3,
  DirectionalLight,
  Group,
  HemisphereLight,
  MathUtils,
  MeshStandardMaterial,
  OrthographicCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { clamp } from '../sim/math';
import { buildParts } from './build';
import { CHAR_COLORS } from './defaultOutfit';
import { createEncoder, type Encoder, encodeNow, type Painted } from './encoder';
import { DEFAULT_VIEW } from './itemViews';
import { LOGO_MAKERS } from './logos';
import { isHexColor } from './partMath';
import type { IconSpec, IconView, Part } from './types';

declare global {
  /** Pixels per cell unit while the inventory is open; set and removed by its window. */
  var __iconK: number | undefined;
}

export interface IconRenderer {
  /** Gets ready without holding up a frame; drawing works without it too. */
  warmUp(): Promise<void>;
  /** A picture as a PNG address, at once; null without parts or without 3D. Never kept. */
  draw(spec: IconSpec | null | undefined, wCells?: number, hCells?: number): string | null;
  /** The kept picture of a key at the present density. A missing one is drawn now and packed meanwhile. */
  get(key: string, spec: IconSpec, wCells?: number, hCells?: number): Promise<string | null>;
  /** The kept picture without drawing; undefined: none yet. */
  kept(key: string): string | null | undefined;
  clear(): void;
}

export interface IconRendererEnv {
  stage?(): Stage;
  encode?: Encoder;
}

/** An inventory cell in pixels at display scale 1: gives a picture its proportions and size. */
const CELL_W = 74.5;
const CELL_H = 76;

const PALETTE: Readonly<Record<string, string>> = { ...CHAR_COLORS, team: '#3ddc84' };
const NO_ACCENT = '#bbbbbb';

export function createIconRenderer(env: IconRendererEnv = {}): IconRenderer {
  const { stage: newStage = createStage, encode = createEncoder() } = env;
  const pictures = new Map<string, string | null>();
  const drawing = new Map<string, Promise<string | null>>();
  const materials = new Map<string, MeshStandardMaterial>();
  let stage: Stage | undefined;
  let impossible = false;
  let generation = 0;

  function material(color: string): MeshStandardMaterial {
    let known = materials.get(color);
    if (!known) {
      known = new MeshStandardMaterial({ color, flatShading: true });
      materials.set(color, known);
    }
    return known;
  }

  /** The stage, made again after the graphics context was lost. */
  function readyStage(): Stage | undefined {
    if (stage && isLost(stage)) {
      stage.renderer.dispose();
      stage = undefined;
    }
    if (stage || impossible) return stage;
    try {
      stage = newStage();
    } catch {
      impossible = true;
    }
    return stage;
  }

  /** Draws onto the stage's canvas; the size is that of the finished picture. */
  function paint(spec: IconSpec | null | undefined, wCells?: number, hCells?: number): Drawn | null {
    const ready = spec?.parts?.length ? readyStage() : undefined;
    if (!spec || !ready) return null;
    const { renderer, scene, camera, holder } = ready;
    const wc = cells(wCells, 8);
    const hc = cells(hCells, 12);
    const scale = iconScale();
    // A little over twice the size shown is enough for smooth edges.
    const res = Math.min(384, 1600 / wc, 1600 / hc, Math.ceil(2.1 * CELL_H * scale));
    const [pw, ph] = [Math.round(wc * res), Math.round(hc * res)];

    const accent = isHexColor(spec.acc) ? spec.acc : NO_ACCENT;
    const palette = Object.fromEntries(
      Object.entries({ ...PALETTE, acc: accent }).map(([name, color]) => [name, material(color)]),
    );
    const view = viewOf(spec.view);
    const model = buildParts(new Group(), spec.parts, { palette });
    // About the picture's own axes: the model's yaw first, then pitch, then roll.
    const [pitch, yaw, roll] = [view.pitch, view.yaw, view.roll].map(MathUtils.degToRad);
    model.rotation.set(pitch, yaw, roll, 'ZXY');
    holder.clear();
    holder.add(model);
    holder.updateMatrixWorld(true);
    aim(camera, new Box3().setFromObject(model, true), view, (wc * CELL_W) / (hc * CELL_H));
    reserve(renderer, pw, ph);
    renderer.render(scene, camera);
    holder.clear();

    const [tw, th] = [Math.round(wc * CELL_W * scale), Math.round(hc * CELL_H * scale)];
    const smaller = tw > 8 && th > 8 && (tw < pw || th < ph);
    return { canvas: renderer.domElement, from: [pw, ph], to: smaller ? [tw, th] : [pw, ph], stage: ready };
  }

  /** Undefined: interrupted, the next request draws it again. */
  async function packed(drawn: Drawn): Promise<string | undefined> {
    try {
      const picture = await encode(drawn);
      // A lost context leaves an empty picture.
      return isLost(drawn.stage) ? undefined : (picture ?? undefined);
    } catch {
      return undefined;
    }
  }

  async function produce(place: string, painted: Drawn): Promise<string | null> {
    const started = generation;
    const picture = await packed(painted);
    // Cleared meanwhile: it may show an old model.
    if (started === generation) {
      drawing.delete(place);
      if (picture) pictures.set(place, picture);
    }
    return picture ?? null;
  }

  return {
    async warmUp() {
      const ready = readyStage();
      if (!ready) return;
      // A plain part and a textured one: all materials of item pictures.
      const parts: Part[] = [{ c: '#ffffff' }, { lg: LOGO_MAKERS[0] }];
      await ready.renderer.compileAsync(buildParts(new Group(), parts), ready.camera, ready.scene);
      // The first picture waits for the graphics card; nobody waits for this one.
      paint({ parts });
    },
    draw(spec, wCells, hCells) {
      const painted = paint(spec, wCells, hCells);
      if (!painted) return null;
      const picture = encodeNow(painted);
      return isLost(painted.stage) ? null : picture;
    },
    async get(key, spec, wCells, hCells) {
      const place = densityKey(key);
      const known = pictures.get(place);
      if (known !== undefined) return known;
      const started = drawing.get(place);
      if (started) return started;
      const painted = paint(spec, wCells, hCells);
      if (!painted) {
        pictures.set(place, null);
        return null;
      }
      // Takes its copy of the canvas before anything else is drawn there.
      const picture = produce(place, painted);
      drawing.set(place, picture);
      return picture;
    },
    kept: (key) => pictures.get(densityKey(key)),
    clear() {
      generation++;
      pictures.clear();
      drawing.clear();
    },
  };
}

interface Drawn extends Painted {
  stage: Stage;
}

/** Draws into the canvas's upper left corner: a canvas that changes its size costs many times the drawing. */
function reserve(renderer: Stage['renderer'], width: number, height: number): void {
  const canvas = renderer.domElement;
  if (canvas.width < width) canvas.width = width;
  if (canvas.height < height) canvas.height = height;
  renderer.setViewport(0, canvas.height - height, width, height);
  renderer.setScissor(0, canvas.height - height, width, height);
}

function isLost({ renderer }: Stage): boolean {
  return renderer.getContext().isContextLost();
}

export interface Stage {
  renderer: Pick<
    WebGLRenderer,
    'getContext' | 'compileAsync' | 'render' | 'setViewport' | 'setScissor' | 'dispose' | 'domElement'
  >;
  scene: Scene;
  camera: OrthographicCamera;
  holder: Group;
}

function createStage(): Stage {
  const canvas = document.createElement('canvas');
  // Room for most items from the start: growing later holds up a frame.
  canvas.width = 1152;
  canvas.height = 1152;
  const renderer = new WebGLRenderer({ canvas, antialias: true, alpha: true });
  // Asking for errors would wait for the compiler.
  renderer.debug.checkShaderErrors = false;
  renderer.setPixelRatio(1);
  renderer.setClearColor(0x000000, 0);
  renderer.setScissorTest(true);
  const scene = new Scene();
  const sun = new DirectionalLight(0xffffff, 1.6);
  sun.position.set(1.5, 2.5, 3);
  const back = new DirectionalLight(0x88aaff, 0.5);
  back.position.set(-2, 1, -2);
  const holder = new Group();
  scene.add(new HemisphereLight(0xdfe8ff, 0x2a2f3a, 1.1), sun, back, holder);
  return { renderer, scene, holder, camera: new OrthographicCamera(-1, 1, 1, -1, 0.1, 60) };
}

/** Fits the turned model into the picture with a tenth of margin. */
function aim(camera: OrthographicCamera, box: Box3, view: IconView, aspect: number): void {
  const size = box.isEmpty() ? new Vector3() : box.getSize(new Vector3());
  const centre = box.isEmpty() ? new Vector3() : box.getCenter(new Vector3());
  const halfHeight = (Math.max(size.y / 2, size.x / 2 / aspect, 0.01) * 1.1) / view.zoom;
  const halfWidth = halfHeight * aspect;
  camera.left = -halfWidth;
  camera.right = halfWidth;
  camera.top = halfHeight;
  camera.bottom = -halfHeight;
  camera.position.set(centre.x - view.x * halfWidth, centre.y - view.y * halfHeight, centre.z + 10);
  camera.updateProjectionMatrix();
}

/** A stored view may lack fields or hold odd values. */
export function viewOf(stored: Partial<IconView> | undefined): IconView {
  const view = { ...DEFAULT_VIEW, ...stored };
  const number = (value: unknown) => (Number.isFinite(Number(value)) ? Number(value) : 0);
  return {
    yaw: number(view.yaw),
    pitch: number(view.pitch),
    roll: number(view.roll),
    zoom: clamp(number(view.zoom) || 1, 0.2, 4),
    x: number(view.x),
    y: number(view.y),
  };
}

function cells(wanted: number | undefined, most: number): number {
  return clamp(Math.round(wanted ?? 0) || 1, 1, most);
}

function iconScale(): number {
  const hint = globalThis.__iconK;
  if (hint !== undefined && Number.isFinite(hint)) return Math.max(1, hint);
  return Math.max(2.5, 2 * (globalThis.devicePixelRatio || 1));
}

/** Each display density has its own pictures. */
function densityKey(key: string): string {
  return `${key}@${Math.round(iconScale() * 8)}`;
}
