import { type LineSegments, Object3D, Scene } from 'three';
import { expect, test, vi } from 'vitest';
import { createRainAndSnow } from './rainAndSnow';
import type { Roof } from './roofs';
import type { WeatherFrame } from './weather';

const context = { createRadialGradient: () => ({ addColorStop() {} }), fillRect() {} };
vi.stubGlobal('document', { createElement: () => ({ getContext: () => context }) });

/** A part of a building's roof, 4 m wide and 12 m deep. */
function roofPart(x: number, hidden: boolean): Roof {
  const node = new Object3D();
  node.position.set(x, 14, 0);
  return { node, cat: { foot: [0, 0, 2, 6] }, hidden } as unknown as Roof;
}

test.each([
  ['inside a long building it rains nowhere', 0, false],
  ['from outside one sees rain all around', Number.NaN, true],
])('%s', (_, under, rains) => {
  const scene = new Scene();
  const roofList = [-8, -4, 0, 4, 8].map((x) => roofPart(x, x === under));
  const settings = { wxQual: 'high' };
  const fall = createRainAndSnow({ scene, settings, groundY: () => 0, heat: () => 1, roofs: { roofList } });
  const weather = { rain: 1, snow: 0, wind: 0.5 };
  fall({ weather, now: 0, dt: 0.02, p: { x: 0, y: 0, z: 0 }, cd: 1, day: 1 } as unknown as WeatherFrame);
  const { array } = (scene.children[0] as LineSegments).geometry.attributes.position;
  let seen = 0;
  for (let i = 0; i < array.length; i += 6) {
    const isInHouse = Math.abs(array[i]) < 10 && Math.abs(array[i + 2]) < 6 && array[i + 1] < 14;
    if (isInHouse && array[i + 1] !== array[i + 4]) seen++;
  }
  expect(seen > 0).toBe(rains);
});
