import { createHash } from 'node:crypto';
import type { BufferGeometry } from 'three';
import { expect, test } from 'vitest';
import { roundedBox, unitShape } from './shapes';
import type { Part } from './types';

function triangles(geometry: BufferGeometry): number[][][] {
  const { position } = geometry.attributes;
  const count = geometry.index?.count ?? position.count;
  const corners = Array.from({ length: count }, (_, i) => {
    const at = geometry.index?.getX(i) ?? i;
    return [position.getX(at), position.getY(at), position.getZ(at)].map(
      (value) => Math.round(value * 1e4) / 1e4 + 0,
    );
  });
  return Array.from({ length: count / 3 }, (_, i) => corners.slice(i * 3, i * 3 + 3));
}

/** Six times the volume: negative or too small when triangles face inward. */
function volume(tris: number[][][]): number {
  return tris.reduce(
    (sum, [a, b, c]) =>
      sum +
      a[0] * (b[1] * c[2] - b[2] * c[1]) +
      a[1] * (b[2] * c[0] - b[0] * c[2]) +
      a[2] * (b[0] * c[1] - b[1] * c[0]),
    0,
  );
}

/** Edges that no neighbour runs along the other way. */
function openEdges(tris: number[][][]): number {
  const edges = new Map<string, number>();
  for (const tri of tris) {
    tri.forEach((from, i) => {
      const to = tri[(i + 1) % 3];
      if (`${from}` === `${to}`) return;
      const [key, way] = `${from}` < `${to}` ? [`${from}|${to}`, 1] : [`${to}|${from}`, -1];
      edges.set(key, (edges.get(key) ?? 0) + way);
    });
  }
  return [...edges.values()].filter(Boolean).length;
}

/** With the volume of the smooth solid, which the faceted one nearly fills. */
const SOLIDS: [string, BufferGeometry, count: number, volume: number, groups: number][] = [
  ['box', unitShape({}), 12, 1, 6],
  ['cylinder', unitShape({ s: 'cyl' }), 40, 0.7854, 3],
  ['cone', unitShape({ s: 'cyl', tp: 0 }), 20, 0.2618, 2],
  ['ball', unitShape({ s: 'sph' }), 80, 0.5236, 0],
  ['dome', unitShape({ s: 'dome' }), 60, 0.5236, 0],
  ['wedge', unitShape({ s: 'wedge' }), 8, 0.5, 0],
  ['tube', unitShape({ s: 'tube' }), 96, 0.4006, 0],
  ['half tube', unitShape({ s: 'tube', an: 180 }), 100, 0.2003, 0],
  ['ring', unitShape({ s: 'torus' }), 192, 0.3948, 0],
  ['part of a ring', unitShape({ s: 'torus', an: 120, sg: 5 }), 92, 0.1316, 0],
  ['rounded box', roundedBox(2, 1, 0.5, 1, 2), 300, 0.8331, 0],
  ['chamfered box', roundedBox(1, 1, 1, 0.3, 1), 108, 0.9467, 0],
];

test.each(SOLIDS)('%s is closed, faces outward and keeps its faces', (_, geometry, count, size, groups) => {
  const tris = triangles(geometry);
  expect(tris).toHaveLength(count);
  expect(openEdges(tris)).toBe(0);
  const filled = volume(tris) / 6 / size;
  expect(filled).toBeGreaterThan(0.8);
  expect(filled).toBeLessThan(1.0001);
  expect(geometry.groups).toHaveLength(groups);
});

// Paint on placed props is stored by face number: a changed line here moves it to other faces.
test.each([
  ['dome', 'dc9270835b'],
  ['wedge', '3dcae4d630'],
  ['tube', '2033e5febb'],
  ['torus', '532a8544df'],
] as const)('the triangles of the %s stay as players have painted on them', (s, digest) => {
  const text = JSON.stringify(triangles(unitShape({ s, an: 200 } satisfies Part)));
  expect(createHash('sha1').update(text).digest('hex').slice(0, 10)).toBe(digest);
});

test('a cylinder of four corners stands on a corner, its thin end in front', () => {
  const corners = triangles(unitShape({ s: 'cyl', sg: 4, tp: 0.5 })).flat();
  const at = (z: number) =>
    Math.min(...corners.filter((corner) => corner[2] === z).map((corner) => corner[1]));
  expect([at(-0.5), at(0.5)]).toEqual([-0.5, -0.25]);
  expect(corners.some(([x, y]) => x === 0 && y === -0.5)).toBe(true);
});
