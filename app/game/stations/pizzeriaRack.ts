import { toNumber } from '../sim/math';
import type { Point } from '../sim/types';
import { fmtClock } from '../ui/format';
import type { Message } from '../wire';

/** Least time between two questions for one place, ms. */
const ASK_AGAIN = 3000;

/** A place of the warming rack; x and z are the address. */
export interface Slot extends Point {
  /** The server's number of the place. */
  i: number;
  state: 'ready' | 'cooling' | 'active';
  /** Direction and distance of the address from the counter, as the server words them. */
  dir: string;
  dist: string;
  /** Dollars. */
  pay: number;
  /** Best time, s. */
  par: number;
  /** A cooling place is full again at this time of the page's clock, ms. */
  fullAt: number;
}

/** What the counter has told last. */
export interface Rack {
  slots: readonly Slot[];
  /** The place whose pizza the player has on the road. */
  active: number | null;
  /** Seconds until the next pizza after a delivery. */
  refill: number;
  /** Share of the pay for arriving within the best time. */
  tip: number;
  /** After so many times the best time the pizza is cold. */
  limit: number;
  counter: Point | null;
}

export const EMPTY_RACK: Rack = { slots: [], active: null, refill: 300, tip: 0.1, limit: 3, counter: null };

/** What a dialog lacks stays as it was. */
export function readRack(before: Rack, dialog: Message, now: number): Rack {
  const { slots, active, refill, tip, limit, cx, cz } = dialog;
  return {
    slots: Array.isArray(slots) ? slots.filter((slot) => slot).map((slot) => readSlot(slot, now)) : [],
    active: isNumber(active) ? active : null,
    refill: isNumber(refill) && refill > 0 ? refill : before.refill,
    tip: isNumber(tip) && tip >= 0 ? tip : before.tip,
    limit: isNumber(limit) && limit > 0 ? limit : before.limit,
    counter: isNumber(cx) && isNumber(cz) ? { x: cx, z: cz } : before.counter,
  };
}

function readSlot(slot: Record<string, unknown>, now: number): Slot {
  return {
    i: toNumber(slot.i),
    state: slot.state === 'ready' || slot.state === 'active' ? slot.state : 'cooling',
    dir: String(slot.dir ?? ''),
    dist: String(slot.dist ?? ''),
    pay: toNumber(slot.pay),
    par: toNumber(slot.par),
    x: toNumber(slot.x, Number.NaN),
    z: toNumber(slot.z, Number.NaN),
    fullAt: now + toNumber(slot.left) * 1000,
  };
}

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value);

/** The place whose address the map shows: the one chosen, else the order on the road. */
export function shownSlot({ slots, active }: Rack, chosen: number | null): Slot | undefined {
  const withAddress = (i: number | null) => slots.find((slot) => slot.i === i && slot.state !== 'cooling');
  return withAddress(chosen) ?? withAddress(active);
}

export function timeTexts({ pay, par }: Slot, { tip, limit }: Rack): readonly [string, string] {
  const extra = Math.round(pay * (1 + tip)) - pay;
  return [
    `Best time ${fmtClock(par)} · +$${extra} tip (${Math.round(tip * 100)}%)`,
    `Pizza goes cold after ${fmtClock(par * limit)}`,
  ];
}

/** Whole seconds until a cooling place is full again. */
export const secondsLeft = ({ fullAt }: Slot, now: number): number =>
  Math.max(0, Math.ceil((fullAt - now) / 1000));

/**
 * Asks for the rack when a tray should be full again: once for each answer, and not in quick succession, since
 * the server may say "any moment" again and again.
 */
export function createTrayWatch(ask: () => boolean): (rack: Rack, now: number) => void {
  const asked = new Map<number, { slot: Slot; at: number }>();
  return ({ slots }, now) => {
    const due = slots.filter((slot) => {
      if (slot.state !== 'cooling' || secondsLeft(slot, now) > 0) return false;
      const last = asked.get(slot.i);
      return !last || (last.slot !== slot && now - last.at >= ASK_AGAIN);
    });
    if (due.length === 0 || !ask()) return;
    for (const slot of due) asked.set(slot.i, { slot, at: now });
  };
}
