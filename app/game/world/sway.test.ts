/*
 * Drives createSway with mocked nodes and hand-made weather frames, reading the lean from the last
 * tilt call.
 */
import { expect, test, vi } from 'vitest';
import { createSway } from './sway';
import type { ObjectEntry } from './types';
import type { WeatherFrame } from './weather';

const frame = (now: number, weather: object) =>
  ({ now, dt: 0.05, cd: 1, p: { x: 0, z: 0, y: 0 }, weather }) as WeatherFrame;

test('trees near the player lean with the wind, and stand straight again', () => {
  const settings = { wxSway: true };
  const sway = createSway({ settings, heat: () => 1 });
  const plant = (k: string, x: number) => {
    const node = { position: { x, z: 0 }, shown: true, tilt: vi.fn() };
    const entry = { o: { id: 1, k }, node } as unknown as ObjectEntry;
    sway.listener.built!(entry);
    return { entry, node, lean: () => node.tilt.mock.lastCall?.[1] };
  };
  // With cd 1 the reach is 52, so 50 is inside and 53 outside; a crate is no swaying plant.
  const [tree, crate, far] = [plant('tree', 50), plant('crate', 1), plant('tree', 53)];
  sway.update(frame(1000, { wind: 0.1 }));
  const breeze = tree.lean();
  sway.update(frame(1000, { wind: 1 }));
  // Leans are negative, so smaller means further over.
  expect(tree.lean()).toBeLessThan(breeze * 3);
  expect(breeze).toBeLessThan(0);
  expect([crate.lean(), far.lean()]).toEqual([undefined, undefined]);
  settings.wxSway = false;
  sway.update(frame(1050, { wind: 1 }));
  expect(tree.lean()).toBe(0);
  settings.wxSway = true;
  // Switching off also reset the timer, so this update picks the tree again without waiting 500
  // ms.
  sway.update(frame(1100, { wind: 1 }));
  sway.listener.removed!(tree.entry);
  tree.node.tilt.mockClear();
  // Too early for a new choice: only the removal itself can have silenced the tree.
  sway.update(frame(1150, { wind: 1 }));
  expect(tree.node.tilt).not.toHaveBeenCalled();
});
