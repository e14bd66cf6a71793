/** What drawing strokes needs of a 2D context; those of browsers and of Node both offer it. */
export interface PaintContext {
  globalAlpha: number;
  fillStyle: unknown;
  strokeStyle: unknown;
  lineWidth: number;
  lineCap: string;
  beginPath(): void;
  closePath(): void;
  moveTo(x: number, y: number): void;
  lineTo(x: number, y: number): void;
  arc(x: number, y: number, radius: number, from: number, to: number): void;
  ellipse(x: number, y: number, rx: number, ry: number, turn: number, from: number, to: number): void;
  fill(rule?: 'nonzero' | 'evenodd'): void;
  stroke(): void;
  fillRect(x: number, y: number, width: number, height: number): void;
  drawImage(image: PaintSprite, x: number, y: number, width: number, height: number): void;
  setTransform(a: number, b: number, c: number, d: number, e: number, f: number): void;
}

/** What making a sprite needs besides. */
export interface SpriteContext extends PaintContext {
  createRadialGradient(
    x0: number,
    y0: number,
    r0: number,
    x1: number,
    y1: number,
    r1: number,
  ): { addColorStop(offset: number, color: string): void };
}

/** A picture that the context can draw. */
// biome-ignore lint/suspicious/noExplicitAny: each kind of context takes pictures of its own kind
export type PaintSprite = any;

export interface SpriteCanvas {
  getContext(kind: '2d'): unknown;
  transferToImageBitmap?(): PaintSprite;
}

export type GetSprite = (r: number, g: number, b: number, hard?: boolean) => PaintSprite;

export const FULL_TURN = Math.PI * 2;
