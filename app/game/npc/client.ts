import type { Object3D } from 'three';
import type { SoundManager } from '../audio/SoundManager';
import { listOf } from '../reading';
import { angleDiff, clamp, lerp } from '../sim/math';
import type { Point } from '../sim/types';
import { createBodies, type Rig } from './bodies';
import { createLifeBars } from './lifeBars';
import { animate, type CreatureMotion, newMotion } from './poses';
import { ANIM, EV, MAX_MOBS, type MobRow, readMobRow } from './rows';

/** Creatures are shown this much later than players, ms. */
const EXTRA_DELAY = 50;
const SAMPLES = 6;
/** A creature missing from the snapshots for longer has left, ms. */
const UNSEEN = 400;
/** Two samples this far apart are a jump, m. */
const JUMP = 6;
/** Nothing runs faster, m/s. */
const SPEED_MAX = 25;
/** From the middle to where the ground is felt ahead and behind, m. */
const FEEL = 0.55;
/** Mouths are this high, m. */
const MOUTH = 0.6;

/** The names under which species list their sounds. */
const EV_SOUND: ReadonlyMap<number, string> = new Map([
  [EV.GROWL, 'growl'],
  [EV.HOWL, 'howl'],
  [EV.BITE, 'bite'],
  [EV.HURT, 'hurt'],
  [EV.DIE, 'die'],
]);

interface Sample extends Point {
  /** Server time, ms. */
  ts: number;
  yaw: number;
  anim: number;
  hp: number;
}

/** A creature on stage; `x` and `z` are where it is drawn. */
export interface Creature extends Point, CreatureMotion {
  /** Species. */
  readonly key: string;
  readonly rig: Rig;
  /** The last samples, oldest first. */
  readonly buf: Sample[];
  /** Number of the latest event that was heard or missed. */
  lastSeq: number;
  /** Server time of the last row, ms. */
  seenTs: number;
  flags: number;
  /** Not drawn yet. */
  born: boolean;
}

export interface NpcClientEnv {
  scene: Object3D;
  /** Terrain height, m. */
  ground(x: number, z: number): number;
  sound: Pick<SoundManager, 'play'>;
}

/** The server's wild creatures, as they are seen and heard. It decides all they do. */
export interface NpcClient {
  /** Behind the loading screen: makes ready what arrivals need. */
  prewarm(): void;
  /** Takes the creature rows of a snapshot of server time `ts`, ms. One without rows says nothing of creatures. */
  onSnapshot(ts: number, rows: unknown): void;
  /** Once per frame; `rt` is the server time at which players are shown, ms, `dt` in s. */
  update(rt: number, dt: number): void;
  clear(): void;
  /** Visits the living that have been drawn. */
  eachCreature(visit: (creature: Creature) => void): void;
  /** How many there are, the dead included. */
  count(): number;
}

export function createNpcClient({ scene, ground, sound }: NpcClientEnv): NpcClient {
  const creatures = new Map<number, Creature>();
  const bodies = createBodies(scene);
  const lifeBars = createLifeBars(scene);

  function enter({ id, key, seq }: MobRow): Creature | null {
    const rig = bodies.take(key, id);
    if (!rig) return null;
    // What happened before it came into view is over: the first row is silent.
    const fresh = { x: 0, z: 0, buf: [], lastSeq: seq, seenTs: 0, flags: 0, born: true };
    const creature = { ...newMotion(id), key, rig, ...fresh };
    creatures.set(id, creature);
    return creature;
  }

  function leave({ id, rig }: Creature) {
    bodies.giveBack(rig);
    creatures.delete(id);
  }

  function takeRow(ts: number, row: MobRow) {
    const creature = creatures.get(row.id) ?? enter(row);
    if (!creature) return;
    const { x, z, yaw, anim, hp, flags, ev, seq } = row;
    creature.buf.push({ ts, x, z, yaw, anim, hp });
    if (creature.buf.length > SAMPLES) creature.buf.shift();
    creature.seenTs = ts;
    creature.flags = flags;
    if (seq === creature.lastSeq) return;
    creature.lastSeq = seq;
    const id = creature.rig.def.soundIds.get(EV_SOUND.get(ev) ?? '');
    if (id) sound.play(id, { x, y: ground(x, z) + MOUTH, z });
  }

  /** Moves the creature to where it was at a server time; returns its life then, in percent. */
  function follow(creature: Creature, time: number, dt: number): number {
    const { buf, rig, x, z, anim } = creature;
    let at = buf.length - 1;
    while (at > 0 && buf[at].ts > time) at--;
    const from = buf[at];
    const to = buf[at + 1] ?? from;
    const jumps = Math.hypot(to.x - from.x, to.z - from.z) >= JUMP;
    const share = jumps ? 1 : clamp((time - from.ts) / (to.ts - from.ts || 1), 0, 1);
    const nearest = share >= 0.5 ? to : from;
    creature.x = lerp(from.x, to.x, share);
    creature.z = lerp(from.z, to.z, share);
    rig.root.rotation.y = from.yaw + angleDiff(from.yaw, to.yaw) * share;
    creature.anim = nearest.anim;
    if (creature.anim !== anim) creature.animT = 0;
    creature.animT += dt;
    creature.t += dt;

    if (creature.born) {
      creature.born = false;
      rig.root.visible = true;
      // Whoever comes upon a dead one doesn't see it fall.
      creature.k = creature.anim === ANIM.DEAD ? 1 : 0;
    } else {
      const speed = Math.hypot(creature.x - x, creature.z - z) / Math.max(dt, 0.001);
      if (speed <= SPEED_MAX) creature.spd += (speed - creature.spd) * Math.min(1, 10 * dt);
    }
    return nearest.hp;
  }

  /** Pitch of the ground along a heading, rad. */
  function slopeAt(x: number, z: number, yaw: number): number {
    const dx = Math.sin(yaw) * FEEL;
    const dz = Math.cos(yaw) * FEEL;
    return Math.atan2(ground(x + dx, z + dz) - ground(x - dx, z - dz), 2 * FEEL);
  }

  return {
    prewarm: bodies.makeAhead,
    onSnapshot(ts, rows) {
      const list = listOf(readMobRow, MAX_MOBS)(rows);
      if (!list) return;
      for (const row of list) takeRow(ts, row);
      for (const creature of creatures.values()) if (ts - creature.seenTs > UNSEEN) leave(creature);
    },
    update(rt, dt) {
      lifeBars.begin();
      for (const creature of creatures.values()) {
        const hp = follow(creature, rt - EXTRA_DELAY, dt);
        const { x, z, rig, flags } = creature;
        const { position, rotation } = rig.root;
        position.set(x, ground(x, z), z);
        animate(creature, rig, slopeAt(x, z, rotation.y), dt);
        if (flags & 1 && creature.anim !== ANIM.DEAD) lifeBars.show(position, rig.def.barY, hp / 100);
      }
      lifeBars.end();
    },
    clear() {
      for (const creature of creatures.values()) leave(creature);
    },
    eachCreature(visit) {
      for (const creature of creatures.values()) {
        if (!creature.born && creature.anim !== ANIM.DEAD) visit(creature);
      }
    },
    count: () => creatures.size,
  };
}
