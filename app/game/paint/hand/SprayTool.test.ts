import { Mesh, MeshBasicMaterial, PerspectiveCamera, PlaneGeometry, Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { SURFACES } from '../graffitiWorldData';
import { installNodeCanvas } from '../nodeCanvas';
import { applyItems, PALETTE } from '../paintGear';
import { encodeStrokeStandalone, MARKER_CAP, ROLLER_CAP, type Stroke, validateStroke } from '../StrokeCodec';
import { PaintSurface } from '../wall/PaintSurface';
import { type CapLoad, SprayTool } from './SprayTool';

installNodeCanvas();

const panels: PaintSurface[] = [];
afterEach(() => {
  SURFACES.clear();
  for (const surface of panels.splice(0)) surface.reset();
});

/** An upright panel that faces +z, its centre at (x, 1, z). `vSign` −1 has its texture upside down. */
function panel(id: number, x: number, { z = 0, size = 2, vSign = 1 as 1 | -1 } = {}): Mesh {
  const surface = new PaintSurface({ id, widthM: size, heightM: size });
  panels.push(surface);
  SURFACES.set(id, {
    ...{ x, z, y0: 1 - size / 2, nx: 0, nz: 1, tx: 1, tz: 0, widthM: size, heightM: size, vSign },
  });
  const mesh = new Mesh(new PlaneGeometry(size, size), new MeshBasicMaterial({ side: 2 }));
  mesh.scale.y = vSign;
  mesh.position.set(x, 1, z);
  mesh.updateMatrixWorld();
  Object.assign(mesh.userData, { surface, graffitiScale: { u: 1, v: 1 } });
  return mesh;
}

function setUp(meshes: Mesh[], distance = 0.5) {
  const camera = new PerspectiveCamera(70, 1, 0.05, 100);
  camera.position.set(0, 1, distance);
  const strokes: { id: number; stroke: Stroke }[] = [];
  const tool = new SprayTool(camera, meshes, vi.fn());
  const can = { ml: 400 };
  tool.getSlot = () => can;
  tool.onCommit = (surface, stroke) => strokes.push({ id: surface.id, stroke });
  let now = 1000;
  const frames = (count: number, fire = true, each: (frame: number) => void = () => {}) => {
    for (let frame = 0; frame < count; frame++) {
      each(frame);
      now += 20;
      tool.update(fire, now);
    }
  };
  return { tool, camera, can, strokes, frames };
}

/** Points of a stroke as [u, v, cm]. */
const points = ({ pts }: Stroke) =>
  Array.from({ length: pts.length / 3 }, (_, i) => [
    pts[i * 3] / 16383,
    pts[i * 3 + 1] / 16383,
    pts[i * 3 + 2],
  ]);

test('a can held still adds a point every 60 ms and sends 48 of them at a time', () => {
  const { tool, frames, strokes } = setUp([panel(1, 0)]);
  frames(3 * 47);
  expect(strokes).toHaveLength(0);
  frames(3);
  expect(strokes.map(({ stroke }) => stroke.n)).toEqual([48]);
  // The next stroke has begun on the same spot.
  expect(tool.live?.stroke.n).toBe(1);
  expect(points(tool.live!.stroke)[0]).toEqual(points(strokes[0].stroke)[47]);
  frames(1, false);
  expect(strokes.map(({ stroke }) => stroke.n)).toEqual([48, 1]);
  expect(
    strokes.every(({ stroke }) => validateStroke(stroke) && encodeStrokeStandalone(stroke).length > 0),
  ).toBe(true);
  expect(strokes[0].stroke).toMatchObject({ cap: 1, size: 8, flow: 128, dense: true, r: PALETTE[2].rgb[0] });
});

test('movement adds one point per frame, and none below a centimetre', () => {
  const { camera, frames, tool } = setUp([panel(1, 0)]);
  frames(3, true, (frame) => camera.position.setX(frame * 0.05));
  expect(tool.live?.stroke.n).toBe(3);
  frames(2, true, () => camera.position.setX(camera.position.x + 0.004));
  expect(tool.live?.stroke.n).toBe(3);
});

test.each([
  ['upright', 1 as const],
  ['with a texture that runs down', -1 as const],
])('a stroke crosses the seam to a panel %s on the same spot', (_, vSign) => {
  const { camera, frames, strokes } = setUp([panel(1, -1), panel(2, 1, { vSign })]);
  camera.position.set(-0.1, 1.4, 0.5);
  frames(5, true, (frame) => camera.position.setX(-0.1 + frame * 0.045));
  frames(1, false);
  expect(strokes.map(({ id }) => id)).toEqual([1, 2]);
  const last = points(strokes[0].stroke).at(-1)!;
  const [first, second] = points(strokes[1].stroke);
  expect([last[0], first[0]]).toEqual([1, 0]);
  expect(last[1]).toBeCloseTo(0.7, 3);
  expect(first[1]).toBeCloseTo(vSign > 0 ? 0.7 : 0.3, 3);
  // The hit itself is measured on the texture, so it tells the same height.
  expect(second[1]).toBeCloseTo(first[1], 3);
});

test('round a corner or onto a panel farther back a new stroke begins', () => {
  const { camera, frames, strokes } = setUp([panel(1, -1), panel(2, 1, { z: -0.1 })]);
  frames(4, true, (frame) => camera.position.setX(-0.1 + frame * 0.06));
  frames(1, false);
  expect(points(strokes[0].stroke).at(-1)![0]).toBeLessThan(1);
  expect(points(strokes[1].stroke)[0][0]).toBeGreaterThan(0);
});

test('what stands in front hides the wall; the can empties all the same', () => {
  const crate = new Mesh(new PlaneGeometry(1, 1), new MeshBasicMaterial());
  crate.position.set(0, 1, 0.2);
  crate.updateMatrixWorld();
  const { tool, can, frames, strokes } = setUp([panel(1, 0), crate]);
  frames(51);
  expect([tool.aimHit, strokes.length, tool.ring.visible]).toEqual([null, 0, false]);
  expect(can.ml).toBeCloseTo(400 - 0.8);
});

test('a cap that clogs ends the stroke, is reported once and gives way to the stock cap', () => {
  const { tool, frames, strokes } = setUp([panel(1, 0)]);
  const cap: CapLoad = { ml: 0.1, max: 1800 };
  tool.capIndex = 2;
  tool.getCap = () => cap;
  tool.onCapDead = vi.fn();
  frames(12);
  frames(1, false);
  expect(tool.onCapDead).toHaveBeenCalledExactlyOnceWith(cap);
  // Worn, a cap sprays like the stock cap, with its own size.
  expect(strokes.map(({ stroke }) => [stroke.cap, stroke.size])).toEqual([
    [5, 20],
    [5, 6],
  ]);
});

test.each([
  ['a full can', 7, 2.45, true],
  ['a full can, farther', 7, 2.55, false],
  ['a weak can', 3.5, 1.95, true],
  ['a weak can, farther', 3.5, 2.05, false],
])('reach of %s', (_, pressureBar, distance, hits) => {
  const { pressureBar: usual } = PALETTE[2].can;
  PALETTE[2].can.pressureBar = pressureBar;
  const { tool, frames } = setUp([panel(1, 0)], distance);
  frames(1);
  PALETTE[2].can.pressureBar = usual;
  expect(tool.aimHit !== null).toBe(hits);
});

test('rollers and markers spend paint only on the wall, and draw strokes of their own kind', () => {
  const { tool, camera, frames, strokes } = setUp([panel(1, 0)], 1.3);
  const load = { ml: 250, capacity: 250, seconds: 120, widthCm: 18, rgb: [1, 2, 3], density: 1.2 };
  tool.getRoller = tool.getMarker = () => load;
  tool.setMode('roller');
  tool.toggleRollerOrientation();
  frames(51);
  expect(load.ml).toBeCloseTo(250 - 250 / 120, 1);
  tool.setMode('marker');
  frames(2);
  const left = load.ml;
  camera.position.z = 1.45;
  frames(10);
  expect(load.ml).toBe(left);
  expect(strokes.map(({ stroke }) => stroke)).toMatchObject([
    { cap: ROLLER_CAP, size: 90, flow: 153, r: 1, tilt: expect.arrayContaining([127]) },
    { cap: MARKER_CAP, size: 90, tilt: null },
  ]);
});

test('a slanting ray is written as its components along the wall', () => {
  const { tool, camera, frames } = setUp([panel(1, 0)]);
  camera.position.set(-0.4, 1, 0.4);
  camera.lookAt(new Vector3(0, 1, 0));
  frames(1);
  expect(Array.from(tool.live!.stroke.tilt!)).toEqual([217, 127]);
});

test('a dropped stroke is not committed', () => {
  const { tool, frames, strokes } = setUp([panel(1, 0)]);
  frames(5);
  tool.live = null;
  frames(1, false);
  expect(strokes).toHaveLength(0);
});

test('the aim ring lies on the wall, with the size of the spot', () => {
  const { tool, frames } = setUp([panel(1, 0)]);
  frames(1, false);
  const [centre, rim] = [new Vector3(), new Vector3(1, 0, 0)].map((point) =>
    point.applyMatrix4(tool.ring.matrix),
  );
  expect(tool.ring.visible).toBe(true);
  expect(centre.toArray()).toEqual([0, 1, 0.004].map((value) => expect.closeTo(value)));
  expect(rim.distanceTo(centre)).toBeCloseTo((0.008 + 50 * 0.0005) * 0.85);
});

test('an item list without a can changes nothing', () => {
  const before = [...PALETTE];
  expect(applyItems([{ key: 'cap', kind: 'cap', data: { size: 5 } }])).toBe(false);
  expect(PALETTE).toEqual(before);
});
