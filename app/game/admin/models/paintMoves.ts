import { Group, Matrix4 } from 'three';
import { numberFaces } from '../../graffiti/faces';
import { buildParts } from '../../models/build';
import type { Part } from '../../models/types';

/**
 * Graffiti on placed objects is stored by face number. Parts remember where they stood in the saved model; the mark
 * goes with every change of a part, and never to the server.
 */
const ORIGIN = Symbol('place in the saved model');

type Marked = Part & { [ORIGIN]?: number };

export function markedParts(parts: readonly Part[], origins = [...parts.keys()] as Origins): Part[] {
  return parts.map((part, index) => ({ ...part, [ORIGIN]: origins[index] ?? undefined }) as Marked);
}

/** Where parts stood in the saved model; null: nowhere. */
export type Origins = readonly (number | null)[];

export const originsOf = (parts: readonly Part[]): Origins =>
  parts.map((part) => (part as Marked)[ORIGIN] ?? null);

/** Whether a number now stands for another face than in the saved model: players would see their paint move. */
export function paintMoves(saved: readonly Part[], now: readonly Part[]): boolean {
  const [before, after] = [facesOf(markedParts(saved)), facesOf(now)];
  return [...before].some(([number, face]) => after.get(number) !== face);
}

/** Face number → the part it belongs to, and the side of it. */
function facesOf(parts: readonly Part[]): ReadonlyMap<number, string> {
  const group = buildParts(new Group(), parts);
  group.updateMatrixWorld(true);
  const origins = new Map(group.children.map((mesh, index) => [mesh, (parts[index] as Marked)[ORIGIN]]));
  return new Map(
    numberFaces(group, new Matrix4()).faces.map(({ part, mi, shape }) => {
      const side = shape.normal.toArray().map((value) => Math.round(value * 20) + 0);
      return [mi, `${origins.get(part.mesh)}: ${side}`];
    }),
  );
}
