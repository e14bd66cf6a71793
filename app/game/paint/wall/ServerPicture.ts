import { contextOf, createPaintCanvas } from '../paintCanvas';
import { MAX_TEX, SPILL_PX } from '../strokeShape';
import { keepNewPaint } from './newPaint';
import type { PaintSurface } from './PaintSurface';
import { hold } from './paintMemory';
import type { PaintWork, Target } from './paintWork';
import { pictureSize } from './pictureSize';
import type { StoredPicture } from './StoredPicture';
import type { PaintStamp } from './seams';

/** Longest side of a picture, px: far more than any wall has. A few kilobytes can unpack to gigabytes. */
const MAX_SIDE = 2 * MAX_TEX;

/** After so long nobody else waits for a picture that is not unpacked yet, ms. */
const PATIENCE_MS = 5000;

/** Larger parts of a picture are not searched for paint, px. */
const SEARCHED_PX = 300_000;

/**
 * A server picture of a surface's older strokes; a margin shows the mist over its edges. Decoded it takes as much
 * memory as a canvas, so that waits for its turn.
 */
export class ServerPicture implements PaintWork {
  readonly from: PaintSurface;
  readonly stamp: PaintStamp;
  readonly picture: StoredPicture;
  targets: Target[] = [];
  /** What the target, a neighbour, shows of the surface's paint already: only what is new is added. */
  shown: PaintSurface | null = null;
  overEdge = false;
  isDone = false;

  private image: ImageBitmap | null = null;
  private isDecoding = false;
  private askedAt = Number.POSITIVE_INFINITY;
  private marginX = 0;
  private marginY = 0;
  private drawn = 0;
  private bytes = 0;

  constructor(from: PaintSurface, picture: StoredPicture, stamp: PaintStamp) {
    this.from = from;
    this.picture = picture;
    this.stamp = stamp;
  }

  get isStuck(): boolean {
    return this.isDecoding && performance.now() - this.askedAt > PATIENCE_MS;
  }

  isReady(): boolean {
    if (!this.image && !this.isDone && !this.isDecoding) this.decode();
    const { shown } = this;
    const isKnown = !shown || (!shown.isBusy && shown.picture.wake(true));
    return isKnown && !this.isDecoding;
  }

  step(): void {
    const target = this.targets[this.drawn++];
    if (this.image && !target.isGone) this.draw(this.image, target);
    if (this.drawn < this.targets.length) return;
    this.overEdge = this.image !== null && this.hasMist(this.image);
    this.drop();
  }

  drop(): void {
    this.isDone = true;
    this.image?.close();
    this.image = null;
    this.shown?.reset();
    this.shown = null;
    if (this.bytes > 0) hold(-this.bytes, -1);
    this.bytes = 0;
  }

  private async decode(): Promise<void> {
    const { W, H, id } = this.from;
    this.isDecoding = true;
    this.askedAt = performance.now();
    this.bytes = (W + 2 * SPILL_PX) * (H + 2 * SPILL_PX) * 4;
    hold(this.bytes, 1);
    try {
      const size = pictureSize(this.picture.bytes);
      if (!size || Math.max(...size) > MAX_SIDE) throw new Error(`No picture of a wall: ${size}`);
      const image = await this.picture.unpack();
      this.marginX = image.width === W + 2 * SPILL_PX ? SPILL_PX : 0;
      this.marginY = image.height === H + 2 * SPILL_PX ? SPILL_PX : 0;
      this.image = image;
      if (this.isDone) this.drop();
    } catch (error) {
      console.error('Snapshot unreadable', id, error);
      this.drop();
    }
    this.isDecoding = false;
  }

  /** Most pictures show nothing in their margins, and then nobody needs them again. */
  private hasMist(image: ImageBitmap): boolean {
    const { marginX, marginY } = this;
    const { width, height } = image;
    return (
      !isBlank(image, 0, 0, width, marginY) ||
      !isBlank(image, 0, height - marginY, width, marginY) ||
      !isBlank(image, 0, 0, marginX, height) ||
      !isBlank(image, width - marginX, 0, marginX, height)
    );
  }

  private draw(image: ImageBitmap, target: Target): void {
    const { surface, ox, oy } = target;
    const { picture, W, H } = surface;
    const isOwn = surface === this.from;
    if (this.marginX + this.marginY === 0) {
      // Of another size, so it says nothing about what lies beside the surface.
      if (!isOwn) return;
      const whole = { x0: 0, y0: 0, x1: W, y1: H };
      const sheet = surface.own.sheetFor(whole);
      sheet.use().drawImage(image, 0, 0, W, H);
      picture.hasPaint = true;
      sheet.mark(whole);
      return;
    }
    const dx = ox - this.marginX;
    const dy = oy - this.marginY;
    const left = Math.max(0, -dx);
    const top = Math.max(0, -dy);
    const width = Math.min(image.width, W - dx) - left;
    const height = Math.min(image.height, H - dy) - top;
    if (width <= 0 || height <= 0) return;
    if (!isOwn && !picture.texture && isBlank(image, left, top, width, height)) return;
    const x0 = dx + left;
    const y0 = dy + top;
    const place = { x0, y0, x1: x0 + width, y1: y0 + height };
    target.isReached = true;
    const sheet = surface.own.sheetFor(place);
    if (this.shown?.texture) {
      const context = cut(image, left, top, width, height);
      const part = context.getImageData(0, 0, width, height);
      keepNewPaint(part, this.shown.picture.use().getImageData(x0, y0, width, height));
      context.putImageData(part, 0, 0);
      sheet.use().drawImage(context.canvas, x0, y0);
    } else sheet.use().drawImage(image, left, top, width, height, x0, y0, width, height);
    picture.hasPaint = true;
    sheet.mark(place);
  }
}

/** A part of a picture on a canvas of its own. */
function cut(image: ImageBitmap, x: number, y: number, width: number, height: number) {
  const context = contextOf(createPaintCanvas(width, height));
  context.drawImage(image, x, y, width, height, 0, 0, width, height);
  return context;
}

/** Whether a part shows no paint; large parts count as painted. */
function isBlank(image: ImageBitmap, x: number, y: number, width: number, height: number): boolean {
  if (width * height > SEARCHED_PX) return false;
  if (width * height === 0) return true;
  const { data } = cut(image, x, y, width, height).getImageData(0, 0, width, height);
  for (const pixel of new Uint32Array(data.buffer)) if (pixel !== 0) return false;
  return true;
}
