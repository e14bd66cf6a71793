import { SpotLight } from 'three';
import { smooth } from '../sim/math';
import type { Point, VehicleRow } from '../sim/types';
import type { LightPool } from '../world/lightPool';
import type { VehicleMesh } from './vehicleMeshes';

/** So many of the lit vehicles cast real light: the nearest ones. */
const BIKE_SPOTS = 3;
const ON = 0xfff1b0;
const OFF = 0x5a5640;

/** Lamps of all vehicles. The lights are made once and only change place and strength. */
export function createHeadlights(lights: Pick<LightPool, 'join'>) {
  const bikeSpots = Array.from({ length: BIKE_SPOTS }, () => new SpotLight(0xfff1c8, 0, 55, 0.5, 0.7, 2));
  const nearest = new Array<VehicleMesh | null>(BIKE_SPOTS).fill(null);
  const distances = new Array<number>(BIKE_SPOTS).fill(0);
  let bikeWant = false;
  lights.join(
    bikeSpots.flatMap((light) => [light, light.target]),
    () => bikeWant,
  );

  /** Keeps the nearest in order; of equally near ones those that came first. */
  function choose(mesh: VehicleMesh, distance: number) {
    let place = BIKE_SPOTS;
    for (; place > 0 && (!nearest[place - 1] || distance < distances[place - 1]); place--) {
      if (place === BIKE_SPOTS) continue;
      nearest[place] = nearest[place - 1];
      distances[place] = distances[place - 1];
    }
    if (place === BIKE_SPOTS) return;
    nearest[place] = mesh;
    distances[place] = distance;
  }

  return {
    bikeSpots: bikeSpots as readonly SpotLight[],
    /** Once per frame, when all vehicles stand in place; `sun`: its elevation, −1 to 1. */
    updateHeadlights(
      rows: readonly VehicleRow[],
      meshes: ReadonlyMap<number, VehicleMesh>,
      me: Readonly<Point> | undefined,
      sun: number,
    ): void {
      bikeWant = false;
      nearest.fill(null);
      for (const { id, l, x, z } of rows) {
        const mesh = meshes.get(id);
        if (!mesh) continue;
        mesh.lamp.material.color.setHex(l ? ON : OFF);
        if (!l) continue;
        bikeWant = true;
        choose(mesh, me ? Math.hypot(x - me.x, z - me.z) : 0);
      }
      const strength = 160 * (1 - 0.65 * smooth(-0.1, 0.35, sun));
      for (let i = 0; i < BIKE_SPOTS; i++) {
        const light = bikeSpots[i];
        const mesh = nearest[i];
        light.intensity = mesh ? strength : 0;
        if (!mesh) continue;
        mesh.lampPt.getWorldPosition(light.position);
        mesh.tgtPt.getWorldPosition(light.target.position);
      }
    },
  };
}
