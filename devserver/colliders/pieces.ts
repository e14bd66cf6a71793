import { Box3, ConeGeometry, CylinderGeometry, Group, IcosahedronGeometry, Mesh, Vector3 } from 'three';
import type { CatalogEntry } from '../../app/game/catalog/types';
import { isFloor } from '../../app/game/world/mergeModel';

/** Width of the strips that a crooked piece is cut into, m. */
const STRIP = 1;
/** Crooked pieces up to this size are taken as the box around them, m. */
const SMALL = 0.9;

/** An upright box around a piece of a model, m. */
export interface Piece {
  x0: number;
  x1: number;
  z0: number;
  z1: number;
  /** Underside and top. */
  lo: number;
  h: number;
  /** Lowest top among the pieces it was joined from. */
  least: number;
  round: boolean;
  /** Part of a slope: nothing stands on it. */
  slanted: boolean;
}

type Axis = 'x' | 'z';

export function centimetres(metres: number): number {
  return Math.round(metres * 100) / 100;
}

/** Everything of a model that has a thickness. Tree crowns and ground give way. */
export function piecesOf(entry: CatalogEntry): Piece[] {
  const model = new Group();
  entry.build(model);
  model.updateMatrixWorld(true);
  const pieces: Piece[] = [];
  model.traverseVisible((node) => {
    if (!(node instanceof Mesh) || isFloor(node)) return;
    if (entry.cat === 'Natur' && node.geometry instanceof ConeGeometry) return;
    pieces.push(...boxesOf(node));
  });
  return pieces;
}

function boxesOf(mesh: Mesh): Piece[] {
  const { min, max } = new Box3().setFromObject(mesh, true);
  const [width, depth] = [max.x - min.x, max.z - min.z];
  const circular =
    mesh.geometry instanceof CylinderGeometry || mesh.geometry instanceof IcosahedronGeometry
      ? Math.abs(width - depth) < 0.2 * width
      : false;
  const pointed = mesh.geometry instanceof ConeGeometry || mesh.geometry instanceof IcosahedronGeometry;
  const whole = piece(min, max, circular, pointed || leans(mesh));
  if (circular || Math.max(width, depth) <= SMALL || !isCrooked(mesh)) return [whole];
  const [alongX, alongZ] = [strips(mesh, 'x', min.x, max.x), strips(mesh, 'z', min.z, max.z)];
  return volume(alongX) < volume(alongZ) ? alongX : alongZ;
}

function piece({ x: x0, y: lo, z: z0 }: Vector3, max: Vector3, round: boolean, slanted: boolean): Piece {
  return { x0, x1: max.x, z0, z1: max.z, lo, h: max.y, least: max.y, round, slanted };
}

function volume(pieces: readonly Piece[]): number {
  return pieces.reduce((sum, { x0, x1, z0, z1, lo, h }) => sum + (x1 - x0) * (z1 - z0) * (h - lo), 0);
}

/** Neither upright nor lying. */
function leans(mesh: Mesh): boolean {
  const { elements } = mesh.matrixWorld;
  const upright = Math.abs(elements[5]) / Math.hypot(elements[4], elements[5], elements[6]);
  return upright > 0.01 && upright < 0.99;
}

/** The box around it would be much larger than the piece. */
function isCrooked(mesh: Mesh): boolean {
  const { elements } = mesh.matrixWorld;
  const turned = Math.abs(elements[0] * elements[2]) > 0.01 * (elements[0] ** 2 + elements[2] ** 2);
  return turned || leans(mesh);
}

/** The boxes around what lies between parallel upright cuts. */
function strips(mesh: Mesh, axis: Axis, from: number, to: number): Piece[] {
  const { position } = mesh.geometry.attributes;
  const points = Array.from({ length: position.count }, (_, i) =>
    new Vector3().fromBufferAttribute(position, i).applyMatrix4(mesh.matrixWorld),
  );
  const corner = (i: number) => points[mesh.geometry.index ? mesh.geometry.index.getX(i) : i];
  const corners = mesh.geometry.index?.count ?? points.length;
  const count = Math.ceil((to - from) / STRIP);
  const result: Piece[] = [];
  for (let i = 0; i < count; i++) {
    const start = from + ((to - from) * i) / count;
    const end = from + ((to - from) * (i + 1)) / count;
    const box = new Box3();
    for (let c = 0; c < corners; c++) {
      const next = c % 3 === 2 ? c - 2 : c + 1;
      includeEdge(box, corner(c), corner(next), axis, start, end);
    }
    if (!box.isEmpty()) result.push(piece(box.min, box.max, false, leans(mesh)));
  }
  return result;
}

const point = new Vector3();

/** Widens the box by the part of an edge between two cuts. */
function includeEdge(box: Box3, a: Vector3, b: Vector3, axis: Axis, start: number, end: number): void {
  const length = b[axis] - a[axis];
  let [t0, t1] = [0, 1];
  if (length !== 0) {
    const [first, second] = [(start - a[axis]) / length, (end - a[axis]) / length];
    t0 = Math.max(0, Math.min(first, second));
    t1 = Math.min(1, Math.max(first, second));
  } else if (a[axis] < start || a[axis] > end) return;
  if (t0 > t1) return;
  box.expandByPoint(point.lerpVectors(a, b, t0)).expandByPoint(point.lerpVectors(a, b, t1));
}
