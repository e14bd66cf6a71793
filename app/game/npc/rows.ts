/** What a creature does. */
export const ANIM = {
  IDLE: 0,
  WALK: 1,
  TROT: 2,
  RUN: 3,
  ATTACK: 4,
  SNIFF: 5,
  HOWL: 6,
  DEAD: 7,
  SIT: 8,
} as const;

/** What can be heard of it. */
export const EV = { GROWL: 1, HOWL: 2, BITE: 3, HURT: 4, DIE: 5 } as const;

/** Creatures in one snapshot: more than any server has within sight of a player. */
export const MAX_MOBS = 1000;

/** A creature as a snapshot tells of it: a list of these values, in this order. */
export interface MobRow {
  id: number;
  /** Species. */
  key: string;
  x: number;
  z: number;
  /** Heading, rad; 0: +z. */
  yaw: number;
  /** A code of `ANIM`. */
  anim: number;
  /** Life in percent. */
  hp: number;
  /** Bit 0: hit a moment ago. */
  flags: number;
  /** Its latest event, a code of `EV`, and a number that changes with every new one. */
  ev: number;
  seq: number;
}

/** Undefined for what is no row, or has anything else where numbers belong. Nothing may have happened to it yet. */
export function readMobRow(sent: unknown): MobRow | undefined {
  if (!Array.isArray(sent)) return undefined;
  const [id, key, x, z, yaw, anim, hp] = sent;
  const [flags, ev, seq] = [sent[7] ?? 0, sent[8] ?? 0, sent[9] ?? 0];
  const numbers = [x, z, yaw, anim, hp, flags, ev, seq];
  // The coat follows from the id.
  if (typeof key !== 'string' || !Number.isInteger(id) || !numbers.every(Number.isFinite)) return undefined;
  return { id, key, x, z, yaw, anim, hp, flags, ev, seq };
}
