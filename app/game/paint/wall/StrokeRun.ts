import type { Random } from '../../sim/random';
import { DRIP_REACH_M, hasDripped, hasDrips } from '../drips';
import { type Bounds, canDrip, pointBounds, reachesSurface } from '../paintBounds';
import { createPaintCanvas } from '../paintCanvas';
import { catchUp, type Pace } from '../paintPace';
import { MARKER_CAP, type Stroke, strokeSeed } from '../StrokeCodec';
import { drawStamps, drawStrokeEnd, makeSpriteCache } from '../sprayRender';
import { isEdgePoint } from '../strokeShape';
import type { PaintSurface } from './PaintSurface';
import type { PaintWork, Sheet, Target } from './paintWork';
import type { PaintStamp } from './seams';

const getSprite = makeSpriteCache(createPaintCanvas);
const bounds: Bounds = { x0: 0, y0: 0, x1: 0, y1: 0 };

/** A stroke on its way onto the surfaces that it reaches. */
export class StrokeRun implements PaintWork {
  readonly stroke: Stroke;
  from: PaintSurface;
  stamp: PaintStamp;
  targets: Target[];
  overEdge = false;

  /** One generator for each surface, made for the first point that reaches it. */
  protected readonly generators = new Map<PaintSurface, Random>();
  // Where `step` goes on: the point, the surface, and the stamps of the point that are drawn there.
  point = 0;
  private target = 0;
  private stamps = 0;

  /** The stamp of a stroke that is still being made follows when it is finished. */
  constructor(stroke: Stroke, from: PaintSurface, targets: Target[], stamp: PaintStamp = { key: 0, nth: 0 }) {
    this.stroke = stroke;
    this.from = from;
    this.targets = targets;
    this.stamp = stamp;
  }

  get isDone(): boolean {
    return this.point === this.stroke.n;
  }

  /** An eraser works on what is there, so packed pictures come back first. */
  isReady(): boolean {
    let isReady = true;
    if (!this.stroke.erase) return isReady;
    for (const { surface, isGone } of this.targets) {
      if (!isGone) isReady = surface.picture.wake(true) && isReady;
    }
    return isReady;
  }

  /** Draws the next point on one surface, or a part of it when there is much to draw. */
  step(): void {
    const target = this.targets[this.target];
    this.stamps = this.drawOn(target, this.point, target.surface.picture.pace);
    if (this.stamps > 0) return;
    this.target = (this.target + 1) % this.targets.length;
    if (this.target === 0) this.point++;
  }

  /** Draws what only a finished stroke shows: the drops of marker drips. */
  finish(): void {
    const { stroke, from } = this;
    if (stroke.cap !== MARKER_CAP || stroke.erase || stroke.n === 0) return;
    const { W, H, pxPerM } = from;
    for (const target of this.targets) {
      const { ox, oy, isReached, isGone } = target;
      if (!isReached || isGone) continue;
      const boundsOf = (i: number) => pointBounds(stroke, i, W, H, pxPerM, ox, oy, bounds);
      let sheet = this.sheetFor(target, boundsOf(0));
      for (let i = 1; i < stroke.n; i++) sheet = this.sheetFor(target, boundsOf(i));
      drawStrokeEnd(sheet.use(), W, H, pxPerM, stroke, ox, oy);
      if (!hasDrips(stroke)) continue;
      for (let i = 0; i < stroke.n; i++) sheet.mark(boundsOf(i));
    }
  }

  /** Answers how many stamps of the point are drawn when the pace asks for a pause, else 0. */
  protected drawOn(target: Target, i: number, pace: Pace): number {
    if (!this.reaches(target, i)) return 0;
    const { stroke, from } = this;
    const { W, H, pxPerM } = from;
    const { surface, ox, oy } = target;
    surface.picture.hasPaint ||= !stroke.erase;
    const sheet = this.sheetFor(target, pointBounds(stroke, i, W, H, pxPerM, ox, oy, bounds));
    const context = sheet.use();
    const rng = this.generatorOf(surface);
    if (stroke.erase) context.globalCompositeOperation = 'destination-out';
    const { stamps } = this;
    const drawn = drawStamps(context, W, H, pxPerM, getSprite, stroke, i, rng, ox, oy, pace, stamps);
    context.globalCompositeOperation = 'source-over';
    catchUp(pace, context);
    // Few points drip, but for those that may, the bounds hold the longest drip.
    if (canDrip(stroke) && !hasDripped(stroke, i)) bounds.y1 -= DRIP_REACH_M * pxPerM;
    sheet.mark(bounds);
    return drawn;
  }

  /** Whether there is something to draw of point i; notes how far the stroke gets. */
  private reaches(target: Target, i: number): boolean {
    const { stroke, from } = this;
    const { surface, ox, oy, isGone } = target;
    if (isGone || (stroke.erase && !surface.picture.texture)) return false;
    const { W, H, pxPerM } = from;
    // Points on a seam are drawn by both panels.
    const isOnSeam = isEdgePoint(stroke, i);
    if (surface !== from) {
      if (isOnSeam || !reachesSurface(stroke, i, W, H, pxPerM, ox, oy, surface.W, surface.H)) return false;
      this.overEdge = true;
    } else if (!this.overEdge && !isOnSeam) {
      this.overEdge = isBeyond(pointBounds(stroke, i, W, H, pxPerM, 0, 0, bounds), W, H);
    }
    target.isReached = true;
    return true;
  }

  /** What to draw on within some bounds. */
  protected sheetFor({ surface }: Target, place: Readonly<Bounds>): Sheet {
    return surface.own.sheetFor(place);
  }

  private generatorOf(surface: PaintSurface): Random {
    let rng = this.generators.get(surface);
    if (!rng) {
      const seed = strokeSeed(this.stroke);
      const { from } = this;
      rng = from.createRng(surface === from ? seed : (seed + surface.id * 7919) % 4294967296);
      this.generators.set(surface, rng);
    }
    return rng;
  }
}

function isBeyond({ x0, y0, x1, y1 }: Bounds, W: number, H: number): boolean {
  return x0 < 0 || y0 < 0 || x1 > W || y1 > H;
}
