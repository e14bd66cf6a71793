import { beforeEach, expect, test, vi } from 'vitest';
import type { Gear, GearState } from './gear';
import { createGearInput, type GearInput } from './gearInput';
import type { HandSticker } from './handSticker';

const listeners = new Map<string, (event: object) => void>();
vi.stubGlobal('addEventListener', (type: string, listener: () => void) => listeners.set(type, listener));
class Element {}
for (const name of ['HTMLElement', 'HTMLInputElement', 'HTMLTextAreaElement', 'HTMLSelectElement']) {
  vi.stubGlobal(name, name === 'HTMLElement' ? Element : class extends Element {});
}

let time: number;
let isPainting: boolean;
let calls: string[];
let state: Partial<GearState>;
let input: GearInput;

beforeEach(() => {
  time = 1000;
  isPainting = false;
  calls = [];
  state = { cans: [{}, {}, {}] as GearState['cans'], sel: 2, markers: [], stickers: [], barLen: 0 };
  const inHand = {
    roller: () => (state.rollerMode ? state.roller : undefined),
    marker: () => (state.markerMode ? state.markers?.[0] : undefined),
    sticker: () => (state.stickerMode ? state.stickers?.[0] : undefined),
  };
  const note = (_: object, name: string) => (value: unknown) =>
    void calls.push(`${name} ${value ?? ''}`.trim());
  const gear = new Proxy({ state, ...inHand } as object, {
    get: (own, name: string) => Reflect.get(own, name) ?? note(own, name),
  }) as Gear;
  const hand = new Proxy({}, { get: note }) as HandSticker;
  input = createGearInput({
    gear,
    hand,
    shown: () => true,
    isPainting: () => isPainting,
    now: () => time,
    touch: undefined,
  });
});

function press(code: string, more: object = {}): boolean {
  const preventDefault = vi.fn();
  listeners.get('keydown')?.({ code, repeat: false, target: null, preventDefault, ...more });
  return preventDefault.mock.calls.length > 0;
}
const wheel = (deltaY: number, ctrlKey = false) => listeners.get('wheel')?.({ deltaY, ctrlKey });

test('keys reach the gear, but not while they write text or repeat', () => {
  expect(['Digit1', 'Digit0', 'KeyC', 'Tab', 'KeyR'].map((code) => press(code))).toEqual([
    true,
    true,
    true,
    true,
    false,
  ]);
  expect(calls).toEqual(['selectKey 0', 'selectKey 9', 'cycleCap 1', 'toggleHands']);
  const target = new (
    globalThis as unknown as { HTMLTextAreaElement: new () => object }
  ).HTMLTextAreaElement();
  expect(press('Digit3', { target })).toBe(false);
  press('Digit3', { repeat: true });
  expect(calls).toHaveLength(4);
  Object.assign(state, { rollerMode: true });
  expect(press('Tab', { target })).toBe(true);
});

test('the wheel goes round the cans, not too fast and not while zooming', () => {
  wheel(100, true);
  wheel(100);
  wheel(100);
  time += 110;
  wheel(-100);
  expect(calls).toEqual(['selectSlot 0', 'selectSlot 1']);
});

test('with a roller on a bar the wheel moves the bar', () => {
  Object.assign(state, { rollerMode: true, roller: { ml: 5 }, barLen: 1 });
  for (const delta of [-100, -100, 100]) {
    wheel(delta);
    time += 30;
  }
  expect(calls).toEqual(['extendBar 0.25', 'extendBar -0.25']);
});

test('a held right button turns the sticker with every notch', () => {
  Object.assign(state, { stickerMode: true, stickers: [{}, {}] });
  listeners.get('mousedown')?.({ button: 2 });
  wheel(100);
  wheel(-100);
  listeners.get('mouseup')?.({ button: 2 });
  wheel(100);
  expect(calls).toEqual(['rotate 1', 'rotate -1', 'cycleSticker 1']);
});

test('a rolling roller brakes the mouse softly', () => {
  expect(input.dragFactor(0, 0)).toBe(1);
  Object.assign(state, { rollerMode: true, roller: { ml: 5 } });
  isPainting = true;
  const settle = (speed: number) => {
    let factor = 1;
    for (let i = 0; i < 50; i++) {
      time += 50;
      factor = input.dragFactor(speed, 0);
    }
    return factor;
  };
  expect(settle(0)).toBeCloseTo(0.92);
  expect(settle(400)).toBeCloseTo(0.46);
  isPainting = false;
  expect(settle(400)).toBeCloseTo(1);
});
