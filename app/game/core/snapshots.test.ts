import { expect, test } from 'vitest';
import { createSnapshotBuffer } from './snapshots';

const at = (ts: number, x = 0) => ({ ts, players: [{ id: 1, x, z: 0, aim: 0 }] });

test('the fastest packet sets the clock, slower ones hardly move it', () => {
  const buffer = createSnapshotBuffer();
  buffer.add(at(1000), 5000);
  buffer.add(at(1050), 5250);
  expect(buffer.shownTime(5250)).toBeCloseTo(5250 - (4000 + 200 * 0.02) - 100);
  buffer.add(at(1100), 5090);
  expect(buffer.shownTime(5090)).toBe(1000);
});

test.each([
  ['halfway between two', 1025, 0.5, 0.5],
  ['running on past the newest', 1100, 2, 1],
  ['standing still after 100 ms', 9000, 3, 1],
  ['before the oldest', 900, 0, 0],
])('%s', (_, time, share, turnShare) => {
  const buffer = createSnapshotBuffer();
  buffer.add(at(1000), 0);
  buffer.add(at(1050), 0);
  expect(buffer.pairAt(time)).toMatchObject({ share, turnShare });
});

test('one snapshot is shown as it is', () => {
  const buffer = createSnapshotBuffer();
  buffer.add(at(1000, 7), 0);
  const pair = buffer.pairAt(1050);
  expect(pair?.from).toBe(pair?.to);
});

test('the 31st snapshot pushes the oldest out', () => {
  const buffer = createSnapshotBuffer();
  for (let n = 0; n < 31; n++) buffer.add(at(n * 50), 0);
  expect(buffer.pairAt(-1000)?.from.ts).toBe(50);
});

test('a row whose place is no number counts as missing', () => {
  const buffer = createSnapshotBuffer();
  const rows = [{ x: '12' }, { z: null }, { aim: 'north' }, {}].map((wrong, n) => ({
    ...{ id: n, x: 0, z: 0, aim: 0 },
    ...wrong,
  }));
  buffer.add({ ts: 1000, players: rows as never }, 0);
  expect([...(buffer.newest?.players.keys() ?? [])]).toEqual([3]);
});
