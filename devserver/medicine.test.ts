/*
 * Uses the same drink twice in a row and checks that healing lasts as long as announced and uses
 * up one piece only.
 */
import { expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import { createDevServer } from './server';
import { testCity } from './testCity';
import { connectClient } from './testClient';

type Items = Message & { items: { id: number; code: string; qty: number }[] };

test('healing takes its time, one thing after the other, and the quick slot counts down', async () => {
  const server = await createDevServer({ port: 0, city: testCity() });
  const client = await connectClient(server.url, 'Patient');
  const drink = (await client.next<Items>('inv')).items.find(({ code }) => code === 'energy_drink')!;
  expect(await client.next('quick')).toMatchObject({ code: 'energy_drink', qty: 4 });
  // Both wishes go out at once, so the second arrives while the first is still at work and brings
  // the note.
  for (let i = 0; i < 2; i++) client.send({ t: 'inv', a: 'use', id: drink.id });
  const { dur } = await client.next('med', ({ a }) => a === 'start');
  const began = performance.now();
  await client.next('med', ({ a }) => a === 'note');
  await client.next('med', ({ a }) => a === 'stop');
  // dur is in seconds; 900 instead of 1000 allows a tenth for the time the start message took to
  // arrive.
  expect(performance.now() - began).toBeGreaterThan(Number(dur) * 900);
  expect(await client.next('quick', ({ qty }) => qty !== 4)).toMatchObject({ qty: 3 });
  await server.close();
});
