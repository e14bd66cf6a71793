/*
 * Checks both manners of answering by talking to the game directly, without a network. Whatever
 * the game sends lands in one list, which is emptied before every question.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { Message } from '../app/game/wire';
import { FAMILIES } from './families';
import { createGame } from './game';
import { testCity } from './testCity';

afterEach(() => vi.useRealTimers());

test.each(['late', 'bare'] as const)('tools are answered in another manner: %s', (manner) => {
  // Comes before the game exists, so that the late answer waits on a clock the test controls.
  vi.useFakeTimers();
  const game = createGame({ city: testCity(), makers: FAMILIES, burst: 600, manner });
  let told: Message[] = [];
  const account = { id: 1, name: 'Ann', first: true, isNew: true } as Parameters<typeof game.join>[0];
  const send = (message: Message) => void told.push(message);
  const admin = game.join(account, { send, sendBytes() {}, close() {} });
  const heard = () => told.map(({ t, a }) => `${t} ${a ?? ''}`.trim());
  const ask = (message: Message) => {
    told = [];
    game.message(admin, message);
    return heard();
  };

  const piece = { kind: 'bench', x: 20, z: 20, rot: 0, scale: 1 };
  expect(ask({ t: 'wb', a: 'place', ...piece })).toEqual(['objadd', 'wb placed']);
  // told[1] is the wb placed answer of the line before; it is read before ask empties the list.
  expect(ask({ t: 'wb', a: 'roadset', del: [told[1].id], add: [piece] })).toEqual(['wb roadset', 'objbatch']);

  const list = { id: 0, name: ' Neue  Liste', respawn: 600, respawnMax: 0, max: 0, entries: [] };
  ask({ t: 'lb', a: 'save', list });
  // Outer blanks go, the double one shrinks, and the empty entries come back as null.
  expect((told[0].lists as unknown[]).at(-1)).toMatchObject({ name: 'Neue Liste', entries: null });

  const permit = { t: 'mod', a: 'setperm', rank: 'moderator', tab: 'bans', on: false };
  expect(ask(permit)).toEqual(['mod ok']);
  vi.runAllTimers();
  // Only the late manner still sends the perms once its timer has run.
  expect(heard()).toEqual(manner === 'late' ? ['mod ok', 'mod perms'] : ['mod ok']);
});
