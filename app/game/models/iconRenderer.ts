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
import { CHAR_COLORS } from './defaults';
import { DEFAULT_VIEW } from './itemKind';
import { isHexColor } from './partMath';
import { type DrawingSurface, drawingSurface } from './surface';
import type { IconSpec, IconView } from './types';

declare global {
  /** Pixels per cell unit while the inventory is open; set and removed by its window. */
  var __iconK: number | undefined;
}

export interface IconRenderer {
  /** A picture as a PNG address; null without parts or without 3D. Never kept. */
  draw(spec: IconSpec | null | undefined, wCells?: number, hCells?: number): string | null;
  /** The kept picture of a key at the present density, drawn when missing. */
  get(key: string, spec: IconSpec, wCells?: number, hCells?: number): string | null;
  /** The same without drawing; undefined: not drawn yet. */
  kept(key: string): string | null | undefined;
  clear(): void;
}

/** An inventory cell in pixels at display scale 1: gives a picture its proportions and size. */
const CELL_W = 74.5;
const CELL_H = 76;

const PALETTE: Readonly<Record<string, string>> = { ...CHAR_COLORS, team: '#3ddc84' };
const NO_ACCENT = '#bbbbbb';

export function createIconRenderer(): IconRenderer {
  let stage: Stage | undefined;
  let impossible = false;
  let reducer: DrawingSurface | undefined;
  const pictures = new Map<string, string | null>();
  const materials = new Map<string, MeshStandardMaterial>();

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
    if (stage?.renderer.getContext().isContextLost()) dropStage();
    if (stage || impossible) return stage;
    try {
      stage = createStage();
    } catch {
      impossible = true;
    }
    return stage;
  }

  function dropStage() {
    stage?.renderer.dispose();
    stage = undefined;
  }

  /** Undefined: the graphics context was lost on the way, the next try may succeed. */
  function attempt(
    spec: IconSpec | null | undefined,
    wCells?: number,
    hCells?: number,
  ): string | null | undefined {
    if (!spec?.parts?.length) return null;
    const ready = readyStage();
    if (!ready) return null;
    const { renderer, scene, camera, holder } = ready;
    const wc = cells(wCells, 8);
    const hc = cells(hCells, 12);
    const res = Math.min(384, 1600 / wc, 1600 / hc);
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

    renderer.setSize(pw, ph, false);
    renderer.render(scene, camera);
    const picture = reduced(renderer.domElement, pw, ph, wc, hc);
    holder.clear();
    // A lost context leaves an empty picture.
    if (renderer.getContext().isContextLost()) {
      dropStage();
      return undefined;
    }
    return picture;
  }

  /** Scaled once, in high quality, to the size shown: browsers scale small pictures poorly. */
  function reduced(canvas: HTMLCanvasElement, pw: number, ph: number, wc: number, hc: number): string {
    const scale = iconScale();
    const [tw, th] = [Math.round(wc * CELL_W * scale), Math.round(hc * CELL_H * scale)];
    if (tw > 8 && th > 8 && (tw < pw || th < ph)) {
      try {
        reducer ??= drawingSurface(tw, th);
        if (reducer) {
          reducer.canvas.width = tw;
          reducer.canvas.height = th;
          reducer.context.imageSmoothingQuality = 'high';
          reducer.context.drawImage(canvas, 0, 0, tw, th);
          return reducer.canvas.toDataURL('image/png');
        }
      } catch {
        // The full-size picture serves as well.
      }
    }
    return canvas.toDataURL('image/png');
  }

  return {
    draw: (spec, wCells, hCells) => attempt(spec, wCells, hCells) ?? null,
    get(key, spec, wCells, hCells) {
      const place = densityKey(key);
      const known = pictures.get(place);
      if (known !== undefined) return known;
      const picture = attempt(spec, wCells, hCells);
      if (picture !== undefined) pictures.set(place, picture);
      return picture ?? null;
    },
    kept: (key) => pictures.get(densityKey(key)),
    clear: () => pictures.clear(),
  };
}

interface Stage {
  renderer: WebGLRenderer;
  scene: Scene;
  camera: OrthographicCamera;
  holder: Group;
}

function createStage(): Stage {
  // The picture is read back after drawing.
  const renderer = new WebGLRenderer({ antialias: true, alpha: true, preserveDrawingBuffer: true });
  renderer.setPixelRatio(1);
  renderer.setClearColor(0x000000, 0);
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
  return clamp(Math.round(Number(wanted)) || 1, 1, most);
}

function iconScale(): number {
  const hint = globalThis.__iconK;
  if (hint !== undefined && Number.isFinite(hint)) return Math.max(1, hint);
  return Math.max(2.5, 2 * (globalThis.devicePixelRatio || 1));
}

/** Each display density has its own pictures. */
function densityKey(key: string): string {
  const hint = globalThis.__iconK;
  return `${key}@${hint !== undefined && Number.isFinite(hint) ? Math.round(hint * 8) : 0}`;
}
