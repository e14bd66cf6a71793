import type { Bounds } from '../paintBounds';
import type { Stroke } from '../StrokeCodec';
import { hadUntil, heardUntil } from './arrivals';
import { keepSpare, NextPicture, tidySpare } from './NextPicture';
import type { OwnStroke } from './OwnStroke';
import type { PaintSurface } from './PaintSurface';
import { TILE, tilesIn } from './paintTiles';
import { type Sheet, targetOf } from './paintWork';
import { StrokeRun } from './StrokeRun';
import { keyOf } from './seams';

/** A wall that was wiped may take so long to come anew, ms. */
const WALL_MS = 2000;
/** Others may paint unseen for so long, ms, or for twice the time that repeating the own strokes takes. */
const UNSEEN_MS = 200;

/** Those with strokes whose turn has not come. */
const waiting = new Set<OwnStrokes>();

/** An own stroke on one surface. */
interface Placed {
  own: OwnStroke;
  /** What lies under it, by tile, as it is put back. */
  under: Map<number, [pixels: ImageData, x: number, y: number]>;
}

/**
 * The own strokes on a surface whose turn has not come yet: the one that is being made, those on their way to the
 * server, and those that it got while older paint of others was still to be drawn. All other paint comes under them, as
 * everybody else sees it: where they lie it is drawn on the next picture, and that is shown when they are repeated there.
 * As soon as the server must have a stroke, it stands in the queue of the surface (`queueSent`); when its turn comes
 * there, it is older paint like all other (`settle`).
 */
export class OwnStrokes {
  /** Until then the wall may still come as it was when it was wiped, ms. */
  private wallUntil = 0;

  private readonly surface: PaintSurface;
  /** In the order of their making. */
  private strokes: Placed[] = [];
  /** So many of them, from the first, stand in the queue of the surface. */
  private queued = 0;
  private next: NextPicture | null = null;
  /** Draws own strokes on the next picture, step by step. */
  private drawing: Iterator<void> | null = null;
  /** The one that is being repeated there: what it covers is kept, as it may be lifted again. */
  private repeated: Placed | null = null;
  private repeatMs = 0;

  constructor(surface: PaintSurface) {
    this.surface = surface;
  }

  get isEmpty(): boolean {
    return this.strokes.length === 0;
  }

  /** Whether something is painted that is not shown yet. */
  get hasNext(): boolean {
    return this.next !== null;
  }

  /** Whether some are being drawn on the next picture: until that is done, others wait. */
  get isDrawing(): boolean {
    return this.drawing !== null;
  }

  /** Where the hand paints: on what is seen. What it covers there is kept, while that picture is to stay. */
  sheetForHand(own: OwnStroke, place: Readonly<Bounds>): Sheet {
    const { picture } = this.surface;
    const placed = this.strokes.find((stroke) => stroke.own === own) ?? this.add(own);
    if (!this.next) this.keep(place, picture, placed);
    return picture;
  }

  /** Where all else is painted. */
  sheetFor(place: Readonly<Bounds>): Sheet {
    if (!this.next && this.covers(place)) this.lift();
    if (!this.next) return this.surface.picture;
    if (this.repeated) this.keep(place, this.next, this.repeated);
    return this.drawing ? this.next.unmarked : this.next;
  }

  /** Answers the next picture, which holds none of them, and begins it if need be. None: there is nothing to lift. */
  lift(): NextPicture | null {
    while (this.drawing) this.step();
    if (this.next || this.isEmpty) return this.next;
    const { surface, strokes } = this;
    this.next = new NextPicture(surface.picture.use().canvas, surface);
    // What lies under the oldest is put back last.
    for (const { under } of strokes.toReversed()) {
      for (const tile of under.values()) this.next.use().putImageData(...tile);
      under.clear();
    }
    surface.activate();
    return this.next;
  }

  /** Takes a step of drawing them on the next picture, when it is time; false: it is not. */
  step(): boolean {
    if (!this.drawing && this.next && this.isDue(this.next)) this.drawing = this.repeatAll(this.next);
    if (!this.drawing) return false;
    if (this.drawing.next().done) this.drawing = null;
    return true;
  }

  /** The turn of the first one has come: from now on all else comes over it. In the shown picture it lies there already. */
  settle(): void {
    if (this.next) this.drawing = this.drawFirst();
    else this.dropFirst();
  }

  /**
   * Queues what the server has had by now: whatever it sends from here on comes over it. After a wipe a large wall is long
   * on its way, though older than what is painted meanwhile; until `live` paint of others follows it, all that waits.
   */
  queueSent(had: number, live: boolean): void {
    if (!live && heardUntil() < this.wallUntil) return;
    while (this.queued < this.strokes.length && this.strokes[this.queued].own.sentAt <= had) {
      this.surface.queueOwn(this.strokes[this.queued++].own);
    }
  }

  /** Own strokes that come with a wall had reached the server earlier than it seemed. */
  recognise(wall: readonly Stroke[]): void {
    if (this.isEmpty) return;
    const keys = wall.map(keyOf);
    const known = this.strokes.slice(this.queued).filter(({ own }) => {
      // Dots on one spot are equal: the wall may hold some of them.
      const place = keys.indexOf(keyOf(own.stroke));
      if (place >= 0) keys.splice(place, 1);
      return place >= 0;
    });
    this.remove(known.map(({ own }) => own));
  }

  /** Takes away strokes that are not queued yet. */
  remove(known: readonly OwnStroke[]): void {
    if (!this.strokes.some(({ own }) => known.includes(own))) return;
    this.lift()?.markAll();
    this.strokes = this.strokes.filter(({ own }) => !known.includes(own));
    if (this.isEmpty) waiting.delete(this);
  }

  /** Those that the server gets later than everything until now. */
  get unqueued(): OwnStroke[] {
    return this.strokes.slice(this.queued).map(({ own }) => own);
  }

  /** The surface was wiped just now, but these come later: they lie over whatever comes next. */
  restore(strokes: readonly OwnStroke[]): void {
    this.wallUntil = heardUntil() + WALL_MS;
    for (const own of strokes) this.add(own);
    this.lift()?.markAll();
  }

  /** Takes over those of a surface that this one replaces. */
  adopt(before: OwnStrokes): void {
    const { surface } = this;
    const next = before.lift();
    this.wallUntil = before.wallUntil;
    this.queued = before.queued;
    for (const { own } of before.strokes) {
      own.move(before.surface, surface);
      this.add(own);
    }
    if (!next) return;
    this.next = new NextPicture(next.use().canvas, surface);
    this.next.markAll();
    surface.activate();
  }

  reset(): void {
    if (this.next) keepSpare(this.next.use());
    this.next = this.drawing = this.repeated = null;
    this.strokes = [];
    this.queued = 0;
    waiting.delete(this);
  }

  private add(own: OwnStroke): Placed {
    const placed: Placed = { own, under: new Map() };
    this.strokes.push(placed);
    waiting.add(this);
    return placed;
  }

  private covers(place: Readonly<Bounds>): boolean {
    if (this.isEmpty) return false;
    for (const [key] of tilesIn(place, this.surface)) {
      if (this.strokes.some(({ under }) => under.has(key))) return true;
    }
    return false;
  }

  private keep(place: Readonly<Bounds>, sheet: Sheet, { under }: Placed): void {
    const { W, H } = this.surface;
    for (const [key, { x, y }] of tilesIn(place, this.surface)) {
      if (under.has(key)) continue;
      under.set(key, [sheet.use().getImageData(x, y, Math.min(TILE, W - x), Math.min(TILE, H - y)), x, y]);
    }
  }

  private dropFirst(): void {
    this.strokes.shift();
    this.queued--;
    if (this.isEmpty) waiting.delete(this);
  }

  /** Whether others have painted all there is for now, or long enough. */
  private isDue({ beganAt }: NextPicture): boolean {
    const { picture, neighbors, hasWork } = this.surface;
    // A packed picture that is coming back belongs under both as they are.
    if (!picture.wake(true)) return false;
    if (performance.now() - beganAt >= Math.max(UNSEEN_MS, 2 * this.repeatMs)) return true;
    return !hasWork && !neighbors.some(({ surface }) => surface.hasWork);
  }

  /** Draws the first one on the next picture for good. */
  private *drawFirst(): Generator<void> {
    yield* this.draw(this.strokes[0].own);
    this.dropFirst();
  }

  /** Draws them all over what others have painted, and shows that. */
  private *repeatAll(next: NextPicture): Generator<void> {
    const beganAt = performance.now();
    for (this.repeated of this.strokes) yield* this.draw(this.repeated.own);
    this.repeated = null;
    keepSpare(this.surface.picture.replace(next.use(), next.changed.parts));
    this.next = null;
    this.repeatMs = performance.now() - beganAt;
  }

  private *draw(own: OwnStroke): Generator<void> {
    const target = own.targets.find(({ surface }) => surface === this.surface)!;
    const run = new StrokeRun(own.stroke, own.from, [targetOf(target)]);
    // The hand adds a point in each frame: with fewer than two at a time it might never be reached.
    const points = own.isFinished ? 0 : 2;
    while (!run.isDone) {
      const { point } = run;
      do run.step();
      while (!run.isDone && run.point < point + points);
      if (!run.isDone) yield;
    }
    if (own.isFinished) run.finish();
  }
}

/**
 * Runs once per frame, and before paint of others comes in: an own stroke lies before it on all surfaces, or on none.
 * `live` are those where others paint just now.
 */
export function queueSentStrokes(live: OwnStrokes | null = null): void {
  const had = hadUntil();
  for (const strokes of waiting) strokes.queueSent(had, strokes === live);
  if (waiting.size === 0) tidySpare(performance.now());
}
