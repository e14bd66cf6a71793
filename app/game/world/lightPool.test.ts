import { Object3D, type PointLight, Scene } from 'three';
import { expect, test } from 'vitest';
import type { CatalogEntry } from '../catalog/types';
import { createLightPool } from './lightPool';
import type { Roof } from './roofs';

function setUp() {
  const scene = new Scene();
  const events = new Set<string>();
  const roofs = { roofList: [] as Roof[], playerUnderRoof: false, etageCeil: Number.POSITIVE_INFINITY };
  const lights = createLightPool({
    scene,
    roofs,
    terrain: { height: () => 0 },
    activeEvents: () => events,
  });
  let now = 0;
  let id = 1;
  /** Two seconds at a place: indoors and gates have settled. */
  function shining(p = { x: 0, z: 0, y: 0 }, night = 1) {
    for (let i = 0; i < 40; i++) {
      now += 50;
      const frame = { now, phase: 0, night, p };
      lights.followIndoors(frame);
      lights.updateLights(frame);
    }
    lights.syncLightVis();
    const pool = scene.children[0].children as PointLight[];
    return pool.filter(({ intensity }) => intensity > 0.001);
  }
  function house(x: number, hidden: boolean, scaleX = 1) {
    const node = new Object3D();
    node.position.x = x;
    node.scale.x = scaleX;
    const cat = { foot: [0, 0, 4, 4], roofMin: 3 } as unknown as CatalogEntry;
    roofs.roofList.push({ node, cat, hidden } as unknown as Roof);
    roofs.playerUnderRoof ||= hidden;
  }
  const add = (k: string, x: number, more = {}) => lights.add({ id: id++, k, x, z: 0, ...more });
  return { scene, events, roofs, lights, shining, house, add };
}

const strength = (lamps: PointLight[]) => lamps.map(({ intensity }) => +intensity.toFixed(2));

test('lamps shine from dusk on, and leave the scene by day', () => {
  const { scene, shining, add } = setUp();
  add('streetlight', 60, { r: Math.PI / 2, s: 2 });
  add('streetlight', 71);
  const [lamp, ...others] = shining();
  expect(others).toEqual([]);
  expect(lamp.position.toArray().map((v) => +v.toFixed(3))).toEqual([60, 12.2, -2.7]);
  expect([lamp.intensity, lamp.distance]).toEqual([28, 44 * 0.45]);
  expect(scene.children[0].visible).toBe(true);
  expect(shining(undefined, 0)).toEqual([]);
  expect(scene.children[0].visible).toBe(false);
});

test('one who joined keeps the lights in the scene by day', () => {
  const { scene, lights, shining } = setUp();
  let wanted = true;
  lights.join([new Object3D()], () => wanted);
  shining(undefined, 0);
  expect(scene.children[0].visible).toBe(true);
  wanted = false;
  shining(undefined, 0);
  expect(scene.children[0].visible).toBe(false);
});

test('the fourteen nearest shine', () => {
  const { shining, add } = setUp();
  for (let x = 40; x > 0; x--) add('wall_lamp', x);
  add('heli_lights_4', -3.5);
  const places = shining().map(({ position }) => +position.x.toFixed(1));
  expect(places).toEqual([1, 2, 3, -8.7, 1.7, -8.7, 1.7, 4, 5, 6, 7, 8, 9, 10]);
});

test('indoors the lamps of the house shine, those outside hardly, those next door not', () => {
  const { shining, house, add } = setUp();
  add('int_ceiling_lamp', 2);
  add('int_ceiling_lamp', 12);
  add('streetlight', 20);
  add('wall_lamp', 21);
  expect(strength(shining())).toEqual([28, 10.4]);
  house(0, true);
  house(12, false);
  expect(strength(shining())).toEqual([10, 5.6, 10.4]);
});

test('a stretched roof covers its lamps along its own length only', () => {
  const { roofs, shining, house, add } = setUp();
  house(12, false, 2);
  roofs.playerUnderRoof = true;
  add('int_ceiling_lamp', 19);
  add('int_ceiling_lamp', 12, { z: 4.5 });
  expect(shining().map(({ position }) => position.x)).toEqual([12]);
});

test.each([
  ['on the floor below', 3, Number.POSITIVE_INFINITY, 0],
  ['on the same floor', 0, 2.6, 10],
  ['above the ceiling', -3, 2.6, 0],
])('an indoor lamp %s', (_, y, etageCeil, expected) => {
  const { roofs, shining, add } = setUp();
  Object.assign(roofs, { playerUnderRoof: true, etageCeil });
  add('int_ceiling_lamp', 0, { y: Math.max(0, -y) });
  expect(strength(shining({ x: 0, z: 0, y: Math.max(0, y) }))).toEqual(expected ? [expected] : []);
});

test('lamps of a season shine while it lasts', () => {
  const { events, shining, add } = setUp();
  add('ev_weihnachten_laterne', 5);
  expect(shining()).toEqual([]);
  events.add('weihnachten');
  expect(strength(shining())).toEqual([16]);
});

test('what is taken away, or casts no light by its name, is dark', () => {
  const { lights, shining, add } = setUp();
  add('constructor', 1);
  add('lamp', 2);
  expect(shining()).toHaveLength(1);
  lights.remove(2);
  expect(shining()).toEqual([]);
});
