/*
 * Checks the mapping from page to canvas and the size of the ring, with plain objects in place of
 * elements. Only the frame has a measured rectangle, since the view takes its sizes from there.
 */
import { expect, test } from 'vitest';
import { createCanvasView } from './canvasView';
import { TOOLS } from './tools';

/** A frame of 320 px at (100, 50): half a canvas pixel for each of the page. */
function setUp() {
  const element = () => ({ style: {} as Record<string, string>, hidden: false });
  const rect = { left: 100, top: 50, width: 320, height: 320 };
  const [frame, canvas, ring] = [{ ...element(), getBoundingClientRect: () => rect }, element(), element()];
  const view = createCanvasView({
    ...({ frame, canvas, ring } as unknown as Record<'frame' | 'canvas' | 'ring', HTMLElement>),
    brush: () => ({ tool: TOOLS[0], size: 6, rgb: [0, 0, 0] }),
    edge: () => 0.25,
    zoomed() {},
  });
  return { view, ring };
}

test('zooming keeps the point under the pointer, and the canvas never leaves its frame', () => {
  const { view } = setUp();
  const at = { clientX: 180, clientY: 290 };
  // The position is 80 and 240 px into the frame; 640 canvas pixels over 320 px double that.
  expect(view.pointAt(at)).toEqual({ x: 160, y: 480 });
  view.zoomAt(180, 290, 4);
  expect(view.pointAt(at)).toEqual({ x: 160, y: 480 });
  view.pan(1e4, -1e4);
  // At zoom 4 the corner is held between -960 and 0 px. The pan ends at x 0 and y -960, and 960 ×
  // 640 / 1280 is 480.
  expect(view.pointAt({ clientX: 100, clientY: 50 })).toEqual({ x: 0, y: 480 });
  view.zoomAt(180, 290, 100);
  expect(view.zoom).toBe(8);
  // Held at zoom 1, where the corner can only be 0, so the first mapping is back.
  view.zoomAt(180, 290, 0.1);
  expect(view.pointAt(at)).toEqual({ x: 160, y: 480 });
});

test('the ring is as large as the brush paints', () => {
  const { view, ring } = setUp();
  view.moveRing(100, 50);
  const width = Number.parseFloat(ring.style.width);
  // Size 6 gives a diameter of 0.012 m, which is 15.36 px on a 0.25 m design shown 320 px wide.
  expect(width).toBeCloseTo((0.012 / 0.25) * 320);
  view.zoomAt(100, 50, 4);
  view.moveRing(100, 50);
  expect(Number.parseFloat(ring.style.width)).toBeCloseTo(4 * width);
});
