/**
 * Walls of 8 × 3 m take 6 MB of canvas and 8 MB of texture each, so hundreds of painted ones would fill the
 * machine. Beyond the budget, canvases that rest are kept as compressed pictures, and textures only while
 * their wall is shown or was a moment ago.
 */
export const paintMemory = {
  canvasBytes: 384 * 1024 * 1024,
  textureBytes: 768 * 1024 * 1024,
  /** Time after which the texture of a hidden wall is freed. */
  hiddenMs: 30_000,
  /** Time without a change after which a canvas may be packed. */
  restMs: 1_000,
};

/** Canvases packed at the same time. */
const PACK_AT_ONCE = 6;
const TIDY_EVERY_MS = 1_000;

export interface PaintedPicture {
  readonly canvasBytes: number;
  readonly textureBytes: number;
  readonly packing: boolean;
  /** Whether the canvas rests and is not packed yet. */
  readonly canPack: boolean;
  /** Times in ms. */
  shownAt: number;
  readonly changedAt: number;
  isShown(): boolean;
  freeTexture(): void;
  pack(): void;
}

const painted = new Set<PaintedPicture>();
let tidiedAt = 0;
let canvasesInUse = 0;
let packing = 0;

export function keepInBudget(picture: PaintedPicture): void {
  painted.add(picture);
}

/** A canvas came into being. */
export function countCanvas(bytes: number): void {
  canvasesInUse += bytes;
}

/** Queued strokes wait for room while canvases are being packed; when none can be, they go on. */
export function hasRoom(): boolean {
  return canvasesInUse < paintMemory.canvasBytes || packing === 0;
}

export function forgetPicture(picture: PaintedPicture): void {
  painted.delete(picture);
}

/** Bytes in use by all painted surfaces. */
export function paintBytes(): { canvases: number; textures: number } {
  let canvases = 0;
  let textures = 0;
  for (const picture of painted) {
    canvases += picture.canvasBytes;
    textures += picture.textureBytes;
  }
  return { canvases, textures };
}

export function tidyPaintMemory(now: number): void {
  if (now - tidiedAt < TIDY_EVERY_MS && canvasesInUse < paintMemory.canvasBytes) return;
  tidiedAt = now;
  let { canvases, textures } = paintBytes();
  const pictures = [...painted];
  for (const picture of pictures) if (picture.isShown()) picture.shownAt = now;
  // Longest unseen first, then longest unchanged.
  pictures.sort((a, b) => a.shownAt - b.shownAt || a.changedAt - b.changedAt);

  packing = pictures.filter((picture) => picture.packing).length;
  for (const picture of pictures) {
    const hiddenFor = now - picture.shownAt;
    if (hiddenFor > 0 && (hiddenFor >= paintMemory.hiddenMs || textures > paintMemory.textureBytes)) {
      textures -= picture.textureBytes;
      picture.freeTexture();
    }
    const rests = now - picture.changedAt >= paintMemory.restMs;
    if (canvases > paintMemory.canvasBytes && rests && packing < PACK_AT_ONCE && picture.canPack) {
      canvases -= picture.canvasBytes;
      picture.pack();
      if (picture.packing) packing++;
    }
  }
  canvasesInUse = canvases;
}
