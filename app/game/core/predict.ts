import { FARTHEST } from '../sim/bounds';
import { angleDiff, toNumber } from '../sim/math';
import { stepCommand } from '../sim/move';
import type { ClimbState, MoveInput, MoveState, SimWorld, VehicleState } from '../sim/types';
import { isAircraft } from '../sim/vehicle';
import type { Send } from '../wire';
import { movedKey } from './bindings';
import type { Input } from './input';
import type { Settings } from './settings';

/** A command of the fixed step; kept until the server confirms it. */
export interface MoveCommand extends MoveInput {
  seq: number;
  /** Distance to the aim point, m. */
  ad: number;
  /** When it was made and sent, ms. */
  at: number;
}

/** The own predicted state, with the state before the last step for drawing between two steps. */
interface Prediction extends MoveState {
  px: number;
  pz: number;
  py: number;
  /** Vehicle yaw before the last step; none on foot. */
  pyaw: number | null;
}

/** The own player's row of a snapshot, as far as the prediction reads it. */
export interface OwnRow {
  x: number;
  z: number;
  y?: number;
  vy?: number;
  st?: number;
  ti?: unknown;
  cr?: unknown;
  mq?: ClimbState | null;
  vh?: VehicleState | null;
  seq?: number;
}

/** The own player as it is drawn in this frame. */
export interface DrawnSelf {
  x: number;
  z: number;
  /** Height above the terrain, m. */
  y: number;
  yaw: number;
}

export interface PredictEnv {
  sim: SimWorld;
  settings: Settings;
  input: Input;
  send: Send;
  aim: Readonly<{ angle: number; dist: number }>;
  /** The one-shot request for a rope descent since the last call: the wall distance, or none. */
  takeRope(): number | null;
  /** Keeps a painting player off the wall: a unit direction in place of the wished one, or none. */
  limitMove(
    px: number,
    py: number,
    pz: number,
    dx: number,
    dz: number,
    step: number,
  ): readonly [number, number] | null;
  limitActive(): boolean;
  /** Where a pilot is drawn, for the passenger who sits behind him. */
  drawnPilot(id: number): DrawnSelf | null;
  /** The server has had all that was sent until then, ms. */
  serverHad(sent: number): void;
}

export interface Predictor {
  readonly ready: boolean;
  readonly state: Readonly<MoveState>;
  /** Forgets everything: a new welcome starts over. */
  reset(): void;
  stepCommands(dt: number): void;
  reconcile(mine: OwnRow): void;
  /** The drawn state of this frame; none before the first own row, and while a broken one holds. */
  drawn(dt: number): DrawnSelf | null;
}

const PENDING_MAX = 600;
const SMOOTH_ACC = 0.3;
const SMOOTH_DEC = 0.15;
/** A correction beyond this is a teleport and is not faded, m. */
const TELEPORT = 3;
const ERROR_FADE = 12;
/** Height of the painting head that keeps its distance from walls, m. */
const HEAD = 1.35;

export function createPredictor(env: PredictEnv): Predictor {
  const { sim, settings, input, aim } = env;
  const state = standing();
  const replay = standing();
  const pending: MoveCommand[] = [];
  const drawnSelf: DrawnSelf = { x: 0, z: 0, y: 0, yaw: 0 };
  let ready = false;
  let seq = 0;
  let due = 0;
  let errX = 0;
  let errZ = 0;
  let axisX = 0;
  let axisZ = 0;

  function step(target: Prediction, command: MoveCommand) {
    target.px = target.x;
    target.pz = target.z;
    target.py = target.y;
    stepCommand(sim, target, command);
    // A broken climb leads anywhere: whoever is nowhere is searched for in no cell.
    if (Math.max(Math.abs(target.x), Math.abs(target.z)) > FARTHEST) target.x = target.z = Number.NaN;
  }

  function nextCommand(): MoveCommand {
    const passenger = state.vh?.pass ?? false;
    const flying = !passenger && isAircraft(sim, state.vh);
    const steers = (arrow: string) => Number(input.held(movedKey(settings.binds, arrow)));
    const action = (name: Parameters<Input['actionHeld']>[0]) => !passenger && input.actionHeld(name);
    const rope = env.takeRope();

    if (state.vh) input.crouchLatch = false;
    const command: MoveCommand = {
      seq: ++seq,
      at: performance.now(),
      dx: Number(action('right')) - Number(action('left')),
      dz: flying ? steers('ArrowDown') - steers('ArrowUp') : Number(action('down')) - Number(action('up')),
      sx: flying ? steers('ArrowRight') - steers('ArrowLeft') : 0,
      aim: aim.angle,
      ad: aim.dist,
      rel: true,
      sprint: action('sprint'),
      jump: flying ? action('up') : action('jump'),
      crouch: flying
        ? action('down')
        : settings.crouchToggle
          ? !passenger && input.crouchLatch
          : action('crouch'),
      rope: !passenger && rope !== null,
      rd: passenger ? 0 : (rope ?? 0),
    };
    input.commandMade();
    if (!state.vh && settings.smoothMove) {
      axisX = command.dx = smoothAxis(axisX, command.dx, sim.CMD_DT);
      axisZ = command.dz = smoothAxis(axisZ, command.dz, sim.CMD_DT);
    } else {
      axisX = 0;
      axisZ = 0;
    }
    if (!passenger && !state.mq?.rp) sprayLimitInput(command);
    return command;
  }

  /** Limited before prediction and sending, so that the server walks the same way. */
  function sprayLimitInput(command: MoveCommand) {
    if (state.vh || (command.dx === 0 && command.dz === 0) || !env.limitActive()) return;
    const { MV, CMD_DT, terrain } = sim;
    const s = Math.sin(command.aim);
    const c = Math.cos(command.aim);
    const wx = -s * command.dz - c * command.dx;
    const wz = -c * command.dz + s * command.dx;
    const reach = MV.speed * (command.sprint ? MV.sprintMult : 1) * CMD_DT;
    const headY = terrain.height(state.x, state.z) + toNumber(state.y) + HEAD;
    const way = env.limitMove(state.x, headY, state.z, wx, wz, reach);
    if (!way) return;
    const size = Math.min(1, Math.hypot(command.dx, command.dz));
    const [nx, nz] = [way[0] * size, way[1] * size];
    command.dx = -c * nx + s * nz;
    command.dz = -s * nx - c * nz;
  }

  function sendInput(command: MoveCommand) {
    const { dx, dz, sprint, jump, crouch, sx, rope, rd, rel, aim: angle, ad } = command;
    env.send({
      t: 'input',
      seq: command.seq,
      dx,
      dz,
      sprint,
      jump,
      crouch,
      sx,
      ...(rope && { rope, rd }),
      rel,
      aim: angle,
      ad: Math.round(ad * 100) / 100,
      shoot: false,
      ads: false,
    });
  }

  function stepCommands(dt: number) {
    due += dt;
    while (due >= sim.CMD_DT) {
      due -= sim.CMD_DT;
      const command = nextCommand();
      state.pyaw = state.vh?.yaw ?? null;
      step(state, command);
      pending.push(command);
      if (pending.length > PENDING_MAX) pending.shift();
      sendInput(command);
    }
  }

  function reconcile(mine: OwnRow) {
    if (!ready) {
      adopt(state, mine);
      ready = true;
      due = 0;
      return;
    }
    const { x, z } = state;
    const confirmed = toNumber(mine.seq);
    while (pending.length > 0 && pending[0].seq <= confirmed) env.serverHad(pending.shift()!.at);
    adopt(replay, mine);
    for (const command of pending) step(replay, command);
    const jx = x - replay.x;
    const jz = z - replay.z;
    const near = Math.hypot(jx, jz) <= TELEPORT;
    errX = near ? errX + jx : 0;
    errZ = near ? errZ + jz : 0;
    const { pyaw } = state;
    Object.assign(state, replay);
    state.pyaw = pyaw;
  }

  function sitBehindPilot() {
    const pilot = state.vh?.pass ? env.drawnPilot(state.vh.dr ?? 0) : null;
    if (!pilot || !state.vh) return;
    state.x = state.px = pilot.x;
    state.z = state.pz = pilot.z;
    state.y = state.py = Math.max(0, pilot.y);
    state.vh.yaw = pilot.yaw;
    errX = 0;
    errZ = 0;
  }

  function facing(share: number): number {
    const { vh, mq, pyaw } = state;
    if (vh) {
      const turned = pyaw === null ? Number.POSITIVE_INFINITY : angleDiff(pyaw, vh.yaw);
      return pyaw === null || Math.abs(turned) > 1 ? vh.yaw : pyaw + turned * share;
    }
    return mq ? Math.atan2(mq.dx, mq.dz) : aim.angle;
  }

  function drawn(dt: number): DrawnSelf | null {
    if (!ready) return null;
    sitBehindPilot();
    const fade = Math.exp(-ERROR_FADE * dt);
    errX *= fade;
    errZ *= fade;
    const share = due / sim.CMD_DT;
    drawnSelf.x = state.px + (state.x - state.px) * share + errX;
    drawnSelf.z = state.pz + (state.z - state.pz) * share + errZ;
    drawnSelf.y = state.py + (state.y - state.py) * share;
    drawnSelf.yaw = facing(share);
    const isPlace = Number.isFinite(drawnSelf.x + drawnSelf.y + drawnSelf.z + drawnSelf.yaw);
    return isPlace ? drawnSelf : null;
  }

  function reset() {
    ready = false;
    pending.length = 0;
    seq = 0;
    due = 0;
    errX = 0;
    errZ = 0;
  }

  return {
    get ready() {
      return ready;
    },
    state,
    reset,
    stepCommands,
    reconcile,
    drawn,
  };
}

/** The next smoothed input: 0.3 s to full speed, 0.15 s back to a stand. */
export function smoothAxis(current: number, target: number, dt: number): number {
  const speedingUp =
    target !== 0 && (Math.abs(target) > Math.abs(current) || Math.sign(target) !== Math.sign(current));
  const reach = dt / (speedingUp ? SMOOTH_ACC : SMOOTH_DEC);
  const next = current + Math.max(-reach, Math.min(reach, target - current));
  return target === 0 && Math.abs(next) < 0.02 ? 0 : next;
}

function standing(): Prediction {
  return {
    x: 0,
    z: 0,
    y: 0,
    vy: 0,
    st: 0,
    tired: false,
    cr: false,
    mq: null,
    vh: null,
    px: 0,
    pz: 0,
    py: 0,
    pyaw: null,
  };
}

function adopt(target: Prediction, row: OwnRow): void {
  target.x = target.px = row.x;
  target.z = target.pz = row.z;
  target.y = target.py = toNumber(row.y);
  target.vy = toNumber(row.vy);
  target.st = toNumber(row.st);
  target.tired = Boolean(row.ti);
  target.cr = Boolean(row.cr);
  target.mq = row.mq ? { ...row.mq } : null;
  target.vh = row.vh ? { ...row.vh } : null;
}
