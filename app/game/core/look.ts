import { RESUME_LOCK_LINE } from '../../bridges';
import { angleDiff, clamp } from '../sim/math';
import type { MoveState, VehicleState } from '../sim/types';
import type { ActionKeys } from '../ui/keys';
import { FOV_MAX, FOV_MIN, type Settings, saveSettings } from './settings';
import type { Windows } from './windows';

/** Mouse look, rad per pixel. */
const FPS_SENS = 0.0022;
/** Eye heights above the feet, m. */
export const FPS_EYE = 1.82;
export const FPS_EYE_CROUCH = 1.15;
/** A scooter's footboard lifts the eyes. */
const FOOTBOARD = 0.15;
const PITCH_MAX = 1.5;
/** Degrees that a press of the field-of-view keys changes. */
const FOV_STEP = 2;
const LOCK_RETRY_MS = 250;
const RESUME_RETRY_MS = 150;
/** For so long after Escape browsers refuse the lock, and what the page asks for meanwhile delays the shell's request. */
const REFUSED_MS = 1500;

/** What the painting hand does with the mouse before the view turns. */
export interface PaintingHand {
  dragFactor(dx: number, dy: number): number;
  armLook(dx: number, dy: number, sensitivity: number): readonly [number, number] | null;
}

export interface LookEnv {
  canvas: HTMLCanvasElement;
  settings: Settings;
  windows: Windows;
  keys: ActionKeys;
  hand: PaintingHand;
  playing(): boolean;
  own(): Readonly<MoveState>;
  escapeHeld(): boolean;
  /** The player has ended the pointer lock. */
  lockEnded(): void;
}

/** The first-person view: where it looks, and the pointer lock that turns it. */
export interface Look {
  /** rad; 0 looks along +z, forward = (sin yaw, cos yaw). */
  readonly yaw: number;
  /** rad, positive up. */
  readonly pitch: number;
  readonly locked: boolean;
  /** Pointer position in pixels and normalised to −1 .. 1 (x right, y up). */
  readonly pointer: Readonly<{ px: number; py: number; x: number; y: number }>;
  /** Turns the view. */
  turn(yaw: number, pitch: number): void;
  /** On foot, or driving something one stands on. */
  isEgo(): boolean;
  /** Lets the view turn with the ridden vehicle; `drawnYaw` is the yaw as it is shown. */
  followVehicle(drawnYaw: number | null): void;
  /** Height of the eyes above the feet, m. */
  eyeHeight(): number;
  /** Takes and gives back the pointer; once per frame. */
  stepLock(now: number): void;
}

export function createLook(env: LookEnv): Look {
  const { canvas, settings, windows } = env;
  const pointer = { px: 0, py: 0, x: 0, y: 0 };
  let yaw = 0;
  let pitch = 0;
  let lockAskedAt = Number.NEGATIVE_INFINITY;
  let wantedBefore = false;
  let asking = false;
  let endedAt = Number.NEGATIVE_INFINITY;
  let hadLock = false;
  /** The game has let go of the lock; the browser reports it a little longer. */
  let givenUp = false;
  let vehicleYaw: number | null = null;
  /** The free mouse has pressed a button of the page: it stays free until it presses something else. */
  let atButton = false;

  const isLocked = () => document.pointerLockElement === canvas;
  const isEgo = () => {
    const vehicle = env.own().vh;
    return !vehicle || isEgoVehicle(vehicle);
  };
  const lockWanted = () => env.playing() && isEgo() && !windows.pointerTaken && document.hasFocus();

  async function askForLock() {
    // Two requests at a time cancel each other.
    if (asking || performance.now() - endedAt < REFUSED_MS) return;
    asking = true;
    try {
      await canvas.requestPointerLock();
    } catch {
      // refused without a user's gesture: asked again while it is wanted
    }
    asking = false;
  }

  /** The shell answers the line by locking the pointer with the standing of a user's gesture. */
  function resumeLock() {
    askForLock();
    console.log(RESUME_LOCK_LINE);
    setTimeout(() => {
      if (isLocked() || !lockWanted()) return;
      askForLock();
      console.log(RESUME_LOCK_LINE);
    }, RESUME_RETRY_MS);
  }

  function stepLock(now: number) {
    const wanted = lockWanted();
    const mayAsk = wanted && !env.escapeHeld();
    if (isLocked()) {
      if (!wanted) {
        givenUp = true;
        document.exitPointerLock();
      }
    } else if (mayAsk && !wantedBefore) {
      atButton = false;
      resumeLock();
      lockAskedAt = now;
    } else if (mayAsk && !atButton && now - lockAskedAt >= LOCK_RETRY_MS) {
      askForLock();
      lockAskedAt = now;
    }
    wantedBefore = mayAsk;
  }

  function turn(dYaw: number, dPitch: number) {
    yaw += dYaw;
    pitch = clamp(pitch + dPitch, -PITCH_MAX, PITCH_MAX);
  }

  function onMouseMove(event: MouseEvent) {
    if (isLocked()) {
      const { movementX, movementY } = event;
      const sensitivity = FPS_SENS * env.hand.dragFactor(movementX, movementY);
      const [dx, dy] = env.hand.armLook(movementX, movementY, sensitivity) ?? [movementX, movementY];
      turn(-dx * sensitivity, -dy * sensitivity);
      return;
    }
    pointer.px = event.clientX;
    pointer.py = event.clientY;
    pointer.x = (event.clientX / innerWidth) * 2 - 1;
    pointer.y = -(event.clientY / innerHeight) * 2 + 1;
  }

  /** Held keys go on changing it. */
  function widen(by: number) {
    if (windows.menuOpen) return;
    settings.fov = clamp(settings.fov + by, FOV_MIN, FOV_MAX);
    saveSettings(settings);
  }

  env.keys.onAction('zoomIn', () => widen(-FOV_STEP), { repeats: true, inWindows: true });
  env.keys.onAction('zoomOut', () => widen(FOV_STEP), { repeats: true, inWindows: true });
  addEventListener('mousemove', onMouseMove);
  addEventListener('mousedown', ({ target }) => {
    atButton = target instanceof Element && target.closest('button') !== null;
    if (!atButton && !isLocked() && lockWanted()) askForLock();
  });
  document.addEventListener('pointerlockchange', () => {
    const lost = hadLock && !isLocked();
    // A lock that Escape ends at once is told of twice, when it has gone already.
    hadLock = !lost;
    if (!lost) return;
    // Also where a window has just opened, which the press then closes.
    const byPlayer = !givenUp && document.hasFocus() && env.playing();
    givenUp = false;
    // Where it is wanted all the same, only the shell can take it again.
    wantedBefore = false;
    if (!byPlayer) return;
    endedAt = performance.now();
    env.lockEnded();
  });

  return {
    get yaw() {
      return yaw;
    },
    get pitch() {
      return pitch;
    },
    get locked() {
      return isLocked();
    },
    pointer,
    turn,
    isEgo,
    stepLock,
    followVehicle(drawnYaw) {
      if (drawnYaw !== null) yaw = vehicleYaw === null ? drawnYaw : yaw + angleDiff(vehicleYaw, drawnYaw);
      vehicleYaw = drawnYaw;
    },
    eyeHeight() {
      const { cr, vh } = env.own();
      return (cr ? FPS_EYE_CROUCH : FPS_EYE) + (vh ? FOOTBOARD : 0);
    },
  };
}

/** Vehicles one stands on keep the first-person view for their driver. */
function isEgoVehicle(vehicle: VehicleState): boolean {
  return !vehicle.pass && (vehicle.kind === 'scooter' || vehicle.kind === 'pizza_scooter');
}
