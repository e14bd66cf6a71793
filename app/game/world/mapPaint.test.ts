import { beforeAll, expect, test } from 'vitest';
import { installNodeCanvas } from '../paint/nodeCanvas';
import type { MapEntry } from './mapIndex';
import { createMapPainter } from './mapPaint';
import type { MapStyle } from './mapStyle';
import { createWorldLayer } from './worldLayer';

beforeAll(installNodeCanvas);

const plain = { ext: 5, bld: false, piece: false, roof: false, dash: false };
const styles = new Map<string, MapStyle>([
  ['bar', { ...plain, layer: 2, col: '#ff0000', sh: [{ b: [0, 2, 4, 1] }] }],
  ['tree', { ...plain, layer: 4, col: '#2f7a45', sh: [{ c: [0, 0, 2] }], ext: 2 }],
  ['house', { ...plain, layer: 5, col: '#ffffff', sh: [{ b: [0, 0, 4, 4] }], bld: true, roof: true }],
  ['road', { ...plain, layer: 3, col: '#0000ff', sh: [{ b: [0, 0, 3, 4] }], dash: true }],
  ['tile', { ...plain, layer: 0, col: '#ffffff', sh: [{ b: [0, 0, 4.05, 4.05] }] }],
]);
const { paintObjs } = createMapPainter({ mapStyle: (kind) => styles.get(kind)! });

function object(k: string, more: Partial<MapEntry> = {}): MapEntry {
  return { id: 1, k, x: 0, z: 0, r: 0, s: 1, ln: 1, y: 0, ...more };
}

/** Paints onto 40 × 40 black pixels with the world's origin in their middle. */
function painted(
  entries: MapEntry[],
  { k = 2, big = false, mid = (_: OffscreenCanvasRenderingContext2D) => {} } = {},
) {
  const g = new OffscreenCanvas(40, 40).getContext('2d')!;
  g.fillRect(0, 0, 40, 40);
  paintObjs(g, entries, 20, 20, k, () => mid(g), big);
  return (x: number, y: number) => [...g.getImageData(20 + x, 20 + y, 1, 1).data.slice(0, 3)];
}
const RED = [255, 0, 0];
const BLACK = [0, 0, 0];

test.each<[string, Partial<MapEntry>, [number, number], [number, number]]>([
  ['lies beside its origin', {}, [6, 4], [6, -4]],
  ['a quarter turn brings +z to +x', { r: Math.PI / 2 }, [4, 6], [-4, 6]],
  ['any other turn as well', { r: Math.PI / 4 }, [3, 3], [-3, -3]],
  ['half its length', { ln: 0.5 }, [2, 4], [6, 4]],
])('a box: %s', (_, more, inside, outside) => {
  const pixel = painted([object('bar', more)]);
  expect([pixel(...inside), pixel(...outside)]).toEqual([RED, BLACK]);
});

test('roads lie over the ground, objects over roads, and the relief between them', () => {
  const pixel = painted([object('tree'), object('road'), object('bar')], {
    mid(g) {
      g.fillStyle = '#ffffff';
      g.fillRect(0, 0, 40, 25);
    },
  });
  expect([pixel(1, 1), pixel(-5, -5), pixel(-5, 6), pixel(7, 5)]).toEqual([
    [47, 122, 69],
    [255, 255, 255],
    [0, 0, 255],
    RED,
  ]);
});

test('neighbouring tiles leave no seam, wherever the pixels fall', () => {
  const row = [-8, 0, 8].map((x) => object('tile', { x }));
  const pixel = painted(row, { k: 1.67 });
  for (let x = -15; x < 15; x++) expect(pixel(x, 0)).toEqual([255, 255, 255]);
});

test('what is tiny becomes a square; on the map of the whole world trees stay bigger', () => {
  const width = (big: boolean) => {
    const pixel = painted([object('tree')], { k: 0.2, big });
    return [-3, -2, -1, 0, 1, 2].filter((x) => pixel(x, 0)[1] > 0).length;
  };
  expect([width(false), width(true)]).toEqual([2, 4]);
});

test('a gable roof has a darker half, a ridge and a shadow, except on the map of the whole world', () => {
  const near = painted([object('house')]);
  const far = painted([object('house')], { big: true });
  expect([near(4, -4), near(4, 4), far(4, 4)]).toEqual([
    [255, 255, 255],
    [204, 204, 204],
    [255, 255, 255],
  ]);
});

test('the picture of the whole world follows changes, but not in quick succession', () => {
  const mapObjs = new Map([[1, object('house')]]);
  const index = { mapObjs, revision: 1 };
  let now = 1000;
  const bigLayerCanvas = createWorldLayer({ index, paintObjs, worldHalf: () => 10, clock: () => now });
  const middle = (size: number) =>
    bigLayerCanvas(size)
      .getContext('2d')!
      .getImageData(size / 2, size / 2, 1, 1).data[3];
  expect(middle(40)).toBe(255);
  expect(middle(60)).toBe(0);
  now += 401;
  expect(middle(60)).toBe(255);
  mapObjs.clear();
  index.revision++;
  expect(middle(60)).toBe(255);
  now += 401;
  expect(middle(60)).toBe(0);
});
