import type { GetSprite, PaintContext } from '../paint/paintContext';
import { type Pace, UNHURRIED } from '../paint/paintPace';
import { decodeStrokeStandalone, MARKER_CAP, type Stroke, strokeSeed } from '../paint/StrokeCodec';
import { drawStamps } from '../paint/sprayRender';
import { createRng } from '../paint/strokeShape';
import { toNumber } from '../sim/math';

/**
 * A sticker motif is a list of paint strokes on a square whose edge is the sticker's real size, so it comes out the
 * same at every resolution and on every machine. Packed: for each stroke its length in two bytes, low byte first,
 * then its standalone bytes. Carried as Base64.
 */

/** Edge of designs made before sizes existed, and of those that name none; m. */
export const STICKER_M = 1;
/** Edges offered for new designs, m. The server holds the same list. */
export const STICKER_SIZES: readonly number[] = [0.08, 0.12, 0.18, 0.25];
export const STICKER_DEFAULT_M = 0.25;
/** Every motif draws its chances from this surface id, wherever it lands. */
export const STICKER_SID = 777;
/** Farther than any drip starts, cm. */
export const NO_DRIP_D = 255;

export function packStrokes(list: readonly Uint8Array[]): Uint8Array {
  const packed = new Uint8Array(list.reduce((sum, stroke) => sum + 2 + stroke.length, 0));
  let at = 0;
  for (const stroke of list) {
    packed[at] = stroke.length & 255;
    packed[at + 1] = stroke.length >> 8;
    packed.set(stroke, at + 2);
    at += 2 + stroke.length;
  }
  return packed;
}

/** The strokes are views into `bytes`: who keeps them copies them. */
export function unpackStrokes(bytes: Uint8Array): Uint8Array[] {
  const strokes: Uint8Array[] = [];
  let at = 0;
  while (at < bytes.length) {
    const length = at + 2 <= bytes.length ? bytes[at] | (bytes[at + 1] << 8) : 0;
    const end = at + 2 + length;
    if (length === 0 || end > bytes.length) throw new Error('Corrupt sticker data');
    strokes.push(bytes.subarray(at + 2, end));
    at = end;
  }
  return strokes;
}

export function toB64(bytes: Uint8Array): string {
  let text = '';
  for (let at = 0; at < bytes.length; at += 8192) {
    text += String.fromCharCode(...bytes.subarray(at, at + 8192));
  }
  return btoa(text);
}

/** Fails on text that is not Base64. */
export function fromB64(text: string): Uint8Array {
  return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
}

/** Edge of a motif as it came with its data, m. */
export function motifEdge(srcM: unknown): number {
  const edge = toNumber(srcM);
  return edge > 0 ? edge : STICKER_M;
}

export function sizeLabel(metres: number): string {
  return metres > 0.5 ? 'Old 1 m design' : `${Math.round(metres * 100)} cm`;
}

/**
 * Draws a motif; `pxPerM` is the pixel edge divided by the motif's edge in metres. Fails on the first stroke that
 * does not decode.
 */
export function renderStrokes(
  surface: PaintContext,
  W: number,
  H: number,
  pxPerM: number,
  getSprite: GetSprite,
  list: readonly Uint8Array[],
): void {
  for (const bytes of list) {
    const stroke = decodeStrokeStandalone(bytes);
    // Without a pause the first part is all of it.
    drawInParts(surface, W, H, pxPerM, getSprite, stroke, UNHURRIED).next();
  }
}

/**
 * Draws one stroke of a motif and stops wherever the pace asks for a pause. Drips are kept by stroke record, so each
 * drawing needs records of its own.
 */
export function* drawInParts(
  surface: PaintContext,
  W: number,
  H: number,
  pxPerM: number,
  getSprite: GetSprite,
  stroke: Stroke,
  pace: Pace,
): Generator<void, void> {
  const random = createRng(strokeSeed(stroke), STICKER_SID);
  if (stroke.cap === MARKER_CAP) {
    stroke.pts = Array.from(stroke.pts, (value, i) => (i % 3 === 2 ? NO_DRIP_D : value));
  }
  for (let i = 0; i < stroke.n; i++) {
    let drawn = 0;
    do {
      drawn = drawStamps(surface, W, H, pxPerM, getSprite, stroke, i, random, 0, 0, pace, drawn);
      if (pace.pixels <= 0) yield;
    } while (drawn > 0);
  }
}
