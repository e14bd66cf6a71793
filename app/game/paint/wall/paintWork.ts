import type { Bounds } from '../paintBounds';
import type { PaintSurface } from './PaintSurface';
import type { LinkOffset } from './paintLink';
import type { PaintStamp } from './seams';

/** A linked surface, with the place of this surface's top left corner in its canvas. */
export interface Neighbor extends LinkOffset {
  surface: PaintSurface;
}

/** A surface that paint may land on. */
export interface Target extends Neighbor {
  isReached: boolean;
  /** It was taken away meanwhile. */
  isGone: boolean;
}

/** A picture of a surface to paint on; whoever paints marks what changed. */
export interface Sheet {
  use(): OffscreenCanvasRenderingContext2D;
  mark(place: Readonly<Bounds>): void;
}

/** Paint on its way onto the surfaces that it reaches, in steps short enough for a frame. */
export interface PaintWork {
  /** The surface that it belongs to. */
  readonly from: PaintSurface;
  readonly stamp: PaintStamp;
  /** Set before the first step. */
  targets: Target[];
  /** Some of it went over an edge, where another surface may lie one day. */
  readonly overEdge: boolean;
  readonly isDone: boolean;
  /** Whether the next step can be taken; until then everything behind it waits. */
  isReady(): boolean;
  step(): void;
}

export function targetOf({ surface, ox, oy }: Neighbor): Target {
  return { surface, ox, oy, isReached: false, isGone: false };
}
