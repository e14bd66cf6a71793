import type { Object3D } from 'three';
import type { SimWorld, VehicleRow } from '../sim/types';
import { entryOf } from '../sim/world';
import type { PlayerMesh } from './figure';
import { heliNavUpdate } from './heliLights';
import { tiltHeli } from './heliTilt';
import type { RiderPoses } from './riderPose';
import {
  freeVehicleMesh,
  type Helicopter,
  type MakeVehicleMesh,
  type TwoWheeler,
  type VehicleMesh,
} from './vehicleMeshes';
import type { VehicleSounds } from './vehicleSounds';

/** Rotor speed of a flying helicopter, rad/s. */
const ROTOR_SPEED = 36;

export interface VehicleUpdateEnv {
  scene: Object3D;
  sim: Readonly<Pick<SimWorld, 'vehData' | 'VEH' | 'terrain'>>;
  /** Everybody on stage, by player id. */
  figures: ReadonlyMap<number, PlayerMesh>;
  riderPoses: Pick<RiderPoses, 'bikePitch'>;
  makeVehicleMesh: MakeVehicleMesh;
  sounds: VehicleSounds;
  /** Darkness from 0 to 1. */
  night(): number;
}

/** The vehicles of the newest snapshot on stage: with their riders, or where the server parks them. */
export interface VehicleStage {
  /** By vehicle id. */
  readonly vehMeshes: ReadonlyMap<number, VehicleMesh>;
  /** Once per frame, after the figures: `now` in ms, `dt` in s. */
  updateVehicles(now: number, dt: number): void;
  /** Takes all vehicles off stage; the next update builds them anew. */
  resetVehMeshes(): void;
}

export function createVehicleUpdate(env: VehicleUpdateEnv): VehicleStage {
  const { scene, sim, figures, riderPoses, sounds } = env;
  const vehMeshes = new Map<number, VehicleMesh>();
  /** The rows that the meshes were last matched with. */
  let shown: readonly VehicleRow[] | null = null;

  function drop(id: number, mesh: VehicleMesh) {
    if (mesh.heli) sounds.heliSoundStop(mesh);
    else sounds.bikeSoundStop(mesh.engine);
    freeVehicleMesh(mesh);
    vehMeshes.delete(id);
  }

  function follow(rows: readonly VehicleRow[]) {
    shown = rows;
    const ids = new Set(rows.map(({ id }) => id));
    for (const [id, mesh] of vehMeshes) if (!ids.has(id)) drop(id, mesh);
    for (const { id, k, sk, d } of rows) {
      const skin = sk ?? '';
      const known = vehMeshes.get(id);
      if (known?.skin === skin) continue;
      if (known) drop(id, known);
      const mesh = env.makeVehicleMesh(k, skin);
      // Comes into view in flight.
      if (mesh.heli && d) mesh.rs = ROTOR_SPEED;
      vehMeshes.set(id, mesh);
      scene.add(mesh.group);
    }
  }

  /** Others are shown a little late: until they are seen riding, their vehicle stays where it is. */
  function riderOf(id: number | null | undefined): PlayerMesh | null {
    const figure = figures.get(id ?? Number.NaN);
    return figure?.rv ? figure : null;
  }

  function place({ group }: VehicleMesh, row: VehicleRow, rider: PlayerMesh | null) {
    if (rider) {
      group.position.copy(rider.group.position);
      group.rotation.y = rider.group.rotation.y;
    } else {
      group.position.set(row.x, sim.terrain.height(row.x, row.z), row.z);
      group.rotation.y = row.yaw;
    }
  }

  function ride(mesh: TwoWheeler, rider: PlayerMesh | null, dt: number) {
    const { position, rotation } = mesh.group;
    const { x, y, z } = position;
    const v = rider?.rv?.v ?? 0;
    if (rider) rider.wb = mesh.wb;
    const vmax = entryOf(sim.VEH, 'bike')?.vmax ?? 26;
    const isOwn = rider?.isMe === true;
    if (!mesh.quiet) sounds.bikeSound(mesh.engine, x, y, z, rider !== null, v, vmax, dt, isOwn);
    rotation.x = rider ? rider.pitch : riderPoses.bikePitch(x, z, rotation.y, mesh.wb);
    rotation.z = rider ? rider.lean : 0;
    mesh.fork.rotation.y = rider ? rider.steer : 0;
    mesh.spin += (v * dt) / mesh.wb.R;
    mesh.rear.rotation.x = mesh.spin;
    mesh.front.rotation.x = mesh.spin;
  }

  function updateHeli(mesh: Helicopter, row: VehicleRow, pilot: PlayerMesh | null, now: number, dt: number) {
    const { group, tilt } = mesh;
    const { position, rotation } = group;
    const vmax = entryOf(sim.VEH, 'heli')?.vmax ?? 30;
    tiltHeli(tilt, pilot?.rv?.v ?? 0, pilot?.rv?.sl ?? 0, pilot?.yawRate ?? 0, vmax, dt);
    rotation.x = tilt.pt;
    rotation.z = tilt.bk;
    pilot?.group.rotation.copy(rotation);
    const passenger = riderOf(row.ps);
    passenger?.group.position.copy(position);
    passenger?.group.rotation.copy(rotation);

    const [speed, rate] = row.d ? [ROTOR_SPEED, 0.9] : [0, 0.5];
    mesh.rs += (speed - mesh.rs) * (1 - Math.exp(-dt * rate));
    mesh.rot += mesh.rs * dt;
    mesh.rotor.rotation.y = mesh.rot;
    mesh.tailRotor.rotation.x = 1.4 * mesh.rot;
    const isOwn = pilot?.isMe || passenger?.isMe || false;
    sounds.heliSound(mesh, mesh.rs / ROTOR_SPEED, position.x, position.y, position.z, isOwn);
    heliNavUpdate(mesh.nav, env.night(), now);
  }

  return {
    vehMeshes,
    updateVehicles(now, dt) {
      if (sim.vehData !== shown) follow(sim.vehData);
      for (const row of sim.vehData) {
        const mesh = vehMeshes.get(row.id);
        if (!mesh) continue;
        const rider = riderOf(row.d);
        place(mesh, row, rider);
        if (mesh.heli) updateHeli(mesh, row, rider, now, dt);
        else ride(mesh, rider, dt);
      }
    },
    resetVehMeshes() {
      for (const [id, mesh] of vehMeshes) drop(id, mesh);
      shown = null;
    },
  };
}
