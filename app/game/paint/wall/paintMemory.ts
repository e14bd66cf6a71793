/**
 * Walls of 8 × 3 m take 6 MB of canvas and 8 MB of texture each, so hundreds of painted ones would fill the
 * machine. Beyond the budget, canvases that rest are kept as compressed pictures, and textures only while
 * their wall is shown or was a moment ago. Walls with new paint wait until there is room for their canvas.
 */
export const paintMemory = {
  canvasBytes: 384 * 1024 * 1024,
  textureBytes: 768 * 1024 * 1024,
  /** Time after which the texture of a hidden wall is freed. */
  hiddenMs: 30_000,
  /** Time without a change after which a canvas may be packed; less while others wait for room. */
  restMs: 1_000,
};

/** Share of the budget that is made free while others wait. */
const FREE_SHARE = 0.25;
/** So many canvases may be open whatever else takes the room: painting never stops for good. */
const ALWAYS_OPEN = 8;
/** Canvases packed at the same time. */
const PACK_AT_ONCE = 6;
const TIDY_EVERY_MS = 1_000;
const HURRY_EVERY_MS = 50;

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
let held = 0;
let open = 0;
let isAwaited = false;

export function keepInBudget(picture: PaintedPicture): void {
  painted.add(picture);
}

export function forgetPicture(picture: PaintedPicture): void {
  painted.delete(picture);
}

/** Bytes of canvases and pictures that came into being or, negative, went, and how many of them were canvases. */
export function hold(bytes: number, canvases = 0): void {
  held += bytes;
  open += canvases;
}

/** Whether one more canvas may be opened. Who gets false asks again in a later frame. */
export function hasRoom(): boolean {
  const isFree = held < paintMemory.canvasBytes || open < ALWAYS_OPEN;
  isAwaited ||= !isFree;
  return isFree;
}

/** Bytes in use by all painted surfaces. */
export function paintBytes(): { canvases: number; textures: number } {
  let textures = 0;
  for (const picture of painted) textures += picture.textureBytes;
  return { canvases: held, textures };
}

export function tidyPaintMemory(now: number): void {
  if (now - tidiedAt < (isAwaited ? HURRY_EVERY_MS : TIDY_EVERY_MS)) return;
  // While others wait, two rounds: by then what was brought back to be painted on had its turn, also in long frames.
  const restMs = Math.min(2 * (now - tidiedAt), paintMemory.restMs);
  tidiedAt = now;
  const aim = paintMemory.canvasBytes * (isAwaited ? 1 - FREE_SHARE : 1);
  isAwaited = false;
  let { canvases, textures } = paintBytes();
  const pictures = [...painted];
  let packing = 0;
  for (const picture of pictures) {
    if (picture.isShown()) picture.shownAt = now;
    if (!picture.packing) continue;
    packing++;
    canvases -= picture.canvasBytes;
  }
  // Longest unseen first, then longest unchanged.
  pictures.sort((a, b) => a.shownAt - b.shownAt || a.changedAt - b.changedAt);

  for (const picture of pictures) {
    const hiddenFor = now - picture.shownAt;
    if (hiddenFor > 0 && (hiddenFor >= paintMemory.hiddenMs || textures > paintMemory.textureBytes)) {
      textures -= picture.textureBytes;
      picture.freeTexture();
    }
    const rests = now - picture.changedAt >= restMs;
    if (canvases > aim && rests && packing < PACK_AT_ONCE && picture.canPack) {
      canvases -= picture.canvasBytes;
      picture.pack();
      if (picture.packing) packing++;
    }
  }
}
