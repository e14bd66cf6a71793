import { anglesOf, joinTurns, r4, sizeOf, turned, turnOfPart, turnXYZ } from '../../models/partMath';
import { MIN_SIZE, type Part, type Point } from '../../models/types';

/** Parts that are moved, turned and resized as one. */
export interface GroupMove {
  /** m */
  dx: number;
  dy: number;
  dz: number;
  scale: number;
  /** About the model's own axes through the middle, degrees. */
  rx: number;
  ry: number;
  rz: number;
}

export const NO_MOVE: GroupMove = { dx: 0, dy: 0, dz: 0, scale: 1, rx: 0, ry: 0, rz: 0 };

/** The middle of the places of the parts; their sizes do not count. */
export function groupCenter(parts: readonly Part[]): Point {
  return (['x', 'y', 'z'] as const).map((axis) => {
    const places = parts.map((part) => part[axis] ?? 0);
    return (Math.min(...places) + Math.max(...places)) / 2;
  }) as Point;
}

export function movedGroup(parts: readonly Part[], move: GroupMove): Part[] {
  const { dx, dy, dz, scale, rx, ry, rz } = move;
  const centre = groupCenter(parts);
  const turn = turnXYZ(rx, ry, rz);
  const turns = rx !== 0 || ry !== 0 || rz !== 0;
  const size = (value?: number) => Math.max(MIN_SIZE, Math.round(sizeOf(value) * scale * 1e5) / 1e5);
  return parts.map((part) => {
    const away = [part.x, part.y, part.z].map((value = 0, axis) => (value - centre[axis]) * scale);
    const [x, y, z] = turned(turn, away).map((value, axis) => r4(value + centre[axis] + [dx, dy, dz][axis]));
    const angles = turns
      ? anglesOf(joinTurns(turn, turnOfPart(part))).map(r4)
      : [part.rx ?? 0, part.ry ?? 0, part.rz ?? 0];
    return {
      ...{ ...part, x, y, z, sx: size(part.sx), sy: size(part.sy), sz: size(part.sz) },
      ...{ rx: angles[0], ry: angles[1], rz: angles[2] },
    };
  });
}
