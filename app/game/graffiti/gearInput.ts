import { BAR_STEP } from '../paint/itemDefs';
import type { TouchWrapper } from '../touch';
import { isTyping } from '../ui/keys';
import type { Gear } from './gear';
import type { HandSticker } from './handSticker';

const WHEEL_GAP_MS = 110;
const BAR_GAP_MS = 50;

/** Resistance of a roller that rolls on a wall: share of the mouse speed left, and how it comes and goes. */
const ROLLER_DRAG = {
  base: 0.92,
  /** Mouse speed at which the turn is halved, px for each event. */
  jerk: 400,
  /** Per second. */
  ease: 14,
};

export interface GearInputEnv {
  gear: Gear;
  hand: HandSticker;
  /** Painting is possible now. */
  shown(): boolean;
  /** A stroke is being painted. */
  isPainting(): boolean;
  now(): number;
  touch: TouchWrapper | undefined;
}

export type GearInput = ReturnType<typeof createGearInput>;

/** Keys, wheel and right button of the painting gear. The keys are fixed places on the keyboard. */
export function createGearInput(env: GearInputEnv) {
  const { gear, hand, now, touch } = env;
  const { state } = gear;
  let lastWheel = Number.NEGATIVE_INFINITY;
  let rmbDown = false;
  /** Alt is held and nothing has come since: it may be part of the system's own shortcuts. */
  let altAlone = false;
  let factor = 1;
  let lastDrag: number | undefined;

  function onKeyDown(event: KeyboardEvent) {
    altAlone = event.code === 'AltLeft';
    if (env.shown() && !event.repeat && handleKey(event.code, isTyping(event))) event.preventDefault();
  }

  /** True when the key was one of the gear's. */
  function handleKey(code: string, typing: boolean): boolean {
    const inMode = state.stickerMode || state.markerMode || state.rollerMode;
    if (typing && !(code === 'Tab' && inMode)) return false;
    const digit = /^Digit(\d)$/.exec(code)?.[1];
    if (digit) gear.selectKey((Number(digit) + 9) % 10);
    else if (code === 'KeyC') gear.cycleCap(1);
    else if (code === 'KeyR' && state.roller) gear.toggleMode('roller');
    else if (code === 'KeyM' && state.markers.length > 0) gear.toggleMode('marker');
    else if (code === 'Tab' && (inMode || state.cans.length > 0)) gear.toggleHands();
    else return false;
    return true;
  }

  function onWheel({ deltaY, ctrlKey }: WheelEvent) {
    if (!env.shown() || ctrlKey || deltaY === 0) return;
    const dir = deltaY > 0 ? 1 : -1;
    const sticker = gear.sticker();
    if (sticker && rmbDown) {
      hand.rotate(dir);
      return;
    }
    if (gear.roller() && state.barLen > 0 && !rmbDown) {
      if (isDue(BAR_GAP_MS)) gear.extendBar(-dir * BAR_STEP);
      return;
    }
    const switchesMarker = gear.marker() !== undefined && state.markers.length > 1;
    const choices = sticker ? state.stickers : switchesMarker ? state.markers : state.cans;
    if (choices.length < 2 || !isDue(WHEEL_GAP_MS)) return;
    if (sticker) gear.cycleSticker(dir);
    else if (switchesMarker) gear.cycleMarker(dir);
    else gear.selectSlot((state.sel + dir + state.cans.length) % state.cans.length);
  }

  /** A touchpad sends many wheel events for one gesture. */
  function isDue(gap: number): boolean {
    if (now() - lastWheel < gap) return false;
    lastWheel = now();
    return true;
  }

  // Not before the windows: what the phone takes is not for the hand.
  addEventListener('keydown', onKeyDown);
  addEventListener('keyup', (event) => {
    if (event.code !== 'AltLeft' || state.stickers.length === 0) return;
    // Releasing Alt would move the focus to the window's menu bar.
    event.preventDefault();
    if (altAlone && env.shown()) gear.toggleMode('sticker');
  });
  addEventListener('mousedown', endAlt, { capture: true });
  addEventListener('blur', endAlt);
  addEventListener('wheel', onWheel, { passive: true });
  addEventListener('mousedown', ({ button }) => button === 2 && setRmb(true), { capture: true });
  addEventListener('mouseup', ({ button }) => button === 2 && setRmb(false), { capture: true });
  addEventListener('blur', () => setRmb(false));
  addEventListener('contextmenu', (event) => gear.sticker() && event.preventDefault());

  function endAlt() {
    altAlone = false;
  }

  function setRmb(down: boolean) {
    rmbDown = down;
  }

  if (touch) {
    touch.holster = () => {
      if (gear.can()) gear.setHolstered(!state.holstered);
    };
    touch.holstered = () => state.holstered;
    touch.hasRoller = () => state.roller !== undefined;
    touch.rollerOn = () => state.rollerMode;
    touch.hasMarker = () => state.markers.length > 0;
    touch.markerOn = () => state.markerMode;
    touch.hasSticker = () => state.stickers.length > 0;
    touch.stickerOn = () => state.stickerMode;
    touch.stickerRot = (dir) => {
      if (gear.sticker()) hand.rotate(dir > 0 ? 1 : -1);
    };
    touch.stickerNext = () => {
      if (gear.sticker()) gear.cycleSticker(1);
    };
  }

  return {
    /** A right click: turns the roller in hand; false without one. */
    toggleRoller(): boolean {
      if (!env.shown() || !gear.roller()) return false;
      gear.turnRoller();
      return true;
    },
    /** Factor for the mouse look: a roller on a wall resists a little, jerks more. */
    dragFactor(mx: number, my: number): number {
      const time = now();
      const dt = lastDrag === undefined ? 0 : Math.min(0.1, (time - lastDrag) / 1000);
      lastDrag = time;
      const rolls = (gear.roller()?.ml ?? 0) > 0 && env.isPainting();
      const target = rolls ? ROLLER_DRAG.base / (1 + Math.hypot(mx, my) / ROLLER_DRAG.jerk) : 1;
      factor += (target - factor) * (1 - Math.exp(-ROLLER_DRAG.ease * dt));
      return factor;
    },
  };
}
