import { expect, test, vi } from 'vitest';
import { hasRoom, hold, keepInBudget, paintMemory, tidyPaintMemory } from './paintMemory';

test.each([16, 150, 900])('while others wait, a canvas in use stays; frames of %i ms', (frameMs) => {
  hold(2 * paintMemory.canvasBytes, 100);
  let now = 1e5 * frameMs;
  const pack = vi.fn();
  const picture = {
    ...{ canvasBytes: 1, textureBytes: 0, packing: false, canPack: true, shownAt: now, changedAt: now },
    ...{ isShown: () => true, freeTexture() {}, pack },
  };
  keepInBudget(picture);
  const pass = (isUsed: boolean) => {
    for (let frame = 0; frame < 20; frame++, now += frameMs) {
      tidyPaintMemory(now);
      if (isUsed) picture.changedAt = now;
      hasRoom();
    }
  };
  pass(true);
  expect(pack).not.toHaveBeenCalled();
  pass(false);
  expect(pack).toHaveBeenCalled();
});
