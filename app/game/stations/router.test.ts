import { expect, test, vi } from 'vitest';
import type { InvWindow } from '../items/invWindows';
import type { Message } from '../wire';
import { createStationRouter } from './router';
import type { Station, StationLink } from './station';

/** A bank, a trader bound to his place, and everybody else; `log` tells what the windows heard. */
function setUp() {
  const log: string[] = [];
  const sent: Message[] = [];
  const free: (() => void)[] = [];
  const stations: InvWindow[] = [];
  const state = { online: true, menuOpen: false, isWaiting: false };
  const hold = (open: boolean) => {
    state.menuOpen = open;
    if (!open) for (const listener of free) listener();
  };
  const make = (name: string) => (link: StationLink) => ({
    get isOpen() {
      return link.isOpen();
    },
    open: () => void log.push(`${name} opens`),
    onDialog: ({ id }: Message) => void log.push(`${name} hears ${id}`),
    close() {
      log.push(`${name} closes`);
      link.closed(state.isWaiting);
    },
    notice: (text: string, ok?: boolean) => void log.push(`${name}: ${text} ${ok}`),
  });
  const table: Station[] = [
    { roles: ['bank'], holds: 'all', make: make('bank') },
    { roles: ['shop'], holds: 'walking', near: true, make: make('shop') },
  ];
  const router = createStationRouter(
    {
      send(message) {
        if (state.online) sent.push(message);
        return state.online;
      },
      toast: (text) => void log.push(`toast: ${text}`),
      playing: () => true,
      windows: {
        get menuOpen() {
          return state.menuOpen;
        },
        window: () => ({ held: false, take: () => hold(true), release: () => hold(false) }),
        close() {},
      },
      invWindows: { stations, holdInput: hold, onFree: (listener) => void free.push(listener) },
    },
    table,
    make('talk'),
  );
  const hear = (fields: Record<string, unknown>) => router.onNpcMsg({ t: 'npc', ...fields });
  const dialog = (role: string, id: unknown) => hear({ a: 'dialog', role, id });
  const request = (id: number, k = 'npc_trader') => router.npcRequest({ id, k });
  return { log, sent, state, stations, free, router, request, hear, dialog };
}

test('a window opens only for the dialog that was asked for, and while nothing else holds the input', () => {
  const { log, state, request, dialog } = setUp();
  dialog('bank', 7);
  state.online = false;
  request(7);
  dialog('bank', 7);
  state.online = true;
  request(7);
  state.menuOpen = true;
  dialog('bank', 7);
  dialog('bank', 8);
  expect(log).toEqual([]);
  state.menuOpen = false;
  dialog('bank', '7');
  expect(log).toEqual(['bank opens', 'bank hears 7']);
});

test('no window opens for a player who has walked away before the answer came', () => {
  const { log, router, request, dialog } = setUp();
  request(1);
  expect(router.npcAwait).toBe(1);
  router.closeBound();
  dialog('bank', 1);
  expect(log).toEqual([]);
});

test('a bound window hears only its own station, others every one of their role', () => {
  const { log, router, request, dialog } = setUp();
  request(1);
  dialog('bank', 1);
  dialog('bank', 2);
  dialog('garage', 3);
  expect(log.splice(0)).toEqual(['bank opens', 'bank hears 1', 'bank hears 2']);
  expect(router.boundId).toBe(0);
  const other = setUp();
  other.request(4);
  other.dialog('garage', 4);
  other.dialog('garage', 5);
  expect(other.router.boundId).toBe(4);
  other.router.closeBound();
  other.dialog('garage', 4);
  expect(other.log).toEqual(['talk opens', 'talk hears 4', 'talk closes']);
});

test('answers show in the open window, else over the game', () => {
  const { log, request, dialog, hear } = setUp();
  hear({ a: 'err', msg: 'Too far away' });
  request(1);
  dialog('shop', 1);
  hear({ a: 'ok', msg: 'Sold' });
  expect(log).toEqual(['toast: Too far away', 'shop opens', 'shop hears 1', 'shop: Sold true']);
});

test('an answer that comes after its window has closed is not taken for one to the next counter', () => {
  const { log, state, stations, request, hear } = setUp();
  const open = (role: string, id: number, name?: string) => {
    request(id);
    hear({ a: 'dialog', role, id, name });
    log.length = 0;
  };
  const [bank, shop] = stations;
  open('shop', 1, 'Trader');
  state.isWaiting = true;
  shop.close();
  open('bank', 2);
  hear({ a: 'err', msg: 'You are $40 short' });
  hear({ a: 'ok', msg: '$100 deposited' });
  expect(log.splice(0)).toEqual(['toast: Trader: You are $40 short', 'bank: $100 deposited true']);
  bank.close();
  hear({ a: 'dialog', role: 'bank', id: 2 });
  open('shop', 1);
  hear({ a: 'ok', msg: 'Sold' });
  expect(log).toEqual(['shop: Sold true']);
});

test('a station is asked once until it has answered, or has kept silent for a while', () => {
  vi.useFakeTimers();
  const { sent, request, dialog, hear } = setUp();
  const asked = (...ids: number[]) => {
    for (const id of ids) request(id);
    return sent.splice(0).map(({ id }) => id);
  };
  expect(asked(1, 1, 2, 2)).toEqual([1, 2]);
  hear({ a: 'err', msg: 'Too far away' });
  expect(asked(2, 2)).toEqual([2]);
  vi.advanceTimersByTime(5000);
  expect(asked(2, 2)).toEqual([2]);
  dialog('bank', 2);
  expect(asked(2)).toEqual([2]);
  vi.useRealTimers();
});

test('where no dialog comes, the key is heard again as soon as one can see what it does', () => {
  vi.useFakeTimers();
  const { sent, request } = setUp();
  const kinds = ['bed', 'hideout_door', 'hideout_exit', 'pizza_drop', 'npc_banker'];
  const heard = kinds.map((k, id) => {
    // A double tap is one wish: the second would be refused, far from the door by then.
    for (const pause of [0, 300, 1500]) {
      vi.advanceTimersByTime(pause);
      request(id, k);
    }
    return sent.splice(0).length;
  });
  expect(heard).toEqual([2, 2, 2, 2, 1]);
  vi.useRealTimers();
});

test('an inventory that closes by itself leaves no station open', () => {
  const { router, request, dialog, free } = setUp();
  request(1);
  dialog('shop', 1);
  for (const listener of free) listener();
  expect(router.boundId).toBe(0);
});
