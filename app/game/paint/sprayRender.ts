import type { Random } from '../sim/random';
import { CAP_PROFILES } from './capProfiles';
import { drawDripGrowth, drawDropCaps, dripGrowth } from './drips';
import { drawChiselPoint, drawMarkerPoint, drawRollerPoint } from './lineTools';
import type { GetSprite, PaintContext, PaintSprite, SpriteCanvas, SpriteContext } from './paintContext';
import { DRIP_PX, type Pace, STAMP_PX, UNHURRIED } from './paintPace';
import { ROLLER_CAP, type Stroke } from './StrokeCodec';
import {
  capScale,
  densityOf,
  distanceOf,
  GLOW_RADIUS_MULT,
  glowFactor,
  hashNoise,
  isMarker,
  longFactor,
  pixelX,
  pixelY,
  ROUND,
  SPREAD,
  sideFactor,
  strokePaint,
  tiltGeom,
} from './strokeShape';

/** Opacity per unit of density, without and with directions. */
const FLOW_ALPHA = 0.22;
const REAL_ALPHA = 0.27;
const GLOW_CORE_ALPHA = 0.012;
const GLOW_SPECKS = 12;
const GLOW_SPECK_ALPHA = 0.16;
const NEAR_SPECK_CHANCE = 0.5;
const NEAR_SPECK_ALPHA = 0.2;
/** Spots that are barely longer than wide are drawn round. */
const ROUND_BELOW = 1.04;
/** A full turn as the stored paint knows it. */
const TURN = 6.2832;

const SPRITE_SIZE = 64;
const MAX_SPRITES = 64;
const SOFT_STOPS = [
  [0, 1],
  [0.45, 0.55],
  [1, 0],
];
const HARD_STOPS = [
  [0, 1],
  [0.5, 0.9],
  [0.78, 0.32],
  [1, 0],
];

/** Makes round colour spots on canvases of the caller's kind, once for each colour. */
export function makeSpriteCache(makeCanvas: (width: number, height: number) => SpriteCanvas): GetSprite {
  const sprites = new Map<number, PaintSprite>();
  return (r, g, b, hard = false) => {
    const key = r * 65536 + g * 256 + b + (hard ? 0x1000000 : 0);
    const known = sprites.get(key);
    if (known) return known;
    if (sprites.size > MAX_SPRITES) sprites.clear();
    const canvas = makeCanvas(SPRITE_SIZE, SPRITE_SIZE);
    const context = canvas.getContext('2d') as SpriteContext;
    const middle = SPRITE_SIZE / 2;
    const gradient = context.createRadialGradient(middle, middle, 0, middle, middle, middle);
    for (const [offset, alpha] of hard ? HARD_STOPS : SOFT_STOPS) {
      gradient.addColorStop(offset, `rgba(${r},${g},${b},${alpha})`);
    }
    context.fillStyle = gradient;
    context.fillRect(0, 0, SPRITE_SIZE, SPRITE_SIZE);
    // Drawing a canvas asks it for its picture each time, a bitmap is one.
    const sprite = canvas.transferToImageBitmap?.() ?? canvas;
    sprites.set(key, sprite);
    return sprite;
  };
}

/**
 * Draws point i with the segment from the point before it. W, H and pxPerM are those of the stroke's own
 * surface; (ox, oy) shifts the paint onto another canvas. Points are drawn in order with one generator: the
 * order of its draws is part of the format.
 */
export function drawStrokePoint(
  context: PaintContext,
  W: number,
  H: number,
  pxPerM: number,
  getSprite: GetSprite,
  stroke: Stroke,
  i: number,
  rnd: Random,
  ox = 0,
  oy = 0,
): void {
  drawStamps(context, W, H, pxPerM, getSprite, stroke, i, rnd, ox, oy, UNHURRIED, 0);
}

/**
 * The same in parts, as a single point may hold thousands of stamps: after `drawn` ones it goes on until the pace asks
 * for a pause. Answers how many are drawn then; 0 when the point is finished.
 */
export function drawStamps(
  context: PaintContext,
  W: number,
  H: number,
  pxPerM: number,
  getSprite: GetSprite,
  stroke: Stroke,
  i: number,
  rnd: Random,
  ox: number,
  oy: number,
  pace: Pace,
  drawn: number,
): number {
  if (stroke.cap === ROLLER_CAP)
    return drawRollerPoint(context, W, H, pxPerM, stroke, i, ox, oy, pace, drawn);
  if (!isMarker(stroke))
    return drawSprayPoint(context, W, H, pxPerM, getSprite, stroke, i, rnd, ox, oy, pace, drawn);
  drawMarkerPoint(context, W, H, pxPerM, stroke, i, ox, oy, pace);
  return 0;
}

/** Finishes a stroke after its last point: the drops of marker drips. */
export function drawStrokeEnd(
  context: PaintContext,
  W: number,
  H: number,
  pxPerM: number,
  stroke: Stroke,
  ox = 0,
  oy = 0,
): void {
  if (isMarker(stroke) && stroke.n > 0) drawDropCaps(context, stroke, W, H, pxPerM, ox, oy);
}

function drawSprayPoint(
  context: PaintContext,
  W: number,
  H: number,
  pxPerM: number,
  getSprite: GetSprite,
  stroke: Stroke,
  i: number,
  rnd: Random,
  ox: number,
  oy: number,
  pace: Pace,
  drawn: number,
): number {
  const { pts, tilt, size, r: red, g: green, b: blue } = stroke;
  const from = Math.max(0, i - 1);
  const x0 = pixelX(stroke, from, W) + ox;
  const y0 = pixelY(stroke, from, H) + oy;
  const d0 = pts[from * 3 + 2];
  const x1 = pixelX(stroke, i, W) + ox;
  const y1 = pixelY(stroke, i, H) + oy;
  const d1 = pts[i * 3 + 2];

  const tilted = !!tilt;
  const baseM = size * 0.001;
  const scale = tilted ? capScale(size) : 1;
  const { stretch, ex, ey } = tilt ? tiltGeom(tilt[i * 2], tilt[i * 2 + 1]) : ROUND;
  const kMaj = longFactor(stretch);
  const kMin = sideFactor(stretch);

  const profile = CAP_PROFILES[stroke.cap];
  const sprite = getSprite(red, green, blue, tilted && !profile?.soft);
  const density = densityOf(stroke);

  if (profile?.chisel) {
    drawChiselPoint(context, pxPerM, sprite, stroke, i, x0, y0, d0, x1, y1, d1, profile, density, pace);
  } else {
    const { seed, fill } = strokePaint(stroke);
    const baseAlpha = density * (tilted ? REAL_ALPHA : FLOW_ALPHA);
    const stretchAlpha = Math.sqrt(stretch);
    const spacing = Math.max(0.75, 0.3 * radiusAt(d1, tilted, scale, baseM, pxPerM));
    const stamps = i === 0 ? 1 : Math.max(1, Math.ceil(distanceOf(x1 - x0, y1 - y0) / spacing));
    const jitter = profile ? profile.jitter * 0.001 * pxPerM : 0;
    const scatter = profile ? 1 + profile.scatter : 1;
    const noise = (channel: number, point: number) => (profile ? hashNoise(seed, 4 * point + channel) : 0);
    const radius0 = noise(0, from);
    const radius1 = noise(0, i);
    const flow0 = noise(1, from);
    const flow1 = noise(1, i);
    const jitterX0 = noise(2, from);
    const jitterX1 = noise(2, i);
    const jitterY0 = noise(3, from);
    const jitterY1 = noise(3, i);

    context.fillStyle = fill;
    for (let k = drawn + 1; k <= stamps; k++) {
      const t = k / stamps;
      let x = x0 + (x1 - x0) * t;
      let y = y0 + (y1 - y0) * t;
      const d = d0 + (d1 - d0) * t;
      let r = radiusAt(d, tilted, scale, baseM, pxPerM);
      let factor = 1;
      if (profile) {
        r *= Math.max(0, 1 + (radius0 + (radius1 - radius0) * t) * profile.radiusVar);
        factor = Math.max(0, 1 + (flow0 + (flow1 - flow0) * t) * profile.flowVar);
        x += (jitterX0 + (jitterX1 - jitterX0) * t) * jitter;
        y += (jitterY0 + (jitterY1 - jitterY0) * t) * jitter;
      }
      const far = tilted ? glowFactor(d) : 0;

      const core = tilted
        ? ((baseAlpha * ((1 - far) ** 2 * (1 - GLOW_CORE_ALPHA) + GLOW_CORE_ALPHA)) / stretchAlpha) * factor
        : baseAlpha * factor;
      context.globalAlpha = Math.min(1, core);
      if (stretch > ROUND_BELOW) {
        context.setTransform(ex * r * kMaj, ey * r * kMaj, -ey * r * kMin, ex * r * kMin, x, y);
        context.drawImage(sprite, -1, -1, 2, 2);
        context.setTransform(1, 0, 0, 1, 0, 0);
      } else {
        context.drawImage(sprite, x - r, y - r, 2 * r, 2 * r);
      }

      let specks = r > 2 ? 2 : 1;
      if (tilted) {
        specks = (rnd() < NEAR_SPECK_CHANCE * (1 - far) ? 1 : 0) + Math.round(far * GLOW_SPECKS);
      }
      if (profile?.speck && rnd() < profile.speck) specks++;
      if (specks > 0) {
        context.globalAlpha = tilted
          ? NEAR_SPECK_ALPHA * (1 - far) + far * GLOW_SPECK_ALPHA * density
          : Math.min(0.85, baseAlpha * 3);
      }
      for (; specks > 0; specks--) {
        const angle = rnd() * TURN;
        const u = rnd();
        const near = tilted ? 0.85 + u * u * 0.9 : 0.6 + u;
        const distance = r * ((1 - far) * near + far * Math.sqrt(u) * 1.1) * scatter;
        const lx = Math.cos(angle) * distance * kMaj;
        const ly = Math.sin(angle) * distance * kMin;
        context.fillRect(x + ex * lx - ey * ly, y + ey * lx + ex * ly, 1, 1);
      }

      if (profile?.splat && rnd() < profile.splat * (1 - far)) {
        const angle = rnd() * TURN;
        const distance = r * (1.3 + rnd() * Math.max(0, profile.splatReach - 1.3));
        const drop = Math.max(0.9, r * (0.07 + rnd() * 0.1));
        const lx = Math.cos(angle) * distance * kMaj;
        const ly = Math.sin(angle) * distance * kMin;
        context.globalAlpha = Math.min(0.9, baseAlpha * 2.5);
        context.drawImage(
          sprite,
          x + ex * lx - ey * ly - drop,
          y + ey * lx + ex * ly - drop,
          2 * drop,
          2 * drop,
        );
      }

      pace.pixels -= 4 * r * r * kMaj * kMin + STAMP_PX;
      if (pace.pixels <= 0 && k < stamps) {
        context.globalAlpha = 1;
        return k;
      }
    }
    context.globalAlpha = 1;
  }

  const growth = tilted && dripGrowth(stroke, i, W, H, pxPerM);
  if (growth) {
    drawDripGrowth(context, stroke, growth, ox, oy, pxPerM, sprite, density);
    pace.pixels -= DRIP_PX;
  }
  return 0;
}

/** Stamp radius in pixels at a distance in cm. */
function radiusAt(distance: number, tilted: boolean, scale: number, baseM: number, pxPerM: number): number {
  const radiusM = baseM + distance * SPREAD;
  if (!tilted) return Math.max(0.7, radiusM * pxPerM);
  return Math.max(0.6, radiusM * ((1 + glowFactor(distance) * GLOW_RADIUS_MULT) * scale) * pxPerM);
}
