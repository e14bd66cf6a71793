import { expect, test } from 'vitest';
import { createSnapshotBuffer, readState } from './snapshots';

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

test('a row without a place on the map counts as missing, whatever it tells of', () => {
  const wrong = [
    { x: '12' },
    { z: null },
    { aim: 'north' },
    { x: 1e17 },
    { z: -1e308 },
    { vh: 'bike' },
    { mq: 5 },
  ];
  const rows = [{ vh: null, mq: null }, ...wrong].map((more, id) => ({ id, x: 0, z: 0, aim: 0, ...more }));
  const state = readState({ ts: 1000, players: [null, ...rows], bullets: rows, veh: rows, mv: 'none' });
  expect(state).toEqual({ ts: 1000, players: [rows[0]], bullets: [rows[0]], veh: [rows[0]], mv: [] });
  expect(readState({ players: rows })).toBeUndefined();
});

test('flags as numbers, and fields that are null or left out, tell the same as all of them in full', () => {
  const read = (row: object, ride: object) => {
    const rows = [{ id: 1, x: 2, z: 3, ...row }];
    return readState({
      ts: 1,
      players: [{ ...rows[0], vh: { kind: 'bike', ...ride } }],
      bullets: rows,
      veh: rows,
    });
  };
  const flags = { cr: true, nv: true, sp: true, fl: true, ti: false, npc: false, fr: false };
  const terse = read({ cr: 1, nv: 1, sp: 1, fl: 1, ti: 0, aim: null, y: null, yaw: null }, { v: null });
  expect(terse?.players).toEqual(read({ ...flags, aim: 0 }, { v: 0, yaw: 0 })?.players);
  expect(terse?.veh?.[0].yaw).toBe(0);
  expect(terse?.bullets?.[0].y).toBeUndefined();
});

test('no snapshot brings in a crowd that would stop the game', () => {
  const players = Array.from({ length: 10_000 }, (_, id) => ({ id, x: 0, z: 0, aim: 0 }));
  expect(readState({ ts: 1000, players })?.players).toHaveLength(1000);
});
