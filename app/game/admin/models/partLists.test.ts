/*
 * Checks the calculations behind the model editor on plain part records, without a page or a desk:
 * choosing, adding and deleting, turning groups, converting between kinds of model, bodies to bump
 * into, decals and paint. `cube` supplies the usual part, and the expected numbers are written
 * out, so a changed constant in the tested modules shows up here.
 */
import { expect, test } from 'vitest';
import type { Part } from '../../models/types';
import { blobPart, isDecalPart, stampParts } from './decals';
import { movedGroup, NO_MOVE } from './groupOps';
import { markedParts, paintMoves } from './paintMoves';
import { appended, copyOf, mirrored, wheelParts, withoutChosen } from './partOps';
import { bodyAround, insertedBodies } from './propBodies';
import { NOTHING, only, type PickStyle, picked, several } from './selection';
import { convertParts } from './worn';

/**
 * Given fields come last and so replace the usual ones.
 */
const cube = (fields: Part = {}): Part => ({ s: 'box', sx: 0.2, sy: 0.2, sz: 0.2, ...fields });

// Each row: name, choice before, place clicked, style, then the expected parts and active part.
test.each<[string, typeof NOTHING, number, PickStyle, number[], number]>([
  ['the last one stays', only(2), 2, 'toggle', [2], 2],
  ['one of two goes', several([1, 4], 4), 4, 'toggle', [1], 1],
  ['a range without a beginning', NOTHING, 3, 'range', [3], 3],
  ['a range backwards', only(4), 2, 'range', [2, 3, 4], 2],
  [
    'a range measures from the same part again',
    { active: 2, parts: [2, 3, 4], anchor: 4 },
    5,
    'range',
    [4, 5],
    5,
  ],
])('choosing parts: %s', (_, before, index, style, parts, active) => {
  // `toMatchObject` compares only the named fields, so the anchor is not checked here.
  expect(picked(before, index, style)).toMatchObject({ parts, active });
});

test('parts are added up to the limit, and what follows a deleted one is chosen', () => {
  // One below the limit: a single part still fits at place 599, while two are refused together
  // rather than added in part.
  const parts = Array.from({ length: 599 }, () => cube());
  expect(appended(parts, [cube()])?.selection.parts).toEqual([599]);
  expect(appended(parts, [cube(), cube()])).toBeUndefined();
  // Parts 0 and 2 are left, and the former part 2 has moved up to place 1, the first gap.
  expect(withoutChosen(parts.slice(0, 4), [1, 3]).selection.active).toBe(1);
  // Behind the last part nothing moves up, so the choice falls back to place 2.
  expect(withoutChosen(parts.slice(0, 4), [3]).selection.active).toBe(2);
  // An empty list gives `only(-1)`, which must equal `NOTHING`.
  expect(withoutChosen([cube()], [0]).selection).toEqual(NOTHING);
  expect(copyOf({ s: 'cyl', x: 1 })).toMatchObject({ n: 'Zylinder Kopie', x: 1.03 });
  // Reflection in x = 0 turns round `x`, `ry` and `rz`, but leaves `rx`.
  expect(mirrored(cube({ n: 'Arm', x: 1, rx: 10, ry: 20, rz: 30 }))).toMatchObject({
    ...{ n: 'Arm gespiegelt', x: -1, rx: 10, ry: -20, rz: -30 },
  });
  // Diameter 0 falls back to 60 cm, so the axle lies at 0.3 m. Two lines stand at 0 · 180 / 2 = 0°
  // and 1 · 180 / 2 = 90°.
  const wheel = wheelParts({ diameter: 0, width: 12, spokes: 2, group: 'rw' });
  expect(wheel.map(({ n, y, rx, g }) => [n, y, rx, g])).toEqual([
    ['Reifen', 0.3, 0, 'rw'],
    ['Nabe', 0.3, 0, 'rw'],
    ['Speiche 1', 0.3, 0, 'rw'],
    ['Speiche 2', 0.3, 90, 'rw'],
  ]);
});

test('a group turns as one body, about the axes of the model', () => {
  const pair = [cube({ x: 1, rx: 90 }), cube({ x: -1 })];
  const [first] = movedGroup(pair, { ...NO_MOVE, ry: 90 });
  // The lying part lies across afterwards: 90° about Y after 90° about X.
  expect(first).toMatchObject({ x: 0, z: -1, rx: 90, ry: 90, rz: 0 });
  // Places fall together at scale 0, but a size ends at 0.0005 instead of 0, and the turn is kept.
  const [small] = movedGroup(pair, { ...NO_MOVE, scale: 0 });
  expect(small).toMatchObject({ x: 0, sx: 0.0005, rx: 90 });
  // A part that names no size has the usual one.
  expect(movedGroup([{}], { ...NO_MOVE, dx: 1 })).toMatchObject([{ x: 1, sx: 0.1 }]);
});

test('a picture becomes something worn, and again the same picture', () => {
  const icon = cube({ x: 0.1, y: 0, z: 0.05, rx: 20, ry: 0, rz: 0 });
  const [pack] = convertParts([icon], 'item', 'backpack');
  expect(pack).toMatchObject({ x: -0.1, y: 1.04, z: -0.31, sx: 0.2, ry: 180 });
  // The way back must restore every number exactly and drop the `k` given meanwhile.
  expect(convertParts([{ ...pack, k: 'vest' }], 'backpack', 'item')).toEqual([icon]);
  const patch = cube({ y: 0.1, sx: 0.1, c: 'acc' });
  expect(convertParts([patch], 'item', 'armor', '#ff0000')[0]).toMatchObject({
    y: 1.2,
    sx: 0.12,
    c: '#ff0000',
  });
  // The wheel group is dropped when a vehicle's part becomes an item.
  expect(convertParts([cube({ g: 'rw' })], 'vehicle', 'item')).toEqual([cube()]);
});

test('what players bump into follows from the parts, or comes with a built-in object', () => {
  // Turned by 90°, length 4 lies along X: half sizes 2 and 1, and the top at half of `sy`.
  expect(bodyAround([cube({ sx: 2, sy: 1, sz: 4, ry: 90 })])).toEqual({ b: [0, 0, 2, 1], h: 0.5 });
  // A part wholly below the ground still gives a height of 0.05.
  expect(bodyAround([cube({ y: -3 })])?.h).toBe(0.05);
  const bodies = [{ b: [1, 0, 1, 2], h: 2, st: true }, { h: 1 }, { c: [0, 1, 0.5], h: 1, shoot: 0 }];
  // Scale 2 and shift 10 turn x = 1 into 12; the body with neither `b` nor `c` is left out.
  expect(insertedBodies(bodies, 0, 2, 10, 0)).toEqual([
    { b: [12, 0, 2, 4], h: 4, st: true },
    { c: [10, 2, 1], h: 2, shoot: 0 },
  ]);
  expect(insertedBodies(bodies, 23, 1, 0, 0)).toHaveLength(1);
});

test('decals lie on the face they were put on', () => {
  const back = {
    point: [0, 0, -1] as [number, number, number],
    normal: [0, 0, -1] as [number, number, number],
  };
  const [dot] = stampParts(back, 'circle', 0.04, '#ff0000', 0);
  expect(dot).toMatchObject({ z: -1.0029, sz: 0.005, sx: 0.04 });
  // 180° and -180° are the same turn, so the sign does not matter.
  expect(Math.abs(dot.ry!)).toBe(180);
  expect(isDecalPart(dot)).toBe(true);
  expect(stampParts(back, 'cross', 0.04, '#ff0000', 0)).toHaveLength(2);
  const brush = { form: 'round' as const, size: 0.1, vary: 0, colors: ['#00ff00'] };
  // Layers begin anew after the thirty-ninth.
  expect(blobPart(back, brush, 39)).toEqual(blobPart(back, brush, 0));
  expect(blobPart(back, brush, 1).sz).toBeGreaterThan(blobPart(back, brush, 0).sz!);
});

test.each<[string, boolean, (parts: Part[]) => Part[]]>([
  ['another colour, place and size', false, ([a, b, c]) => [{ ...a, c: '#ff0000', x: 5, sx: 3 }, b, c]],
  ['a new part at the end', false, (parts) => [...parts, cube()]],
  ['the first part deleted', true, ([, b, c]) => [b, c]],
  ['a rounded part', true, ([a, b, c]) => [a, { ...b, bv: 0.5 }, c]],
  ['another shape', true, ([a, b, c]) => [{ ...a, s: 'wedge' }, b, c]],
])('players’ paint on placed objects: %s', (_, moves, change) => {
  // The change works on the marked parts, and the result is compared with the saved ones.
  const saved = [cube(), cube({ x: 1 }), cube({ x: 2 })];
  expect(paintMoves(saved, change(markedParts(saved)))).toBe(moves);
});
