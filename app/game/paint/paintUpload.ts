import {
  CanvasTexture,
  LinearFilter,
  SRGBColorSpace,
  type Texture,
  Vector2,
  type WebGLRenderer,
} from 'three';
import { contextOf, createPaintCanvas } from './paintCanvas';

export type PaintRenderer = Partial<Pick<WebGLRenderer, 'initTexture' | 'copyTextureToTexture'>>;

/** `fullAboveFraction`: a change of a larger share of the canvas is uploaded whole. */
export const paintOpts = { partialUpload: true, fullAboveFraction: 0.4 };

/** A budget above this is that of the loading screen; ms. */
const LOADING_BUDGET_MS = 8;
const SLOW_FRAME_MS = 18;

let renderer: PaintRenderer | null = null;
let scratch: { canvas: OffscreenCanvas; texture: CanvasTexture<OffscreenCanvas> } | null = null;
let frameMs = 16.7;
let lastPass = 0;
let slowFrames = 0;
let fullUploadsLeft = 0;

/** Without a renderer every upload is a complete one. */
export function setPaintRenderer(given: PaintRenderer | null): void {
  renderer = given;
}

/** Follows the time between frames; called on every frame. */
export function measureFrame(now: number): void {
  if (lastPass > 0) frameMs += 0.1 * (Math.min(100, now - lastPass) - frameMs);
  lastPass = now;
}

/** Complete uploads of large textures are the dear step: few per frame, fewer while frames are slow. */
export function allowUploads(totalMs: number): void {
  if (totalMs > LOADING_BUDGET_MS) fullUploadsLeft = 6;
  else if (frameMs > SLOW_FRAME_MS) fullUploadsLeft = ++slowFrames % 4 === 0 ? 1 : 0;
  else fullUploadsLeft = 1;
}

export function takeFullUpload(): boolean {
  if (fullUploadsLeft === 0) return false;
  fullUploadsLeft--;
  return true;
}

/** Uploads at once, so that it counts as paint work and not as drawing the frame. */
export function uploadNow(texture: Texture): void {
  try {
    renderer?.initTexture?.(texture);
  } catch {
    // It is uploaded when it is first drawn.
  }
}

export function canCopy(): boolean {
  return paintOpts.partialUpload && !!renderer?.copyTextureToTexture;
}

/** Copies a rectangle of the canvas into its texture; false: this machine cannot, all uploads are whole. */
export function copyRect(
  canvas: OffscreenCanvas,
  texture: Texture,
  x0: number,
  y0: number,
  x1: number,
  y1: number,
): boolean {
  const width = x1 - x0;
  const height = y1 - y0;
  try {
    scratch ??= createScratch();
    const context = contextOf(scratch.canvas);
    if (scratch.canvas.width === width && scratch.canvas.height === height) {
      context.clearRect(0, 0, width, height);
    } else {
      scratch.canvas.width = width;
      scratch.canvas.height = height;
    }
    context.drawImage(canvas, x0, y0, width, height, 0, 0, width, height);
    // Textures of canvases are stored bottom row first.
    const row = texture.flipY ? canvas.height - y1 : y0;
    renderer!.copyTextureToTexture!(scratch.texture, texture, null, new Vector2(x0, row), 0, 0);
    return true;
  } catch (error) {
    paintOpts.partialUpload = false;
    console.warn('Partial texture upload disabled, falling back to full upload:', error);
    return false;
  }
}

function createScratch() {
  const canvas = createPaintCanvas(1, 1);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.generateMipmaps = false;
  texture.minFilter = LinearFilter;
  return { canvas, texture };
}
