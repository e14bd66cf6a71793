import { FUEL_HALF } from '../catalog/markers';
import { inPlacedBox } from '../items/reachRules';
import { toNumber } from '../sim/math';
import type { PlacedObject, Point } from '../sim/types';
import { entryOf } from '../sim/world';

/** A pump serves the zones whose middle lies within this distance, m; the server's is the same. */
const PUMP_NEAR = 10;

type EachAround = (p: Readonly<Point>, visit: (object: { readonly o: PlacedObject }) => void) => void;

/** Makes the search for the pump that serves whoever stands at a point. Heights play no part. */
export function createFuelSearch(eachAround: EachAround) {
  const pumps: PlacedObject[] = [];
  let zone: PlacedObject | null = null;
  let at: Readonly<Point>;

  function look({ o }: { readonly o: PlacedObject }) {
    if (o.k === 'gas_pump') pumps.push(o);
    const half = zone ? undefined : entryOf<readonly number[]>(FUEL_HALF, o.k);
    if (half && inPlacedBox(o, half, at)) zone = o;
  }

  return function findFuel(p: Readonly<Point>): PlacedObject | null {
    at = p;
    zone = null;
    pumps.length = 0;
    eachAround(p, look);
    return zone && nearestPump(zone);
  };

  function nearestPump({ x, z }: PlacedObject): PlacedObject | null {
    let found: PlacedObject | null = null;
    let least = PUMP_NEAR;
    for (const pump of pumps) {
      const distance = Math.hypot(toNumber(pump.x) - toNumber(x), toNumber(pump.z) - toNumber(z));
      if (distance > least) continue;
      found = pump;
      least = distance;
    }
    return found;
  }
}
