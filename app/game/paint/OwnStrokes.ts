import { heardUntil } from './arrivals';
import type { LiveRun } from './LiveRun';
import { OwnStroke } from './OwnStroke';
import type { PaintSurface } from './PaintSurface';
import { type Bounds, pointBounds } from './paintBounds';
import { TILE, type Tile, tilesIn } from './paintTiles';
import type { PaintWork, Target } from './paintWork';
import type { Stroke } from './StrokeCodec';
import { StrokeRun } from './StrokeRun';
import { keyOf } from './seams';

/** How long the server takes to answer, ms. */
export const paintLatency = { ms: 0 };
/** Longer answers come from a stall, ms. */
const LONGEST_MS = 500;
/** A wall that was wiped may take so long to come anew, ms. */
const WALL_MS = 2000;

const bounds: Bounds = { x0: 0, y0: 0, x1: 0, y1: 0 };

/** Surfaces with own strokes whose turn has not come, and those where some of them are taken off right now. */
const waiting = new Set<OwnStrokes>();
const opened = new Set<OwnStrokes>();

/**
 * The own strokes on a surface whose turn has not come yet: the one that is being made, those on their way to the
 * server, and those that it got while older paint of others was still to be drawn. All other paint comes under them, as
 * everybody else sees it.
 */
export class OwnStrokes {
  /** Until then the wall may still come as it was when it was wiped, ms. */
  wallUntil = 0;

  private readonly surface: PaintSurface;
  private strokes: OwnStroke[] = [];
  /** Tiles that they are taken off, until `lay`. */
  private readonly bare = new Map<number, Tile>();
  /** Paint comes in many steps and is compared with them once in a frame. */
  private compared: PaintWork | null = null;
  private isMet = false;

  constructor(surface: PaintSurface) {
    this.surface = surface;
  }

  get isEmpty(): boolean {
    return this.strokes.length === 0;
  }

  /** Whether some of them are not seen. */
  get isOff(): boolean {
    return this.bare.size > 0;
  }

  /** Keeps what the stroke that is being made is about to cover. */
  keep(live: LiveRun, target: Target, place: Readonly<Bounds>): void {
    this.read(place, (this.find(live) ?? this.add(new OwnStroke(live, target))).covered);
  }

  /** Adds the tiles that are not known yet. */
  read(place: Readonly<Bounds>, known: Map<number, ImageData>): void {
    for (const [key, tile] of tilesIn(place, this.surface)) {
      if (!known.has(key)) known.set(key, this.readTile(tile));
    }
  }

  /** Prepares for paint that comes where they lie. False: a step was taken towards it, and there may be more. */
  makeWay(work: PaintWork, target: Target): boolean {
    if (this.isEmpty) return true;
    if (work !== this.compared) {
      this.compared = work;
      this.isMet = this.meets(work, target);
    }
    return !this.isMet || !this.follow();
  }

  /** Draws the next piece that is missing of their looks; false: there is none. */
  follow(): boolean {
    const behind = this.strokes.find(({ look }) => look.isBehind);
    behind?.look.step();
    return behind !== undefined;
  }

  /** Takes them off where something else is painted, until `lay`. */
  clear(place: Readonly<Bounds>): void {
    if (this.isEmpty) return;
    for (const [key, tile] of tilesIn(place, this.surface)) this.takeOff(key, tile);
  }

  /** Lays them over what was painted meanwhile, when that is about to be seen. */
  lay(): void {
    const { hasWork, picture } = this.surface;
    if ((hasWork && !picture.isDue) || this.strokes.some(({ look }) => look.isBehind)) return;
    const context = picture.use();
    for (const [key, tile] of this.bare) {
      // The newest may have grown there since.
      this.takeOff(key, tile);
      const onTop = this.strokes.filter(({ look }) => look.tiles.has(key));
      if (onTop.length === 0) continue;
      // What lies under the lowest one is enough to take them all off.
      const [{ covered, before }] = onTop;
      covered.set(key, this.readTile(tile));
      const shown = before.get(key);
      if (shown) context.putImageData(shown, tile.x, tile.y);
      for (const { look } of onTop) look.layOn(context, tile);
    }
    this.bare.clear();
    opened.delete(this);
  }

  /**
   * Queues what the server has had by now: whatever it sends from here on comes over it. After a wipe a large wall is long
   * on its way, though older than what is painted meanwhile; until `live` paint of others follows it, all that waits.
   */
  queueSent(live = false): void {
    this.compared = null;
    const now = heardUntil();
    if (!live && now < this.wallUntil) return;
    const since = now - Math.min(paintLatency.ms, LONGEST_MS);
    for (const stroke of this.strokes) {
      if (stroke.isQueued) continue;
      if (stroke.live.sentAt > since) break;
      stroke.isQueued = true;
      this.surface.queue(stroke);
    }
  }

  /** Own strokes that come with a wall had reached the server earlier than it seemed. */
  recognise(wall: readonly Stroke[]): void {
    if (this.isEmpty) return;
    const keys = new Set(wall.map(keyOf));
    for (const stroke of [...this.strokes]) {
      if (!stroke.isQueued && keys.has(keyOf(stroke.stroke))) this.drop(stroke);
    }
  }

  /** The stroke is drawn among others' paint: what was seen of it until now goes. */
  drop(stroke: OwnStroke): void {
    for (const [key, tile] of new Map(tilesOf(stroke, stroke.targets[0]))) {
      this.takeOff(key, tile);
      this.surface.picture.mark({ x0: tile.x, y0: tile.y, x1: tile.x + TILE, y1: tile.y + TILE });
    }
    this.settle(stroke);
  }

  /** The turn of a stroke has come, and it is in the picture for good. */
  settle(stroke: OwnStroke): void {
    stroke.look.drop();
    this.strokes.splice(this.strokes.indexOf(stroke), 1);
    if (this.isEmpty) waiting.delete(this);
  }

  /** Leaves the bare picture, and answers what lay on it. */
  takeAllOff(): readonly OwnStroke[] {
    const { W, H } = this.surface;
    this.clear({ x0: 0, y0: 0, x1: W, y1: H });
    return this.strokes;
  }

  /** Takes over strokes of a surface that was wiped just now, or that this one replaces. */
  takeOver(strokes: readonly OwnStroke[], wallUntil = heardUntil() + WALL_MS): void {
    this.wallUntil = wallUntil;
    for (const before of strokes) {
      const stroke = this.add(before.on(this.surface));
      for (const [key, tile] of tilesOf(stroke, stroke.targets[0])) this.bare.set(key, tile);
      opened.add(this);
      this.surface.activate();
    }
  }

  find(live: LiveRun): OwnStroke | undefined {
    return this.strokes.find((stroke) => stroke.live === live);
  }

  reset(): void {
    this.strokes = [];
    this.bare.clear();
    waiting.delete(this);
    opened.delete(this);
  }

  private add(stroke: OwnStroke): OwnStroke {
    this.strokes.push(stroke);
    waiting.add(this);
    return stroke;
  }

  private meets(work: PaintWork, target: Target): boolean {
    if (!(work instanceof StrokeRun)) return true;
    for (const [key] of tilesOf(work, target)) {
      if (this.strokes.some(({ covered }) => covered.has(key))) return true;
    }
    return false;
  }

  private takeOff(key: number, tile: Tile): void {
    const before = this.strokes.find(({ covered }) => covered.has(key))?.covered.get(key);
    if (!before) return;
    this.surface.picture.use().putImageData(before, tile.x, tile.y);
    for (const stroke of this.strokes) if (stroke.covered.delete(key)) stroke.isLifted = true;
    this.bare.set(key, tile);
    opened.add(this);
  }

  private readTile({ x, y }: Tile): ImageData {
    const { W, H, picture } = this.surface;
    return picture.use().getImageData(x, y, Math.min(TILE, W - x), Math.min(TILE, H - y));
  }
}

/** Runs once per frame. */
export function queueSentStrokes(): void {
  for (const strokes of waiting) strokes.queueSent();
}

/** Runs when something was painted, before it is seen. */
export function layOwnStrokes(): void {
  for (const strokes of opened) strokes.lay();
}

/** Where a stroke may leave something on a surface; some tiles come more than once. */
function* tilesOf({ stroke, from }: StrokeRun, { surface, ox, oy }: Target) {
  for (let i = 0; i < stroke.n; i++) {
    yield* tilesIn(pointBounds(stroke, i, from.W, from.H, from.pxPerM, ox, oy, bounds), surface);
  }
}
