import type { Point, SimWorld, VehicleRow } from '../sim/types';
import { VEH_SEATS } from '../sim/vehicle';
import { entryOf } from '../sim/world';
import type { PlayerMesh } from './figure';

/** The server reaches this much farther than the client asks, m. */
const MARGIN = 0.4;
/** Nobody boards a helicopter higher than this over the terrain, m. */
const BOARDING = 0.3;

export interface MountEnv {
  sim: Readonly<Pick<SimWorld, 'vehData' | 'VEH' | 'terrain'>>;
  figures: ReadonlyMap<number, Pick<PlayerMesh, 'group'>>;
  ownId(): number | null;
}

/** Finds the vehicle that a player at a point can get on, or ride along in. */
export function createMountSearch({ sim, figures, ownId }: MountEnv) {
  const reach = (kind: string) => entryOf(sim.VEH, kind)?.mountR ?? 3.2;

  function mayRide({ o, ok }: VehicleRow): boolean {
    return o == null || o === ownId() || Boolean(ok);
  }

  function hasFreeSeat(row: VehicleRow): boolean {
    if (!row.d) return true;
    if (row.d === ownId() || row.ps || (VEH_SEATS.get(row.k) ?? 1) < 2) return false;
    if (row.h != null && row.h <= 0) return false;
    const driver = figures.get(row.d);
    return !driver || driver.group.position.y - sim.terrain.height(row.x, row.z) <= BOARDING;
  }

  return function findMount(me: Readonly<Point>): VehicleRow | null {
    let found: VehicleRow | null = null;
    let least = Number.POSITIVE_INFINITY;
    for (const row of sim.vehData) {
      const distance = Math.hypot(row.x - me.x, row.z - me.z);
      // No kind reaches farther than the motorbike.
      const limit = Math.min(reach('bike'), reach(row.k)) - MARGIN;
      if (distance >= limit || distance >= least || !mayRide(row) || !hasFreeSeat(row)) continue;
      found = row;
      least = distance;
    }
    return found;
  };
}
