import { Euler, type Object3D, Vector3 } from 'three';
import type { SoundManager } from '../audio/SoundManager';
import type { BulletRow, SnapshotBuffer, SnapshotPair } from '../core/snapshots';
import { clamp, lerp, toNumber } from '../sim/math';
import type { Message } from '../wire';
import { createBulletMeshes } from './bulletMeshes';
import type { PlayerMesh } from './figure';
import { AIM, CROUCH } from './figureAnimation';
import { weaponModel } from './weaponModels';

/** Flight height where the server gives none, m. */
const BULLET_Y = 0.9;
/** How fast a new bullet swings from the muzzle onto its path, per second. */
const MUZZLE_BLEND = 14;
/** Longest streak of a tracer, m. */
const TRACER_LEN = 2.6;
/** A shot without a sound of its own is heard this far, m. */
const HEARD = 40;
/** The ids end in the weapon's code; this client knows no weapons. */
const SHOT = 'shot_';
const RELOADS = ['reload_', 'reload'];

type Figure = Pick<PlayerMesh, 'group' | 'c'>;

export interface BulletsEnv {
  scene: Object3D;
  buffer: Pick<SnapshotBuffer, 'shownTime' | 'pairAt'>;
  /** Everybody on stage, by player id. */
  figures: ReadonlyMap<number, Figure>;
  ownId(): number | null;
  sound: Pick<SoundManager, 'ready' | 'play'>;
  /** The tone of a shot without a sound of its own. */
  shotSound(gain: number): void;
  /** Elevation of the sun, −1 to 1. */
  dayElev(): number;
}

/** What is seen and heard of shots. */
export interface Bullets {
  /** Once per frame, when the others' figures stand in place; `now` in ms. */
  updateBullets(now: number): void;
  /** Somebody reloads. */
  playReload(message: Message): void;
}

/** A bullet since it was first seen. */
interface Flight {
  /** When that was, ms, and where, m. */
  t0: number;
  sx: number;
  sz: number;
  /** Where it left the muzzle, its direction, and how far aside of its path the muzzle was. */
  muzzle: { x: number; y: number; z: number; ux: number; uz: number; lx: number; lz: number } | null;
}

export function createBullets(env: BulletsEnv): Bullets {
  const { buffer, figures, sound } = env;
  const meshes = createBulletMeshes(env.scene);
  const flights = new Map<number, Flight>();
  const at = new Vector3();

  function startFlight({ id, x, z, vx = 0, vz = 0, o }: BulletRow, now: number): Flight {
    const flight: Flight = { t0: now, sx: Number.NaN, sz: Number.NaN, muzzle: null };
    flights.set(id, flight);
    const shooter = figures.get(o ?? Number.NaN);
    if (!shooter) return flight;
    const muzzle = muzzleWorld(shooter);
    const speed = Math.hypot(vx, vz) || 1;
    const [ux, uz] = [vx / speed, vz / speed];
    const along = (muzzle.x - x) * ux + (muzzle.z - z) * uz;
    const aside = { lx: muzzle.x - x - along * ux, lz: muzzle.z - z - along * uz };
    flight.muzzle = { x: muzzle.x, y: muzzle.y, z: muzzle.z, ux, uz, ...aside };
    return flight;
  }

  /** Where the bullet is drawn, into `at`. */
  function follow(row: BulletRow, { t0, muzzle }: Flight, pair: SnapshotPair, time: number, now: number) {
    const before = pair.from.bullets.get(row.id);
    if (before) {
      at.x = lerp(before.x, row.x, pair.share);
      at.z = lerp(before.z, row.z, pair.share);
    } else {
      const seconds = clamp((time - pair.to.ts) / 1000, -0.1, 0.1);
      at.x = row.x + (row.vx ?? 0) * seconds;
      at.z = row.z + (row.vz ?? 0) * seconds;
    }
    at.y = row.y ?? BULLET_Y;
    if (before?.y !== undefined && row.y !== undefined) at.y = lerp(before.y, row.y, pair.share);
    if (!muzzle) return;
    // Never behind the muzzle.
    const behind = Math.min(0, (at.x - muzzle.x) * muzzle.ux + (at.z - muzzle.z) * muzzle.uz);
    const fresh = Math.exp((-(now - t0) / 1000) * MUZZLE_BLEND);
    at.x += muzzle.lx * fresh - behind * muzzle.ux;
    at.z += muzzle.lz * fresh - behind * muzzle.uz;
    at.y = lerp(at.y, muzzle.y, fresh);
  }

  /** Plays the shot's own sound; without one, answers how loud the tone is that stands in for it. */
  function hear({ o }: BulletRow): number {
    const me = env.ownId();
    if (sound.ready(SHOT)) {
      sound.play(SHOT, o === me ? {} : { x: at.x, y: at.y, z: at.z });
      return 0;
    }
    const own = figures.get(me ?? Number.NaN)?.group.position;
    return own ? 1 - Math.hypot(at.x - own.x, at.z - own.z) / HEARD : 0;
  }

  return {
    updateBullets(now) {
      const time = buffer.shownTime(now);
      const pair = time === null ? null : buffer.pairAt(time);
      let gain = 0;
      meshes.begin(clamp((0.3 - env.dayElev()) / 0.6, 0, 1));
      for (const row of pair?.to.bullets.values() ?? []) {
        const known = flights.get(row.id);
        const flight = known ?? startFlight(row, now);
        follow(row, flight, pair!, time!, now);
        if (!known) {
          flight.sx = at.x;
          flight.sz = at.z;
          gain = Math.max(gain, hear(row));
        }
        const flown = Math.hypot(at.x - flight.sx, at.z - flight.sz);
        const tail = row.tr ? clamp(flown, 0.01, TRACER_LEN) : 0;
        meshes.add(at.x, at.y, at.z, Math.atan2(row.vx ?? 0, row.vz ?? 1), tail);
      }
      meshes.end();
      for (const id of flights.keys()) if (!pair?.to.bullets.has(id)) flights.delete(id);
      if (gain > 0.05) env.shotSound(gain);
    },
    playReload({ o, x, y, z }) {
      const id = RELOADS.find((candidate) => sound.ready(candidate));
      if (!id) return;
      sound.play(id, o === env.ownId() ? {} : { x: toNumber(x), y: toNumber(y), z: toNumber(z) });
    },
  };
}

const turn = new Euler();
const muzzle = new Vector3();

/** Where a figure's shots leave, as if it aimed; the same vector at every call. */
export function muzzleWorld({ group, c }: Figure): Vector3 {
  muzzle.set(...weaponModel().muzzle).applyEuler(turn.set(AIM.pitch - CROUCH.tip * c, AIM.yaw, 0));
  muzzle.x += AIM.x;
  muzzle.y += AIM.y + CROUCH.rise * c;
  muzzle.z += AIM.z;
  muzzle.applyEuler(turn.set(CROUCH.lean * c, 0, 0));
  muzzle.y -= CROUCH.sink * c;
  return muzzle.applyEuler(turn.set(0, group.rotation.y, 0)).add(group.position);
}
