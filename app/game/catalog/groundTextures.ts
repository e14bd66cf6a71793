import type { MeshStandardMaterial, Texture } from 'three';
import {
  _pvNoise,
  _pvRng,
  bevel,
  type Ctx,
  clipped,
  createPicture,
  dot,
  everywhere,
  hairline,
  type Picture,
  repeated,
  type Steps,
  stain,
} from './canvasTexture';
import { gm, om } from './primitives';

/** Paints a square floor picture of `size` pixels with the numbers of `draw`. */
export type FloorPainter = (ctx: Ctx, size: number, draw: () => number) => Steps;

export interface FloorOptions {
  /** Polygon-offset layer, 2 unless given. */
  layer?: number;
  rough?: number;
  /** Snow strength from 0 to 1. */
  snowK?: number;
}

/** Makes a value on first use and keeps it. */
function once<T>(make: () => T): () => T {
  let made: { value: T } | undefined;
  return () => {
    made ??= { value: make() };
    return made.value;
  };
}

function textured(texture: Texture | null, layer?: number): MeshStandardMaterial {
  const material = layer === undefined ? om(0xffffff) : gm(0xffffff, layer);
  material.map = texture;
  return material;
}

/** Sidewalk slabs of 50 cm in running bond, 2 × 2 m. */
const pavingPicture = createPicture(512, 512, paintPaving);
/** One metre of curb stone with a joint at both ends. */
const curbPicture = createPicture(256, 128, paintCurb);
/** Smooth cellar concrete, 4 × 4 m. */
const cellarPicture = createPicture(512, 512, paintCellar);

/** Sides of sidewalk slabs. */
export const pavingSideMat = once(() => om(0x858582));
/** Tops of sidewalk slabs; texture coordinates in units of 2 m. */
export const pavingTopMat = once(() => textured(pavingPicture.texture()));
/** Curb stones; they win over slab faces in the same plane. */
export const curbMat = once(() => textured(curbPicture.texture(), 2));

const paving = new Map<string, MeshStandardMaterial>();

/** Paving for a flat piece of w × d metres, slabs at true size. */
export function paveMat(w: number, d: number, layer = 2): MeshStandardMaterial {
  const key = `${w.toFixed(2)} ${d.toFixed(2)} ${layer}`;
  let material = paving.get(key);
  if (!material) {
    material = textured(repeated(pavingPicture.texture(), w / 2, d / 2), layer);
    paving.set(key, material);
  }
  return material;
}

const cellars = new Map<number, MeshStandardMaterial>();

/** Cellar floor for an 8 m tile. */
export function cellarMat(layer = 2): MeshStandardMaterial {
  let material = cellars.get(layer);
  if (!material) {
    material = textured(repeated(cellarPicture.texture(), 2, 2), layer);
    cellars.set(layer, material);
  }
  return material;
}

const floorPictures = new Map<string, Picture>();
const floors = new Map<string, MeshStandardMaterial>();

/** The picture of a floor finish; the first call for a key fixes who paints it. */
export function floorPicture(key: string, paint: FloorPainter): Picture {
  let picture = floorPictures.get(key);
  if (!picture) {
    picture = createPicture(512, 512, (ctx) => paint(ctx, 512, _pvRng(_flSeed(key))));
    floorPictures.set(key, picture);
  }
  return picture;
}

/** Paints all pictures of the ground before they are needed. */
export function* paintGround(): Steps {
  const pictures = [pavingPicture, curbPicture, cellarPicture, ...floorPictures.values()];
  for (const picture of pictures) yield* picture.paintAhead();
}

/** Floor finish for an 8 m tile. The first call for a key and layer fixes the options. */
export function floorMat(key: string, paint: FloorPainter, o: FloorOptions = {}): MeshStandardMaterial {
  const { layer = 2, rough = 1, snowK } = o;
  const id = `${key} ${layer}`;
  let material = floors.get(id);
  if (!material) {
    material = textured(repeated(floorPicture(key, paint).texture(), 4, 4), layer);
    material.roughness = rough;
    if (snowK !== undefined) material.userData.snowK = snowK;
    floors.set(id, material);
  }
  return material;
}

/** 32-bit hash of a texture key. */
function _flSeed(s: string): number {
  let hash = 7;
  for (let i = 0; i < s.length; i++) hash = (Math.imul(hash, 31) + s.charCodeAt(i)) | 0;
  return hash;
}

export function* paintPaving(ctx: Ctx): Steps {
  ctx.fillStyle = '#46443f';
  ctx.fillRect(0, 0, 512, 512);
  for (let row = 0; row < 4; row++) {
    const shifted = row % 2 === 1;
    // In shifted rows the first and the last slab are the two halves of one: same seed.
    for (let k = shifted ? -1 : 0; k < 4; k++) {
      paintSlab(ctx, 128 * k + (shifted ? 64 : 0), 128 * row, _pvRng(row * 17 + ((k + 4) % 4) * 131 + 7));
      yield;
    }
  }
  yield* _pvNoise(ctx, 512, 512, 12, 99);
}

function paintSlab(ctx: Ctx, left: number, top: number, draw: () => number): void {
  const tone = 158 + (draw() - 0.5) * 30;
  const red = (draw() - 0.5) * 6;
  const blue = (draw() - 0.5) * 6;
  const x = left + 2;
  const y = top + 2;
  const side = 124;
  clipped(ctx, x, y, side, side, () => {
    ctx.fillStyle = `rgb(${Math.trunc(tone + red + 2)},${Math.trunc(tone + 1)},${Math.trunc(tone + blue - 1)})`;
    ctx.fillRect(x, y, side, side);
    const light = ctx.createLinearGradient(x, y, x + side, y + side);
    light.addColorStop(0, 'rgba(255,255,255,0.07)');
    light.addColorStop(1, 'rgba(0,0,0,0.09)');
    ctx.fillStyle = light;
    ctx.fillRect(x, y, side, side);
    if (draw() < 0.35) {
      const cx = x + draw() * side;
      const cy = y + draw() * side;
      const radius = 20 + draw() * 35;
      stain(ctx, cx, cy, radius, '30,28,24', 0.1 + draw() * 0.12);
    }
    for (let i = 0; i < 90; i++) {
      const white = draw() < 0.5;
      const alpha = white ? 0.04 + draw() * 0.08 : 0.05 + draw() * 0.1;
      const gx = x + draw() * side;
      const gy = y + draw() * side;
      const w = draw() < 0.8 ? 1 : 2;
      dot(ctx, white ? '#fff' : '#000', alpha, gx, gy, w, draw() < 0.8 ? 1 : 2);
    }
    if (draw() < 0.12) {
      ctx.strokeStyle = 'rgba(25,25,25,0.55)';
      ctx.lineWidth = 1.1;
      const cx = x + draw() * side;
      hairline(ctx, draw, cx, y + draw() * side, 5, 36, 30);
    }
  });
  bevel(ctx, x, y, side, side, 0.2, 0.28, 1.5);
}

function* paintCurb(ctx: Ctx): Steps {
  const draw = _pvRng(31);
  ctx.fillStyle = '#b6b5b0';
  ctx.fillRect(0, 0, 256, 128);
  for (let i = 0; i < 700; i++) {
    const colour = draw() < 0.5 ? '#fff' : '#000';
    const alpha = 0.05 + draw() * 0.1;
    const x = draw() * 256;
    const y = draw() * 128;
    dot(ctx, colour, alpha, x, y, draw() < 0.8 ? 1 : 2, 1);
  }
  for (let i = 0; i < 3; i++) {
    const x = draw() * 256;
    const y = draw() * 128;
    stain(ctx, x, y, 25 + draw() * 30, '40,38,34', 0.14);
  }
  yield;
  for (const x of [0, 254]) dot(ctx, 'rgb(30,30,30)', 0.8, x, 0, 2, 128);
  yield* _pvNoise(ctx, 256, 128, 10, 5);
}

function* paintCellar(ctx: Ctx): Steps {
  const draw = _pvRng(4711);
  ctx.fillStyle = '#8d8e90';
  ctx.fillRect(0, 0, 512, 512);
  function* clouds(count: number, r0: number, r1: number, a0: number, a1: number): Steps {
    for (let i = 0; i < count; i++) {
      if (i % 10 === 0) yield;
      const x = draw() * 512;
      const y = draw() * 512;
      const radius = r0 + draw() * (r1 - r0);
      const dark = draw() < 0.5;
      const alpha = a0 + draw() * (a1 - a0);
      everywhere(x, y, (cx, cy) => {
        if (dark) stain(ctx, cx, cy, radius, '40,42,46', alpha, '128,128,128');
        else stain(ctx, cx, cy, radius, '215,216,218', alpha * 0.8, '128,128,128');
      });
    }
  }
  yield* clouds(26, 70, 170, 0.025, 0.055);
  yield* clouds(70, 25, 70, 0.015, 0.04);
  const pixel = (below: number) => Math.floor(draw() * below);
  for (let i = 0; i < 9000; i++) {
    if (i % 1500 === 0) yield;
    const dark = draw() < 0.55;
    const alpha = dark ? 0.05 + draw() * 0.1 : 0.04 + draw() * 0.08;
    const x = pixel(512);
    dot(ctx, dark ? 'rgb(30,32,36)' : 'rgb(235,236,238)', alpha, x, pixel(512));
  }
  for (let i = 0; i < 120; i++) {
    const alpha = 0.25 + draw() * 0.3;
    const x = pixel(510);
    const y = pixel(510);
    const w = draw() < 0.7 ? 1 : 2;
    dot(ctx, 'rgb(55,57,62)', alpha, x, y, w, draw() < 0.5 ? 1 : 2);
  }
  yield;
  yield* _pvNoise(ctx, 512, 512, 14, 7);
}
