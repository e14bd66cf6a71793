import { setImmediate } from 'node:timers/promises';
import { type Canvas, createCanvas } from '@napi-rs/canvas';
import { decodeStrokeStandalone, type Stroke, strokeSeed } from '../app/game/paint/StrokeCodec';
import { drawStrokeEnd, drawStrokePoint, makeSpriteCache } from '../app/game/paint/sprayRender';
import { createRng, isEdgePoint, SPILL_PX, surfaceLayout } from '../app/game/paint/strokeShape';
import type { PaintSurfaceSize } from '../app/game/paint/wall/PaintSurface';

/** Strokes drawn before others get their turn. */
const STROKES_AT_ONCE = 20;

const getSprite = makeSpriteCache(createCanvas);

/**
 * The picture that stands for a wall's strokes, as stored and in their order: a PNG with a margin for the
 * mist that reaches over the edges. It is sent in a surface image frame, before the strokes made since.
 */
export async function drawWallPicture(
  wall: PaintSurfaceSize,
  strokes: Iterable<Uint8Array>,
): Promise<Uint8Array> {
  const canvas = await drawWall(wall, strokes, SPILL_PX);
  return canvas.encode('png');
}

/** The wall itself, with `margin` pixels on every side. */
export async function drawWall(
  wall: PaintSurfaceSize,
  strokes: Iterable<Uint8Array>,
  margin = 0,
): Promise<Canvas> {
  const { W, H } = surfaceLayout(wall.widthM, wall.heightM);
  const canvas = createCanvas(W + 2 * margin, H + 2 * margin);
  let drawn = 0;
  for (const bytes of strokes) {
    drawStroke(canvas, wall, decodeStrokeStandalone(bytes), margin);
    if (++drawn % STROKES_AT_ONCE === 0) await setImmediate();
  }
  return canvas;
}

function drawStroke(canvas: Canvas, wall: PaintSurfaceSize, stroke: Stroke, margin: number): void {
  const { W, H, pxPerM } = surfaceLayout(wall.widthM, wall.heightM);
  const context = canvas.getContext('2d');
  const rng = createRng(strokeSeed(stroke), wall.id);
  context.globalCompositeOperation = stroke.erase ? 'destination-out' : 'source-over';
  for (let i = 0; i < stroke.n; i++) {
    // Points on a seam are drawn by both panels, so their mist stays out of the margin.
    const onSeam = margin > 0 && isEdgePoint(stroke, i);
    if (onSeam) {
      context.save();
      context.beginPath();
      context.rect(margin, margin, W, H);
      context.clip();
    }
    drawStrokePoint(context, W, H, pxPerM, getSprite, stroke, i, rng, margin, margin);
    if (onSeam) context.restore();
  }
  if (!stroke.erase) drawStrokeEnd(context, W, H, pxPerM, stroke, margin, margin);
}
