import type { InputClaims } from '../ui/claims';
import { isDoubleClick } from '../ui/secondClick';
import type { Toast } from '../ui/toast';
import { mountView } from '../ui/view';
import type { Message, Send } from '../wire';
import type { StackId } from './backpackGrid';
import styles from './stickPlacing.module.css';

/** Farthest wall for a sticker from the inventory, m. */
const STICK_REACH = 3.5;
/** After this time without an answer another try is allowed, ms. */
const ANSWER_TIME = 4000;

/** A point on a wall, as the server wants to know it. */
export interface WallPoint {
  sid: number;
  u: number;
  v: number;
  w: number;
  h: number;
}

export interface StickPlacingEnv {
  input: InputClaims;
  send: Send;
  toast: Toast;
  /** The wall under the crosshair. */
  pickWall(reach: number): WallPoint | undefined;
  /** Playing, and no window wants the pointer. */
  mayStick(): boolean;
}

/** A single sticker taken out of the inventory: in the hand until it sticks on a wall. */
export interface StickPlacing {
  /** The stack in the hand. */
  readonly stickHold: StackId | null;
  startStick(id: StackId): void;
  stopStick(): void;
  /** A mouse press; true: it was for the sticker. */
  takePress(button: 'left' | 'right'): boolean;
  /** A `sticker` message. */
  onStickerMsg(message: Message): void;
}

export function createStickPlacing({
  input,
  send,
  toast,
  pickWall,
  mayStick,
}: StickPlacingEnv): StickPlacing {
  const view = mountView('stickerLine', 'hud');
  view.root.classList.add(styles.line);
  const claim = input.window('sticker', 'nothing', stopStick);
  let stickHold: StackId | null = null;
  /** The stack of the last request, until it is answered. */
  let asked: StackId | null = null;
  /** The request on its way; each has its own time. */
  let waiting: ReturnType<typeof setTimeout> | undefined;

  function answered() {
    clearTimeout(waiting);
    waiting = undefined;
  }

  function startStick(id: StackId) {
    stickHold = id;
    answered();
    claim.take();
    view.draw(
      <>
        <b>STICKER</b>
        <span>{'Left click: stick on the wall\u00a0·\u00a0Right click / Esc: cancel'}</span>
      </>,
    );
    view.show();
  }

  function stopStick() {
    if (stickHold === null) return;
    stickHold = null;
    answered();
    view.hide();
    claim.release();
  }

  function stickPlace() {
    // The server may have refused the first half of a double click already.
    if (stickHold === null || waiting !== undefined || isDoubleClick()) return;
    const wall = pickWall(STICK_REACH);
    if (!wall) {
      toast(`Aim at a wall, closer than ${STICK_REACH} m`);
      return;
    }
    const { sid, u, v, w, h } = wall;
    if (!send({ t: 'sticker', a: 'stick', id: stickHold, sid, u, v, w, h })) {
      toast('Not connected to the server');
      return;
    }
    asked = stickHold;
    waiting = setTimeout(answered, ANSWER_TIME);
  }

  return {
    get stickHold() {
      return stickHold;
    },
    startStick,
    stopStick,
    takePress(button) {
      if (stickHold === null || !mayStick()) return false;
      if (button === 'left') stickPlace();
      else stopStick();
      return true;
    },
    onStickerMsg({ a, msg }) {
      // Motifs come in the same family and answer nothing.
      if (a !== 'ok' && a !== 'err') return;
      answered();
      // By now another sticker may be in the hand.
      if (a === 'ok' && asked === stickHold) stopStick();
      asked = null;
      toast(
        String(msg || (a === 'ok' ? 'Sticker stuck on the wall' : 'The sticker could not be stuck here')),
      );
    },
  };
}
