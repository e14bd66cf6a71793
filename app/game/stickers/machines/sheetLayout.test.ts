import { expect, test } from 'vitest';
import { cutPath } from './cutPath';
import { gridOf, layOutSheet, SHEET_H, SHEET_W } from './sheetLayout';

test('the usual sheet', () => {
  const { cell, places } = layOutSheet({ cols: 2, rows: 3 });
  expect([cell, places.length, places[0], places[5]]).toEqual([166, 6, { x: 35, y: 30 }, { x: 219, y: 398 }]);
});

test.each([
  [1, 2, 1],
  [4, 2, 2],
  [6, 3, 2],
  [9, 4, 3],
  [16, 5, 4],
])('%d stickers without a grid lie in %d × %d, on the paper', (count, cols, rows) => {
  expect(gridOf(count)).toEqual({ cols, rows });
  const { cell, places } = layOutSheet({ cols, rows });
  const last = places.at(-1)!;
  expect([last.x + cell <= SHEET_W, last.y + cell <= SHEET_H]).toEqual([true, true]);
});

test('the blade runs clockwise from the upper left corner', () => {
  expect(cutPath(0, 0, 10, 0.625)).toEqual([
    { x: 0, y: 0 },
    { x: 10, y: 0 },
    { x: 10, y: 10 },
    { x: 5, y: 10 },
  ]);
  expect(cutPath(0, 0, 10, 1).at(-1)).toEqual({ x: 0, y: 0 });
});
