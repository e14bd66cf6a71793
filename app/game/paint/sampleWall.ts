import { mulberry32, type Random } from '../sim/random';
import { CAN_COLORS } from './itemDefs';
import { MARKER_CAP, Q, quantize, ROLLER_CAP, STOCK_CAP, type Stroke } from './StrokeCodec';

/** Size of the sample wall in metres, and its surface id. */
export const SAMPLE_WALL = { id: 2049, widthM: 8, heightM: 3 };

const TOOLS: { share: number; cap: number; size: number; near: number; far: number }[] = [
  { share: 0.3, cap: 1, size: 8, near: 12, far: 40 },
  { share: 0.2, cap: 0, size: 3, near: 5, far: 20 },
  { share: 0.2, cap: 2, size: 20, near: 20, far: 60 },
  { share: 0.1, cap: STOCK_CAP, size: 6, near: 15, far: 50 },
  { share: 0.06, cap: 3, size: 8, near: 8, far: 25 },
  { share: 0.04, cap: 1, size: 8, near: 90, far: 230 },
  { share: 0.06, cap: MARKER_CAP, size: 5, near: 10, far: 20 },
  { share: 0.04, cap: ROLLER_CAP, size: 90, near: 60, far: 90 },
];

/** A wall as players leave it: curved strokes of all tools, the same ones for the same seed. */
export function sampleStrokes(count: number, seed = 1): Stroke[] {
  const random = mulberry32(seed);
  return Array.from({ length: count }, () => sampleStroke(random));
}

function sampleStroke(random: Random): Stroke {
  let pick = random();
  const tool = TOOLS.find(({ share }) => {
    pick -= share;
    return pick < 0;
  });
  const { cap, size, near, far } = tool ?? TOOLS[0];
  const n = 16 + Math.floor(random() * 33);
  const pts = new Int32Array(n * 3);
  const tilt = cap === MARKER_CAP || cap === ROLLER_CAP ? null : new Int32Array(n * 2);
  const distance = near + random() * (far - near);
  let x = random() * SAMPLE_WALL.widthM;
  let y = random() * SAMPLE_WALL.heightM;
  let heading = random() * 6;
  for (let i = 0; i < n; i++) {
    pts[i * 3] = quantize(x / SAMPLE_WALL.widthM);
    pts[i * 3 + 1] = quantize(y / SAMPLE_WALL.heightM);
    pts[i * 3 + 2] = Math.round(distance + Math.sin(i / 5) * 3);
    if (tilt) {
      tilt[i * 2] = 127 + Math.round((x / SAMPLE_WALL.widthM - 0.5) * 160);
      tilt[i * 2 + 1] = 127 + Math.round((0.5 - y / SAMPLE_WALL.heightM) * 60);
    }
    heading += (random() - 0.5) * 0.7;
    const step = 0.01 + random() * 0.05;
    x += Math.cos(heading) * step;
    y += Math.sin(heading) * step;
  }
  const [r, g, b] = CAN_COLORS[Math.floor(random() * CAN_COLORS.length)][2];
  return {
    cap,
    r,
    g,
    b,
    size,
    flow: 128 + Math.floor(random() * 128),
    dense: true,
    n,
    pts,
    tilt,
    erase: false,
  };
}

/** Valid strokes that take as long to draw as any can: back and forth between two corners of a wall. */
export const LARGE_STROKES: readonly { name: string; stroke: Stroke }[] = [
  { name: 'slanting mist', stroke: cornerStroke({}) },
  { name: 'mist without directions', stroke: cornerStroke({ tilt: null }) },
  { name: 'a fat cap from two metres', stroke: cornerStroke({ size: 20 }, 200) },
  { name: 'a thin line', stroke: cornerStroke({ size: 1 }, 0) },
  { name: 'calligraphy', stroke: cornerStroke({ cap: 4 }, 50) },
  { name: 'a marker', stroke: cornerStroke({ cap: MARKER_CAP, tilt: null }, 5) },
  { name: 'a roller', stroke: cornerStroke({ cap: ROLLER_CAP, tilt: null }, 5) },
];

function cornerStroke(change: Partial<Stroke>, distance = 255): Stroke {
  const n = 255;
  const points = Array.from({ length: n }, (_, i) => (i % 2 ? [Q - 2, Q - 2, distance] : [1, 1, distance]));
  const paint = { cap: 1, r: 200, g: 0, b: 0, size: 255, flow: 255, dense: true };
  return { ...paint, n, pts: points.flat(), tilt: points.flatMap(() => [250, 127]), ...change };
}
