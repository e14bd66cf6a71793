import type { Object3D } from 'three';
import { angleDiff, toNumber } from '../sim/math';
import type { ClimbState, VehicleState } from '../sim/types';
import type { PlayerSnap, SnapshotBuffer, SnapshotPair, StateMessage } from './snapshots';

/** A person on stage. The remote players write its inputs each frame, its own feature poses and dresses it. */
export interface Figure {
  readonly group: Object3D;
  /** Terrain height under the figure. */
  readonly gy: number;
  /** Raises the tool in hand. */
  sh: boolean;
  rv: VehicleState | null;
  mq: ClimbState | null;
  cr: boolean;
  /** Flashlight on; always off on the own figure. */
  fl: boolean;
}

/** What the remote players need of the figures. */
export interface FigureStage {
  /** Figures by player id, the own one included. */
  readonly meshes: ReadonlyMap<number, Figure>;
  makePlayerMesh(id: number, own: boolean): Figure;
  remove(id: number): void;
  /** Places a figure `y` metres above the terrain at its x and z. */
  setHeight(figure: Figure, y: number): void;
  /** Puts on what the row names; unchanged rows cost nothing. `fold`: how far folding gear moves in this frame. */
  wear(figure: Figure, row: PlayerSnap, fold: number): void;
  setPlayerTool(figure: Figure, code: string, color: string): void;
}

export interface RemoteEnv {
  buffer: SnapshotBuffer;
  figures: FigureStage;
  ownId(): number | null;
  /** The own figure's inputs come from the prediction and the painting gear, not from the late snapshot. */
  own: Readonly<{ vh: VehicleState | null; mq: ClimbState | null; cr: boolean }>;
  held(): { code: string; color: string; spraying: boolean };
  /** For whoever shows what the newest snapshot carries beside the players. */
  onSnapshot(message: StateMessage): void;
  onOwnRow(row: PlayerSnap): void;
}

export interface RemotePlayers {
  applyState(message: StateMessage, now: number): void;
  updateRemote(now: number): void;
}

/** Whoever moved farther than this between two snapshots was teleported, m. */
const JUMP = 3;
/** How fast night vision folds, per second. */
const FOLD_RATE = 12;

export function createRemotePlayers(env: RemoteEnv): RemotePlayers {
  const { buffer, figures } = env;
  let last: number | null = null;
  let fold = 0;

  function applyState(message: StateMessage, now: number) {
    buffer.add(message, now);
    env.onSnapshot(message);
    const own = buffer.newest?.players.get(env.ownId() ?? Number.NaN);
    if (own) env.onOwnRow(own);
  }

  function drawOwn(figure: Figure, row: PlayerSnap) {
    const { vh, mq, cr } = env.own;
    const { code, color, spraying } = env.held();
    setInputs(figure, spraying, vh, mq, cr, false);
    figures.wear(figure, row, fold);
    figures.setPlayerTool(figure, code, color);
  }

  function drawOther(figure: Figure, row: PlayerSnap, pair: SnapshotPair) {
    setInputs(figure, Boolean(row.sp), row.vh ?? null, row.mq ?? null, Boolean(row.cr), Boolean(row.fl));
    figures.wear(figure, row, fold);
    figures.setPlayerTool(figure, row.tl ?? '', row.tc ?? '');
    const before = pair.from.players.get(row.id);
    const { position, rotation } = figure.group;
    if (before && Math.hypot(row.x - before.x, row.z - before.z) < JUMP) {
      position.x = before.x + (row.x - before.x) * pair.share;
      position.z = before.z + (row.z - before.z) * pair.share;
      rotation.y = lerpAngle(before.aim, row.aim, pair.turnShare);
      const y0 = toNumber(before.y);
      figures.setHeight(figure, y0 + (toNumber(row.y) - y0) * pair.share);
    } else {
      position.x = row.x;
      position.z = row.z;
      rotation.y = row.aim;
      figures.setHeight(figure, toNumber(row.y));
    }
    if (row.mq) rotation.y = Math.atan2(row.mq.dx, row.mq.dz);
    if (row.vh) rotation.y = lerpAngle(before?.vh?.yaw ?? row.vh.yaw, row.vh.yaw, pair.turnShare);
  }

  function enter(row: PlayerSnap, own: boolean): Figure {
    const figure = figures.makePlayerMesh(row.id, own);
    figure.group.position.set(row.x, 0, row.z);
    figures.setHeight(figure, toNumber(row.y));
    return figure;
  }

  function updateRemote(now: number) {
    const time = buffer.shownTime(now);
    const pair = time === null ? null : buffer.pairAt(time);
    if (time === null || !pair) return;
    fold = last === null ? 0.2 : 1 - Math.exp(-FOLD_RATE * Math.min(0.1, (now - last) / 1000));
    last = now;
    const ownId = env.ownId();
    for (const row of pair.to.players.values()) {
      const own = row.id === ownId;
      const figure = figures.meshes.get(row.id) ?? enter(row, own);
      if (own) drawOwn(figure, row);
      else drawOther(figure, row, pair);
    }
    for (const id of figures.meshes.keys()) if (!pair.to.players.has(id)) figures.remove(id);
  }

  return { applyState, updateRemote };
}

/** Blends two angles the short way round. */
function lerpAngle(from: number, to: number, share: number): number {
  return from + angleDiff(from, to) * share;
}

function setInputs(
  figure: Figure,
  raised: boolean,
  vehicle: VehicleState | null,
  climb: ClimbState | null,
  crouched: boolean,
  lamp: boolean,
) {
  figure.sh = raised;
  figure.rv = vehicle;
  figure.mq = climb;
  figure.cr = crouched;
  figure.fl = lamp;
}
