import { expect, test } from 'vitest';
import {
  decodePaintBatch,
  decodeStrokeMsg,
  decodeSurfaceImage,
  encodePaintBatch,
  encodeStrokeMsg,
  encodeSurfaceImage,
  splitSurfaceId,
  surfaceIdOf,
} from './paintProtocol';

const bytes = (...values: number[]) => new Uint8Array(values);

test('a surface id names an object and a face', () => {
  expect(surfaceIdOf(2097150, 2047)).toBe(4294965247);
  expect(splitSurfaceId(4294965247)).toEqual({ oid: 2097150, mi: 2047 });
  expect(splitSurfaceId(2048)).toEqual({ oid: 1, mi: 0 });
});

test('a stroke frame is kind, surface and stroke', () => {
  const frame = encodeStrokeMsg(2049, bytes(7, 8, 9));
  expect([...frame]).toEqual([3, 1, 8, 0, 0, 7, 8, 9]);
  expect(decodeStrokeMsg(frame)).toEqual({ surfaceId: 2049, strokeBytes: bytes(7, 8, 9) });
  expect(decodeStrokeMsg(frame.subarray(0, 5))).toBeNull();
});

test('frames are read within their part of a larger buffer', () => {
  const frame = encodePaintBatch(4294965247, [bytes(1), bytes(2, 3)]);
  const buffer = new Uint8Array(frame.length + 20).fill(255);
  buffer.set(frame, 10);
  const view = new DataView(buffer.buffer, 10, frame.length);
  expect(decodePaintBatch(view)).toEqual({ surfaceId: 4294965247, strokes: [bytes(1), bytes(2, 3)] });
  expect(decodePaintBatch(frame.buffer as ArrayBuffer)?.strokes).toHaveLength(2);
});

test.each([
  ['no strokes', [4, 1, 0, 0, 0, 0, 0], 0],
  ['one stroke', [4, 1, 0, 0, 0, 1, 0, 1, 0, 9], 1],
  ['a stroke that is missing', [4, 1, 0, 0, 0, 1, 0], null],
  ['an empty stroke', [4, 1, 0, 0, 0, 1, 0, 0, 0], null],
  ['a stroke cut short', [4, 1, 0, 0, 0, 1, 0, 2, 0, 9], null],
  ['a byte too many', [4, 1, 0, 0, 0, 1, 0, 1, 0, 9, 9], null],
  ['another kind', [3, 1, 0, 0, 0, 0, 0], null],
])('a batch with %s', (_, frame, strokes) => {
  expect(decodePaintBatch(bytes(...frame))?.strokes.length ?? null).toBe(strokes);
});

test('a surface image carries its version; unknown formats and empty pictures are ignored', () => {
  const frame = encodeSurfaceImage(2049, 3_000_000_000, bytes(0x89, 1));
  expect(decodeSurfaceImage(frame)).toEqual({
    surfaceId: 2049,
    version: 3_000_000_000,
    picture: bytes(0x89, 1),
  });
  expect(decodeSurfaceImage(frame.subarray(0, 10))).toBeNull();
  frame[9] = 2;
  expect(decodeSurfaceImage(frame)).toBeNull();
});
