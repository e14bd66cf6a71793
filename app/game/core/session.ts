import { isRecord } from '../reading';
import { FARTHEST } from '../sim/bounds';
import { clamp, toNumber } from '../sim/math';
import type { ColliderTable, MoveTable, SimWorld, VehicleTable } from '../sim/types';
import type { Message } from '../wire';

export interface Rank {
  code: string;
  name: string;
  level?: number;
  /** A colour as styles write it, or none when the server's text is no colour. */
  color: string | null;
}

/** Rectangle seen around the player at view factor 1: half width, depth towards −z and towards +z, m. */
export interface ViewRect {
  side: number;
  fwd: number;
  back: number;
}

/** Who plays and under which rules. The messages of the server write it, everybody else reads. */
export interface Session {
  readonly myId: number | null;
  readonly myName: string;
  readonly myRank: Rank | null;
  readonly playing: boolean;
  readonly maxHp: number;
  /** Own hit points as a share, 0 .. 1. */
  readonly hudHp: number;
  readonly viewMin: number;
  readonly viewMax: number;
  readonly viewRect: ViewRect;
  readonly inSafe: boolean;
  /** The last player list, as the report window offers it. */
  readonly lastBoard: readonly unknown[];
}

/** The writing side, for the dispatcher alone. */
export interface SessionWriter extends Session {
  /** Takes over the welcome's identity and tables. */
  welcome(message: Message): void;
  setRank(rank: unknown): void;
  setStats(message: Message): void;
  /** Takes name and hit points of the own snapshot row. */
  setSelf(row: { name?: string; hp?: unknown }): void;
  setSafe(inSafe: boolean): void;
  setBoard(list: unknown): void;
  /** After a log-out the closing socket must not count as a lost connection. */
  leave(): void;
}

export function createSession(sim: SimWorld): SessionWriter {
  const state = {
    myId: null as number | null,
    myName: '',
    myRank: null as Rank | null,
    playing: false,
    maxHp: 100,
    hudHp: 1,
    viewMin: 0.5,
    viewMax: 1.5,
    viewRect: { side: 38, fwd: 20, back: 10 },
    inSafe: false,
    lastBoard: [] as readonly unknown[],
  };

  function setView(view: unknown) {
    if (!isRecord(view)) return;
    state.viewMin = toNumber(view.min, state.viewMin);
    state.viewMax = toNumber(view.max, state.viewMax);
    const side = toNumber(view.side);
    if (side) state.viewRect = { side, fwd: toNumber(view.fwd), back: toNumber(view.back) };
  }

  return Object.assign(state, {
    welcome(message: Message) {
      state.myId = toNumber(message.id);
      state.maxHp = toNumber(message.maxHp, state.maxHp);
      state.playing = true;
      state.myRank = readRank(message.rank);
      sim.CMD_DT = 1 / clamp(toNumber(message.cmdRate) || 60, 1, 1000);
      sim.MAP_HALF = clamp(toNumber(message.map, sim.MAP_HALF), 0, FARTHEST);
      if (isRecord(message.move)) sim.MV = message.move as unknown as MoveTable;
      sim.VEH = isRecord(message.veh) ? (message.veh as VehicleTable) : null;
      sim.COL = isRecord(message.col) ? (message.col as unknown as ColliderTable) : null;
      sim.CLIMB_DENY = new Set(sim.MV.climbDeny ?? []);
      setView(message.view);
    },
    setRank(rank: unknown) {
      state.myRank = readRank(rank);
    },
    setStats({ move, maxHp }: Message) {
      if (isRecord(move)) sim.MV = move as unknown as MoveTable;
      state.maxHp = toNumber(maxHp, state.maxHp);
    },
    setSelf({ name, hp }: { name?: string; hp?: unknown }) {
      state.myName = name ?? '';
      state.hudHp = toNumber(hp, state.maxHp) / state.maxHp;
    },
    setSafe(inSafe: boolean) {
      state.inSafe = inSafe;
    },
    setBoard(list: unknown) {
      state.lastBoard = Array.isArray(list) ? list : [];
    },
    leave() {
      state.playing = false;
    },
  });
}

/** A rank from outside; of its colour the browser decides whether it is one. */
export function readRank(rank: unknown): Rank | null {
  if (!isRecord(rank)) return null;
  const color = typeof rank.color === 'string' && CSS.supports('color', rank.color) ? rank.color : null;
  return { code: String(rank.code ?? ''), name: String(rank.name ?? ''), level: toNumber(rank.level), color };
}
