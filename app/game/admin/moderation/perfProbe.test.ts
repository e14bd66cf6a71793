/*
 * Runs the probe without a browser or a GPU: the globals it needs are stubbed, the renderer is a
 * plain object and the city is four meshes. The test presses keys to step through the modes, looks
 * at what each one changes, and then lets fake timers trigger the samples. Its steps build on each
 * other, since the probe keeps its mode and its rows between them.
 */
import {
  BoxGeometry,
  Camera,
  Mesh,
  MeshStandardMaterial,
  Scene,
  type Vector2,
  type WebGLRenderer,
} from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { startPerfProbe } from './perfProbe';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('every mode leaves out its suspect, and the picture comes back as it was', () => {
  vi.useFakeTimers();
  // Keeps the listeners that the probe registers, for `key` to call them directly.
  const press: ((event: object) => void)[] = [];
  vi.stubGlobal('addEventListener', (_: string, listener: (event: object) => void) => press.push(listener));
  vi.stubGlobal('window', globalThis);
  // The callback never runs, so no animation frame is counted here.
  vi.stubGlobal('requestAnimationFrame', () => 0);
  vi.stubGlobal('cancelAnimationFrame', () => {});
  vi.stubGlobal('document', {
    createElement: () => ({}),
    body: { appendChild: (element: object) => element },
  });
  vi.spyOn(console, 'log').mockReturnValue();

  const mesh = (transparent: boolean, renderOrder: number, graffitiOverlay?: boolean) => {
    const made = new Mesh(new BoxGeometry(), new MeshStandardMaterial({ transparent }));
    return Object.assign(made, { renderOrder, userData: { graffitiOverlay } });
  };
  // One mesh of each kind that the probe tells apart: render order 2 with the overlay mark is
  // paint, 1.7 with the mark is a sticker.
  const [wall, glass, paint, sticker] = [
    mesh(false, 0),
    mesh(true, 0),
    mesh(true, 2, true),
    mesh(true, 1.7, true),
  ];
  const all = [wall, glass, paint, sticker];
  const scene = new Scene().add(...all);
  const ratios: number[] = [];
  const renderer = {
    render() {},
    info: { render: {}, memory: {}, programs: [] },
    // Starts at 2 and then repeats whatever was set last, so halving and restoring can be read
    // from `ratios`.
    getPixelRatio: () => ratios.at(-1) ?? 2,
    setPixelRatio: (ratio: number) => ratios.push(ratio),
    getSize: (size: Vector2) => size.set(800, 450),
    setSize() {},
  } as unknown as WebGLRenderer;
  let admin = false;
  let isRebinding = false;
  const { rows } = startPerfProbe({
    ...{ renderer, scene, PaintSurface: {}, getWorld: () => null },
    ...{ canUse: () => admin, capturing: () => isRebinding },
  });
  // Gives 1 if the probe took the key and 0 if it let it pass.
  const key = (code: string) => {
    const event = { code, preventDefault: vi.fn(), stopImmediatePropagation() {} };
    for (const listener of press) listener(event);
    return event.preventDefault.mock.calls.length;
  };
  const camera = new Camera();
  /** What a frame leaves out, although the city shows its meshes anew in each. */
  const hidden = () => {
    for (const one of all) one.visible = true;
    return all.filter(({ layers }) => !layers.test(camera.layers));
  };

  // First the right is missing, then the key belongs to the settings: neither press may start the
  // probe.
  expect(key('F9')).toBe(0);
  admin = true;
  isRebinding = true;
  expect(key('F9')).toBe(0);
  isRebinding = false;
  // F10 means nothing before F9 has started the probe.
  expect([key('F10'), key('F9')]).toEqual([0, 1]);
  const materials = all.map(({ material }) => material);
  const seen = [glass, paint, sticker].map((left) => {
    key('F10');
    return hidden().length === 1 && hidden()[0] === left;
  });
  expect(seen).toEqual([true, true, true]);
  // The unlit mode swaps the materials of paint and sticker and leaves wall and glass alone.
  key('F10');
  expect(all.map(({ material }, i) => material === materials[i])).toEqual([true, true, false, false]);
  key('F10');
  expect(ratios).toEqual([1]);
  // Stopping in the middle of a mode must undo that mode as well.
  key('F9');
  expect([hidden(), ratios.at(-1)]).toEqual([[], 2]);
  expect(all.every(({ material }, i) => material === materials[i])).toBe(true);

  key('F9');
  vi.advanceTimersByTime(2000);
  expect(rows).toMatchObject([{ mode: 'normal', meshes: 4, glass: 1, paintN: 1, stickN: 1 }]);
  // The next interval finds the right gone and stops the probe instead of adding a row.
  admin = false;
  vi.advanceTimersByTime(60_000);
  expect(rows).toHaveLength(1);
});
