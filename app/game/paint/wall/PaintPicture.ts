import { CanvasTexture, type Material, SRGBColorSpace, type Texture } from 'three';
import { touchWrapper } from '../../touch';
import type { Bounds } from '../paintBounds';
import { contextOf, createPaintCanvas } from '../paintCanvas';
import { createPace } from '../paintPace';
import { ChangedParts } from './changedParts';
import type { NextPicture } from './NextPicture';
import { packPicture } from './packPicture';
import { forgetPicture, hasRoom, hold, keepInBudget, type PaintedPicture } from './paintMemory';
import { canCopy, copyParts, paintOpts, takeFullUpload, uploadNow } from './paintUpload';
import { StoredPicture } from './StoredPicture';

/** A material whose colour map is the painted texture. */
export type OverlayMaterial = Material & { map: Texture | null };

export interface PictureOwner {
  readonly id: number;
  readonly W: number;
  readonly H: number;
  readonly material: OverlayMaterial | null;
  readonly extraMaterials: readonly OverlayMaterial[];
  readonly isShown: (() => boolean) | null;
  readonly onUse: (() => void) | null;
  /** More paint is on its way. */
  readonly isBusy: boolean;
  /** What the player has just painted here. */
  readonly own: { readonly isEmpty: boolean; readonly hasNext: boolean; lift(): NextPicture | null };
  /** Asks for an update in the coming frames. */
  activate(): void;
}

const touch = touchWrapper() !== undefined;
const UPLOAD_EVERY_MS = touch ? 33 : 0;
const BUSY_UPLOAD_EVERY_MS = 200;
const ANISOTROPY = touch ? 4 : 8;
const MIPMAP_SHARE = 4 / 3;

/** The canvas of a painted surface and the texture that shows it. Both come into being with the first paint. */
export class PaintPicture implements PaintedPicture {
  texture: CanvasTexture<OffscreenCanvas> | null = null;
  /** The canvas holds changes that the texture does not show yet. */
  dirty = false;
  /** There was more than erasing. */
  hasPaint = false;
  shownAt = 0;
  changedAt = 0;
  packing = false;
  readonly pace = createPace();

  private readonly owner: PictureOwner;
  private canvas: OffscreenCanvas | null = null;
  private context: OffscreenCanvasRenderingContext2D | null = null;
  /** The compressed picture: instead of the canvas, or beside it until the next change. */
  private packed: StoredPicture | null = null;
  /** A packed picture that is on its way back, to lie under what was painted since. */
  private unpacking: StoredPicture | null = null;
  /** The texture was uploaded whole at least once, so a part of it can be replaced. */
  private gpuReady = false;
  private readonly changed: ChangedParts;
  /** The last upload, and the last of the whole texture, ms. */
  private uploadedAt = Number.NEGATIVE_INFINITY;
  private wholeAt = Number.NEGATIVE_INFINITY;

  constructor(owner: PictureOwner) {
    this.owner = owner;
    this.changed = new ChangedParts(owner.W, owner.H);
  }

  /** The context to paint with; whoever paints marks what changed. */
  use(): OffscreenCanvasRenderingContext2D {
    if (!this.context) {
      if (this.packed) this.unpack(this.packed);
      else this.create();
    }
    return this.context!;
  }

  /**
   * Whether there is a whole canvas to paint on, or may be one; starts bringing back a packed picture. What is
   * `urgent` doesn't wait for room, and isn't packed again before it is used.
   */
  wake(urgent = false): boolean {
    if (urgent && this.packed) this.changedAt = performance.now();
    if (this.canvas) return !this.unpacking;
    if (!urgent && !hasRoom()) return false;
    if (this.packed) this.unpack(this.packed);
    return !this.unpacking;
  }

  mark(bounds: Readonly<Bounds>): void {
    this.changed.add(bounds);
    if (this.packed) this.keepPacked(null);
    this.changedAt = performance.now();
    this.askUpload();
  }

  /** Shows another canvas from now on, which differs in some parts. Answers the one that was shown. */
  replace(context: OffscreenCanvasRenderingContext2D, changed: readonly Bounds[]) {
    const before = this.context!;
    this.context = context;
    this.canvas = context.canvas;
    this.texture!.image = context.canvas;
    for (const part of changed) this.mark(part);
    // It has waited long enough.
    this.wholeAt = Number.NEGATIVE_INFINITY;
    return before;
  }

  /** Brings the changes to the GPU; false: not yet, try again in the next frame. */
  upload(): boolean {
    if (!this.wake()) return false;
    const { texture } = this;
    if (!this.canvas || !texture) return false;
    const now = performance.now();
    if (this.gpuReady && now - this.uploadedAt < UPLOAD_EVERY_MS) return false;
    if (this.gpuReady && this.hasFewChanges && this.uploadParts(texture)) {
      this.uploadedAt = now;
      return true;
    }

    // The whole texture is dear, and soon out of date while others paint on this picture and not on the next one.
    const isChanging = this.owner.isBusy && !this.owner.own.hasNext;
    if (this.gpuReady && isChanging && now - this.wholeAt < BUSY_UPLOAD_EVERY_MS) return false;
    // What is not shown is uploaded when it is first drawn.
    const isShown = this.isShown();
    if (isShown && !takeFullUpload()) return false;
    this.uploadedAt = this.wholeAt = now;
    texture.needsUpdate = true;
    if (isShown) uploadNow(texture);
    this.clearDirty();
    return true;
  }

  /** Shows what another picture of this face showed, stretched to the size of this one. */
  adopt(from: PaintPicture): void {
    this.hasPaint = from.hasPaint;
    if (from.canvas) {
      const { W, H } = this.owner;
      this.use().drawImage(from.canvas, 0, 0, W, H);
      this.mark({ x0: 0, y0: 0, x1: W, y1: H });
      if (from.unpacking) this.unpack(from.unpacking);
    } else if (from.packed) {
      this.create(from.packed);
      this.askUpload();
    }
  }

  release(): void {
    forgetPicture(this);
    this.clearDirty();
    this.texture?.dispose();
    this.texture = null;
    this.dropCanvas();
    this.keepPacked(null);
    this.unpacking = null;
    this.gpuReady = false;
    this.hasPaint = false;
    this.showTexture();
  }

  isShown(): boolean {
    return this.owner.isShown?.() ?? true;
  }

  get canvasBytes(): number {
    return (this.packed?.bytes.length ?? 0) + (this.canvas ? this.owner.W * this.owner.H * 4 : 0);
  }

  get textureBytes(): number {
    return this.gpuReady ? this.owner.W * this.owner.H * 4 * MIPMAP_SHARE : 0;
  }

  get canPack(): boolean {
    const { isBusy, own } = this.owner;
    return !!this.canvas && !this.dirty && !this.unpacking && !this.packing && !isBusy && own.isEmpty;
  }

  /** The texture comes back by itself when it is next drawn. */
  freeTexture(): void {
    if (!this.gpuReady) return;
    this.gpuReady = false;
    this.texture?.dispose();
  }

  /** Replaces the canvas by a compressed picture, without loss, unless it is painted on meanwhile. */
  async pack(): Promise<void> {
    const { canvas, changedAt } = this;
    if (!canvas) return;
    if (this.packed) {
      this.rest();
      return;
    }
    this.packing = true;
    try {
      const bytes = await packPicture(canvas);
      if (this.canvas !== canvas || this.changedAt !== changedAt || this.dirty) return;
      this.keepPacked(new StoredPicture(bytes));
      this.rest();
    } catch (error) {
      console.warn('Wall picture not packed', this.owner.id, error);
    } finally {
      this.packing = false;
    }
  }

  private create(packed: StoredPicture | null = null): void {
    this.owner.onUse?.();
    this.keepPacked(packed);
    const texture = new CanvasTexture(packed ? placeholder() : this.createCanvas());
    texture.colorSpace = SRGBColorSpace;
    texture.anisotropy = ANISOTROPY;
    // Rows are sent as the canvas has them, top row first: turning each picture over would take as long as sending it.
    texture.flipY = false;
    texture.repeat.y = -1;
    texture.offset.y = 1;
    texture.onUpdate = () => {
      this.gpuReady = this.canvas !== null && !this.unpacking;
      // Drawn again while packed: the GPU got the placeholder.
      if (!this.gpuReady) this.askUpload();
    };
    this.gpuReady = false;
    this.texture = texture;
    this.shownAt = performance.now();
    keepInBudget(this);
    this.showTexture();
  }

  private async unpack(packed: StoredPicture): Promise<void> {
    const texture = this.texture!;
    const canvas = this.canvas ?? this.createCanvas();
    this.unpacking = packed;
    texture.image = canvas;
    const picture = await packed.unpack().catch((error) => {
      console.error('Wall picture unreadable', this.owner.id, error);
      return null;
    });
    if (this.canvas === canvas && picture) {
      // Own strokes that it is laid under are rounded in another way, until they are repeated over it.
      const next = this.owner.own.lift();
      next?.markAll();
      for (const context of next ? [this.context!, next.use()] : [this.context!]) {
        context.globalCompositeOperation = 'destination-over';
        context.drawImage(picture, 0, 0, this.owner.W, this.owner.H);
        context.globalCompositeOperation = 'source-over';
      }
    }
    picture?.close();
    if (this.canvas !== canvas) return;
    this.unpacking = null;
    if (this.gpuReady) return;
    // The texture may hold the placeholder, which has another size.
    texture.dispose();
    this.askUpload();
  }

  /** The packed picture is all that stays in memory. */
  private rest(): void {
    this.dropCanvas();
    if (this.texture) this.texture.image = placeholder();
  }

  private askUpload(): void {
    this.dirty = true;
    this.owner.activate();
  }

  /** So few that copying them is cheaper than sending the whole texture. */
  private get hasFewChanges(): boolean {
    const { W, H } = this.owner;
    return canCopy() && this.changed.area <= paintOpts.fullAboveFraction * W * H;
  }

  private uploadParts(texture: Texture): boolean {
    const { parts, area } = this.changed;
    if (area > 0 && !copyParts(this.context!, texture, parts)) return false;
    this.clearDirty();
    return true;
  }

  private clearDirty(): void {
    this.dirty = false;
    this.changed.clear();
  }

  private createCanvas(): OffscreenCanvas {
    this.canvas = createPaintCanvas(this.owner.W, this.owner.H);
    this.context = contextOf(this.canvas);
    hold(this.owner.W * this.owner.H * 4, 1);
    return this.canvas;
  }

  private dropCanvas(): void {
    if (!this.canvas) return;
    // Without a size the memory goes at once, not with the next garbage collection.
    this.canvas.width = this.canvas.height = 0;
    this.canvas = null;
    this.context = null;
    hold(-this.owner.W * this.owner.H * 4, -1);
  }

  private keepPacked(picture: StoredPicture | null): void {
    hold((picture?.bytes.length ?? 0) - (this.packed?.bytes.length ?? 0));
    this.packed = picture;
  }

  private showTexture(): void {
    const { material, extraMaterials } = this.owner;
    for (const shown of [material, ...extraMaterials]) {
      if (!shown) continue;
      shown.map = this.texture;
      shown.visible = !!this.texture;
      shown.needsUpdate = true;
    }
  }
}

let blank: OffscreenCanvas | null = null;
function placeholder(): OffscreenCanvas {
  blank ??= createPaintCanvas(1, 1);
  return blank;
}
