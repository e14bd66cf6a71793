import { DataTexture, type Texture, Vector2, type WebGLRenderer } from 'three';
import type { Bounds } from '../paintBounds';
import { type MipmapRenderer, refreshMipmaps } from './paintMipmaps';

export type PaintRenderer = Partial<
  Pick<WebGLRenderer, 'initTexture' | 'copyTextureToTexture'> & MipmapRenderer
>;

/** `fullAboveFraction`: a change of a larger share of the canvas is uploaded whole. */
export const paintOpts = { partialUpload: true, fullAboveFraction: 0.4 };

/** A budget above this is that of the loading screen; ms. */
const LOADING_BUDGET_MS = 8;
const SLOW_FRAME_MS = 18;

/** What is being copied, and where it goes. */
const pixels = new DataTexture();
const corner = new Vector2();

let renderer: PaintRenderer | null = null;
let frameMs = 16.7;
let lastPass = 0;
let slowFrames = 0;
let fullUploadsLeft = 0;
let isLoading = false;

/** Without a renderer every upload is a complete one. */
export function setPaintRenderer(given: PaintRenderer | null): void {
  renderer = given;
}

/** Follows the time between frames and answers it, ms; called on every frame. */
export function measureFrame(now: number): number {
  if (lastPass > 0) frameMs += 0.1 * (Math.min(100, now - lastPass) - frameMs);
  lastPass = now;
  return frameMs;
}

/** Complete uploads of large textures are the dear step: few per frame, fewer while frames are slow. */
export function allowUploads(totalMs: number): void {
  isLoading = totalMs > LOADING_BUDGET_MS;
  if (isLoading) fullUploadsLeft = 6;
  else if (frameMs > SLOW_FRAME_MS) fullUploadsLeft = ++slowFrames % 4 === 0 ? 1 : 0;
  else fullUploadsLeft = 1;
}

/** The loading screen hides the walls. */
export const isBehindScreen = (): boolean => isLoading;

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

/** Copies parts of the canvas into its texture; false: this machine cannot, all uploads are whole. */
export function copyParts(
  context: OffscreenCanvasRenderingContext2D,
  texture: Texture,
  parts: readonly Bounds[],
): boolean {
  try {
    // A complete upload that still waits makes all mipmaps; after a copy only a few are worth it.
    renderer!.initTexture?.(texture);
    texture.mipmapsAutoUpdate = false;
    for (const { x0, y0, x1, y1 } of parts) {
      pixels.image = context.getImageData(x0, y0, x1 - x0, y1 - y0);
      renderer!.copyTextureToTexture!(pixels, texture, null, corner.set(x0, y0), 0, 0);
    }
    if (renderer!.getContext) refreshMipmaps(renderer as MipmapRenderer, texture, parts);
    return true;
  } catch (error) {
    paintOpts.partialUpload = false;
    console.warn('Partial texture upload disabled, falling back to full upload:', error);
    return false;
  } finally {
    texture.mipmapsAutoUpdate = true;
  }
}
