import { expect, test } from 'vitest';
import { createDispatcher } from './dispatch';
import type { Game } from './game';

test('a field that is null counts as missing', () => {
  const heard: unknown[] = [];
  /** Whatever else the game is made of. */
  const rest: object = new Proxy({}, { get: () => rest });
  const game = {
    __proto__: rest,
    city: { streamLength: 0 },
    graffiti: { onMessage: (message: unknown) => heard.push(message) },
  };
  createDispatcher(game as unknown as Game).onText('{"t":"inv","items":[],"money":null}');
  expect(heard).toEqual([{ t: 'inv', items: [] }]);
});
