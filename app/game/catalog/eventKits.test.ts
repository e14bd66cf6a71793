import { Group, type Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { EV, evLimb, type Point } from './eventFrame';
import { EVENTS, evCat } from './events';
import { CATALOG_CHRISTMAS } from './eventsChristmas';
import { CATALOG_HALLOWEEN } from './eventsHalloween';

test('the key of every event object names the event of its category', () => {
  for (const entry of [...CATALOG_HALLOWEEN, ...CATALOG_CHRISTMAS]) {
    const code = /^ev_([a-z0-9]+)_/.exec(entry.k)?.[1];
    expect(EVENTS.map((event) => event.code)).toContain(code);
    expect(entry.cat).toBe(evCat(String(code)));
  }
});

test.each<[string, Point, Point]>([
  ['up', [1, 0, 0], [1, 2, 0]],
  ['straight down', [0, 2, 1], [0, 0, 1]],
  ['aslant', [0.3, 1, 0.2], [-1, 1.5, 2]],
])('a limb leading %s is thick where it starts and thin where it ends', (_, a, b) => {
  const g = new Group();
  expect(evLimb(g, EV.dkwood, 0.2, 0.1, a, b)).toBe(b);
  g.updateMatrixWorld(true);
  const limb = g.children[0] as Mesh;
  const { position } = limb.geometry.attributes;
  const start = new Vector3(...a);
  const end = new Vector3(...b);
  for (let i = 0; i < position.count; i++) {
    const corner = new Vector3().fromBufferAttribute(position, i).applyMatrix4(limb.matrixWorld);
    const away = [corner.distanceTo(start), corner.distanceTo(end)];
    const [near, radius] = away[0] < away[1] ? [away[0], 0.2] : [away[1], 0.1];
    // Corners of the rim, and the middle of each end cap.
    expect(Math.min(Math.abs(near - radius), near)).toBeCloseTo(0, 6);
  }
});

test('the igloo has its entrance behind the tunnel, three rings high', () => {
  const g = new Group();
  CATALOG_CHRISTMAS.find((entry) => entry.k === 'ev_weihnachten_iglu')?.build(g);
  const blocks = g.children.filter((piece) => piece.position.y < 2 && piece.rotation.y !== 0);
  const rings = [0.2, 0.6, 1.0, 1.4, 1.8].map((y) =>
    blocks.filter((block) => Math.abs(block.position.y - y) < 0.01),
  );
  expect(rings.map((ring) => ring.length)).toEqual([11, 11, 11, 12, 12]);
  const inDoorway = (ring: typeof blocks) =>
    ring.some(({ position }) => position.z > 1 && Math.abs(position.x) < 0.1);
  expect(rings.map(inDoorway)).toEqual([false, false, false, true, true]);
});
