import type { Random } from '../sim/random';
import { type Bounds, pointBounds } from './paintBounds';
import type { Pace } from './paintPace';
import type { PaintWork } from './paintWork';
import { strokeSeed } from './StrokeCodec';
import { StrokeRun } from './StrokeRun';

/** Edge of a tile, px. */
const TILE = 128;
/** Strokes that cover more pixels stay where they are: drawing them anew would hold up the frame. About 2.5 ms. */
const MOST_PX = 1_000_000;

interface Tile {
  x: number;
  y: number;
  before: ImageData;
}

const bounds: Bounds = { x0: 0, y0: 0, x1: 0, y1: 0 };

/**
 * The stroke that is being made on a surface. The server gets it when it is finished, after all that arrives from others
 * meanwhile; so that paint is laid under it, as everybody else sees it.
 */
export class LiveRun extends StrokeRun {
  /** What the stroke covers, by place. */
  private readonly tiles = new Map<number, Tile>();
  private effort: Pace = unlimited();
  /** The surface had all of its paint whenever something was kept. */
  private isWhole = true;

  override drawPoint(i: number, rng: Random): void {
    this.keep(i);
    super.drawPoint(i, rng, this.effort);
  }

  /** Takes the stroke off its surface, when other paint is to come under it; false: it stays. */
  lift(work: PaintWork): boolean {
    const { picture } = this.from;
    const isEasy = Number.MAX_SAFE_INTEGER - this.effort.pixels < MOST_PX;
    if (!isEasy || !this.isWhole || !picture.wake(true) || !this.meets(work)) return false;
    const context = picture.use();
    for (const { x, y, before } of this.tiles.values()) context.putImageData(before, x, y);
    this.tiles.clear();
    return true;
  }

  /** Draws it anew over what came under it. */
  lay(): void {
    this.effort = unlimited();
    const rng = this.from.createRng(strokeSeed(this.stroke));
    for (let i = 0; i < this.stroke.n; i++) {
      this.keep(i);
      this.drawOwn(i, rng, this.effort);
    }
  }

  private keep(i: number): void {
    const { W, H, pxPerM, picture } = this.from;
    if (!picture.wake(true)) this.isWhole = false;
    if (!this.isWhole) return;
    pointBounds(this.stroke, i, W, H, pxPerM, 0, 0, bounds);
    eachTile(bounds, W, H, (key, x, y) => {
      if (this.tiles.has(key)) return;
      const before = picture.use().getImageData(x, y, Math.min(TILE, W - x), Math.min(TILE, H - y));
      this.tiles.set(key, { x, y, before });
    });
  }

  private meets(work: PaintWork): boolean {
    if (!(work instanceof StrokeRun) || work.from !== this.from) return true;
    const { W, H, pxPerM } = this.from;
    let isMet = false;
    for (let i = 0; i < work.stroke.n && !isMet; i++) {
      pointBounds(work.stroke, i, W, H, pxPerM, 0, 0, bounds);
      eachTile(bounds, W, H, (key) => {
        isMet ||= this.tiles.has(key);
      });
    }
    return isMet;
  }
}

function eachTile(
  { x0, y0, x1, y1 }: Readonly<Bounds>,
  W: number,
  H: number,
  use: (key: number, x: number, y: number) => void,
): void {
  const first = (from: number) => Math.max(0, Math.floor(from / TILE)) * TILE;
  for (let y = first(y0); y < Math.min(H, y1); y += TILE) {
    for (let x = first(x0); x < Math.min(W, x1); x += TILE) use(y * W + x, x, y);
  }
}

const unlimited = (): Pace => ({ pixels: Number.MAX_SAFE_INTEGER });
