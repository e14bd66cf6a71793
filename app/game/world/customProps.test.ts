import { BoxGeometry, Group } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CATALOG_BY_KIND, setRunTimeEntries } from '../catalog/registry';
import { createSurfaces } from '../graffiti/surfaces';
import { testNode } from '../graffiti/testNode';
import type { PropModel } from '../models/types';
import { installNodeCanvas, pixelsOf } from '../paint/nodeCanvas';
import { PaintSurface } from '../paint/wall/PaintSurface';
import type { SimWorld } from '../sim/types';
import { createCustomProps, propRadius } from './customProps';
import { createKindModels } from './kindModels';

installNodeCanvas();

const box = (x = 0) => ({ s: 'box', c: '#888888', x, y: 0.5, z: 0, sx: 1, sy: 1, sz: 1 }) as const;
const bodies = [{ b: [0, 0, 0.5, 0.5] as [number, number, number, number], h: 1 }];

let saved: Map<string, PropModel>;
const city = { world: {} as never, rebuildKind: vi.fn() };
const sim = { COL: { pr: 0.35, kinds: {} } } as Pick<SimWorld, 'COL'>;
let props: ReturnType<typeof createCustomProps>;
beforeEach(() => {
  saved = new Map<string, PropModel>([
    ['mp_ledge', { name: 'Ledge', cat: 'Skate', parts: [box(), box(1)], col: bodies }],
    ['mp_bare', { parts: [] }],
    ['house', { parts: [box()] }],
  ]);
  props = createCustomProps({ models: () => saved, sim, city });
  props.propApply();
  city.rebuildKind.mockClear();
});
afterEach(() => setRunTimeEntries('mp', []));

test('saved objects become kinds, and never take the place of a built-in one', () => {
  expect(CATALOG_BY_KIND.get('mp_bare')).toMatchObject({ name: 'mp_bare', cat: 'Eigene', r: 0.5 });
  expect(CATALOG_BY_KIND.get('mp_ledge')).toMatchObject({ name: 'Ledge', cat: 'Skate', r: 1.5 });
  expect(CATALOG_BY_KIND.get('house')?.mp).toBeUndefined();
  expect(sim.COL?.kinds.mp_ledge).toEqual(bodies);
  expect(propRadius([box(80)])).toBe(60);
});

test('only what changed is built anew; what stands of a deleted one stays', () => {
  const heard = vi.fn();
  props.onChange(heard);
  props.propApply();
  expect(heard).not.toHaveBeenCalled();
  saved.set('mp_bare', { parts: [box()] });
  saved.delete('mp_ledge');
  props.propApply();
  expect(city.rebuildKind.mock.calls).toEqual([['mp_bare']]);
  expect(CATALOG_BY_KIND.has('mp_ledge')).toBe(false);
  expect(sim.COL?.kinds.mp_ledge).toBeUndefined();
  expect(heard).toHaveBeenCalledOnce();
});

test('part i is mesh i, also where parts share a colour', () => {
  const { root } = createKindModels({ catalog: CATALOG_BY_KIND }).model('mp_ledge');
  expect(root).toBeInstanceOf(Group);
  expect(root.children.map(({ position }) => position.x)).toEqual([0, 1]);
});

/** A placed object whose first part is painted, and what a save of another model does to it. */
function paintedObject() {
  const surfaces = createSurfaces({
    endStroke() {},
    isAwaited: () => false,
    added() {},
    removed() {},
  });
  const front = 7 * 2048 + 4;
  let node = testNode([new BoxGeometry(2, 2, 0.1)]);
  surfaces.registerNode(node, 7, { relief: true });
  const pts = [8000, 8000, 20, 8400, 8000, 20];
  const stroke = { cap: 1, r: 200, g: 0, b: 0, size: 30, flow: 255, dense: true, n: 2, pts };
  surfaces.get(front)?.surface.addStrokes([{ ...stroke, tilt: [127, 127, 127, 127] }]);
  while (PaintSurface.activeCount() > 0) PaintSurface.updateActive(1000);
  return {
    surfaces,
    wall: () => surfaces.get(front)?.surface,
    save(...parts: BoxGeometry[]) {
      surfaces.keepPaint(() => {
        surfaces.unregisterNode(node);
        node = testNode(parts);
        surfaces.registerNode(node, 7, { relief: true });
      });
      PaintSurface.updateActive();
    },
  };
}

test('an object that is built anew keeps its paint, stretched over faces that grew', () => {
  const { wall, save } = paintedObject();
  save(new BoxGeometry(4, 2, 0.1));
  const after = wall();
  expect(after?.wM).toBe(4);
  expect(after?.log.count).toBe(1);
  const alpha = pixelsOf(after!.texture!.image);
  expect(alpha[(after!.H / 2) * after!.W * 4 + (after!.W / 2) * 4 + 3]).toBeGreaterThan(100);
});

test('a part that was left out for a while comes back with its paint, unless that was wiped', () => {
  for (const wiped of [false, true]) {
    const { surfaces, wall, save } = paintedObject();
    save();
    expect(wall()).toBeUndefined();
    if (wiped) surfaces.wipe(7, -1);
    save(new BoxGeometry(2, 2, 0.1));
    expect(wall()?.log.count).toBe(wiped ? 0 : 1);
    expect(wall()?.texture === null).toBe(wiped);
  }
});
