/*
 * Runs the city without a server or a frame loop: the generated objects are grouped by chunk, and
 * send plays the server by queueing answers that the next step delivers. One step does a frame's
 * work on the main thread and times it, and settle repeats steps until the city has nothing left
 * to load.
 */
import {
  AmbientLight,
  DirectionalLight,
  Fog,
  PerspectiveCamera,
  PointLight,
  Scene,
  WebGLRenderer,
} from 'three';
import { cityObjects } from '../../../devserver/city';
import { hills } from '../../../devserver/city/terrain';
import { BODY, MAP, MOVE, VIEW } from '../../../devserver/gameRules';
import { CATALOG_BY_KIND } from '../catalog/registry';
import type { PlacedObject, SimWorld } from '../sim/types';
import { createSimWorld } from '../sim/world';
import type { Message } from '../wire';
import { chunkKey } from './chunks';
import { type City, createCity } from './city';
import { CHUNK } from './groundMesh';
import { createTerrain, type Terrain } from './terrain';

export interface BenchCity {
  city: City;
  sim: SimWorld;
  terrain: Terrain;
  scene: Scene;
  camera: PerspectiveCamera;
  renderer: WebGLRenderer;
  /** One frame of the city at a point, without the render; returns its main-thread milliseconds. */
  step(x: number, z: number): number;
  /** Frames until everything around a point is loaded and shown. */
  settle(x: number, z: number): Promise<void>;
  loading: boolean;
  /** Milliseconds the city's clock is ahead of the page's: a walk need not take its time. */
  ahead: number;
}

/** The local server's city in a page without a server: for measurements and pictures. */
export function openBenchCity(width = innerWidth, height = innerHeight): BenchCity {
  const byChunk = new Map<number, PlacedObject[]>();
  const objects = cityObjects();
  for (const o of objects) {
    // Rounding down keeps the chunks on both sides of zero apart: half a chunk to the negative
    // side gives -1, not 0.
    const key = chunkKey(Math.floor(o.x / CHUNK), Math.floor(o.z / CHUNK));
    const list = byChunk.get(key);
    if (list) list.push(o);
    else byChunk.set(key, [o]);
  }

  const scene = new Scene();
  const camera = new PerspectiveCamera(70, width / height, 0.1, 200);
  const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  renderer.setSize(width, height);
  document.body.append(renderer.domElement);
  const sun = new DirectionalLight(0xfff0dd, 2.4);
  sun.position.set(60, 90, 40);
  scene.add(new AmbientLight(0xbfd4ea, 1.5), sun);
  scene.fog = new Fog(0xa9c4dc, 40, 80);
  scene.background = scene.fog.color;
  // Dark, yet they count: three.js compiles the number of point lights into the shaders of lit
  // materials.
  for (let i = 0; i < 14; i++) scene.add(new PointLight(0xffe2a0, 0, 30));

  const terrain = createTerrain();
  const sim = createSimWorld(terrain, () => 1);
  sim.COL = { ...BODY, kinds: {} };
  sim.MV = MOVE;

  const answers: (() => void)[] = [];
  function send(message: Message): boolean {
    // A chunk without objects is answered too, with an empty list, and the done message comes
    // after all chunks of its request.
    for (const [cx, cz] of message.c as [number, number][])
      answers.push(() => city.onObjs({ cx, cz, list: byChunk.get(chunkKey(cx, cz)) ?? [] }));
    answers.push(() => city.onObjsDone({ q: message.q }));
    return true;
  }

  const bench = {
    scene,
    camera,
    renderer,
    loading: true,
    ahead: 0,
    step(x: number, z: number) {
      const start = performance.now();
      // The splice empties the queue first: what the city asks for during an answer waits for the
      // next step.
      for (const answer of answers.splice(0)) answer();
      city.updateWorld(x, z, VIEW.max, (scene.fog as Fog).far);
      city.pumpStream(5);
      city.followColours();
      return performance.now() - start;
    },
    async settle(x: number, z: number) {
      bench.loading = true;
      // Eight quiet frames in a row are needed; one busy frame sets the count back to 0.
      for (let still = 0; still < 8; ) {
        bench.step(x, z);
        const busy = city.streamLength > 0 || city.worldMissing > 0 || city.loadOpen.size > 0;
        still = busy ? 0 : still + 1;
        await new Promise((done) => setTimeout(done));
      }
      bench.loading = false;
    },
  };
  const city = createCity({
    scene,
    send,
    clock: () => performance.now() + bench.ahead,
    catalog: CATALOG_BY_KIND,
    terrain,
    sim,
    paint: { registerNode() {}, unregisterNode() {} },
    loading: () => bench.loading,
    loadTouch() {},
    builderOpen: () => false,
    maxAnisotropy: renderer.capabilities.getMaxAnisotropy(),
  });
  city.onTerr({ list: hills() });
  city.buildWorld(MAP);
  city.prepareKinds(new Set(objects.map(({ k }) => k)));
  // Fills the same object and makes no copy: the city's clock and loading functions hold bench, so
  // a caller's change of ahead must reach it there.
  return Object.assign(bench, { city, sim, terrain });
}
