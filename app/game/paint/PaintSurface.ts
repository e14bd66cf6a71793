import type { CanvasTexture } from 'three';
import { type OverlayMaterial, PaintPicture, type PictureOwner } from './PaintPicture';
import type { LinkOffset } from './paintLink';
import { tidyPaintMemory } from './paintMemory';
import {
  allowUploads,
  createPaintCanvas,
  measureFrame,
  type PaintRenderer,
  setPaintRenderer,
} from './paintUpload';
import { decodeStrokes, MARKER_CAP, type Stroke, StrokeLog, strokeSeed } from './StrokeCodec';
import {
  type Bounds,
  createRng,
  drawStrokeEnd,
  drawStrokePoint,
  isEdgePoint,
  makeSpriteCache,
  pointBounds,
  type Random,
  reachesSurface,
  SPILL_PX,
  surfaceLayout,
} from './sprayRender';

export type { OverlayMaterial } from './PaintPicture';
export { paintOpts, setPaintRenderer } from './paintUpload';

export interface PaintSurfaceSize {
  /** Surface id: object id × 2048 + face index. */
  id: number;
  widthM: number;
  heightM: number;
}

/** A linked surface, with the place of this surface's top left corner in its canvas. */
export interface Neighbor extends LinkOffset {
  surface: PaintSurface;
}

/** A server picture of the surface's older strokes; it holds back what is queued behind it. */
interface BaseImage {
  base: true;
  image: ImageBitmap | null;
  failed: boolean;
  /** The surface was reset while the picture was being decoded. */
  dead: boolean;
}

/** A queued stroke between two of its points: a long one may take several frames. */
interface StrokeInWork {
  stroke: Stroke;
  next: number;
  rng: Random;
}

/** Consumed queue entries that are kept before the queue is cut. */
const MAX_CONSUMED = 4096;
const LEAST_BUDGET_MS = 0.25;

const active = new Set<PaintSurface>();
const getSprite = makeSpriteCache(createPaintCanvas);
const bounds: Bounds = { x0: 0, y0: 0, x1: 0, y1: 0 };
/** Generators of what a stroke spills, by the neighbour's id. */
const spillRng = new WeakMap<Stroke, Map<number, Random>>();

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
  neighbors: Neighbor[] = [];
  /** Identity of the face, for the owner only. */
  graffitiRef: unknown = null;

  private readonly picture: PaintPicture;
  private pending: (Stroke | BaseImage)[] = [];
  private pHead = 0;
  private inWork: StrokeInWork | null = null;
  /** Made with the first stroke: a city has thousands of faces, and few are painted. */
  private drawn: StrokeLog | null = null;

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

  /** Runs once per frame; the time is shared evenly between the active surfaces. */
  static updateActive(totalMs = 4): void {
    const now = performance.now();
    measureFrame(now);
    tidyPaintMemory(now);
    if (active.size === 0) return;
    allowUploads(totalMs);
    const budgetMs = Math.max(LEAST_BUDGET_MS, totalMs / active.size);
    for (const surface of active) surface.update(budgetMs);
  }

  /** What was drawn here, in order; without erase strokes. */
  get log(): StrokeLog {
    this.drawn ??= new StrokeLog();
    return this.drawn;
  }

  get texture(): CanvasTexture<OffscreenCanvas> | null {
    return this.picture.texture;
  }

  activate(): void {
    active.add(this);
  }

  createRng(seed: number): Random {
    return createRng(seed, this.id);
  }

  /** Draws point i with the segment from the point before it, here and where it reaches over an edge. */
  drawPoint(stroke: Stroke, i: number, rng: Random): void {
    if (i === 0) spillRng.delete(stroke);
    this.paintPoint(this, stroke, i, rng, 0, 0);
    if (this.neighbors.length > 0 && !isEdgePoint(stroke, i)) this.spill(stroke, i);
  }

  /** Draws what only a finished stroke shows: the drops of marker drips. */
  finishStroke(stroke: Stroke): void {
    if (stroke.cap !== MARKER_CAP || stroke.erase || stroke.n === 0) return;
    this.paintEnd(this, stroke, 0, 0);
    for (const { surface, ox, oy } of this.neighbors) {
      for (let i = 0; i < stroke.n; i++) {
        if (isEdgePoint(stroke, i) || !this.reaches(surface, stroke, i, ox, oy)) continue;
        this.paintEnd(surface, stroke, ox, oy);
        break;
      }
    }
  }

  /** Logs a stroke that was drawn while it was made. */
  commitStroke(stroke: Stroke): void {
    this.log.append(stroke);
  }

  addStrokes(strokes: readonly Stroke[]): void {
    if (strokes.length === 0) return;
    for (const stroke of strokes) this.pending.push(stroke);
    this.activate();
  }

  /** Queues a server picture, PNG or WebP. */
  addBaseImage(bytes: Uint8Array): void {
    const entry: BaseImage = { base: true, image: null, failed: false, dead: false };
    this.pending.push(entry);
    this.activate();
    const type = bytes[0] === 0x89 ? 'image/png' : 'image/webp';
    createImageBitmap(new Blob([bytes as Uint8Array<ArrayBuffer>], { type })).then(
      (image) => {
        if (entry.dead) image.close();
        else entry.image = image;
      },
      (error) => {
        entry.failed = true;
        console.error('Snapshot unreadable', this.id, error);
      },
    );
  }

  /** Back to an unpainted surface without canvas and texture. */
  reset(): void {
    for (const entry of this.pending.slice(this.pHead)) {
      if (!('base' in entry)) continue;
      entry.dead = true;
      entry.image?.close();
    }
    this.drawn = null;
    this.pending = [];
    this.pHead = 0;
    this.inWork = null;
    this.picture.release();
    active.delete(this);
  }

  getBytes(): Uint8Array {
    return this.log.bytes();
  }

  loadBytes(bytes: Uint8Array): void {
    this.addStrokes(decodeStrokes(bytes));
  }

  /** Draws queued work for the given time, but at least one step of it, then uploads. */
  update(budgetMs = 4): void {
    const start = performance.now();
    while (this.hasWork() && this.drawStep() && performance.now() - start < budgetMs);
    if (this.pHead === this.pending.length) {
      this.pending.length = 0;
      this.pHead = 0;
    } else if (this.pHead > MAX_CONSUMED) {
      this.pending = this.pending.slice(this.pHead);
      this.pHead = 0;
    }
    if (this.picture.dirty) this.picture.upload();
    if (!this.hasWork() && !this.picture.dirty) active.delete(this);
  }

  private hasWork(): boolean {
    return this.inWork !== null || this.pHead < this.pending.length;
  }

  /** One point of a stroke or one server picture; false while the next entry has to wait. */
  private drawStep(): boolean {
    this.inWork ??= this.takeStroke();
    if (!this.inWork) return this.takeBaseImage();
    const { stroke, rng } = this.inWork;
    if (this.inWork.next < stroke.n) this.drawPoint(stroke, this.inWork.next++, rng);
    if (this.inWork.next < stroke.n) return true;
    this.inWork = null;
    this.finishStroke(stroke);
    if (!stroke.erase) this.log.append(stroke);
    return true;
  }

  private takeStroke(): StrokeInWork | null {
    const entry = this.pending[this.pHead];
    if ('base' in entry || !this.isAwake(entry)) return null;
    this.pHead++;
    return { stroke: entry, next: 0, rng: this.createRng(strokeSeed(entry)) };
  }

  private takeBaseImage(): boolean {
    const entry = this.pending[this.pHead];
    if (!('base' in entry) || !(entry.image || entry.failed) || !this.picture.wake()) return false;
    this.pHead++;
    if (entry.image) {
      this.drawBaseImage(entry.image);
      entry.image.close();
    }
    return true;
  }

  /** Packed pictures come back first. An eraser needs the neighbours' too, as it works on what is there. */
  private isAwake({ erase }: Stroke): boolean {
    let awake = this.picture.wake();
    if (erase) for (const { surface } of this.neighbors) awake = surface.picture.wake() && awake;
    return awake;
  }

  private drawBaseImage(image: ImageBitmap): void {
    const { W, H } = this;
    const marginX = image.width === W + 2 * SPILL_PX ? SPILL_PX : 0;
    const marginY = image.height === H + 2 * SPILL_PX ? SPILL_PX : 0;
    const context = this.picture.use();
    if (marginX > 0 || marginY > 0) {
      context.drawImage(image, marginX, marginY, W, H, 0, 0, W, H);
      for (const { surface, ox, oy } of this.neighbors)
        surface.receiveImage(image, ox - marginX, oy - marginY);
    } else {
      context.drawImage(image, 0, 0, W, H);
    }
    this.picture.markAll();
  }

  /** Takes the part of a neighbour's picture that lies over this surface; (dx, dy) is its corner here. */
  private receiveImage(image: ImageBitmap, dx: number, dy: number): void {
    const left = Math.max(0, -dx);
    const top = Math.max(0, -dy);
    const width = Math.min(image.width, this.W - dx) - left;
    const height = Math.min(image.height, this.H - dy) - top;
    if (width <= 0 || height <= 0) return;
    const x0 = dx + left;
    const y0 = dy + top;
    this.picture.use().drawImage(image, left, top, width, height, x0, y0, width, height);
    this.picture.mark({ x0, y0, x1: x0 + width, y1: y0 + height });
  }

  private spill(stroke: Stroke, i: number): void {
    for (const { surface, ox, oy } of this.neighbors) {
      if (!this.reaches(surface, stroke, i, ox, oy)) continue;
      this.paintPoint(surface, stroke, i, this.spillGenerator(stroke, surface.id), ox, oy);
    }
  }

  /** One generator per stroke and neighbour, for all points that reach it. */
  private spillGenerator(stroke: Stroke, neighborId: number): Random {
    const generators = spillRng.get(stroke) ?? new Map<number, Random>();
    spillRng.set(stroke, generators);
    const seed = (strokeSeed(stroke) + neighborId * 7919) % 4294967296;
    const rng = generators.get(neighborId) ?? this.createRng(seed);
    generators.set(neighborId, rng);
    return rng;
  }

  private reaches(surface: PaintSurface, stroke: Stroke, i: number, ox: number, oy: number): boolean {
    return reachesSurface(stroke, i, this.W, this.H, this.pxPerM, ox, oy, surface.W, surface.H);
  }

  /** Draws a point of this surface's stroke onto a surface. */
  private paintPoint(
    onto: PaintSurface,
    stroke: Stroke,
    i: number,
    rng: Random,
    ox: number,
    oy: number,
  ): void {
    const context = onto.picture.use();
    if (stroke.erase) context.globalCompositeOperation = 'destination-out';
    drawStrokePoint(context, this.W, this.H, this.pxPerM, getSprite, stroke, i, rng, ox, oy);
    if (stroke.erase) context.globalCompositeOperation = 'source-over';
    onto.picture.mark(pointBounds(stroke, i, this.W, this.H, this.pxPerM, ox, oy, bounds));
  }

  private paintEnd(onto: PaintSurface, stroke: Stroke, ox: number, oy: number): void {
    drawStrokeEnd(onto.picture.use(), this.W, this.H, this.pxPerM, stroke, ox, oy);
    for (let i = 0; i < stroke.n; i++) {
      onto.picture.mark(pointBounds(stroke, i, this.W, this.H, this.pxPerM, ox, oy, bounds));
    }
  }
}
