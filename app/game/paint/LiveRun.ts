import type { Random } from '../sim/random';
import { type Bounds, pointBounds } from './paintBounds';
import type { Pace } from './paintPace';
import type { PaintWork } from './paintWork';
import { strokeSeed } from './StrokeCodec';
import { StrokeRun } from './StrokeRun';

/** Edge of a tile, px. */
const TILE = 128;

interface Tile {
  x: number;
  y: number;
  before: ImageData;
}

const bounds: Bounds = { x0: 0, y0: 0, x1: 0, y1: 0 };

/** A stroke of the player's own, which can be taken off its surface for a moment and laid on again. */
export class LiveRun extends StrokeRun {
  /** When it was handed to the server, ms; infinite while it is being made. */
  sentAt = Number.POSITIVE_INFINITY;

  /** What the stroke covers, by place; none when that is not known. */
  private tiles: Map<number, Tile> | null = new Map();
  private readonly pace: Pace = { pixels: Number.MAX_SAFE_INTEGER };

  /** How much drawing it takes, px. */
  get effort(): number {
    return Number.MAX_SAFE_INTEGER - this.pace.pixels;
  }

  get canLift(): boolean {
    return this.tiles !== null && this.from.picture.wake(true);
  }

  override drawPoint(i: number, rng: Random): void {
    this.keep(i);
    super.drawPoint(i, rng, this.pace);
  }

  /** Something else was drawn over it. */
  spoil(): void {
    this.tiles = null;
  }

  lift(): void {
    const context = this.from.picture.use();
    for (const { x, y, before } of this.tiles?.values() ?? []) context.putImageData(before, x, y);
    this.tiles?.clear();
  }

  lay(): void {
    this.pace.pixels = Number.MAX_SAFE_INTEGER;
    const rng = this.from.createRng(strokeSeed(this.stroke));
    const own = this.targets.filter(({ surface }) => surface === this.from);
    for (let i = 0; i < this.stroke.n; i++) {
      this.keep(i);
      super.drawPoint(i, rng, this.pace, own);
    }
    if (Number.isFinite(this.sentAt)) this.finish(own);
  }

  /** Whether other paint may come where the stroke lies. */
  meets(work: PaintWork): boolean {
    if (!this.tiles) return false;
    if (!(work instanceof StrokeRun) || work.from !== this.from) return true;
    for (let i = 0; i < work.stroke.n; i++) {
      for (const { key } of this.tilesOf(work, i)) if (this.tiles.has(key)) return true;
    }
    return false;
  }

  private keep(i: number): void {
    const { W, H, picture } = this.from;
    if (!picture.wake(true)) this.spoil();
    if (!this.tiles) return;
    for (const { key, x, y } of this.tilesOf(this, i)) {
      if (this.tiles.has(key)) continue;
      const before = picture.use().getImageData(x, y, Math.min(TILE, W - x), Math.min(TILE, H - y));
      this.tiles.set(key, { x, y, before });
    }
  }

  private *tilesOf({ stroke }: StrokeRun, i: number) {
    const { W, H, pxPerM } = this.from;
    const { x0, y0, x1, y1 } = pointBounds(stroke, i, W, H, pxPerM, 0, 0, bounds);
    const first = (from: number) => Math.max(0, Math.floor(from / TILE)) * TILE;
    const [endX, endY] = [Math.min(W, x1), Math.min(H, y1)];
    for (let y = first(y0); y < endY; y += TILE) {
      for (let x = first(x0); x < endX; x += TILE) yield { key: y * W + x, x, y };
    }
  }
}
