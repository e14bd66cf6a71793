import { expect, test } from 'vitest';
import { createTrayWatch, EMPTY_RACK, readRack, shownSlot, timeTexts } from './pizzeriaRack';

const ready = { state: 'ready', dir: 'North', dist: 120, pay: 45, par: 150, x: 1, z: 2 };
const dialog = (slots: object[], more = {}) => ({ t: 'npc', slots, ...more });

test('a card says what the delivery is worth', () => {
  const rack = readRack(EMPTY_RACK, dialog([{ i: 0, ...ready }], { tip: 0.1, limit: 3 }), 0);
  expect(timeTexts(rack.slots[0], rack)).toEqual([
    'Best time 2:30 · +$5 tip (10%)',
    'Pizza goes cold after 7:30',
  ]);
});

test('a dialog changes what it names; what makes no sense leaves the rest as it was', () => {
  const first = readRack(EMPTY_RACK, dialog([], { refill: 60, tip: 0, limit: 2, cx: 5, cz: 6 }), 0);
  const next = readRack(first, { t: 'npc', refill: 0, tip: -1, limit: 'x', cx: 7, active: null }, 0);
  expect(next).toEqual({ slots: [], active: null, refill: 60, tip: 0, limit: 2, counter: { x: 5, z: 6 } });
});

test('the map shows the chosen address while it has one, else that of the order on the road', () => {
  const slots = [
    { i: 0, ...ready },
    { i: 1, state: 'cooling', left: 9 },
    { i: 2, ...ready, state: 'active' },
  ];
  const rack = readRack(EMPTY_RACK, dialog(slots, { active: 2 }), 0);
  expect([0, 1, 7, null].map((chosen) => shownSlot(rack, chosen)?.i)).toEqual([0, 2, 2, 2]);
});

test('a tray that should be full is asked for once an answer, and at most every 3 s', () => {
  let asked = 0;
  let isOnline = false;
  const watch = createTrayWatch(() => isOnline && ++asked > 0);
  const cooling = (left: number, now: number) =>
    readRack(EMPTY_RACK, dialog([{ i: 4, state: 'cooling', left }]), now);
  const counts: number[] = [];
  const at = (now: number, rack: Parameters<typeof watch>[0]) => {
    watch(rack, now);
    counts.push(asked);
  };
  const first = cooling(1, 0);
  at(500, first);
  at(1000, first);
  isOnline = true;
  at(1500, first);
  at(9000, first);
  at(9500, cooling(0, 9500));
  at(10_000, cooling(0, 10_000));
  at(13_000, cooling(0, 13_000));
  expect(counts).toEqual([0, 0, 1, 1, 2, 2, 3]);
});
