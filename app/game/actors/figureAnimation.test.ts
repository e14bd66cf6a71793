import { Scene, Vector3 } from 'three';
import { beforeEach, expect, test } from 'vitest';
import type { ClimbState, VehicleState } from '../sim/types';
import { ARM_LEN, poseArm, SHOULDER_R } from './arms';
import type { PlayerMesh } from './figure';
import { createFigures, type Figures } from './figures';
import { createModelRegistry } from './modelRegistry';

const DT = 1 / 60;
let figures: Figures;
let figure: PlayerMesh;

function enter() {
  const scene = new Scene();
  figures = createFigures({
    scene,
    ground: () => 2,
    registry: createModelRegistry(),
    itemType: () => undefined,
    ownDevice: () => ({ nvgCode: '', nvgOn: false }),
    clock: () => 0,
  });
  figures.makePlayerMesh(1, false);
  figure = figures.meshes.get(1)!;
  figures.setHeight(figure, 0);
}
beforeEach(enter);

/** Lets time pass while the figure moves; vx to its left, vz ahead. */
function live(seconds: number, vx = 0, vz = 0, y = 0, dt = DT) {
  for (let frame = 0; frame < Math.round(seconds / dt); frame++) {
    figure.group.position.x += vx * dt;
    figure.group.position.z += vz * dt;
    figures.setHeight(figure, y);
    figures.animateHolds(dt);
    figures.animateWalk(dt);
  }
}

function handOf({ hand }: PlayerMesh['armR']): Vector3 {
  return new Vector3().setFromMatrixPosition(hand.matrix);
}

test.each([
  ['standing', 0, 0, { k: 0, dir: 1, lean: 0 }],
  ['walking', 0, 6, { k: 1, dir: 1, lean: 0.05 }],
  ['sprinting', 0, 11, { k: 1, dir: 1, lean: 0.15 }],
  ['backwards', 0, -6, { k: 1, dir: -1, lean: -0.03 }],
  ['sideways', 6, 0, { k: 1, dir: 1, lean: 0.05 }],
  ['teleported all the time', 0, 50, { k: 0, dir: 1, lean: 0 }],
])('gait: %s', (_, vx, vz, { k, dir, lean }) => {
  live(2, vx, vz);
  expect(figure.k).toBeCloseTo(k, 3);
  expect(figure.dir).toBe(dir);
  expect(figure.torso.rotation.x).toBeCloseTo(lean, 3);
});

test('a sprint swings the legs wider than a walk, and the knees bend only forward', () => {
  const widest = (speed: number) => {
    let most = 0;
    live(1, 0, speed);
    for (let i = 0; i < 60; i++) {
      live(DT, 0, speed);
      most = Math.max(most, figure.legL.rotation.x);
      expect(figure.legL.knee.rotation.x).toBeGreaterThanOrEqual(0);
    }
    return most;
  };
  const walk = widest(6);
  expect(widest(11)).toBeGreaterThan(walk + 0.1);
});

test('crouching keeps the feet on the ground; on a crate the legs hang as in a jump', () => {
  figure.cr = true;
  live(2);
  expect(figure.torso.position.y).toBeCloseTo(-0.304, 3);
  expect(figure.legL.position.y).toBeCloseTo(0.76 * 0.6, 3);
  expect(figure.legL.scale.y).toBeCloseTo(0.6, 3);
  figure.cr = false;
  live(2, 0, 0, 0.06);
  expect(figure.group.position.y).toBeCloseTo(2.06);
  expect(figure.legL.rotation.x).toBeCloseTo(-0.4, 2);
  expect(figure.legL.knee.rotation.x).toBeCloseTo(0.65, 2);
});

test('one frame of spraying keeps the can up for a third of a second, in one hand', () => {
  figures.setPlayerTool(figure, 'can', '#ff0000');
  live(1);
  expect(figure.hold.position.x).toBeCloseTo(0.32, 2);
  expect(handOf(figure.armR).distanceTo(figure.hold.position)).toBeLessThan(0.02);
  expect(handOf(figure.armL).y).toBeLessThan(0.6);
  figure.sh = true;
  live(DT);
  figure.sh = false;
  live(0.33);
  expect(figure.hold.position.y).toBeCloseTo(1.3, 1);
  live(0.6);
  expect(figure.hold.position.y).toBeCloseTo(0.92, 1);
  figures.setPlayerTool(figure, '', '');
  live(0.6);
  expect(handOf(figure.armR).y).toBeLessThan(0.6);
});

test('drawing, changing and putting away a tool moves the hands without a jerk', () => {
  live(1);
  const before = [handOf(figure.armR), handOf(figure.armL)];
  const farthest = [0, 0];
  /** m/s */
  const fastest = [0, 0];
  for (const code of ['can', 'marker', 'roller', 'can', '']) {
    figures.setPlayerTool(figure, code, '#ff0000');
    for (let last = [handOf(figure.armR), handOf(figure.armL)], frame = 0; frame < 40; frame++) {
      live(DT);
      const now = [handOf(figure.armR), handOf(figure.armL)];
      for (const side of [0, 1]) {
        fastest[side] = Math.max(fastest[side], now[side].distanceTo(last[side]) / DT);
        farthest[side] = Math.max(farthest[side], now[side].distanceTo(before[side]));
      }
      last = now;
    }
  }
  expect(fastest[0]).toBeLessThan(8);
  // These are held in the right hand alone.
  expect(farthest[1]).toBeLessThan(0.02);
});

test.each([
  ['too near', [0.4, 1.2, 0.04], 0.12],
  ['in reach', [0.36, 0.7, 0.04], 0.5],
  ['too far', [0.36, 1.2, 3], 2 * ARM_LEN - 0.01],
])('arm to a point %s', (_, point, distance) => {
  poseArm(figure.armR, SHOULDER_R, new Vector3(...point), new Vector3(0.6, -1, -0.3));
  expect(handOf(figure.armR).distanceTo(SHOULDER_R)).toBeCloseTo(distance);
  for (const limb of [figure.armR.up, figure.armR.lo]) {
    expect(new Vector3().setFromMatrixScale(limb.matrix).y).toBeCloseTo(ARM_LEN);
  }
});

const climbing = (more: Partial<ClimbState>): ClimbState =>
  ({ t: 0.5, dur: 1, a: 0.5, q0: 0.5, h: 1.5, v: 0, hx: 0, hz: 0.3, dx: 0, dz: 1, ...more }) as ClimbState;

test('hands reach the edge, a vault leans less than a climb, and the pose fades afterwards', () => {
  const pose = (more: Partial<ClimbState>) => {
    figure.mq = climbing(more);
    live(1, 0, 0, 0.5);
    return figure.torso.rotation.x;
  };
  const climbed = pose({ t: 0.4, v: 0 });
  expect(pose({ t: 0.4, v: 1 })).toBeCloseTo(climbed * 0.6, 2);
  pose({ t: 0.4, h: 1.4, hz: 0.5 });
  figure.group.updateMatrixWorld();
  const hand = new Vector3().setFromMatrixPosition(figure.armR.hand.matrixWorld);
  expect(hand.y).toBeCloseTo(2 + 1.4 + 0.02, 1);
  expect(hand.z).toBeCloseTo(0.5, 1);
  expect(figure.hold.rotation.z).toBeCloseTo(0.3, 2);
  figure.mq = null;
  live(1);
  expect(figure.torso.rotation.x).toBeCloseTo(0, 2);
});

test('on the rope the left hand holds the rope and the hip stays in place', () => {
  figures.setPlayerTool(figure, 'can', '#ff0000');
  figure.mq = climbing({ rp: 1, t: 0 });
  live(2, 0, 0, 1);
  figure.group.updateMatrixWorld();
  const rope = new Vector3().setFromMatrixPosition(figure.armL.hand.matrixWorld);
  expect(rope.distanceTo(new Vector3(-0.03, 3 + 1.08, 0.25))).toBeLessThan(0.05);
  const hip = new Vector3(0, 0.76, 0).applyMatrix4(figure.torso.matrixWorld);
  expect(hip.distanceTo(new Vector3(0, 3 + 0.76, 0))).toBeLessThan(0.05);
});

test('a rider sits, steers and leans into the curve; off the vehicle he stands as before', () => {
  const ride = (rv: Partial<VehicleState>, turn = 0) => {
    figure.rv = { kind: 'bike', v: 8, yaw: 0, ...rv };
    for (let i = 0; i < 90; i++) {
      figure.group.rotation.y += turn * DT;
      live(DT);
    }
  };
  ride({}, 1);
  expect(figure.legL.rotation.x).toBeCloseTo(-1.15, 2);
  expect(figure.steer).toBeCloseTo(0.16, 2);
  expect(figure.lean).toBeCloseTo(-0.36, 2);
  ride({ v: -2 }, 1);
  expect(figure.steer).toBeCloseTo(-0.16, 2);
  expect(figure.lean).toBeCloseTo(0.09, 2);
  ride({ kind: 'heli', pass: true });
  expect(figure.torso.position.x).toBeCloseTo(-0.3, 2);
  figure.rv = null;
  live(2);
  expect(figure.legL.position.x).toBeCloseTo(-0.14);
  expect(figure.torso.position.x).toBe(0);
  expect(figure.group.rotation.z).toBe(0);
});

test.each<[string, Partial<PlayerMesh>]>([
  ['climbs', { mq: climbing({}) }],
  ['hangs on the rope', { mq: climbing({ rp: 1 }) }],
  ['rides', { rv: { kind: 'bike', v: 0, yaw: 0 } }],
])('whoever %s, and has just stopped, looks the same at every frame rate', (_, state) => {
  const look = () =>
    [figure.hold, figure.torso, figure.legL, figure.legR.knee].flatMap(({ position, rotation }) => [
      ...position.toArray(),
      ...[rotation.x, rotation.y, rotation.z],
    ]);
  const looks = [30, 60, 240].map((rate) => {
    const pass = (seconds: number) => live(seconds, 0, 0, 0, 1 / rate);
    enter();
    figures.setPlayerTool(figure, 'roller', '#ff0000');
    pass(0.5);
    Object.assign(figure, state);
    pass(0.1);
    const begun = look();
    pass(0.5);
    const busy = look();
    Object.assign(figure, { mq: null, rv: null });
    pass(0.1);
    return [begun, busy, look()].flat();
  });
  const spread = looks[0].map((value, i) => Math.max(...looks.map((of) => Math.abs(of[i] - value))));
  expect(Math.max(...spread)).toBeLessThan(0.05);
});
