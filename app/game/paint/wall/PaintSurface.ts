import type { CanvasTexture } from 'three';
import type { Random } from '../../sim/random';
import { decodeStrokeStandalone, decodeStrokes, type Stroke, StrokeLog } from '../StrokeCodec';
import { createRng, surfaceLayout } from '../strokeShape';
import { OwnStroke } from './OwnStroke';
import { OwnStrokes, queueSentStrokes } from './OwnStrokes';
import { type OverlayMaterial, PaintPicture, type PictureOwner } from './PaintPicture';
import {
  comesBefore,
  type Guest,
  getsNear,
  nextTurn,
  PaintQueue,
  type Queued,
  type Turn,
  turnsOf,
} from './PaintQueue';
import { tidyPaintMemory } from './paintMemory';
import {
  allowUploads,
  isBehindScreen,
  measureFrame,
  type PaintRenderer,
  setPaintRenderer,
} from './paintUpload';
import { type Neighbor, type PaintWork, type Target, targetOf } from './paintWork';
import { ServerPicture } from './ServerPicture';
import { StoredPicture } from './StoredPicture';
import { StrokeRun } from './StrokeRun';
import { type Overspray, oversprayOf, type PaintStamp, Seams, stampOfPicture } from './seams';

export interface PaintSurfaceSize {
  /** Surface id: object id × 2048 + face index. */
  id: number;
  widthM: number;
  heightM: number;
}

const LEAST_BUDGET_MS = 0.25;
/** Longer frames have more time for paint: else it would come in faster than it is drawn. */
const USUAL_FRAME_MS = 16.7;
/** The loading screen does not wait for a stroke that takes longer to draw. */
const LONG_WORK_MS = 1_000;
/** A frame that drew too long is made up for in so many frames at most. */
const REST_FRAMES = 3;

const active = new Set<PaintSurface>();
/** Milliseconds spent on drawing in this pass, and beyond the budget in the last ones. */
let spentMs = 0;
let overdrawnMs = 0;
let pass = 0;

/** One paintable face: its strokes are the truth, its canvas and texture only a picture of them. */
export class PaintSurface implements PictureOwner {
  readonly id: number;
  readonly wM: number;
  readonly hM: number;
  readonly pxPerM: number;
  readonly W: number;
  readonly H: number;
  /** Shows the texture. Set by the owner, at the latest in `onUse`. */
  material: OverlayMaterial | null = null;
  /** More materials with the same texture: the back of a glass pane. */
  extraMaterials: OverlayMaterial[] = [];
  /** False while the object is loaded but not shown. */
  isShown: (() => boolean) | null = null;
  /** Called once just before the canvas is made; the owner builds the overlay here. */
  onUse: (() => void) | null = null;
  /** Set with `link`. */
  neighbors: readonly Neighbor[] = [];

  readonly picture: PaintPicture;
  readonly own = new OwnStrokes(this);
  private seams = new Seams();
  private queue = new PaintQueue();
  /** Some came since it was bare. */
  private hasStrokes = false;
  /** The first of the queue while it is being drawn, which may take many frames. */
  private work: StrokeRun | ServerPicture | null = null;
  private workMs = 0;
  /** What the loading screen waits for: so many entries less one, and then an upload. */
  private owed = 0;
  /** The stroke that is being made here. */
  private live: OwnStroke | null = null;
  /** The last pass in which something was drawn from the queue. */
  private drawnIn = 0;
  /** Made with the first stroke: a city has thousands of faces, and few are painted. */
  private strokes: StrokeLog | null = null;

  constructor({ id, widthM, heightM }: PaintSurfaceSize) {
    const { pxPerM, W, H } = surfaceLayout(widthM, heightM);
    this.id = id;
    this.wM = widthM;
    this.hM = heightM;
    this.pxPerM = pxPerM;
    this.W = W;
    this.H = H;
    this.picture = new PaintPicture(this);
  }

  static setRenderer(renderer: PaintRenderer | null): void {
    setPaintRenderer(renderer);
  }

  /** Surfaces with strokes to draw or changes to upload. */
  static activeCount(): number {
    return active.size;
  }

  /** The server has sent all that it owed: what comes later is being painted just now, and may never end. */
  static allCame(): void {
    for (const surface of active) surface.owed = surface.queue.length + 1;
  }

  /** Surfaces that the loading screen waits for. */
  static owedCount(): number {
    let count = 0;
    for (const surface of active) {
      if (surface.owed > 0 && surface.findFirst().workMs < LONG_WORK_MS) count++;
    }
    return count;
  }

  /** Runs once per frame. The time is shared between the active surfaces; who got none is first in the next frame. */
  static updateActive(totalMs = 4): void {
    const now = performance.now();
    const budgetMs = totalMs * Math.max(1, measureFrame(now) / USUAL_FRAME_MS);
    tidyPaintMemory(now);
    queueSentStrokes();
    const left = budgetMs - overdrawnMs;
    spentMs = 0;
    if (active.size > 0) {
      allowUploads(totalMs);
      pass++;
      const share = Math.max(LEAST_BUDGET_MS, budgetMs / active.size);
      for (const surface of active) {
        if (surface.drawnIn === pass) continue;
        surface.update(Math.min(share, left - spentMs));
        if (surface.drawnIn !== pass || !active.has(surface)) continue;
        active.delete(surface);
        active.add(surface);
      }
    }
    overdrawnMs = Math.min(Math.max(0, spentMs - left), REST_FRAMES * budgetMs);
  }

  /** What was drawn here, in order; without erase strokes. */
  get log(): StrokeLog {
    this.strokes ??= new StrokeLog();
    return this.strokes;
  }

  get texture(): CanvasTexture<OffscreenCanvas> | null {
    return this.picture.texture;
  }

  /** Whether paint is still to be drawn, or to be shown under own strokes. */
  get isBusy(): boolean {
    return this.hasWork || this.own.hasNext;
  }

  /** Whether paint is still to be drawn. */
  get hasWork(): boolean {
    return this.queue.length > 0;
  }

  activate(): void {
    active.add(this);
  }

  createRng(seed: number): Random {
    return createRng(seed, this.id);
  }

  /** Names the surfaces beside this one. New ones get the paint that went over the edge before they were there. */
  link(neighbors: readonly Neighbor[]): void {
    const before = this.neighbors;
    this.neighbors = neighbors;
    for (const work of [this.work, this.live]) {
      for (const target of work?.from === this ? work.targets : []) {
        target.isGone = target.surface !== this && !isAmong(neighbors, target);
      }
    }
    for (const neighbor of neighbors) {
      if (isAmong(before, neighbor)) continue;
      neighbor.surface.seams.meet(this.id, neighbor);
      this.passOn(neighbor, this.seams.given);
    }
  }

  /** Draws point i with the segment from the point before it, here and where it reaches over an edge. */
  drawPoint(stroke: Stroke, i: number, rng: Random): void {
    if (this.live?.stroke !== stroke) this.live = new OwnStroke(stroke, this, this.findTargets());
    this.live.drawPoint(i, rng);
  }

  /** Draws what only a finished stroke shows: the drops of marker drips. */
  finishStroke(stroke: Stroke): void {
    if (this.live?.stroke === stroke) this.live.finish();
  }

  /** Logs a stroke that was drawn while it was made. */
  commitStroke(stroke: Stroke): void {
    this.log.append(stroke);
    if (this.live?.stroke === stroke) {
      this.live.stamp = this.seams.stampOf(stroke);
      this.remember(this.live, stroke);
      this.live.sentAt = performance.now();
    }
    this.live = null;
  }

  addStrokes(strokes: readonly Stroke[]): void {
    if (strokes.length === 0) return;
    // Others' strokes come one by one, as they are made, and what a sticker takes away comes together.
    const isLive = strokes.length === 1 || strokes.every(({ erase }) => erase);
    queueSentStrokes(isLive ? this.own : null);
    this.own.recognise(strokes);
    const turns = turnsOf(strokes, isLive, !this.hasStrokes);
    this.hasStrokes = true;
    for (const [i, stroke] of strokes.entries()) this.queue.add(stroke, turns[i]);
    this.activate();
  }

  /** An own stroke takes its place among others' paint. */
  queueOwn(stroke: OwnStroke): void {
    this.queue.add(stroke, nextTurn());
    this.activate();
  }

  /** Queues a server picture, PNG or WebP. Each newer one has another version. */
  addBaseImage(bytes: Uint8Array, version = 0): void {
    queueSentStrokes();
    this.queue.add(new ServerPicture(this, new StoredPicture(bytes), stampOfPicture(version)));
    this.activate();
  }

  /** Takes over what a surface shows that this one replaces; the size may differ. */
  adopt(before: PaintSurface): void {
    // What is on its way is finished where it began, or begins again when it cannot go on yet.
    while (before.work && before.drawStep());
    this.own.adopt(before.own);
    this.picture.adopt(before.picture);
    for (const entry of before.queue.rest) {
      const { paint } = entry;
      const isPicture = paint instanceof ServerPicture;
      this.queue.add(isPicture ? new ServerPicture(this, paint.picture, paint.stamp) : paint, entry);
    }
    this.hasStrokes = before.hasStrokes;
    this.strokes = before.strokes;
    this.owed = before.owed;
    this.seams = before.seams;
    if (this.hasWork) this.activate();
  }

  /** The server has wiped the surface. Own strokes that it got later lie over whatever comes next. */
  wipe(): void {
    const { live, own } = this;
    queueSentStrokes(own);
    const later = own.unqueued.filter((stroke) => stroke !== live);
    this.reset();
    own.restore(later);
  }

  /** Back to an unpainted surface without canvas and texture. */
  reset(): void {
    for (const paint of [this.work, ...this.queue.rest.map((entry) => entry.paint)]) {
      if (paint instanceof ServerPicture) paint.drop();
    }
    this.strokes = null;
    this.hasStrokes = false;
    this.queue = new PaintQueue();
    this.work = null;
    this.workMs = this.owed = 0;
    const { live } = this;
    this.live = null;
    this.own.reset();
    // It is never sent: its mist on the neighbours goes as well.
    if (live) for (const { surface } of live.targets) surface.own.remove([live]);
    this.seams = new Seams();
    this.picture.release();
    active.delete(this);
  }

  getBytes(): Uint8Array {
    return this.log.bytes();
  }

  loadBytes(bytes: Uint8Array): void {
    this.addStrokes(decodeStrokes(bytes));
  }

  /** Draws queued work for the given time, but at least one step of it, then uploads. Without time it only uploads. */
  update(budgetMs = 4): void {
    const start = performance.now();
    // What the hand has painted goes first, at the cost of others' time, but not of all.
    if (this.own.hasNext && this.picture.dirty) this.picture.upload();
    if (budgetMs > 0) this.draw(Math.max(budgetMs / 4, budgetMs - (performance.now() - start)));
    // New stickers erase the paint under them, also where there is none: such walls need no texture.
    if (!this.isBusy && !this.picture.hasPaint) this.picture.release();
    // Behind the loading screen nobody sees a picture that is half done.
    if (this.picture.dirty && (!isBehindScreen() || !this.isBusy || this.owed === 1)) this.picture.upload();
    if (this.owed === 1 && !this.picture.dirty) this.owed = 0;
    if (!this.isBusy && !this.picture.dirty) active.delete(this);
  }

  private draw(budgetMs: number): void {
    const start = performance.now();
    const spentBefore = spentMs;
    let before = start;
    for (let at = this.drawStep(); at; at = this.drawStep(at)) {
      this.drawnIn = pass;
      const now = performance.now();
      spentMs = spentBefore + now - start;
      at.workMs += now - before;
      const left = budgetMs - (now - start);
      // The next step is likely to take as long as this one.
      if (left <= 0 || now - before > left) break;
      before = now;
    }
  }

  /**
   * Takes a step of what comes first here and around, after one that was taken at `last`. Answers where: it may be another
   * surface's turn. None: there is nothing to draw, or it has to wait.
   */
  private drawStep(last: PaintSurface = this): PaintSurface | null {
    if (this.own.step()) return last;
    if (!this.work) {
      const { first } = this.queue;
      if (!first || !this.picture.wake()) return null;
      // It is unpacked while others are drawn.
      if (first.paint instanceof ServerPicture && !first.paint.isReady()) return null;
      const next = last.work ? last : this.isAtEdge(first) ? this.findFirst() : this;
      if (next !== this) return next.drawStep(last);
      if (first.paint instanceof OwnStroke) {
        this.own.settle();
        this.shift();
        return last;
      }
      this.work = this.begin(first.paint);
    }
    const { work } = this;
    if (!work.isReady()) return null;
    if (!work.isDone) {
      if (work.targets.length === 0) work.targets = this.findTargets(work.stamp);
      const held = work.targets.find(({ surface }) => surface.own.isDrawing);
      if (held) held.surface.own.step();
      else work.step();
    }
    if (work.isDone) this.complete(work);
    return this;
  }

  /** Whether an entry of the queue may meet paint of the surfaces around. */
  private isAtEdge(entry: Queued): boolean {
    const { paint } = entry;
    if ('overspray' in paint) return true;
    // Neighbours are linked when the canvas comes into being.
    this.picture.use();
    entry.isAtEdge ??=
      paint instanceof ServerPicture ||
      (paint instanceof OwnStroke ? getsNear(paint.stroke, paint.from) : getsNear(paint, this));
    return entry.isAtEdge;
  }

  /** Of this surface and those whose paint may meet its own, also on one between them, the one whose turn it is. */
  private findFirst(first: PaintSurface = this, steps = 2): PaintSurface {
    let found = this.isBefore(first) ? this : first;
    if (steps > 0) for (const { surface } of this.neighbors) found = surface.findFirst(found, steps - 1);
    return found;
  }

  private isBefore(other: PaintSurface): boolean {
    const mine = this.turn;
    const its = other.turn;
    return !!mine && !!its && comesBefore(mine, its, this.id < other.id);
  }

  /** Who waits for room, or for a picture that doesn't come, keeps nobody else waiting. */
  private get turn(): Turn | undefined {
    const { first } = this.queue;
    const paint = this.work ?? first?.paint;
    if (paint instanceof ServerPicture && paint.isStuck) return undefined;
    return first && (this.work || this.picture.wake()) ? first : undefined;
  }

  private begin(paint: Stroke | ServerPicture | Guest): StrokeRun | ServerPicture {
    if (paint instanceof ServerPicture) return paint;
    if ('overspray' in paint) return this.receive(paint);
    const stamp = this.seams.stampOf(paint);
    return new StrokeRun(paint, this, this.findTargets(stamp), stamp);
  }

  private shift(): void {
    this.queue.shift();
    this.workMs = 0;
    if (this.owed > 1) this.owed--;
  }

  /** Paint of a neighbour, for this surface alone. */
  private receive({ surface, ox, oy, overspray }: Guest): StrokeRun | ServerPicture {
    const { paint, stamp } = overspray;
    const targets = [targetOf({ surface: this, ox, oy })];
    if (!(paint instanceof StoredPicture))
      return new StrokeRun(decodeStrokeStandalone(paint), surface, targets, stamp);
    const picture = new ServerPicture(surface, paint, stamp);
    picture.targets = targets;
    picture.shown = this.repeat({ surface, ox, oy });
    return picture;
  }

  /** What this surface shows of a neighbour's paint, drawn once more on a surface of its own. */
  private repeat(neighbor: Neighbor): PaintSurface | null {
    const paint = this.seams.shownOf(neighbor.surface.id);
    if (paint.length === 0) return null;
    const copy = new PaintSurface({ id: this.id, widthM: this.wM, heightM: this.hM });
    copy.isShown = () => false;
    // Others wait for it, so it doesn't wait for room.
    copy.picture.use();
    for (const overspray of paint) copy.queue.add({ ...neighbor, overspray });
    copy.activate();
    return copy;
  }

  private complete(work: StrokeRun | ServerPicture): void {
    this.work = null;
    this.shift();
    if (work instanceof StrokeRun) {
      work.finish();
      if (work.from === this && !work.stroke.erase) this.log.append(work.stroke);
      this.remember(work, work.stroke);
    } else this.remember(work, work.picture);
  }

  /** Notes who shows the paint, and keeps what went over an edge for surfaces that are not there yet. */
  private remember({ from, stamp, targets, overEdge }: PaintWork, paint: Stroke | StoredPicture): void {
    if (!overEdge) return;
    const overspray = oversprayOf(paint, stamp);
    for (const { surface, ox, oy, isReached } of targets) {
      if (isReached && surface !== from) surface.seams.show(from.id, { ox, oy }, overspray);
    }
    if (from !== this) return;
    this.seams.give(overspray);
    // Some may have come while it was drawn.
    for (const neighbor of this.neighbors) {
      if (!isAmong(targets, neighbor)) this.passOn(neighbor, [overspray]);
    }
  }

  /** Hands paint that went over the edge to a surface that came later. */
  private passOn({ surface, ox, oy }: Neighbor, paint: readonly Overspray[]): void {
    for (const overspray of paint) {
      if (surface.seams.shows(this.id, overspray.stamp)) continue;
      surface.queue.add({ surface: this, ox, oy, overspray });
      surface.activate();
    }
  }

  /** This surface and those beside it, without the ones that show the paint already. */
  private findTargets(stamp?: PaintStamp): Target[] {
    // Neighbours are linked when the canvas comes into being.
    this.picture.use();
    const targets = [targetOf({ surface: this, ox: 0, oy: 0 })];
    for (const neighbor of this.neighbors) {
      if (!stamp || neighbor.surface.seams.lacks(this.id, stamp)) targets.push(targetOf(neighbor));
    }
    return targets;
  }
}

function isAmong(neighbors: readonly Neighbor[], { surface }: Neighbor): boolean {
  return neighbors.some((neighbor) => neighbor.surface === surface);
}
