import { clamp } from '../../sim/math';

/** `radius` in metres; `soft`: share of it from which the camera takes part; rates per second. */
export const ARM = { enabled: true, radius: 0.3, soft: 0.2, returnIdle: 14 };

/** Where the player's choice is kept. */
export const ARM_KEY = 'muralyx_arm';

try {
  if (globalThis.localStorage?.getItem(ARM_KEY) === '0') ARM.enabled = false;
} catch {
  // Without storage the arm reach stays on.
}

/** Offset of the painting hand across the view; metres, x to the right and y up. */
export interface HandOffset {
  x: number;
  y: number;
}

/**
 * Moves the hand by a mouse movement in pixels; `sens` in rad per pixel, `distance` to the wall in metres.
 * What the hand does not take is returned, in pixels, for the camera.
 */
export function moveHand(
  hand: HandOffset,
  mx: number,
  my: number,
  sens: number,
  distance: number,
): [number, number] | null {
  if (!ARM.enabled || (mx === 0 && my === 0)) return null;
  const scale = clamp(distance, 0.4, 2.5) * sens;
  let dx = mx * scale;
  let dy = -my * scale;
  let restX = 0;
  let restY = 0;

  const length = Math.hypot(hand.x, hand.y);
  const softFrom = ARM.radius * Math.min(0.98, Math.max(0, ARM.soft));
  if (length > softFrom && length > 1e-6) {
    const ux = hand.x / length;
    const uy = hand.y / length;
    const outward = dx * ux + dy * uy;
    if (outward > 0) {
      const s = Math.min(1, (length - softFrom) / (ARM.radius - softFrom));
      const camera = outward * s * s * (3 - 2 * s);
      dx -= camera * ux;
      dy -= camera * uy;
      restX += (ux * camera) / scale;
      restY -= (uy * camera) / scale;
    }
  }

  hand.x += dx;
  hand.y += dy;
  const reached = Math.hypot(hand.x, hand.y);
  if (reached > ARM.radius) {
    const excess = (reached - ARM.radius) / reached;
    restX += (hand.x * excess) / scale;
    restY -= (hand.y * excess) / scale;
    hand.x *= 1 - excess;
    hand.y *= 1 - excess;
  }
  return [restX, restY];
}

/** Lets the hand drift back to the centre; `dt` in seconds. */
export function returnHand(hand: HandOffset, dt: number): void {
  const left = Math.exp(-ARM.returnIdle * Math.max(0, dt));
  hand.x *= left;
  hand.y *= left;
  if (Math.hypot(hand.x, hand.y) < 0.002) hand.x = hand.y = 0;
}
