import { Group } from 'three';
import { expect, test } from 'vitest';
import { buildMerged } from './merge';
import { readModels } from './readModels';
import { MAX_PARTS, type ModelKind } from './types';

const SOUND = { s: 'box', c: '#aa3344', sx: 0.2, sy: 0.3, sz: 0.1, x: 1 } as const;

test.each<[string, unknown, unknown]>([
  ['a text as size', { ...SOUND, sx: 'wide' }, { s: 'box', c: '#aa3344', sy: 0.3, sz: 0.1, x: 1 }],
  [
    'an endless size',
    { ...SOUND, sx: Number.POSITIVE_INFINITY, y: 1e300 },
    { ...SOUND, sx: undefined, y: 100 },
  ],
  ['an unknown shape', { ...SOUND, s: 'constructor' }, { ...SOUND, s: undefined }],
  [
    'camouflage without colours',
    { ...SOUND, cm: { p: 'blob', c: ['red', null, '#112233'], d: 1e9 } },
    { ...SOUND, cm: { p: 'blob', c: ['#112233'], d: 10 } },
  ],
])('%s harms nothing but the field', (_, part, read) => {
  const model = readModels('item', { cap: { parts: [null, part, 7] } }).get('cap')!;
  expect(model.parts).toEqual([JSON.parse(JSON.stringify(read))]);
  expect(buildMerged(new Group(), model.parts).children).toHaveLength(1);
});

/** Everything that can be saved in a model; a 0 often stands for the usual value. */
const FULL_PART = {
  ...{ n: 'Dose', s: 'cyl', c: 'acc', x: 1, y: 2, z: 3, sx: 0.1, sy: 0.2, sz: 0.3, rx: 10, ry: -20, rz: 400 },
  ...{ bv: 0, bq: 0, tp: 0, sg: 0, th: 0, an: 0, mt: 0, lt: 0, lr: 0, lg: '*', k: 'vest', g: 'rw' },
  cm: { p: 'blob', c: ['#112233', '#445566'], z: 0, d: 0, s: 0 },
};
const HOLD = { x: 0, y: 1, z: 2, pitch: 0, yaw: 1, roll: -1 };
const GRIP = { r: [0, 1, 2], l: null };
const SEAT = { sx: 0, sy: 0.2, sz: 0.5, tilt: 3, thigh: -83, knee: 86 };
const HIDE = { helmet: false, vest: true };
const COLORS = {
  ...{ uniform: '#3a3f4b', pants: '#2C303A', boot: '#15171c', skin: '#d9a77e' },
  ...{ visor: '#0d0f13', glove: '#1b1d22', gear: '#23262d' },
};
const STEP = { b: [0, 1, 2, 0.3], h: 0.4, hl: true, st: 1, fr: true, shoot: 0, npc: 0 };

test.each<[ModelKind, object]>([
  ['weapon', { grip: { r: [0, 1, 2], l: [1, 2, 3] }, muzzle: [0, 0, 1], carry: HOLD }],
  ['tool', { name: 'Roller', grip: GRIP, muzzle: [0, 0, 1], carry: HOLD, aim: HOLD }],
  ['backpack', {}],
  ['armor', { hide: HIDE }],
  ['helmet', { hide: { helmet: false } }],
  ['character', { name: 'Skater', colors: COLORS }],
  ['item', { view: { yaw: 0, pitch: 0, roll: 0, zoom: 0, x: 0, y: 0 } }],
  ['vehicle', { grip: [0, 1, 2], pose: SEAT, grip2: [2, 1, 0], pose2: SEAT }],
  ['prop', { name: 'Treppe', cat: 'Häuser', col: [STEP, { c: [0, 0, 1], h: 2, st: false }] }],
  ['skin', {}],
])('a saved %s is read with all it says', (kind, fields) => {
  const model = { parts: [FULL_PART], ...fields };
  expect(readModels(kind, { it: model }).get('it')).toEqual(model);
});

test('a model has no more parts than it may, and one without a list has none', () => {
  const many = { parts: Array(10_000).fill(SOUND) };
  const models = readModels('prop', { many, none: { parts: 'x' }, broken: null });
  expect(models.get('many')!.parts).toHaveLength(MAX_PARTS);
  expect(models.get('none')).toEqual({ parts: [] });
  expect(models.has('broken')).toBe(false);
});

test('a grip that can not be held is left to the default', () => {
  const gripOf = (kind: ModelKind, grip: unknown) =>
    (readModels(kind, { it: { parts: [], grip } }).get('it') as { grip?: unknown }).grip;
  expect(gripOf('tool', { r: [0, 'a', 1], l: null })).toBeUndefined();
  expect(gripOf('tool', { r: [0, 1, 2], l: [1, 2] })).toEqual({ r: [0, 1, 2], l: null });
  expect(gripOf('vehicle', [0, 1])).toBeUndefined();
});
