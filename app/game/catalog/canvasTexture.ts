import { CanvasTexture, RepeatWrapping, SRGBColorSpace, type Texture } from 'three';
import { mulberry32 } from '../sim/random';

/** Drawing surface of the painters. */
export type Ctx = CanvasRenderingContext2D;

/** Every client draws the same picture. */
export const _pvRng = mulberry32;

/** Draws a picture into a repeating texture; without a page (server, tests) there is none. */
export function _pvTex(width: number, height: number, paint: (ctx: Ctx) => void): Texture | null {
  const ctx = newCanvas(width, height);
  if (!ctx) return null;
  paint(ctx);
  return repeating(ctx);
}

/** Painting in steps of a few milliseconds. */
export type Steps = Generator<undefined, void>;

/** A repeating picture that is painted once: step by step while there is time, or at once when it is needed. */
export interface Picture {
  texture(): Texture | null;
  paintAhead(): Steps;
}

export function createPicture(width: number, height: number, paint: (ctx: Ctx) => Steps): Picture {
  let texture: Texture | null = null;

  function* paintAll(): Steps {
    const ctx = newCanvas(width, height);
    if (!ctx) return;
    yield* paint(ctx);
    texture = repeating(ctx);
  }

  const steps = paintAll();
  return {
    texture() {
      while (!steps.next().done);
      return texture;
    },
    *paintAhead() {
      while (!steps.next().done) yield;
    },
  };
}

function newCanvas(width: number, height: number): Ctx | null {
  if (typeof document === 'undefined') return null;
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas.getContext('2d', { willReadFrequently: true });
}

function repeating({ canvas }: Ctx): Texture {
  const texture = new CanvasTexture(canvas);
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 8;
  return texture;
}

/** A copy with its own repeat; the drawn picture is shared. */
export function repeated(texture: Texture | null, u: number, v: number): Texture | null {
  if (!texture) return null;
  const copy = texture.clone();
  copy.repeat.set(u, v);
  return copy;
}

/** Rows of a picture that get their noise in one step. */
const BAND = 128;

/** Brightness noise, one value per pixel in row order. */
export function* _pvNoise(ctx: Ctx, w: number, h: number, amp: number, seed: number): Steps {
  const draw = _pvRng(seed);
  for (let y = 0; y < h; y += BAND) {
    const picture = ctx.getImageData(0, y, w, BAND);
    const { data } = picture;
    for (let i = 0; i < data.length; i += 4) {
      const change = (draw() - 0.5) * amp;
      // The array itself clamps and rounds.
      data[i] += change;
      data[i + 1] += change;
      data[i + 2] += change;
    }
    ctx.putImageData(picture, 0, y);
    yield;
  }
}

/** Colour text with each channel clamped and cut to a whole number. */
export function _flC(r: number, g: number, b: number): string {
  const channel = (v: number) => Math.trunc(Math.min(255, Math.max(0, v)));
  return `rgb(${channel(r)},${channel(g)},${channel(b)})`;
}

/** Filled rectangle of a colour at an alpha; a fixed colour text is cheaper than one text per alpha. */
export function dot(ctx: Ctx, colour: string, alpha: number, x: number, y: number, w = 1, h = 1): void {
  ctx.globalAlpha = alpha;
  ctx.fillStyle = colour;
  ctx.fillRect(x, y, w, h);
  ctx.globalAlpha = 1;
}

/** Round stain that fades to nothing at its radius; `r`, `g`, `b` is its colour. */
export function stain(
  ctx: Ctx,
  x: number,
  y: number,
  radius: number,
  rgb: string,
  alpha: number,
  edge = rgb,
) {
  const fade = ctx.createRadialGradient(x, y, 0, x, y, radius);
  fade.addColorStop(0, `rgba(${rgb},${alpha})`);
  fade.addColorStop(1, `rgba(${edge},0)`);
  ctx.fillStyle = fade;
  ctx.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
}

/** Draws within a rectangle only. */
export function clipped(ctx: Ctx, x: number, y: number, w: number, h: number, paint: () => void): void {
  ctx.save();
  ctx.beginPath();
  ctx.rect(x, y, w, h);
  ctx.clip();
  paint();
  ctx.restore();
}

/** A lit edge on top and left and a dark one at the bottom and right of a slab. */
export function bevel(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  h: number,
  light: number,
  dark: number,
  px = 1,
): void {
  dot(ctx, '#fff', light, x, y, w, px);
  dot(ctx, '#fff', light, x, y, px, h);
  if (dark === 0) return;
  dot(ctx, '#000', dark, x, y + h - px, w, px);
  dot(ctx, '#000', dark, x + w - px, y, px, h);
}

/** A thin broken line of `steps` parts that starts at x, y and leans downwards. */
export function hairline(
  ctx: Ctx,
  draw: () => number,
  x: number,
  y: number,
  steps: number,
  dx: number,
  dy: number,
): void {
  ctx.beginPath();
  ctx.moveTo(x, y);
  let px = x;
  let py = y;
  for (let i = 0; i < steps; i++) {
    px += (draw() - 0.5) * dx;
    py += (draw() - 0.3) * dy;
    ctx.lineTo(px, py);
  }
  ctx.stroke();
}

/** Draws nine times, one picture apart, so that a large shape continues across every edge. */
export function everywhere(x: number, y: number, paint: (x: number, y: number) => void): void {
  for (const dx of [-512, 0, 512]) for (const dy of [-512, 0, 512]) paint(x + dx, y + dy);
}

export type Rgb = readonly [number, number, number];
/** The next of a picture's repeatable numbers, 0 to below 1. */
export type Draw = () => number;

/** Calls `fn` at `x0` and one picture further left, where that span can be seen. */
export function _flWrap(N: number, x0: number, w: number, fn: (x: number) => void): void {
  for (const x of [x0, x0 - N]) if (x < N && x + w > 0) fn(x);
}

/** Paints the whole picture in one colour. */
export function cover(ctx: Ctx, N: number, colour: Rgb): void {
  ctx.fillStyle = _flC(...colour);
  ctx.fillRect(0, 0, N, N);
}
