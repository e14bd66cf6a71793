/*
 * Makes the objects, terrain and colliders of a small test city, new on each call, so a caller may
 * change its own copy. Colliders are listed under the k of the objects they belong to.
 */
import type { City } from './city/types';

/** A yard with a little of everything one can walk into, climb, rope down and ride. */
export function testCity(): City {
  // Five rows of eight, 2.8 apart. Every third is a barrel, beginning with the first: i 9 is a
  // barrel at x -7.2, z -11.2.
  const crates = Array.from({ length: 40 }, (_, i) => ({
    id: 100 + i,
    k: i % 3 ? 'crate' : 'barrel',
    x: (i % 8) * 2.8 - 10,
    z: Math.floor(i / 8) * 2.8 - 14,
    r: i,
  }));
  return {
    objects: [
      { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 1e-9 },
      { id: 2, k: 'vspawn_scooter', x: 4, z: 0, r: 1 },
      { id: 3, k: 'house', x: -12, z: 12 },
      { id: 4, k: 'fence', x: 0, z: -2, r: 0.1 },
      { id: 6, k: 'fence', x: 12, z: -1, r: Math.PI / 2 },
      { id: 5, k: 'stairs', x: 6, z: 10 },
      ...crates,
    ],
    terrain: [
      [900, 'ter_hill', 40, -10, 0, 1, 3],
      [901, 'ter_ramp', -30, -10, 0.3, 1, 2.5],
    ],
    colliders: {
      crate: [{ b: [0, 0, 0.6, 0.6], h: 1.2 }],
      barrel: [{ c: [0, 0, 0.3], h: 0.9 }],
      house: [{ b: [0, 0, 4, 4], h: 6 }],
      fence: [{ b: [0, 0, 3, 0.1], h: 0.9 }],
      stairs: [0.3, 0.6, 0.9].map((h, i) => ({ b: [i * 0.4, 0, 0.2, 1], h, st: true })),
    },
  };
}
