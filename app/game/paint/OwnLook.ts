import type { LiveRun } from './LiveRun';
import type { PaintSurface } from './PaintSurface';
import type { Bounds } from './paintBounds';
import { contextOf, createPaintCanvas } from './paintCanvas';
import { TILE, type Tile, tileAt, tilesIn } from './paintTiles';
import type { Target } from './paintWork';
import { StrokeRun } from './StrokeRun';

/** A stroke of the player's own on a canvas of its own, to be laid over what others paint. */
export class OwnLook extends StrokeRun {
  /** Where there is something on it. */
  readonly tiles = new Map<number, Tile>();

  private readonly live: LiveRun;
  private context: OffscreenCanvasRenderingContext2D | null = null;
  /** What its canvas covers of the surface. */
  private readonly area: Bounds = { x0: Infinity, y0: Infinity, x1: -Infinity, y1: -Infinity };
  private isFinished = false;

  constructor(live: LiveRun, from: PaintSurface, target: Target) {
    super(live.stroke, from, [target]);
    this.live = live;
  }

  /** Whether something of the stroke is still missing. */
  get isBehind(): boolean {
    return !this.isDone || (!this.isFinished && this.live.sentAt < Number.POSITIVE_INFINITY);
  }

  override step(): void {
    if (this.isDone) this.finish();
    else super.step();
  }

  override finish(): void {
    this.isFinished = true;
    super.finish();
  }

  layOn(context: OffscreenCanvasRenderingContext2D, { x, y }: Tile): void {
    const { left, top } = this;
    context.drawImage(this.context!.canvas, x - left, y - top, TILE, TILE, x, y, TILE, TILE);
  }

  /** Without a size the memory goes at once, not with the next garbage collection. */
  drop(): void {
    if (this.context) this.context.canvas.width = 0;
  }

  /** The canvas grows with the stroke, each time by more than is needed, so that it is seldom made anew. */
  protected override canvasFor({ surface }: Target, needed: Readonly<Bounds>) {
    const { context: before, area, left, top } = this;
    const { W, H } = surface;
    for (const [key, tile] of tilesIn(needed, surface)) this.tiles.set(key, tile);
    const x0 = tileAt(needed.x0, W);
    const y0 = tileAt(needed.y0, H);
    const x1 = tileAt(needed.x1, W) + TILE;
    const y1 = tileAt(needed.y1, H) + TILE;
    if (before && x0 >= area.x0 && y0 >= area.y0 && x1 <= area.x1 && y1 <= area.y1) return before;
    const more = Math.max(0, area.x1 - area.x0, area.y1 - area.y0);
    if (x0 < area.x0) area.x0 = tileAt(x0 - more, W);
    if (y0 < area.y0) area.y0 = tileAt(y0 - more, H);
    if (x1 > area.x1) area.x1 = tileAt(x1 + more - 1, W) + TILE;
    if (y1 > area.y1) area.y1 = tileAt(y1 + more - 1, H) + TILE;
    this.left = area.x0;
    this.top = area.y0;
    this.context = contextOf(createPaintCanvas(area.x1 - area.x0, area.y1 - area.y0));
    if (before) this.context.drawImage(before.canvas, left - area.x0, top - area.y0);
    return this.context;
  }
}
