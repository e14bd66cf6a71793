import { Group, type OrthographicCamera, Scene } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import type { Painted } from './encoder';
import { createIconRenderer, type Stage } from './iconRenderer';
import type { IconSpec } from './types';

const spec: IconSpec = { parts: [{ c: 'acc' }], acc: '#ff0000' };

/** A renderer without graphics: remembers what was drawn, can lose its context. */
function setup() {
  const state = {
    lost: false,
    stages: 0,
    painted: [] as Painted[],
    camera: undefined as OrthographicCamera | undefined,
  };
  const renderer = createIconRenderer({
    stage() {
      state.stages++;
      // A new stage brings a working context, which lets a test lose one and watch the renderer
      // recover.
      state.lost = false;
      const canvas = { width: 0, height: 0 };
      return {
        scene: new Scene(),
        holder: new Group(),
        camera: { position: { set() {} }, updateProjectionMatrix() {} },
        renderer: {
          domElement: canvas,
          getContext: () => ({ isContextLost: () => state.lost }),
          setViewport() {},
          setScissor() {},
          dispose() {},
          render: (_: Scene, camera: OrthographicCamera) => {
            state.camera = camera;
          },
        },
      } as unknown as Stage;
    },
    // push returns the new length, so the first picture is 'picture 1'.
    encode: async (painted) => `picture ${state.painted.push(painted)}`,
  });
  return { state, renderer };
}

afterEach(() => {
  globalThis.__iconK = undefined;
});

// Columns: density, width and height in cells, drawn size, finished size. Zero and NaN must give
// the same as one cell.
test.each([
  ['one cell', 2.5, 1, 1, [384, 384], [186, 190]],
  ['no size', 2.5, 0, Number.NaN, [384, 384], [186, 190]],
  ['too large', 2.5, 9, 13, [1067, 1600], [1067, 1600]],
  ['a wide item', 2.5, 5, 1, [1600, 320], [931, 190]],
  ['a density that needs no scaling', 6, 1, 1, [384, 384], [384, 384]],
  ['a small window', 1, 1, 2, [160, 320], [75, 152]],
])('sizes: %s', async (_, density, w, h, from, to) => {
  globalThis.__iconK = density;
  const { state, renderer } = setup();
  await renderer.get('item', spec, w, h);
  expect(state.painted).toMatchObject([{ from, to }]);
});

test('pictures are kept for each density until they are cleared', async () => {
  const { renderer } = setup();
  globalThis.__iconK = 2;
  // Two requests at once must share a single drawing, hence the same number twice.
  expect(await Promise.all([renderer.get('a', spec), renderer.get('a', spec)])).toEqual([
    'picture 1',
    'picture 1',
  ]);
  globalThis.__iconK = 2.5;
  expect(renderer.kept('a')).toBeUndefined();
  expect(await renderer.get('a', spec)).toBe('picture 2');
  globalThis.__iconK = 2;
  expect(renderer.kept('a')).toBe('picture 1');
  renderer.clear();
  expect(renderer.kept('a')).toBeUndefined();
});

test('a picture under way when the models change is not kept', async () => {
  const { renderer } = setup();
  const old = renderer.get('a', spec);
  // Clears while the first request is still unawaited; its late result must not enter the emptied
  // store.
  renderer.clear();
  await old;
  expect(renderer.kept('a')).toBeUndefined();
  await renderer.get('a', spec);
  expect(renderer.kept('a')).toBe('picture 2');
});

test('a lost graphics context leaves no empty picture and the next one is drawn anew', async () => {
  const { state, renderer } = setup();
  const interrupted = renderer.get('a', spec);
  // Lost after drawing began but before the result is awaited. The encoder has already counted
  // that picture, so the next one is number 2.
  state.lost = true;
  expect(await interrupted).toBeNull();
  expect(renderer.kept('a')).toBeUndefined();
  expect(await renderer.get('a', spec)).toBe('picture 2');
  expect(state.stages).toBe(2);
});

test('without 3D there is no picture and no second try', async () => {
  const stage = vi.fn(() => {
    throw new Error('no WebGL');
  });
  const renderer = createIconRenderer({ stage });
  expect(renderer.draw({ parts: [] })).toBeNull();
  expect(stage).not.toHaveBeenCalled();
  expect(await renderer.get('a', spec)).toBeNull();
  // Null means tried and failed, undefined means never tried. Keeping the null is what prevents a
  // second attempt.
  expect(renderer.kept('a')).toBeNull();
  expect(renderer.draw(spec)).toBeNull();
  expect(stage).toHaveBeenCalledOnce();
});

test('the turned model fills the picture with a tenth of margin', async () => {
  const { state, renderer } = setup();
  const view = { yaw: 90, pitch: 0 };
  await renderer.get('long', { parts: [{ sx: 1, sy: 0.1, sz: 4 }], view }, 2, 2);
  // Yaw 90 turns the side of 4 across the picture: half of it is 2, and a tenth more makes 2.2.
  expect(state.camera!.right).toBeCloseTo(2.2);
  await renderer.get('speck', { parts: [{ sx: 0.0005, sy: 0.0005, sz: 0.0005 }], view });
  // Half of the speck plus margin would be only 0.000275, so this expects a lower limit on the
  // visible area.
  expect(state.camera!.top).toBeCloseTo(0.011);
});
