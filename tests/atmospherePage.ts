import {
  BoxGeometry,
  Color,
  Fog,
  Group,
  HemisphereLight,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  Object3D,
  OrthographicCamera,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { makeFakeGlass } from '../app/game/catalog/dayMaterials';
import { createBatches } from '../app/game/world/batches';
import { createDayNight } from '../app/game/world/daylight';
import type { Roof } from '../app/game/world/roofs';
import { createSky } from '../app/game/world/sky';
import { layFog } from '../app/game/world/skyFog';
import { setSky } from '../app/game/world/skyShader';
import { createSnow } from '../app/game/world/snow';
import type { KindModel } from '../app/game/world/types';
import { createWeather } from '../app/game/world/weather';
import { createWindowGlass } from '../app/game/world/windowGlass';

/** Objects stand one metre apart along x; each is seen as a field of 8 × 8 pixels. */
const FIELD = 8;
/** Edge of a picture of the sky in pixels. */
const SKY = 32;

function createStage(count: number, from: 'above' | 'front', { x, z } = { x: 0, z: 0 }) {
  const renderer = new WebGLRenderer();
  renderer.setSize(count * FIELD, FIELD, false);
  const scene = new Scene();
  scene.background = new Color(0);
  scene.add(new HemisphereLight(0xffffff, 0xffffff, Math.PI));
  const camera = new OrthographicCamera(-0.5, count - 0.5, 0.5, -0.5, 0, 20);
  if (from === 'above') {
    camera.position.set(x, 10, z);
    camera.rotation.x = -Math.PI / 2;
  } else camera.position.z = 10;
  /** Brightness in the middle of each field, 0 to 255. */
  const see = () => {
    renderer.render(scene, camera);
    const gl = renderer.getContext();
    const pixels = new Uint8Array(count * FIELD * 4);
    gl.readPixels(0, FIELD / 2, count * FIELD, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    return Array.from({ length: count }, (_, i) => pixels[(i * FIELD + FIELD / 2) * 4]);
  };
  return { scene, see };
}

function modelOf(geometry: BoxGeometry | PlaneGeometry, material: Material, turn = 0): KindModel {
  const root = new Group();
  const mesh = new Mesh(geometry, material);
  mesh.rotation.x = turn;
  root.add(mesh);
  root.updateMatrixWorld(true);
  return { key: '', entry: undefined, root, floors: [], roofs: [], reach: 1 };
}

/** Black boxes seen from above, before the snow and in it; the first one stands at x and z. */
export function snowOn(x: number, z: number): { before: number[]; after: number[] } {
  const events = new Set<string>();
  const node = new Object3D();
  node.position.set(x + 5, 0, z);
  const roof = { node: Object.assign(node, { model: { roofs: [new Mesh(new BoxGeometry(1, 0, 1))] } }) };
  roof.node.model.roofs[0].position.y = 5;
  roof.node.model.roofs[0].updateMatrixWorld();
  const roofList = [{ ...roof, cat: { foot: [0, 0, 0.5, 0.5] } } as unknown as Roof];
  const snow = createSnow({ roofs: { roofList }, activeEvents: () => events });
  const { scene, see } = createStage(7, 'above', { x, z });
  const batches = createBatches({ prepareMaterial: snow.snowify });
  scene.add(batches.group);
  const ground = (snowK?: number) => {
    const material = new MeshStandardMaterial({ color: 0 });
    if (snowK !== undefined) material.userData.snowK = snowK;
    return material;
  };
  const box = new BoxGeometry(1, 1, 1);
  const slope = (degrees: number) =>
    modelOf(new PlaneGeometry(1, 9), ground(), ((degrees - 90) * Math.PI) / 180);
  const models = [
    modelOf(box, ground()),
    modelOf(box, ground(0.4)),
    modelOf(box, ground(0)),
    slope(45),
    slope(75),
    modelOf(box, ground()),
    modelOf(box, new MeshStandardMaterial({ color: 0, transparent: true })),
  ];
  for (const [i, model] of models.entries())
    batches.add(model, new Matrix4().makeTranslation(x + i, 0, z), true);
  const before = see();
  events.add('weihnachten');
  for (let now = 0; now < 6000; now += 50) snow.updateSnow(now, { x, z });
  return { before, after: see() };
}

/** Which of 200 windows are lit. `wall` is the wall clock, `now` the page's own, both ms. */
export function litWindows(stair: boolean, night: number, hour: number, wall: number, now: number): number[] {
  const glass = makeFakeGlass(stair);
  const light = createWindowGlass({ indoors: () => 0, wallClock: () => wall });
  const { scene, see } = createStage(200, 'front');
  const batches = createBatches();
  scene.add(batches.group);
  const pane = modelOf(new PlaneGeometry(1, 1), glass);
  for (let i = 0; i < 200; i++) batches.add(pane, new Matrix4().makeTranslation(i, 0, 0), true);
  light({ now, phase: hour / 24, night, p: { x: 0, z: 0, y: 0 } });
  return see().flatMap((brightness, i) => (brightness > 150 ? [i] : []));
}

/** How much a wall changes the picture (0 to 255) that stands farther away than the fog lets one see. */
export function wallInFog(phase: number, weather: 'clear' | 'storm'): number {
  layFog(5);
  const renderer = new WebGLRenderer();
  renderer.setSize(SKY, SKY, false);
  const scene = new Scene();
  scene.background = new Color();
  scene.fog = new Fog(0);
  const day = createDayNight({ scene, snow: () => 0, indoors: () => 0, followers: [] });
  const air = createWeather({ day, clock: () => 0, random: () => 0, effects: [], thunder() {} });
  const camera = new PerspectiveCamera(60, 1, 0.1, 200);
  const sky = createSky({ scene, camera, day, weather: air, octaves: 5 });
  const wall = new Mesh(new PlaneGeometry(400, 400), new MeshBasicMaterial({ color: 0x00ff00 }));
  wall.position.z = -100;
  scene.add(wall);
  day.setDay({ len: 2400, ph: phase, paused: true }, 0);
  const storm = { light: 0.45, fog: 0.65, bolt: 1, tint: 0x4d5763, tintAmt: 0.8 };
  air.setWeather({ w: weather, types: { storm, clear: {} } }, 0);
  const p = { x: 0, z: 0, y: 0 };
  // The first lightning strikes after two seconds.
  for (const now of [0, 2000]) {
    day.updateDayNight(now, p, 1);
    air.updateWeather(now, 0.016, p, 1);
  }
  sky.updateSkyBodies(2000, 'street');
  const [sun, moon] = sky.bodies.slice(1);
  sun.visible = false;
  moon.visible = false;
  const gl = renderer.getContext();
  const [before, after] = [false, true].map((there) => {
    wall.visible = there;
    renderer.render(scene, camera);
    const pixels = new Uint8Array(SKY * SKY * 4);
    gl.readPixels(0, 0, SKY, SKY, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    return pixels;
  });
  return before.reduce((most, value, i) => Math.max(most, Math.abs(value - after[i])), 0);
}

/**
 * Brightness of a black wall 60 m away in white fog, in the middle and at the side of the picture. `above`: the
 * wall is the ground, seen from above.
 */
export function fogAround(above: boolean): number[] {
  layFog(5);
  setSky('skyFog', new Vector3(above ? 0 : 1, 0, 0), 0);
  const renderer = new WebGLRenderer();
  renderer.setSize(8, 8, false);
  const scene = new Scene();
  scene.fog = new Fog(0xffffff, 40, 80);
  const wall = new Mesh(new PlaneGeometry(1000, 1000), new MeshBasicMaterial({ color: 0 }));
  wall.position.z = -60;
  const stand = new Group();
  stand.add(wall);
  scene.add(stand);
  if (above) stand.rotation.x = -Math.PI / 2;
  const gl = renderer.getContext();
  return [0, 35].map((aside) => {
    const turn = (aside * Math.PI) / 180;
    // The wall always stands 60 m away in the direction looked at; the camera's own axis points aside.
    const camera = new PerspectiveCamera(1, 1, 0.1, 2000);
    camera.setViewOffset(1, 1, Math.tan(turn) / (2 * Math.tan(Math.PI / 360)), 0, 1, 1);
    camera.rotation.y = turn;
    stand.add(camera);
    renderer.render(scene, camera);
    const pixel = new Uint8Array(4);
    gl.readPixels(4, 4, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return pixel[0];
  });
}
