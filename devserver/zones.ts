import { toNumber } from '../app/game/sim/math';
import type { PlacedObject, Point } from '../app/game/sim/types';

/** Kind of the boundary pieces, and half their length at scale 1, m. */
const WALL = 'zone_wall';
const HALF = 2;
/** Ends this near to each other are joined, m. */
const JOIN = 0.8;

export interface Outlines {
  closed: Point[][];
  /** Number of boundaries that do not close. */
  open: number;
}

/** Joins placed boundary pieces into outlines. */
export function safeZones(objects: readonly PlacedObject[]): Outlines {
  const left = objects.filter(({ k }) => k === WALL).map(endsOf);
  const closed: Point[][] = [];
  let open = 0;
  for (let piece = left.pop(); piece; piece = left.pop()) {
    const outline = [...piece];
    while (outline.length < 4 || !near(outline[0], outline[outline.length - 1])) {
      const end = outline[outline.length - 1];
      const next = left.findIndex(([a, b]) => near(a, end) || near(b, end));
      if (next < 0) break;
      const [[a, b]] = left.splice(next, 1);
      outline.push(near(a, end) ? b : a);
    }
    if (outline.length >= 4 && near(outline[0], outline[outline.length - 1])) closed.push(outline);
    else open++;
  }
  return { closed, open };
}

export function inOutline(outline: readonly Point[], { x, z }: Point): boolean {
  let inside = false;
  for (let i = 0, j = outline.length - 1; i < outline.length; j = i++) {
    const a = outline[i];
    const b = outline[j];
    if (a.z > z !== b.z > z && x < a.x + ((z - a.z) / (b.z - a.z)) * (b.x - a.x)) inside = !inside;
  }
  return inside;
}

function endsOf(wall: PlacedObject): [Point, Point] {
  const x = toNumber(wall.x);
  const z = toNumber(wall.z);
  const rotation = toNumber(wall.r);
  const half = HALF * (toNumber(wall.s) || 1) * (toNumber(wall.ln) || 1);
  const dx = half * Math.cos(rotation);
  const dz = -half * Math.sin(rotation);
  return [
    { x: x - dx, z: z - dz },
    { x: x + dx, z: z + dz },
  ];
}

function near(a: Point, b: Point): boolean {
  return (a.x - b.x) ** 2 + (a.z - b.z) ** 2 <= JOIN * JOIN;
}
