import { expect, test } from 'vitest';
import {
  ByteReader,
  ByteWriter,
  capWire,
  decodeStroke,
  decodeStrokeStandalone,
  decodeStrokes,
  encodeStrokeStandalone,
  isEraseBytes,
  markErase,
  quantize,
  type Stroke,
  StrokeLog,
  strokeSeed,
  validateStroke,
} from './StrokeCodec';
import { sampleStrokes } from './sampleWall';

const SPRAYED: Stroke = {
  ...{ cap: 5, r: 220, g: 38, b: 38, size: 6, flow: 128, dense: true, n: 2, erase: false },
  pts: [8192, 4096, 30, 8200, 4090, 31],
  tilt: [127, 127, 130, 120],
};
const SPRAYED_BYTES = 'c5dc2626068002002000101e7f7f100b02060d';
const MARKED: Stroke = {
  ...{ cap: 250, r: 0, g: 0, b: 0, size: 2, flow: 255, dense: true, n: 1, erase: false },
  pts: [0, 16383, 10],
  tilt: null,
};
const MARKED_BYTES = '86f200000002ff010000ff3f0a';

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
const bytes = (text: string) => new Uint8Array(Buffer.from(text, 'hex'));
const plain = (stroke: Stroke) => ({
  ...stroke,
  pts: Array.from(stroke.pts),
  tilt: stroke.tilt && Array.from(stroke.tilt),
});

test.each([
  ['a spray stroke with directions', SPRAYED, SPRAYED_BYTES],
  ['a marker stroke, whose cap takes another byte', MARKED, MARKED_BYTES],
])('%s has these bytes and comes back from them', (_, stroke, expected) => {
  expect(hex(encodeStrokeStandalone(stroke))).toBe(expected);
  expect(plain(decodeStrokeStandalone(bytes(expected)))).toEqual(stroke);
});

test('in a log a stroke leaves out what it shares with the one before', () => {
  const log = new StrokeLog();
  log.append(SPRAYED);
  log.append({ ...SPRAYED, cap: 0, n: 1, pts: [100, 200, 40], tilt: null });
  expect(hex(log.bytes())).toBe(`01${SPRAYED_BYTES}b8016400c80028`);
  expect(log.byteLength).toBe(27);
});

test('a log of all tools, longer than its first buffer, comes back stroke by stroke', () => {
  const strokes = sampleStrokes(200);
  const log = new StrokeLog();
  for (const stroke of strokes) log.append(stroke);
  expect(log.count).toBe(200);
  expect(decodeStrokes(log.bytes())).toEqual(strokes);
});

test('the largest steps between points survive', () => {
  const pts = [0, 16383, 255, 16383, 0, 0, 0, 16383, 255];
  const stroke = { ...MARKED, n: 3, pts };
  expect(plain(decodeStrokeStandalone(encodeStrokeStandalone(stroke)))).toEqual(stroke);
});

test('an erase stroke is a tagged standalone stroke', () => {
  const tagged = markErase(bytes(MARKED_BYTES));
  expect(hex(tagged)).toBe(`38${MARKED_BYTES}`);
  expect(plain(decodeStrokeStandalone(tagged))).toEqual({ ...MARKED, erase: true });
  expect(isEraseBytes(bytes('38'))).toBe(false);
});

test.each([
  ['nothing', '', 'StrokeCodec: unerwartetes Ende'],
  ['the erase tag alone', '38', 'StrokeCodec: Farbreferenz ohne Vorgänger'],
  ['a stroke cut short', SPRAYED_BYTES.slice(0, -2), 'StrokeCodec: unerwartetes Ende'],
  ['a byte too many', `${SPRAYED_BYTES}00`, 'StrokeCodec: überzählige Bytes'],
  ['a cap index above 255', '86f80000000100010000000000', 'StrokeCodec: ungültiger Cap-Index'],
  ['the colour of no stroke', '0801ff01000000000a', 'StrokeCodec: Farbreferenz ohne Vorgänger'],
  ['the size of no stroke', '10000000ff01000000000a', 'StrokeCodec: Größenreferenz ohne Vorgänger'],
  ['the flow of no stroke', '200000000201000000000a', 'StrokeCodec: Flowreferenz ohne Vorgänger'],
  ['256 points', '0000000002ff8002', 'StrokeCodec: zu viele Punkte'],
  ['a number of six bytes', '0000000002ff808080808000', 'StrokeCodec: ungültige Zahl'],
  ['a count that would wrap to 0', '0000000002ff8080808010', 'StrokeCodec: ungültige Zahl'],
])('decoding %s fails', (_, text, message) => {
  expect(() => decodeStrokeStandalone(bytes(text))).toThrow(message);
});

test('a log of another version is refused, an empty one is empty', () => {
  expect(() => decodeStrokes(bytes('02'))).toThrow('StrokeCodec: unbekannte Version 2');
  expect(decodeStrokes(bytes('01'))).toEqual([]);
});

test.each([0, 1, -1, 63, -64, 64, 16383, -16383, 2147483647, -2147483648])('%i as a step', (value) => {
  const writer = new ByteWriter(1);
  writer.zigzag(value);
  expect(new ByteReader(writer.bytes()).zigzag()).toBe(value);
});

test.each<[string, Partial<Stroke>, boolean]>([
  ['a good stroke', {}, true],
  ['no points', { n: 0 }, false],
  ['too many points', { n: 256 }, false],
  ['more points than data', { n: 3 }, false],
  ['the cap that announces another', { cap: 6 }, false],
  ['half a cap', { cap: 1.5 }, false],
  ['no size', { size: 0 }, false],
  ['a place beyond the edge', { n: 1, pts: [16384, 0, 0] }, false],
  ['a place before the edge', { n: 1, pts: [0, -1, 0] }, false],
  ['a distance that is not a byte', { n: 1, pts: [0, 0, 256] }, false],
  ['no directions', { tilt: null }, true],
  ['too few directions', { tilt: [127, 127] }, false],
  ['a ray along the wall', { tilt: [0, 127, 127, 254] }, true],
  ['a ray a little longer than 1, as stored', { tilt: [254, 149, 127, 127] }, true],
  ['a ray that is too long', { tilt: [0, 0, 127, 127] }, false],
])('validation: %s', (_, change, valid) => {
  expect(validateStroke({ ...SPRAYED, ...change })).toBe(valid);
});

test('a stroke without points decodes but is not valid', () => {
  const stroke = decodeStroke(new ByteReader(bytes('0000000002ff00')));
  expect(stroke.n).toBe(0);
  expect(validateStroke(stroke)).toBe(false);
});

test('steps, cap indices and seeds', () => {
  expect([0.5, -0.1, 1.2, 1].map(quantize)).toEqual([8192, 0, 16383, 16383]);
  expect([0, 4, 5, 63].map(capWire)).toEqual([0, 4, 8, 66]);
  expect(strokeSeed(SPRAYED)).toBe(1578297407);
  expect(strokeSeed({ ...SPRAYED, cap: 1, flow: 3, n: 1 })).toBe(1578297407);
});
