import { beforeEach, expect, test, vi } from 'vitest';
import { standing } from '../sim/testWorld';
import type { MoveState, VehicleState } from '../sim/types';
import type { Message } from '../wire';
import type { createFuelPanel } from './fuelPanel';
import { createFuelPump } from './fuelPump';
import type { Can, FuelReading } from './fuelReading';

type Panel = Parameters<typeof createFuelPanel>[0];
type Shown = Parameters<ReturnType<typeof createFuelPanel>['draw']>[0];

let panel: Panel;
let shown: Shown | undefined;
vi.mock('./fuelPanel', () => ({
  createFuelPanel: (env: Panel) => {
    panel = env;
    return {
      show() {},
      rest() {},
      hide() {
        shown = undefined;
      },
      draw(next: Shown) {
        shown = next;
      },
    };
  },
}));
const events = new Map<string, (event: unknown) => void>();
vi.stubGlobal('addEventListener', (name: string, listener: (event: unknown) => void) =>
  events.set(name, listener),
);
beforeEach(() => {
  shown = undefined;
});

const can = (id: number, f: number): Can => ({ id, code: 'fuel_can', f, cap: 5 });
const reading = { ppl: 1.85, c: 0, l: 0, foot: true, cans: [can(1, 0)], f: 2, cap: 12 } satisfies FuelReading;

/** A player at a pump; `sent` has what he asked for. */
function atPump(vh: VehicleState | null = null) {
  const sent: unknown[] = [];
  const said: string[] = [];
  const own: MoveState = standing({ vh });
  let held = false;
  const pump = createFuelPump({
    send: ({ a, ids }) => sent.push(ids ? [a, ids] : a) > 0,
    toast: (text) => said.push(text),
    keys: { codeLabel: () => 'F' },
    windows: {
      menuOpen: false,
      close() {},
      window: () => ({
        get held() {
          return held;
        },
        take() {
          held = true;
        },
        release() {
          held = false;
        },
      }),
    },
    own,
    sim: { VEH: { bike: { tank: 12 } } as never },
    types: { lootTypesAll: new Map(), setLootTypes() {} },
    icons: { itemIcon: () => null },
    playing: () => true,
    findFuel: () => ({ id: 9, k: 'gas_pump', x: 0, z: 0 }),
  });
  const hear = (a: string, fields: Partial<FuelReading> & Record<string, unknown> = {}) =>
    pump.onFuelMsg({ t: 'fuel', a, ...reading, ...fields } as Message);
  const press = () => pump.takeKey(true);
  const letGo = () => events.get('keyup')!({ code: 'KeyF' });
  const open = (fields: Partial<FuelReading> = {}) => {
    pump.updateFuel();
    press();
    hear('info', fields);
    sent.length = 0;
  };
  return { pump, own, sent, said, hear, press, letGo, open };
}

test('the key stops what it started, even before the server has told that it runs', () => {
  const { sent, hear, press, letGo, open } = atPump();
  open();
  press();
  letGo();
  hear('st');
  hear('end');
  press();
  hear('st');
  events.get('blur')!({});
  letGo();
  expect(sent).toEqual([['start', [1]], 'stop', ['start', [1]], 'stop']);
});

test('the key stops what it started also while a slow answer is still on its way', () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  const { sent, press, letGo, open } = atPump();
  open();
  press();
  clock.mockReturnValue(3000);
  letGo();
  clock.mockRestore();
  expect(sent).toEqual([['start', [1]], 'stop']);
});

test('a nozzle started with the mouse runs on; closing stops it, and stops it again if it does not listen', () => {
  const { pump, sent, hear, letGo, open } = atPump();
  open();
  panel.onMain();
  panel.onMain();
  hear('st');
  letGo();
  expect(sent).toEqual([['start', [1]]]);
  panel.onClose();
  hear('st');
  expect(sent.slice(1)).toEqual(['stop', 'stop']);
  expect([pump.fuelWin, shown]).toEqual([false, undefined]);
});

test('a chosen can that is full by now is still asked for: without it the vehicle would be filled', () => {
  const { sent, hear, open } = atPump({ kind: 'bike', v: 0, yaw: 0, fuel: 2 });
  open({ foot: false });
  panel.onCan(can(1, 0));
  expect(shown!.status).toBe('Bereit · füllt den Kanister');
  hear('end', { foot: false, cans: [can(1, 4.96)] });
  panel.onMain();
  expect(sent).toEqual([['start', [1]]]);
});

test('on foot the one can with room is chosen; of several the player chooses', () => {
  const { sent, said, press, open } = atPump();
  open({ cans: [can(1, 5), can(2, 1)] });
  expect([shown!.status, [...shown!.selected.keys()]]).toEqual(['Bereit', ['2']]);
  const other = atPump();
  other.open({ cans: [can(1, 0), can(2, 1)] });
  expect(shown!.status).toBe('Kanister wählen');
  other.press();
  expect([other.sent, other.said]).toEqual([[], ['Wähle einen Kanister']]);
  press();
  expect([sent, said]).toEqual([[['start', [2]]], []]);
});

test('whoever drives off leaves an idle pump, not a running one', () => {
  const { pump, own, hear, open } = atPump({ kind: 'bike', v: 0, yaw: 0, fuel: 2 });
  open({ foot: false });
  own.vh!.v = -1.5;
  pump.updateFuel();
  expect(pump.fuelWin).toBe(true);
  hear('st', { foot: false });
  own.vh!.v = -1.6;
  pump.updateFuel();
  expect(pump.fuelWin).toBe(true);
  hear('end', { foot: false });
  pump.updateFuel();
  expect(pump.fuelWin).toBe(false);
});
