/**
 * Canvases only note down what is drawn and do it later, when no clock is looked at any more. So drawing counts the
 * pixels that it covers, pauses after some, and then makes the canvas draw.
 */
export interface Pace {
  /** Pixels left until the next pause. */
  pixels: number;
}

/** About half a millisecond. */
const PAUSE_PX = 200_000;
/** A stamp takes as long as so many pixels, however small it is, and a piece of a drip as so many. */
export const STAMP_PX = 2_000;
export const DRIP_PX = 50_000;

/** Never pauses. */
export const UNHURRIED: Pace = { pixels: Number.POSITIVE_INFINITY };

export function createPace(): Pace {
  return { pixels: PAUSE_PX };
}

/** Makes a canvas draw what it has put off, if that is much. */
export function catchUp(
  pace: Pace,
  context: { getImageData(x: number, y: number, width: number, height: number): unknown },
): void {
  if (pace.pixels > 0) return;
  context.getImageData(0, 0, 1, 1);
  pace.pixels = PAUSE_PX;
}
