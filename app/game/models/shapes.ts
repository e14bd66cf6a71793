import { BoxGeometry, BufferAttribute, BufferGeometry, CylinderGeometry, IcosahedronGeometry } from 'three';
import { cylinderDetail, ringDetail } from './partMath';
import type { Part, Point } from './types';

/**
 * The unit solids, each filling the cube from −0.5 to 0.5.
 * Paint on placed props is stored by face number, which follows from the triangles and geometry groups
 * made here: their order is part of the saved world.
 */
export function unitShape(part: Part): BufferGeometry {
  switch (part.s) {
    case 'cyl': {
      const { sg, tp } = cylinderDetail(part);
      return new CylinderGeometry(0.5 * tp, 0.5, 1, sg, 1).rotateX(Math.PI / 2);
    }
    case 'sph':
      return new IcosahedronGeometry(0.5, 1);
    case 'dome':
      return flatGeo(domeTris(), [0, 0, 0]);
    case 'wedge':
      return flatGeo(wedgeTris(), [0, -1 / 6, -1 / 6]);
    case 'tube': {
      const { sg, th, an } = ringDetail(part, 'tube');
      return rawGeo(tubeTris(sg, th, an));
    }
    case 'torus': {
      const { sg, th, an } = ringDetail(part, 'torus');
      return rawGeo(torusTris(sg, th, an));
    }
    default:
      return new BoxGeometry(1, 1, 1);
  }
}

/** A box of real size whose edges are rounded by `bv` times the smallest half side. */
export function roundedBox(width: number, height: number, depth: number, bv: number, steps: number) {
  return flatGeo(roundedBoxTris(width, height, depth, bv, steps), [0, 0, 0]);
}

/** Separate triangles with one normal each. */
export function rawGeo(corners: Point[]): BufferGeometry {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(corners.flat()), 3));
  geometry.computeVertexNormals();
  return geometry;
}

/** The same for a convex solid, every triangle turned away from a point inside it. */
export function flatGeo(corners: Point[], inside: Point): BufferGeometry {
  const faced: Point[] = [];
  for (let i = 0; i < corners.length; i += 3) {
    const [a, b, c] = corners.slice(i, i + 3);
    const outward = dot(normalOf(a, b, c), subtract(a, inside)) >= 0;
    faced.push(a, ...(outward ? [b, c] : [c, b]));
  }
  return rawGeo(faced);
}

export function domeTris(): Point[] {
  const around = 10;
  const at = (ring: number, k: number): Point => {
    const polar = (Math.PI / 6) * ring;
    const azimuth = ((Math.PI * 2) / around) * (k % around);
    const radius = 0.5 * Math.sin(polar);
    return [radius * Math.cos(azimuth), Math.cos(polar) - 0.5, radius * Math.sin(azimuth)];
  };
  const base: Point = [0, -0.5, 0];
  const tris: Point[] = [];
  for (let k = 0; k < around; k++) tris.push(at(0, 0), at(1, k), at(1, k + 1));
  for (const ring of [1, 2]) {
    for (let k = 0; k < around; k++) {
      tris.push(at(ring, k), at(ring + 1, k), at(ring + 1, k + 1));
      tris.push(at(ring, k), at(ring + 1, k + 1), at(ring, k + 1));
    }
  }
  for (let k = 0; k < around; k++) tris.push(base, at(3, k), at(3, k + 1));
  return tris;
}

export function wedgeTris(): Point[] {
  const at = (x: number, y: number, z: number): Point => [x / 2, y / 2, z / 2];
  const side = (x: number) => [at(x, -1, -1), at(x, 1, -1), at(x, -1, 1)];
  return [
    ...side(1),
    ...side(-1),
    ...quad(at(-1, -1, -1), at(1, -1, -1), at(1, -1, 1), at(-1, -1, 1)),
    ...quad(at(-1, -1, -1), at(1, -1, -1), at(1, 1, -1), at(-1, 1, -1)),
    ...quad(at(-1, 1, -1), at(1, 1, -1), at(1, -1, 1), at(-1, -1, 1)),
  ];
}

export function roundedBoxTris(width: number, height: number, depth: number, bv: number, steps: number) {
  const half: Point = [width / 2, height / 2, depth / 2];
  const radius = bv * Math.min(...half);
  const cells = 2 * steps + 1;
  const stops = half.map((edge) =>
    Array.from({ length: cells + 1 }, (_, i) =>
      i <= steps ? -edge + (radius * i) / steps : edge - radius + (radius * (i - steps - 1)) / steps,
    ),
  );
  const onHull = (point: Point): Point => {
    const core = point.map((value, axis) => {
      const limit = half[axis] - radius;
      return Math.max(-limit, Math.min(limit, value));
    }) as Point;
    const offset = subtract(point, core);
    const length = Math.hypot(...offset);
    if (length < 1e-9) return point;
    return core.map((value, axis) => value + (offset[axis] * radius) / length) as Point;
  };
  const tris: Point[] = [];
  for (const axis of [0, 1, 2]) {
    const [u, v] = [(axis + 1) % 3, (axis + 2) % 3];
    for (const sign of [1, -1]) {
      const at = (i: number, j: number) => {
        const point: Point = [0, 0, 0];
        point[axis] = sign * half[axis];
        point[u] = stops[u][i];
        point[v] = stops[v][j];
        return onHull(point);
      };
      for (let i = 0; i < cells; i++) {
        for (let j = 0; j < cells; j++) {
          tris.push(...quad(at(i, j), at(i + 1, j), at(i + 1, j + 1), at(i, j + 1)));
        }
      }
    }
  }
  return tris;
}

/** A pipe around Z; an arc is centred on +Y and closed at its ends. */
export function tubeTris(segments: number, thickness: number, arc: number): Point[] {
  const angle = ringAngles(segments, arc);
  const inner = 0.5 * (1 - thickness);
  const at = (radius: number, step: number, z: number): Point => [
    radius * Math.cos(angle(step)),
    radius * Math.sin(angle(step)),
    z,
  ];
  const tris: Point[] = [];
  for (let i = 0; i < segments; i++) {
    const middle = angle(i + 0.5);
    const out: Point = [Math.cos(middle), Math.sin(middle), 0];
    const wall = (radius: number) => [
      at(radius, i, -0.5),
      at(radius, i + 1, -0.5),
      at(radius, i + 1, 0.5),
      at(radius, i, 0.5),
    ];
    const ring = (z: number) => [at(inner, i, z), at(0.5, i, z), at(0.5, i + 1, z), at(inner, i + 1, z)];
    tris.push(
      ...facing(wall(0.5), out),
      ...facing(wall(inner), [-out[0], -out[1], 0]),
      ...facing(ring(0.5), [0, 0, 1]),
      ...facing(ring(-0.5), [0, 0, -1]),
    );
  }
  if (!isFull(arc)) {
    for (const [step, away] of [
      [0, -1],
      [segments, 1],
    ]) {
      const corners = [at(inner, step, -0.5), at(0.5, step, -0.5), at(0.5, step, 0.5), at(inner, step, 0.5)];
      tris.push(...facing(corners, [-Math.sin(angle(step)) * away, Math.cos(angle(step)) * away, 0]));
    }
  }
  return tris;
}

const SECTION = 8;

/** A ring around Z with an eight-sided section; an arc is centred on +Y and closed at its ends. */
export function torusTris(segments: number, thickness: number, arc: number): Point[] {
  const angle = ringAngles(segments, arc);
  const half = 0.25 * thickness;
  const at = (step: number, corner: number): Point => {
    const turn = ((Math.PI * 2) / SECTION) * (corner % SECTION);
    const radius = 0.5 - half + half * Math.cos(turn);
    return [radius * Math.cos(angle(step)), radius * Math.sin(angle(step)), 0.5 * Math.sin(turn)];
  };
  const tris: Point[] = [];
  for (let i = 0; i < segments; i++) {
    for (let j = 0; j < SECTION; j++) {
      tris.push(...quad(at(i, j), at(i + 1, j), at(i + 1, j + 1), at(i, j + 1)));
    }
  }
  if (!isFull(arc)) {
    for (let j = 1; j < SECTION - 1; j++) tris.push(at(0, 0), at(0, j), at(0, j + 1));
    for (let j = 1; j < SECTION - 1; j++) tris.push(at(segments, 0), at(segments, j + 1), at(segments, j));
  }
  return tris;
}

function isFull(arc: number): boolean {
  return arc >= 359.5;
}

function ringAngles(segments: number, arc: number): (step: number) => number {
  const full = isFull(arc);
  const start = full ? 0 : 90 - arc / 2;
  const stride = (full ? 360 : arc) / segments;
  // The last corner of a full ring is the first one again, to the last bit.
  return (step) => ((start + stride * (full && step === segments ? 0 : step)) * Math.PI) / 180;
}

function quad(a: Point, b: Point, c: Point, d: Point): Point[] {
  return [a, b, c, a, c, d];
}

function facing([a, b, c, d]: Point[], direction: Point): Point[] {
  return dot(normalOf(a, b, c), direction) >= 0 ? quad(a, b, c, d) : quad(d, c, b, a);
}

function subtract(a: Point, b: Point): Point {
  return [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
}

function dot(a: Point, b: Point): number {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

function normalOf(a: Point, b: Point, c: Point): Point {
  const [u, v] = [subtract(b, a), subtract(c, a)];
  return [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]];
}
