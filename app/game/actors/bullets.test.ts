/*
 * Plays short scenes of shooting through `createBullets` and reads the outcome from the instance
 * matrices and a log of sounds. `street` joins a real scene and snapshot buffer to fake sound
 * functions; each `show` adds one snapshot and runs one frame, so the order of these calls is a
 * test's timeline. A row without an id gets its index, so the first row of successive calls is one
 * bullet flying on.
 */
import { type InstancedMesh, Matrix4, Object3D, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { type BulletRow, createSnapshotBuffer } from '../core/snapshots';
import { createBullets, muzzleWorld } from './bullets';

const ME = 1;
const OTHER = 2;

function standing(x: number, z: number, c = 0, yaw = 0) {
  const group = new Object3D();
  group.position.set(x, 0, z);
  group.rotation.y = yaw;
  return { group, c };
}

/** A street where everything is shown when it happens: a snapshot of time t is drawn at t. */
function street(...sounds: string[]) {
  const scene = new Scene();
  const buffer = createSnapshotBuffer();
  const figures = new Map([[ME, standing(0, 0)]]);
  // Sounds are logged as pairs of id and x, tones as bare gains, so one list tells which was heard
  // and in what order.
  const heard: unknown[] = [];
  const bullets = createBullets({
    ...{ scene, buffer, figures, ownId: () => ME, dayElev: () => 1 },
    sound: {
      ready: (id) => sounds.includes(id),
      play: (id, options) => heard.push([id, options?.x]) as never,
    },
    shotSound: (gain) => void heard.push(gain),
  });
  // Relies on the balls being the scene's first child and the glows its second. Both are looked up
  // once, so they must remain the drawn meshes when room is made for more bullets.
  const [balls, glows] = scene.children as InstancedMesh[];
  const matrix = new Matrix4();
  return {
    ...bullets,
    figures,
    heard,
    balls,
    glows,
    /** The moment when a snapshot of server time `ts` is shown. */
    show(ts: number, ...rows: Partial<BulletRow>[]) {
      const list = rows.map((row, i) => ({ id: i, x: 0, z: 0, vx: 0, vz: 50, ...row }));
      buffer.add({ ts, players: [], bullets: list }, ts);
      bullets.updateBullets(ts + 100);
    },
    place(index = 0) {
      balls.getMatrixAt(index, matrix);
      return new Vector3().setFromMatrixPosition(matrix).toArray();
    },
    streak() {
      glows.getMatrixAt(0, matrix);
      return new Vector3().setFromMatrixScale(matrix).z;
    },
  };
}

const near = (...values: number[]) => values.map((value) => expect.closeTo(value, 3));

test.each([
  ['standing', standing(0, 0), [0.16, 1.3, 1.22]],
  ['crouched', standing(0, 0, 1), [0.16, 0.966, 1.477]],
  ['turned to +x', standing(10, 5, 0, Math.PI / 2), [11.22, 1.3, 4.84]],
])('the muzzle of a figure %s', (_, figure, place) => {
  // Turned to +x, the 1.22 ahead adds to x and the 0.16 aside comes off z: 10 + 1.22 = 11.22 and 5
  // − 0.16 = 4.84.
  expect(muzzleWorld(figure).toArray()).toEqual(near(...place));
});

test('a bullet leaves the muzzle and swings onto its path', () => {
  const { show, place, figures } = street();
  figures.set(OTHER, standing(0, 0));
  show(1000, { z: 0.5, o: OTHER });
  // The row lies 0.72 m behind the muzzle and is pushed forward to it; at age 0 the swing has its
  // full weight of 1.
  expect(place()).toEqual(near(0.16, 1.3, 1.22));
  show(1050, { z: 3, o: OTHER });
  const [x, y, z] = place();
  // After 50 ms the weight is exp(−14 · 0.05) ≈ 0.497, so x is about 0.079 and y about 1.099.
  expect([x, y]).toEqual([expect.closeTo(0.16 * Math.exp(-0.7)), expect.closeTo(0.9 + 0.4 * Math.exp(-0.7))]);
  expect(z).toBe(3);
});

test('a bullet without a figure flies on its path from the start, and is gone with its row', () => {
  const { show, place, balls } = street();
  show(1000, { x: 5, y: 2, vx: 0, vz: 0, o: OTHER });
  expect(place()).toEqual([5, 2, 0]);
  show(1050);
  expect(balls.count).toBe(0);
});

test('a tracer trails a streak as long as it has flown, up to 2.6 m', () => {
  const { show, streak, glows } = street();
  const lengths = [0, 1.5, 4, 9].map((z, i) => {
    show(1000 + i * 50, { z, tr: 1 });
    return streak();
  });
  expect(lengths).toEqual(near(0.01, 1.5, 2.6, 2.6));
  show(1200, { z: 12 });
  expect(glows.count).toBe(0);
});

test('more bullets than there was room for are all drawn', () => {
  const { show, place, balls } = street();
  show(1000, ...Array.from({ length: 200 }, (_, x) => ({ x })));
  expect([balls.count, place(0)[0], place(199)[0]]).toEqual([200, 0, 199]);
});

test('new bullets make one tone, as loud as the nearest; far ones none', () => {
  const { show, heard, figures } = street();
  show(1000, { x: 10 }, { x: -30 });
  show(1050, { x: 10 }, { x: -30 }, { x: 39 });
  // The nearest gives 1 − 10 / 40 = 0.75. In the second frame only the bullet at 39 is new, and
  // its 0.025 is below the threshold of 0.05.
  expect(heard).toEqual([0.75]);
  figures.clear();
  show(1100, { id: 9 });
  expect(heard).toHaveLength(1);
});

test('a sound of its own is heard where the shot is, the own one everywhere', () => {
  const { show, heard, playReload } = street('shot_', 'reload');
  show(1000, { x: 4, o: OTHER }, { x: 5, o: ME, vx: 0, vz: 0 });
  playReload({ t: 'rl', o: OTHER, x: 7, y: 1, z: 0 });
  playReload({ t: 'rl', o: ME, x: 7, y: 1, z: 0 });
  expect(heard).toEqual([
    ['shot_', 4],
    ['shot_', undefined],
    ['reload', 7],
    ['reload', undefined],
  ]);
});
