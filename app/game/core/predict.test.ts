import { describe, expect, test, vi } from 'vitest';
import { stepCommand } from '../sim/move';
import { standing, testWorld } from '../sim/testWorld';
import type { MoveInput } from '../sim/types';
import type { Message } from '../wire';
import { createPredictor, type MoveCommand, smoothAxis } from './predict';
import { defaultSettings } from './settings';

const kinds = { post: [{ c: [0, 0, 0.4], h: 3 }], block: [{ b: [0, 0, 1.5, 1], h: 0.9 }] };
const objects = Array.from({ length: 60 }, (_, n): [string, number, number] => [
  n % 2 ? 'post' : 'block',
  ((n * 7) % 30) - 15,
  ((n * 13) % 30) - 12,
]);

/** A player whose commands a server applies and confirms a while later. */
function play({ delay = 6, smoothMove = false } = {}) {
  const held = new Set<string>();
  const settings = { ...defaultSettings(), smoothMove, crouchToggle: false };
  const sent: MoveCommand[] = [];
  const aim = { angle: 0, dist: 10 };
  const serverHad = vi.fn();
  const predictor = createPredictor({
    sim: testWorld({ kinds, objects }),
    settings,
    input: {
      crouchLatch: false,
      held: (code: string) => held.has(code),
      commandMade() {},
      actionHeld: (action: keyof typeof settings.binds) => held.has(settings.binds[action]),
    } as never,
    send(message: Message) {
      sent.push({ rope: false, rd: 0, ...JSON.parse(JSON.stringify(message)) });
      return true;
    },
    aim,
    serverHad,
    takeRope: () => null,
    limitMove: () => null,
    limitActive: () => false,
    drawnPilot: () => null,
  });
  const world = testWorld({ kinds, objects });
  const server = standing({ st: 100 });
  let confirmed = 0;
  const row = () => JSON.parse(JSON.stringify({ ...server, ti: server.tired, seq: confirmed }));
  predictor.reconcile(row());

  return {
    held,
    aim,
    sent,
    serverHad,
    predictor,
    server,
    frame(dt: number) {
      predictor.stepCommands(dt);
      while (sent.length > confirmed + delay) stepCommand(world, server, sent[confirmed++] as MoveInput);
      const { x, z } = predictor.state;
      predictor.reconcile(row());
      return Math.hypot(predictor.state.x - x, predictor.state.z - z);
    },
  };
}

test('what the server confirms later never corrects the prediction', () => {
  const player = play();
  let state = 7;
  const random = () => {
    state = (state * 16807) % 2147483647;
    return state / 2147483647;
  };
  let worst = 0;
  for (let n = 0; n < 2000; n++) {
    if (n % 20 === 0) {
      player.held.clear();
      for (const code of ['KeyW', 'KeyW', 'KeyA', 'KeyD', 'KeyS', 'ShiftLeft', 'Space', 'ControlLeft']) {
        if (random() < 0.35) player.held.add(code);
      }
      player.aim.angle = random() * 6.28;
    }
    worst = Math.max(worst, player.frame(1 / 60));
  }
  expect(worst).toBeLessThan(1e-9);
  expect(Math.hypot(player.server.x, player.server.z)).toBeGreaterThan(1);
});

describe('commands', () => {
  test.each([
    ['slow frames send several', 1 / 20, 20, 60],
    ['fast frames skip some', 1 / 144, 144, 60],
  ])('%s', (_, dt, frames, commands) => {
    const player = play();
    for (let n = 0; n < frames; n++) player.predictor.stepCommands(dt + 1e-9);
    expect(player.sent).toHaveLength(commands);
  });

  test('say nothing of a rope that nobody asked for', () => {
    const player = play();
    player.held.add('KeyW');
    player.predictor.stepCommands(1 / 60);
    expect(player.sent[0]).toMatchObject({ t: 'input', seq: 1, dz: -1, dx: 0, rel: true, shoot: false });
  });
});

test('a confirmed command tells until when the server has had everything', () => {
  const player = play({ delay: 0 });
  const clock = vi.spyOn(performance, 'now');
  for (const now of [1000, 1016, 1032]) {
    clock.mockReturnValue(now);
    player.frame(1 / 60 + 1e-9);
    expect(player.serverHad).toHaveBeenLastCalledWith(now);
  }
  clock.mockRestore();
});

test('a small correction glides away, a teleport shows at once', () => {
  const player = play();
  const at = (x: number) => ({ x, z: 0, y: 0, seq: 0 });
  player.predictor.reconcile(at(0.5));
  expect(player.predictor.drawn(0)?.x).toBeCloseTo(0, 9);
  expect(player.predictor.drawn(0.25)?.x).toBeCloseTo(0.5 - 0.5 * Math.exp(-3), 9);
  player.predictor.reconcile(at(50));
  expect(player.predictor.drawn(0)?.x).toBe(50);
});

test.each([
  ['starts softly', 0, 1, 1 / 18],
  ['stops twice as fast', 1, 0, 1 - 1 / 9],
  ['snaps to a stand', 0.1, 0, 0],
  ['turns round as it starts', 0.5, -1, 0.5 - 1 / 18],
])('smooth movement %s', (_, current, target, next) => {
  expect(smoothAxis(current, target, 1 / 60)).toBeCloseTo(next, 9);
});

test.each([
  ['a vehicle without a direction', { vh: { kind: 'car', yaw: 'north', v: 4 } }],
  ['a climb that is none', { mq: 5 }],
  ['a climb beyond every map', { mq: { t: 0, dur: 1, a: 0.5, h: 1, sx: 0, sz: 0, nx: 1e17, nz: 0 } }],
])('%s shows nowhere, and the next message is right again', (_, broken) => {
  const { predictor, frame, server } = play();
  for (let n = 0; n < 3; n++) frame(1 / 60);
  predictor.reconcile({ ...server, ...broken } as never);
  predictor.stepCommands(1 / 20);
  expect(predictor.drawn(1 / 60)).toBeNull();
  for (let n = 0; n < 3; n++) frame(1 / 60);
  const { x, z } = predictor.drawn(1 / 60) ?? { x: Number.NaN, z: Number.NaN };
  expect([x, z].every(Number.isFinite)).toBe(true);
});
