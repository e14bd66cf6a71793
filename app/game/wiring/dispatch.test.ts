import { expect, test } from 'vitest';
import { createDispatcher } from './dispatch';
import type { Game } from './game';

test('a field that is null counts as missing', () => {
  const heard: unknown[] = [];
  /** Whatever else the game is made of. */
  const rest: object = new Proxy({}, { get: () => rest });
  const parts = {
    city: { streamLength: 0 },
    graffiti: { onMessage: (message: unknown) => heard.push(message) },
  };
  const game = new Proxy(parts, { get: (own, name) => Reflect.get(own, name) ?? rest });
  createDispatcher(game as unknown as Game).onText('{"t":"inv","items":[],"money":null}');
  expect(heard).toEqual([{ t: 'inv', items: [] }]);
});
