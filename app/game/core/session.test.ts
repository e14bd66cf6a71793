import { expect, test } from 'vitest';
import type { SimWorld } from '../sim/types';
import { createSession } from './session';

test.each([
  [60, 1 / 60],
  [undefined, 1 / 60],
  [-5, 1],
  [1e308, 1 / 1000],
])('at %s commands a second the step lasts %s s, so that a frame has an end', (cmdRate, seconds) => {
  const sim = { MV: {} } as SimWorld;
  createSession(sim).welcome({ t: 'welcome', id: 1, cmdRate });
  expect(sim.CMD_DT).toBeCloseTo(seconds, 9);
});
