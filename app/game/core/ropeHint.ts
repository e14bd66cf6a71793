import { floorAt } from '../sim/collision';
import { ropeFind, ropeStep } from '../sim/rope';
import type { MoveState, SimWorld } from '../sim/types';
import type { Action, ActionKeys } from '../ui/keys';
import { mountView } from '../ui/view';
import styles from './ropeHint.module.css';

export interface RopeHintEnv {
  sim: SimWorld;
  settings: Readonly<{ sprayDist: number }>;
  keys: ActionKeys;
  own: Readonly<MoveState>;
  /** Where the player aims, rad. */
  aim: Readonly<{ angle: number }>;
  /** The painting gear keeps its distance from walls. */
  limitActive(): boolean;
  isOnline(): boolean;
  /** Shows a short hint in the middle of the screen. */
  say(text: string): void;
}

/** The rope key, and the keys that count on the rope. */
export interface RopeHint {
  /** The wished distance from the wall (m) when a rope was asked for since the last call. */
  takeRope(): number | null;
  /** Once per frame. */
  updateRopeHint(): void;
}

const HINTED: readonly Action[] = ['up', 'down', 'left', 'right', 'jump'];
/** How near to an end of the rope one can leave it, m. */
const END = 0.05;

export function createRopeHint(env: RopeHintEnv): RopeHint {
  const { sim, keys, own, say } = env;
  const view = mountView('ropehint', 'hud');
  view.root.classList.add(styles.hint);
  let request: number | null = null;
  let shown = '';

  function askForRope() {
    if (!env.isOnline() || own.vh || own.mq) return;
    if (!sim.ropeHave) {
      say('Equip a climbing harness first');
      return;
    }
    if (sim.ropeCount < 1) {
      say('You need a climbing rope');
      return;
    }
    const floor = floorAt(sim, own);
    if (own.y !== floor || own.vy !== 0 || own.cr) return;
    const distance = env.limitActive() ? env.settings.sprayDist : 0;
    const { angle } = env.aim;
    const start = ropeFind(sim, { ...own }, Math.sin(angle), Math.cos(angle), floor, distance);
    if (start) request = Math.round(distance * 100) / 100;
    else say('Aim at a tall wall, or at the roof edge');
  }

  function hint(): string {
    const { mq, y } = own;
    if (!mq?.rp) return '';
    const [up, down, left, right, jump] = HINTED.map(keys.label);
    const climbing = `${up} / ${down} climb · ${left} / ${right} sideways`;
    const end = y >= mq.H - END ? 'climb onto the roof' : y <= floorAt(sim, own) + END ? 'detach' : '';
    return end && endsHere() ? `${climbing} · ${jump} ${end}` : climbing;
  }

  /** A wall made of storeys has an end at each of them, where no roof lies behind. */
  function endsHere(): boolean {
    const after = { ...own };
    ropeStep(sim, after, 0, 0, true);
    return after.mq === null;
  }

  keys.onAction('rope', askForRope);

  return {
    takeRope() {
      const distance = request;
      request = null;
      return distance;
    },
    updateRopeHint() {
      const text = hint();
      if (text === shown) return;
      shown = text;
      view.root.textContent = text;
      if (text) view.show();
      else view.hide();
    },
  };
}
