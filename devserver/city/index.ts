import type { City } from './types';

export function createCity(): City {
  return {
    objects: [
      { id: 1, k: 'spawn_pt', x: 0, z: 0, s: 2 },
      { id: 2, k: 'crate', x: 6, z: -6 },
      { id: 3, k: 'crate', x: 8, z: -6, r: 0.4, s: 1.3 },
      { id: 4, k: 'wall_concrete', x: -6, z: -8 },
      { id: 5, k: 'wall_concrete', x: -6, z: -12, r: Math.PI / 2 },
      { id: 6, k: 'barrel', x: 3, z: -4 },
      { id: 7, k: 'vspawn_scooter', x: 10, z: 4, r: 0.5 },
    ],
    terrain: [
      [101, 'ter_hill', 40, -40, 0, 1, 2.5],
      [102, 'ter_ramp', -30, -30, 0.3, 1, 2.5],
    ],
    colliders: {
      crate: [{ b: [0, 0, 0.6, 0.6], h: 1.2 }],
      wall_concrete: [{ b: [0, 0, 2, 0.15], h: 2.5 }],
      barrel: [{ c: [0, 0, 0.3], h: 0.9 }],
    },
  };
}
