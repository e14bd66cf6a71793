import { Light, Mesh } from 'three';
import { createSimWorld } from '../sim/world';
import { createAtmosphere } from './atmosphere';
import { openBenchCity } from './benchCity';
import { createRoofs } from './roofs';
import { skipDrawing } from './skipDrawing';
import { createTerrain } from './terrain';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

const RAIN = { light: 0.62, fog: 0.78, rain: 1, wind: 0.6, tint: 0x6f7a86, tintAmt: 0.7 };
const CLEAR = { light: 1, fog: 1, wind: 0.15 };
const ROUNDS = 4;
const FRAMES = 25;

/** Main-thread work of a frame in the dense quarter: a night in rain against a clear noon, without the drawing. */
export default async function (report: Report): Promise<void> {
  const { city, camera, scene, renderer, step, settle } = openBenchCity(160, 90);
  skipDrawing(renderer);
  for (const child of [...scene.children]) if (child instanceof Light) scene.remove(child);
  const p = { x: 0, z: 30, y: 0 };
  const terrain = createTerrain();
  const roofs = createRoofs({
    sim: createSimWorld(terrain, () => 1),
    terrain,
    rescanLights() {},
    cutAway() {},
  });
  const { day, weather, sky, snow, lights, listener } = createAtmosphere({
    scene,
    camera,
    terrain,
    roofs,
    clock: () => performance.now(),
    settings: { volume: 0, wxQual: 'high', wxSway: true },
    activeEvents: () => city.activeEvents,
    groundY: () => 0,
    sound: { ctx: undefined, getDef: () => undefined, ready: () => false, play: () => never(), init() {} },
    audioCtx: () => null,
  });
  for (const each of [roofs.listener, listener]) city.addListener(each);
  city.addListener({ built: ({ o }) => lights.add(o), removed: ({ o }) => lights.remove(o.id) });
  await settle(p.x, p.z);
  scene.traverse((node) => {
    if (node instanceof Mesh) snow.snowify(node.material);
  });

  function frame(turn: number): number {
    const now = performance.now();
    camera.position.set(p.x, 1.8, p.z);
    camera.lookAt(p.x + Math.sin(turn), 1.8, p.z + Math.cos(turn));
    camera.updateMatrixWorld();
    day.updateDayNight(now, p, 1.5);
    weather.updateWeather(now, 0.016, p, 1.5);
    sky.updateSkyBodies(now, 'street');
    roofs.updateRoofs(now, p, p.y, false);
    snow.updateSnow(now, p);
    step(p.x, p.z);
    lights.syncLightVis();
    renderer.render(scene, camera);
    return performance.now() - now;
  }

  const times = { noon: [] as number[], night: [] as number[] };
  for (let round = 0; round < ROUNDS; round++) {
    for (const [name, ph, w] of [
      ['noon', 0.5, 'clear'],
      ['night', 0, 'rain'],
    ] as const) {
      day.setDay({ len: 2400, ph, paused: true }, 0);
      weather.setWeather({ w, types: { clear: CLEAR, rain: RAIN } }, 0);
      for (let i = 0; i < FRAMES; i++) {
        const time = frame((i / FRAMES) * Math.PI * 2);
        // The first frames compile shaders and change the lights.
        if (i > 4) times[name].push(time);
        await new Promise(requestAnimationFrame);
      }
    }
  }
  const [noon, night] = [times.noon, times.night].map(quiet);
  report('night: frame at noon', noon, 'ms');
  report('night: frame at midnight in rain', night, 'ms');
  report('night: midnight against noon', night / noon, 'times');
}

function never(): never {
  throw new Error('No sound is played here');
}

/** The lower quarter: on a busy machine the rest tells more about the machine. */
function quiet(values: number[]): number {
  return values.sort((a, b) => a - b)[Math.floor(values.length / 4)];
}
