/*
 * Drives the creature client from outside: snapshots go in as raw rows, and the checks read
 * positions, sounds, sprites and the scene. Each test builds its own world with wild, feeds it
 * through at and moves time on with show. Since arrivals, sounds and departures depend on earlier
 * snapshots, the order of calls within a test matters.
 */
import { type BatchedMesh, type Object3D, Scene, type Sprite } from 'three';
import { expect, test } from 'vitest';
import { createNpcClient } from './client';
import { ANIM, EV } from './rows';

interface Row {
  id?: number;
  key?: string;
  x?: number;
  yaw?: number;
  anim?: number;
  hp?: number;
  flags?: number;
  ev?: number;
  seq?: number;
}

/**
 * The array order is the wire format the client reads; the fourth value, z, stays 0 in every row
 * made here.
 */
const rowOf = ({
  id = 1,
  key = 'wolf',
  x = 0,
  yaw = 0,
  anim = 0,
  hp = 100,
  flags = 0,
  ev = 0,
  seq = 0,
}: Row) => [id, key, x, 0, yaw, anim, hp, flags, ev, seq];

/**
 * Spreads the client's methods into the result, and the tests call them detached, so they must
 * work without "this".
 */
function wild(ground = (_x: number, _z: number) => 0) {
  const scene = new Scene();
  const heard: string[] = [];
  const play = (id: string, at?: { x?: number; y?: number }) => {
    heard.push(`${id} ${at?.x} ${at?.y}`);
    return undefined as never;
  };
  const client = createNpcClient({ scene, ground, sound: { play } });
  return {
    ...client,
    scene,
    heard,
    at: (ts: number, ...rows: Row[]) => client.onSnapshot(ts, rows.map(rowOf)),
    /** Shows a moment of server time; answers the creatures that the minimap gets. */
    show(time: number, dt = 0.05) {
      // The client draws 50 ms behind the time it is given, so adding 50 makes it show exactly the
      // moment asked for.
      client.update(time + 50, dt);
      const seen: { x: number; anim: number; spd: number; yaw: number }[] = [];
      client.eachCreature(({ x, anim, spd, rig }) => {
        seen.push({ x, anim, spd, yaw: rig.root.rotation.y });
      });
      return seen;
    },
    // Keeps the order of the scene's children, on which the life bar test relies to tell edge from
    // fill.
    bars: () => scene.children.filter((one) => (one as Sprite).isSprite && one.visible) as Sprite[],
  };
}

// The first sight of a creature only sets its seq, so the howl at 0 is silent. After that a new
// seq is needed: the wolf's repeated 8 adds nothing. The bear has no howl, and event 77 is
// unknown. The height 2.6 is the ground at 2 plus 0.6.
test('only what happens while a creature is in view is heard, once, and only if its kind can', () => {
  const { at, heard } = wild(() => 2);
  at(0, { seq: 7, ev: EV.HOWL }, { id: 2, key: 'bear', seq: 1 });
  expect(heard).toEqual([]);
  at(50, { x: 3, seq: 8, ev: EV.HOWL }, { id: 2, key: 'bear', seq: 2, ev: EV.HOWL });
  at(100, { seq: 8, ev: EV.HOWL }, { id: 2, key: 'bear', seq: 3, ev: EV.BITE });
  at(150, { seq: 9, ev: 77 });
  expect(heard).toEqual(['wolf_howl 3 2.6', 'bear_swipe 0 2.6']);
});

test('a creature is shown between its samples, and never beyond them', () => {
  const { at, show } = wild();
  at(1000, { yaw: 3 });
  at(1100, { x: 1, yaw: -3, anim: ANIM.WALK });
  expect(show(900)).toMatchObject([{ x: 0 }]);
  expect(show(1025)).toMatchObject([{ x: 0.25, anim: ANIM.IDLE }]);
  // From yaw 3 to -3 the short way leads through pi; a plain average would give 0 and face the
  // wolf backward.
  const [halfway] = show(1050);
  expect(halfway).toMatchObject({ x: 0.5, anim: ANIM.WALK, yaw: expect.closeTo(Math.PI) });
  expect(show(5000)).toMatchObject([{ x: 1 }]);
});

test('6 m between two samples are a jump, which is no sprint', () => {
  const { at, show } = wild();
  at(1000, {});
  at(1100, { x: 0.4 });
  show(1000);
  // 0.4 m in 0.1 s makes 4 m/s; the earlier show supplies the place to measure from.
  const [{ spd }] = show(1100, 0.1);
  expect(spd).toBeCloseTo(4);
  at(1200, { x: 6.4 });
  // Just 1 ms into the interval the wolf is already at the far end, and its speed is still the old
  // one.
  expect(show(1101, 0.1)).toMatchObject([{ x: 6.4, spd }]);
});

test('who is missing from the snapshots for more than 400 ms has left', () => {
  const { at, count, show, clear, onSnapshot } = wild();
  at(0, {}, { id: 2 });
  // Creature 1 was last seen at 0: a gap of 400 still counts as present, 401 does not.
  at(400, { id: 2 });
  expect(count()).toBe(2);
  at(401, { id: 2 });
  expect(count()).toBe(1);
  // A snapshot without a creature list removes nobody, even long after the last one.
  onSnapshot(9000, undefined);
  expect(show(9000)).toHaveLength(1);
  clear();
  expect(count()).toBe(0);
});

test.each<[string, unknown]>([
  ['an unknown species', rowOf({ key: 'constructor' })],
  ['a place that is none', [1, 'wolf', null, 0, 0, 0, 100, 0, 0, 0]],
  ['a short row', [1, 'wolf', 0, 0]],
  ['no row', 'wolf'],
])('%s is dropped alone', (_, bad) => {
  const { onSnapshot, count, show } = wild();
  onSnapshot(0, [bad, rowOf({ id: 5 })]);
  expect(show(0)).toHaveLength(1);
  expect(count()).toBe(1);
});

test('a life bar hangs over who was hit, its left end in place, and not over the dead', () => {
  const { at, show, bars } = wild(() => 2);
  at(0, { hp: 25, flags: 1 }, { id: 2, hp: 50 }, { id: 3, flags: 1, anim: ANIM.DEAD });
  expect(show(0)).toHaveLength(2);
  const [edge, fill] = bars();
  expect(bars()).toHaveLength(2);
  expect([edge.position.y, edge.scale.x]).toEqual([3.25, expect.closeTo(0.84)]);
  // A quarter of the life fills 0.2 of a full 0.8. Scale times centre is the distance from the
  // sprite's position to its left end, which must stay 0.4 at any fill.
  expect([fill.scale.x, fill.scale.x * fill.center.x]).toEqual([0.2, expect.closeTo(0.4)]);
  at(50, { hp: 25 });
  show(50);
  expect(bars()).toEqual([]);
});

test('a living wolf follows the slope, a dead one lies on its right side', () => {
  const { at, eachCreature, show } = wild((_, z) => z / 2);
  // Repeats one moment for 100 steps of 0.05 s, so that the pose has time to ease into its final
  // state.
  const settle = () => Array.from({ length: 100 }, () => show(50));
  at(0, {});
  settle();
  let pose: Object3D | undefined;
  // The pose is kept from here because eachCreature no longer reports the wolf once it is dead.
  eachCreature(({ rig }) => {
    pose = rig.pose;
  });
  expect(pose?.rotation.x).toBeCloseTo(-Math.atan(0.5));
  at(50, { anim: ANIM.DEAD });
  expect(settle().at(-1)).toEqual([]);
  expect(pose?.rotation.toArray()).toEqual([expect.closeTo(0), 0, expect.closeTo(Math.PI / 2), 'XYZ']);
  expect(pose?.position.toArray()).toEqual([expect.closeTo(0.62), expect.closeTo(0.17), 0]);
});

test('whoever leaves gives his body to the next one: nothing piles up', () => {
  const { at, scene, prewarm } = wild();
  const crowd = scene.children.find((one) => (one as BatchedMesh).isBatchedMesh) as BatchedMesh;
  prewarm();
  const before = [scene.children.length, crowd.instanceCount];
  // Turns lie 1000 ms apart, beyond the 400 ms limit, so each group of five new ids replaces the
  // last. Five is also the number made ahead per coat, enough even if all share one.
  for (let turn = 0; turn < 40; turn++) {
    at(
      turn * 1000,
      ...Array.from({ length: 5 }, (_, i) => ({ id: turn * 5 + i, key: turn % 2 ? 'wolf' : 'bear' })),
    );
  }
  // An empty snapshot sends the last group away, so that the counts compare with an empty stage.
  at(1e6);
  expect([scene.children.length, crowd.instanceCount]).toEqual(before);
});
