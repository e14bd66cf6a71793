import { expect, test } from 'vitest';
import { viewOf } from './iconRenderer';
import { gearView, viewFor } from './itemViews';

test('views are copies, stored ones are completed and kept in range', () => {
  viewFor('marker').yaw = 1;
  expect(viewFor('marker')).toEqual(viewFor('cap'));
  expect(viewFor('')).toEqual({ yaw: -35, pitch: 20, roll: 0, zoom: 1, x: 0, y: 0 });
  expect(gearView({ slot: 'backpack' }).yaw).toBe(155);
  expect(viewOf({ yaw: 5 })).toEqual({ yaw: 5, pitch: 20, roll: 0, zoom: 1, x: 0, y: 0 });
  expect([9, 0.05, 0, Number.NaN].map((zoom) => viewOf({ zoom }).zoom)).toEqual([4, 0.2, 1, 1]);
});
