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
