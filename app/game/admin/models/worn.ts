import { BACK, HEAD_Y } from '../../models/defaultOutfit';
import { anglesOf, joinTurns, rounded, turnOf, turnOfPart } from '../../models/partMath';
import type { Part } from '../../models/types';
import type { EditKind } from './data';

/** Pictures of items stand at the origin, worn things where they are worn: how one becomes the other. */

interface Placement {
  dy: number;
  dz: number;
  scale: number;
  /** The picture shows the outer side, which is worn to the back. */
  half: boolean;
}

const WORN = new Map<EditKind, Placement>([
  ['armor', { dy: 1.08, dz: 0, scale: 1.2, half: false }],
  ['backpack', { dy: BACK.y, dz: BACK.z, scale: 1, half: true }],
  ['helmet', { dy: HEAD_Y, dz: 0, scale: 1, half: false }],
]);

/** Whether parts of one kind of model can go into another. */
export function fitsKind(from: EditKind, to: EditKind): boolean {
  if (from === to) return true;
  if (to === 'item') return WORN.has(from) || from === 'vehicle';
  return from === 'item' && WORN.has(to);
}

/** Copies of parts as another kind of model needs them; `accent` is the colour of the thing they come from. */
export function convertParts(parts: readonly Part[], from: EditKind, to: EditKind, accent?: string): Part[] {
  const copies = structuredClone(parts) as Part[];
  if (from === to) return copies;
  if (from === 'vehicle') return copies.map(({ g, ...part }) => part);
  const placement = WORN.get(to === 'item' ? from : to);
  if (!placement) return copies;
  return copies.map((part) =>
    rounded(
      to === 'item' ? takenOff(part, placement) : putOn(part, placement, to === 'armor' ? accent : undefined),
    ),
  );
}

const HALF_TURN = turnOf(0, 180, 0);

function turnedRound(part: Part, half: boolean): Part {
  const { x = 0, y = 0, z = 0, rx = 0, ry = 0, rz = 0 } = part;
  if (!half) return { ...part, x, y, z, rx, ry, rz };
  const angles = anglesOf(joinTurns(HALF_TURN, turnOfPart(part)));
  return { ...part, x: -x, y, z: -z, rx: angles[0], ry: angles[1], rz: angles[2] };
}

function resized(part: Part, factor: number): Part {
  const { x = 0, y = 0, z = 0, sx = 0, sy = 0, sz = 0 } = part;
  const at = { x: x * factor, y: y * factor, z: z * factor };
  return { ...part, ...at, sx: sx * factor, sy: sy * factor, sz: sz * factor };
}

function takenOff({ k, ...part }: Part, { dy, dz, scale, half }: Placement): Part {
  const lowered = { ...part, y: (part.y ?? 0) - dy, z: (part.z ?? 0) - dz };
  return resized(turnedRound(lowered, half), 1 / scale);
}

function putOn(part: Part, { dy, dz, scale, half }: Placement, accent: string | undefined): Part {
  const ready = turnedRound(resized(part, scale), half);
  const colored = accent && part.c === 'acc' ? { c: accent } : {};
  return { ...ready, y: ready.y! + dy, z: ready.z! + dz, ...colored };
}
