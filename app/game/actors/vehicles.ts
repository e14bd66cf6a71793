import type { Object3D } from 'three';
import type { SoundManager } from '../audio/SoundManager';
import type { SimWorld } from '../sim/types';
import type { DayNight } from '../world/daylight';
import type { LightPool } from '../world/lightPool';
import type { Figures } from './figures';
import { createHeadlights } from './headlights';
import type { ModelRegistry } from './modelRegistry';
import { createVehicleControls, type VehicleControlsEnv } from './vehicleControls';
import { createVehicleMeshes } from './vehicleMeshes';
import { createSmoke } from './vehicleSmoke';
import { createVehicleSounds } from './vehicleSounds';
import { createVehicleUpdate } from './vehicleUpdate';

export interface VehiclesEnv extends Omit<VehicleControlsEnv, 'figures'> {
  scene: Object3D;
  sim: Readonly<Pick<SimWorld, 'vehData' | 'VEH' | 'terrain'>>;
  figures: Pick<Figures, 'meshes' | 'riderPoses'>;
  registry: Pick<ModelRegistry, 'modelOf' | 'onModels'>;
  sound: SoundManager;
  day: Pick<DayNight, 'dayElev' | 'navNight'>;
  lights: Pick<LightPool, 'join'>;
  touch(): boolean;
}

/** All vehicles of the city: what is seen and heard of them, and getting on and off. */
export interface Vehicles {
  /** Once per frame, after the figures stand and move: `now` in ms, `dt` in s. */
  updateVehicles(now: number, dt: number): void;
  /** A new welcome starts over. */
  clear(): void;
  /** One of each kind, for the graphics card to know before they are met. */
  samples(): Object3D[];
}

export function createVehicles(env: VehiclesEnv): Vehicles {
  const { sim, registry, day } = env;
  const { meshes, riderPoses } = env.figures;
  const makeVehicleMesh = createVehicleMeshes({ modelOf: registry.modelOf, riderPoses });
  const stage = createVehicleUpdate({
    ...{ scene: env.scene, sim, figures: meshes, riderPoses, makeVehicleMesh },
    sounds: createVehicleSounds(env.sound),
    night: () => day.navNight,
  });
  const smoke = createSmoke(env);
  const headlights = createHeadlights(env.lights);
  const controls = createVehicleControls({ ...env, figures: meshes });
  registry.onModels(stage.resetVehMeshes);

  return {
    updateVehicles(now, dt) {
      const rows = sim.vehData;
      stage.updateVehicles(now, dt);
      const me = meshes.get(env.ownId() ?? Number.NaN)?.group.position;
      smoke.updateSmoke(rows, sim.VEH, stage.vehMeshes, me, day.dayElev, dt);
      headlights.updateHeadlights(rows, stage.vehMeshes, me, day.dayElev);
      controls.updateMount();
    },
    clear: stage.resetVehMeshes,
    samples: () => ['bike', 'scooter', 'pizza_scooter', 'heli'].map((kind) => makeVehicleMesh(kind).group),
  };
}
