import type { CanvasTexture, Material, WebGLRenderer } from 'three';
import type { LinkOffset } from './paintLink';
import type { Stroke, StrokeLog } from './StrokeCodec';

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

/** A material whose colour map is the painted texture. */
export type OverlayMaterial = Material & { map: CanvasTexture | null };

export declare const paintOpts: { partialUpload: boolean; fullAboveFraction: number };
export declare function setPaintRenderer(renderer: WebGLRenderer): void;

/** One paintable face: its strokes are the truth, its canvas and texture a cache of them. */
export declare class PaintSurface {
  readonly id: number;
  readonly wM: number;
  readonly hM: number;
  readonly pxPerM: number;
  readonly W: number;
  readonly H: number;
  log: StrokeLog;
  material: OverlayMaterial | null;
  extraMaterials: OverlayMaterial[];
  /** False while the object is loaded but not shown. */
  isShown: (() => boolean) | null;
  /** Called once just before the canvas is made; the owner builds the overlay here. */
  onUse: (() => void) | null;
  neighbors: Neighbor[];
  /** Identity of the face, for the owner only. */
  graffitiRef: unknown;
  texture: CanvasTexture | null;

  constructor(size: PaintSurfaceSize);
  static setRenderer(renderer: WebGLRenderer): void;
  static activeCount(): number;
  static updateActive(totalMs?: number): void;
  createRng(seed: number): () => number;
  drawPoint(stroke: Stroke, i: number, rng: () => number): void;
  finishStroke(stroke: Stroke): void;
  commitStroke(stroke: Stroke): void;
  addStrokes(strokes: readonly Stroke[]): void;
  addBaseImage(bytes: Uint8Array): void;
  reset(): void;
  getBytes(): Uint8Array;
  loadBytes(bytes: Uint8Array): void;
}
