import {
  BufferGeometry,
  CylinderGeometry,
  DoubleSide,
  Group,
  type Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  TorusGeometry,
  Vector3,
} from 'three';
import { om, put, type Surface } from './primitives';
import type { CatalogEntry } from './types';

/** A quarter turn: about z it lays a cylinder along x, about x along z. */
export const QUARTER = Math.PI / 2;

/** Sets the rotation (order x, y, z: a point turns about z first) and returns the piece. */
export function rot<T extends Object3D>(piece: T, rx = 0, ry = 0, rz = 0): T {
  piece.rotation.set(rx, ry, rz);
  return piece;
}

/** A new unlit material: lamps, screens, flames. */
export function bas(c: number): MeshBasicMaterial {
  return new MeshBasicMaterial({ color: c });
}

/** Materials of one kind by name: `palette(om, { wood: 0x7a4b2a })`. */
export function palette<K extends string, M>(
  make: (c: number) => M,
  colours: Record<K, number>,
): Record<K, M> {
  return Object.fromEntries(
    Object.entries<number>(colours).map(([name, colour]) => [name, make(colour)]),
  ) as Record<K, M>;
}

/** A new transparent flat-shaded material. */
export function tr(c: number, opacity: number): MeshStandardMaterial {
  return new MeshStandardMaterial({ color: c, flatShading: true, transparent: true, opacity });
}

/** A new flat-shaded material seen from both sides: canvas, sheets, single triangles. */
export function ds(c: number): MeshStandardMaterial {
  const material = om(c);
  material.side = DoubleSide;
  return material;
}

/**
 * A part with a frame of its own, turned by `ry` and standing at x, y, z. Its pieces are not merged
 * with the rest of the model and keep faces of their own.
 */
export function grp(g: Group, ry = 0, x = 0, z = 0, y = 0): Group {
  const part = new Group();
  part.rotation.y = ry;
  part.position.set(x, y, z);
  g.add(part);
  return part;
}

/** Torus with 6 segments round the tube and `seg` round the ring; upright and facing +z unless turned. */
export function torus(
  g: Group,
  rad: number,
  tube: number,
  m: Surface,
  x: number,
  y: number,
  z: number,
  seg = 12,
  rx = 0,
  ry = 0,
  rz = 0,
): Mesh<TorusGeometry, Surface> {
  return rot(put(g, new TorusGeometry(rad, tube, 6, seg), m, x, y, z), rx, ry, rz);
}

/** Wheel of radius `r` and width `w` centred at x, y, z, its axle along the given axis. */
export function wheelAt(
  g: Group,
  r: number,
  w: number,
  m: Surface,
  x: number,
  y: number,
  z: number,
  axle: 'x' | 'z' = 'z',
  seg = 10,
): Mesh<CylinderGeometry, Surface> {
  const wheel = put(g, new CylinderGeometry(r, r, w, seg), m, x, y, z);
  return axle === 'x' ? rot(wheel, 0, 0, QUARTER) : rot(wheel, QUARTER);
}

/** Round plate facing ±z: signs, clocks, coins. */
export function disc(
  g: Group,
  rad: number,
  m: Surface,
  x: number,
  y: number,
  z: number,
  seg = 16,
  thick = 0.03,
): Mesh<CylinderGeometry, Surface> {
  return wheelAt(g, rad, thick, m, x, y, z, 'z', seg);
}

/** What a line on the ground is drawn through. */
export function groundLine(points: readonly (readonly [x: number, z: number])[]): BufferGeometry {
  return new BufferGeometry().setFromPoints(points.map(([x, z]) => new Vector3(x, 0, z)));
}

/** A catalog entry in one line; `extra` holds the flags. */
export function entry(
  k: string,
  name: string,
  cat: string,
  r: number,
  build: CatalogEntry['build'],
  extra: Partial<CatalogEntry> = {},
): CatalogEntry {
  return { k, name, cat, r, build, ...extra };
}

/** Makes the entries of one category; `all` holds the flags of every one. */
export const entriesOf =
  (cat: string, all?: Partial<CatalogEntry>) =>
  (k: string, name: string, r: number, build: CatalogEntry['build'], extra?: Partial<CatalogEntry>) =>
    entry(k, name, cat, r, build, { ...all, ...extra });
