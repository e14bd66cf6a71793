import { forgetNulls, isNumber, isRecord, listOf, type Read } from '../reading';
import { FARTHEST } from '../sim/bounds';
import { clamp, toNumber } from '../sim/math';
import type { ClimbState, VehicleRow, VehicleState } from '../sim/types';

/** A player or a city NPC (negative id) as a snapshot lists it. Short names are those of the wire. */
export interface PlayerSnap {
  id: number;
  x: number;
  z: number;
  /** Height above the terrain, m. */
  y?: number;
  /** Facing, rad; 0: +z. */
  aim: number;
  vy?: number;
  st?: number;
  ti?: unknown;
  cr?: boolean;
  mq?: ClimbState | null;
  vh?: VehicleState | null;
  /** The last command the server has applied. */
  seq?: number;
  hp?: number;
  name?: string;
  w?: number;
  /** Worn: NPC skin, helmet, armour, night vision (worn and on), backpack, harness; each with its skin. */
  sn?: string;
  he?: string;
  hs?: string;
  ar?: string;
  as?: string;
  nd?: string;
  nv?: boolean;
  bp?: string;
  bs?: string;
  hn?: string;
  /** Tool in hand and its colour, "#rrggbb". */
  tl?: string;
  tc?: string;
  /** Spraying now. */
  sp?: boolean;
  /** Flashlight on. */
  fl?: boolean;
  npc?: boolean;
  cls?: string;
  fr?: boolean;
  /** Sight range and hearing radius, m; field of view, degrees. */
  sg?: number;
  fv?: number;
  hr?: number;
}

/** A bullet in flight; its path and what it hits are the server's. */
export interface BulletRow {
  id: number;
  x: number;
  z: number;
  /** Flight height, m. */
  y?: number;
  /** Velocity, m/s. */
  vx?: number;
  vz?: number;
  /** Who fired it: a player, or an NPC (negative id). */
  o?: number;
  /** A tracer round. */
  tr?: unknown;
}

export interface StateMessage {
  ts: number;
  players: PlayerSnap[];
  bullets?: BulletRow[];
  veh?: VehicleRow[];
  /** Creatures. */
  mobs?: unknown;
  /** The own parked vehicles, however far away. */
  mv?: VehicleRow[];
}

export interface Snapshot {
  ts: number;
  players: ReadonlyMap<number, PlayerSnap>;
  bullets: ReadonlyMap<number, BulletRow>;
  veh: readonly VehicleRow[];
}

/** Rows of a kind in one snapshot: more than any server has within sight of a player. */
const MAX_ROWS = 1000;

const FLAGS = ['ti', 'cr', 'nv', 'sp', 'fl', 'npc', 'fr'];
/** Numbers that a server may leave out where they are 0. */
const RIDE = ['v', 'yaw'];
const CLIMB = 't dur a q0 h v hx hz dx dz sx sz nx nz ex ez'.split(' ');

/** A row that tells no place on the map would spoil every later reckoning with it: it counts as missing. */
const placed: Read<Record<string, unknown>> = (row) => {
  if (!isRecord(row)) return undefined;
  forgetNulls(row);
  const { id, x, z, aim = 0, vh, mq } = row;
  const isPlaced = isNumber(id) && isNumber(aim) && isPlace(x) && isPlace(z);
  return isPlaced && [vh, mq].every((ride) => !ride || isRecord(ride)) ? row : undefined;
};
const isPlace = (value: unknown) => isNumber(value) && Math.abs(value) <= FARTHEST;
const rowsIn = <Row>(list: unknown) => (listOf(placed, MAX_ROWS)(list) ?? []) as unknown[] as Row[];

function fill(record: unknown, numbers: readonly string[]): void {
  if (isRecord(record)) for (const name of numbers) record[name] = toNumber(record[name]);
}

function playersIn(list: unknown): PlayerSnap[] {
  const rows = rowsIn<Record<string, unknown>>(list);
  for (const row of rows) {
    row.aim ??= 0;
    for (const name of FLAGS) row[name] = Boolean(row[name]);
    fill(row.vh, RIDE);
    fill(row.mq, CLIMB);
  }
  return rows as unknown[] as PlayerSnap[];
}

function vehiclesIn(list: unknown): VehicleRow[] {
  const rows = rowsIn<VehicleRow>(list);
  for (const row of rows) row.yaw = toNumber(row.yaw);
  return rows;
}

/** What a `state` message tells; undefined without a time. */
export function readState(message: Record<string, unknown>): StateMessage | undefined {
  const { ts, players, bullets, veh, mobs, mv } = message;
  if (!isNumber(ts)) return undefined;
  const vehicles = { veh: vehiclesIn(veh), mv: vehiclesIn(mv) };
  return { ts, mobs, players: playersIn(players), bullets: rowsIn(bullets), ...vehicles };
}

/** Two snapshots and how far the shown time lies between them. */
export interface SnapshotPair {
  from: Snapshot;
  to: Snapshot;
  /** Share for positions: up to 100 ms past the newest snapshot they run on. */
  share: number;
  /** Share for angles: they never run on. */
  turnShare: number;
}

/** How far in the past others are shown, ms. */
const INTERP_DELAY = 100;
const MAX_EXTRAP = 100;
const BUFFER_MAX = 30;
/** How much of a slower packet's delay the clock takes over; this also follows drift. */
const CLOCK_PULL = 0.02;

export interface SnapshotBuffer {
  readonly newest: Snapshot | undefined;
  add(message: StateMessage, now: number): void;
  clear(): void;
  /** Server time that is shown at `now`; none before the first snapshot. */
  shownTime(now: number): number | null;
  /** The pair to draw; the same record is filled anew at every call. */
  pairAt(time: number): SnapshotPair | null;
}

export function createSnapshotBuffer(): SnapshotBuffer {
  const snaps: Snapshot[] = [];
  let timeOffset: number | null = null;
  const pair = { share: 0, turnShare: 0 } as SnapshotPair;

  function add({ ts, players, bullets = [], veh = [] }: StateMessage, now: number) {
    const offset = now - ts;
    if (timeOffset === null || offset < timeOffset) timeOffset = offset;
    else timeOffset += (offset - timeOffset) * CLOCK_PULL;
    snaps.push({ ts, players: byId(players), bullets: byId(bullets), veh });
    if (snaps.length > BUFFER_MAX) snaps.shift();
  }

  function pairAt(time: number): SnapshotPair | null {
    if (snaps.length === 0) return null;
    let at = snaps.length - 1;
    while (at > 0 && snaps[at].ts > time) at--;
    const next = snaps[at + 1];
    if (next) {
      pair.from = snaps[at];
      pair.to = next;
      pair.share = clamp((time - pair.from.ts) / (next.ts - pair.from.ts || 1), 0, 1);
      pair.turnShare = pair.share;
      return pair;
    }
    pair.to = snaps[at];
    pair.from = snaps[at - 1] ?? pair.to;
    const past = clamp(time - pair.to.ts, 0, MAX_EXTRAP);
    pair.share = 1 + past / (pair.to.ts - pair.from.ts || 1);
    pair.turnShare = 1;
    return pair;
  }

  return {
    get newest() {
      return snaps[snaps.length - 1];
    },
    add,
    pairAt,
    clear() {
      snaps.length = 0;
      timeOffset = null;
    },
    shownTime: (now) => (timeOffset === null ? null : now - timeOffset - INTERP_DELAY),
  };
}

function byId<Row extends { id: number }>(rows: readonly Row[]): ReadonlyMap<number, Row> {
  return new Map(rows.map((row) => [row.id, row]));
}
