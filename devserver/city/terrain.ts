import type { TerrainRow } from '../../app/game/world/terrain';
import type { Site } from './site';

/** Slopes: the forests lie on hills, and a ridge closes the city in. Streets and houses stand on flat ground. */
export function hills(): TerrainRow[] {
  return [
    [101, 'ter_hill', -150, -126, 0.4, 1.5, 3.5],
    [102, 'ter_hill', -132, -110, 1.2, 1, 2],
    [103, 'ter_hill', -70, -218, 0, 1.6, 4],
    [104, 'ter_cliff', -30, -212, 0.3, 0.8, 3],
    [105, 'ter_ramp', -40.5, -215, 0.3, 0.9, 3],
    [106, 'ter_mountain', -258, -150, 0, 1.6, 16],
    [107, 'ter_mountain', -262, 20, 0.8, 1.4, 12],
    [108, 'ter_mountain', 264, -110, 2, 1.6, 14],
    [109, 'ter_mountain', 262, 120, 1, 1.4, 11],
    [110, 'ter_hill', 40, -214, 0, 2, 5],
    [111, 'ter_hill', -238, 262, 0.5, 1.6, 4],
    [112, 'ter_hill', 242, 262, 0, 1.6, 4],
  ];
}

/** Trees and rocks around the city. */
export function outskirts(site: Site): void {
  const kinds = ['pine', 'tree', 'birch', 'pine', 'oak', 'rock', 'bush'];
  for (let i = 0; i < 620; i++) {
    const x = -300 + site.chance() * 600;
    const z = -300 + site.chance() * 600;
    if (isBuiltOn(x, z)) continue;
    site.put(kinds[i % 7], x, z, 0, { s: 0.8 + site.chance() * 0.8 });
  }
}

/** The streets, the main road in the south and the viaduct keep the forest away. */
function isBuiltOn(x: number, z: number): boolean {
  if (Math.abs(x) < 204 && Math.abs(z) < 172) return true;
  return z > 172 && (Math.abs(x) < 186 || Math.abs(z - 212) < 18 || Math.abs(z - 300) < 10);
}
