/*
 * Walks one client through 2,000 steps drawn from a fixed seed against a dev server on a free
 * port, then checks that all of them were confirmed and that the worst deviation stayed below
 * 1e-9.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createRandom } from './random';
import { createDevServer, type DevServer } from './server';
import { connectPlayer } from './testPlayer';

let server: DevServer;
beforeAll(async () => {
  server = await createDevServer({ port: 0, delay: 100, burst: 1e6 });
});
afterAll(() => server.close());

test('2,000 random steps on foot are predicted exactly', async () => {
  const player = await connectPlayer(server.url, 'Walker');
  const random = createRandom(7);
  let keys = {};
  for (let i = 0; i < 2000; i++) {
    if (i % 12 === 0) {
      const axis = () => Math.round(random() * 2 - 1);
      const held = (share: number) => random() < share;
      const aim = random() * 6 - 3;
      keys = { dx: axis(), dz: axis(), aim, sprint: held(0.5), jump: held(0.3), crouch: held(0.2) };
    }
    player.step(keys);
    // Without this pause the loop would never yield, and no socket traffic could be handled before
    // its end.
    if (i % 20 === 0) await new Promise((resolve) => setTimeout(resolve, 5));
  }
  await player.settle();
  expect(player.confirmed).toBe(2000);
  expect(player.worst).toBeLessThan(1e-9);
});
