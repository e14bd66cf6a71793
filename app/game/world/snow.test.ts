/*
 * Checks createSnow without a renderer: setUp builds a stub roof list and event set, steps a clock
 * through updateSnow and reads the uniforms a patched material is given. The tests then follow the
 * fade over time, the choice of roofs and the numbers written for a stretched house.
 */
import { BoxGeometry, Mesh, MeshStandardMaterial, Object3D, type Vector4 } from 'three';
import { expect, test } from 'vitest';
import type { Roof } from './roofs';
import { createSnow } from './snow';

function setUp() {
  const events = new Set(['weihnachten']);
  const roofList: Roof[] = [];
  const snow = createSnow({ roofs: { roofList }, activeEvents: () => events });
  const eaves = new Mesh(new BoxGeometry(8, 1, 8));
  eaves.position.y = 3.5;
  // The underside is read through the world matrix, so it has to be current: a box 1 high centred
  // at 3.5 ends at 3.
  eaves.updateMatrixWorld();
  const model = { roofs: [eaves] };
  const house = (x: number, [sx, sy, sz] = [1, 1, 1]) => {
    const node = Object.assign(new Object3D(), { model });
    node.position.x = x;
    node.scale.set(sx, sy, sz);
    roofList.push({ node, cat: { foot: [0, 0, 4, 4] } } as unknown as Roof);
  };
  let now = 0;
  const fall = (seconds: number) => {
    // Time runs on from one call to the next, and steps of 50 ms stay below the 0.1 s that
    // updateSnow counts per call at most.
    for (const end = now + seconds * 1000; now < end; now += 50) snow.updateSnow(now, { x: 0, z: 0 });
    return snow.amount;
  };
  /** The inputs that a patched material gets. */
  const material = new MeshStandardMaterial();
  snow.snowify(material);
  const shader = { uniforms: {} as Record<string, { value: unknown }>, vertexShader: '', fragmentShader: '' };
  material.onBeforeCompile(shader as never, null as never);
  const slots = (name: string) => {
    const all = shader.uniforms[name].value as Vector4[];
    return all.slice(0, shader.uniforms.uFootN.value as number).map((slot) => slot.toArray());
  };
  return { snow, events, house, fall, slots };
}

test('snow comes and goes in four seconds', () => {
  const { events, fall } = setUp();
  expect(fall(2)).toBeCloseTo(0.5, 1);
  expect(fall(3)).toBe(1);
  events.clear();
  expect(fall(2)).toBeCloseTo(0.5, 1);
  expect(fall(3)).toBe(0);
});

test('the twelve nearest roofs within reach keep their rooms dry', () => {
  const { house, fall, slots } = setUp();
  // 91 lies out of reach; of the thirteen left, 89 is the farthest and gets no slot.
  for (const x of [89, 91, 30, 10, 20, 40, 41, 42, 43, 44, 45, 46, 47, 48]) house(x);
  fall(1);
  expect(slots('uFootA').map(([x]) => x)).toEqual([10, 20, 30, 40, 41, 42, 43, 44, 45, 46, 47, 48]);
});

test('a house stretched along x keeps the height of its roof', () => {
  const { house, fall, slots } = setUp();
  house(0, [2, 1, 1]);
  fall(1);
  // 3 for the underside less 0.02; the x scale of 2 must not enter the height.
  expect(slots('uFootC')).toEqual([[2, 2.98, 1, 0]]);
});
