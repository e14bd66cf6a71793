import { stepCommand } from './move';
import { command, standing, testWorld } from './testWorld';
import type { PlacedObject } from './types';

const COMMANDS = 600;
const COLLIDERS = 200;
const ROUNDS = 400;

/** What a snapshot costs: the longest list of unconfirmed commands, replayed in a crowded street. */
export default async function (report: (name: string, value: number, unit: string) => void): Promise<void> {
  const objects: [string, number, number, Partial<PlacedObject>][] = [];
  for (let i = 0; i < COLLIDERS; i++) {
    objects.push([i % 2 ? 'crate' : 'post', (i % 20) * 1.5 - 15, Math.floor(i / 20) * 3 - 15, { r: i }]);
  }
  const kinds = { crate: [{ b: [0, 0, 0.3, 0.2], h: 2.5 }], post: [{ c: [0, 0, 0.2], h: 2.5 }] };
  const world = testWorld({ kinds, objects, terrain: [[1, 'ter_hill', 0, 0, 0, 2, 3]] });
  const commands = Array.from({ length: COMMANDS }, (_, i) =>
    command({
      dz: -1,
      dx: Math.sign(Math.sin(i / 40)),
      aim: i / 50,
      sprint: i % 200 < 100,
      jump: i % 90 === 0,
    }),
  );
  const start = standing();
  const p = standing();

  function replay(): void {
    Object.assign(p, start);
    for (let i = 0; i < COMMANDS; i++) stepCommand(world, p, commands[i]);
  }

  for (let round = 0; round < 50; round++) replay();
  const started = performance.now();
  for (let round = 0; round < ROUNDS; round++) replay();
  const ms = performance.now() - started;

  // The steps make no objects; what is left are numbers that the engine boxes. The median leaves out collections.
  const grown = Array.from({ length: 101 }, () => {
    const before = process.memoryUsage().heapUsed;
    replay();
    return process.memoryUsage().heapUsed - before;
  }).sort((a, b) => a - b);
  report('movement steps', (ROUNDS * COMMANDS) / ms, 'steps/ms');
  report('allocated in a movement step', grown[50] / COMMANDS, 'bytes');
}
