import { r4 } from '../../models/partMath';
import type { Part, PropBody } from '../../models/types';
import type { BodyDefinition } from '../../sim/types';

/** What players of an object bump into. Metres in the object's own frame. */

/** Bodies that an inserted object may fill a model up to. */
const MOST_INSERTED = 24;
const LEAST = 0.05;

const hundredths = (value: number) => Math.round(value * 100) / 100;

/** One rectangle around all parts; turns about X and Z do not count. */
export function bodyAround(parts: readonly Part[]): PropBody | undefined {
  if (parts.length === 0) return undefined;
  const reaches = parts.map(({ x = 0, z = 0, sx = 0, sz = 0, ry = 0 }) => {
    const [cos, sin] = [Math.cos, Math.sin].map((of) => Math.abs(of((ry * Math.PI) / 180)));
    return { x, z, ex: (cos * sx + sin * sz) / 2, ez: (sin * sx + cos * sz) / 2 };
  });
  const x0 = Math.min(...reaches.map(({ x, ex }) => x - ex));
  const x1 = Math.max(...reaches.map(({ x, ex }) => x + ex));
  const z0 = Math.min(...reaches.map(({ z, ez }) => z - ez));
  const z1 = Math.max(...reaches.map(({ z, ez }) => z + ez));
  const top = Math.max(0, ...parts.map(({ y = 0, sy = 0 }) => y + sy / 2));
  const [halfWidth, halfDepth, h] = [(x1 - x0) / 2, (z1 - z0) / 2, top].map((value) =>
    Math.max(LEAST, hundredths(value)),
  );
  return { b: [hundredths((x0 + x1) / 2), hundredths((z0 + z1) / 2), halfWidth, halfDepth], h };
}

/** The bodies of a built-in object at another size and place; as many as still fit beside those there are. */
export function insertedBodies(
  bodies: readonly BodyDefinition[],
  present: number,
  scale: number,
  dx: number,
  dz: number,
): PropBody[] {
  const made: PropBody[] = [];
  // Steps stay steps, and what bullets or creatures pass lets them pass.
  for (const { b, c, h, ...marks } of bodies) {
    if (present + made.length >= MOST_INSERTED) break;
    const [x, z, first, second] = (b ?? c ?? []).map((value) => value * scale);
    const shared = { h: r4((h ?? 0) * scale), ...marks };
    if (b) made.push({ b: [r4(x + dx), r4(z + dz), r4(first), r4(second)], ...shared });
    else if (c) made.push({ c: [r4(x + dx), r4(z + dz), r4(first)], ...shared });
  }
  return made;
}
