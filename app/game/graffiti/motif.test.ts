import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { encodeStrokeStandalone, MARKER_CAP, type Stroke } from '../paint/StrokeCodec';
import { makeSpriteCache } from '../paint/sprayRender';
import { fromB64, motifEdge, packStrokes, renderStrokes, sizeLabel, toB64, unpackStrokes } from './motif';

function stroke(cap: number, distance: number): Uint8Array {
  const pts = Array.from({ length: 30 }, (_, i) => [8000 + i * 20, 8000, distance]).flat();
  const look: Stroke = {
    cap,
    r: 250,
    g: 20,
    b: 90,
    size: 12,
    flow: 255,
    dense: true,
    n: 30,
    pts,
    tilt: null,
  };
  return encodeStrokeStandalone(look);
}

test('strokes come out of a packed motif as they went in', () => {
  const list = [stroke(1, 20), stroke(MARKER_CAP, 30)];
  const packed = packStrokes(list);
  expect(packed.length).toBe(list[0].length + list[1].length + 4);
  expect(unpackStrokes(fromB64(toB64(packed)))).toEqual(list);
  expect(unpackStrokes(fromB64(''))).toEqual([]);
});

test.each([[[5]], [[0, 0]], [[3, 0, 1, 2]], [[1, 0, 9, 7]]])('%j is no motif', (bytes) => {
  expect(() => unpackStrokes(new Uint8Array(bytes))).toThrow('Corrupt sticker data');
});

const getSprite = makeSpriteCache(createCanvas);

function draw(list: Uint8Array[]): Buffer {
  const context = createCanvas(128, 128).getContext('2d');
  renderStrokes(context, 128, 128, 512, getSprite, list);
  return Buffer.from(context.getImageData(0, 0, 128, 128).data);
}

test('a motif looks the same every time', () => {
  const list = [stroke(1, 40), stroke(2, 90)];
  const picture = draw(list);
  expect(picture.some((value) => value > 0)).toBe(true);
  expect(draw(list).equals(picture)).toBe(true);
});

test('markers of a motif never drip', () => {
  expect(draw([stroke(MARKER_CAP, 10)]).equals(draw([stroke(MARKER_CAP, 255)]))).toBe(true);
});

test.each([
  [0.08, '8 cm'],
  [0.25, '25 cm'],
  [1, 'Old 1 m design'],
])('%d m reads %s', (edge, label) => expect(sizeLabel(edge)).toBe(label));

test.each([undefined, 0, -1, 'x'])('an edge of %s means an old design', (edge) =>
  expect(motifEdge(edge)).toBe(1),
);
