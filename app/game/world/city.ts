import type { Camera, Group, Material, Scene } from 'three';
import type { CatalogEntry } from '../catalog/types';
import type { PlacedObject } from '../sim/types';
import type { Send } from '../wire';
import type { Chunk, KindModel, ObjectEntry, ObjectListener, PaintableObjects, World } from './types';

/** What the streamed city uses of the rest of the game. */
export interface CityEnv {
  scene: Scene;
  send: Send;
  /** Monotonic clock in milliseconds. */
  clock: () => number;
  catalog: ReadonlyMap<string, CatalogEntry>;
  terrain: CityTerrain;
  collision: CityCollision;
  paint: PaintableObjects;
  /** True while the loading screen is up: bigger time budgets, chunks shown at once. */
  loading: () => boolean;
  /** Marks loading activity. */
  loadTouch: () => void;
  /** True while the world builder is open: markers and objects of all events are drawn. */
  builderOpen: () => boolean;
  /** Called once for every material that is drawn (snow cover). */
  prepareMaterial?: (material: Material) => void;
  /** Anisotropic filtering the renderer offers. */
  maxAnisotropy?: number;
}

export interface CityTerrain {
  raw(x: number, z: number): number;
  height(x: number, z: number): number;
  any(x0: number, z0: number, x1: number, z1: number): boolean;
  touches(cx: number, cz: number): boolean;
}

export interface CityCollision {
  colAdd(o: PlacedObject): void;
  colRemove(id: number): void;
}

/** Rectangle seen around the player at view factor 1: half width, depth towards −z and towards +z, metres. */
export interface ViewRect {
  side: number;
  fwd: number;
  back: number;
}

/** The streamed city: what the frame loop, the dispatcher and other features call. */
export interface City {
  /** None until the welcome. */
  readonly world: World | null;
  /** Creates the world once; a second call does nothing. */
  buildWorld(half: number): void;
  setViewRect(rect: ViewRect): void;

  /** Once per frame. `extra` is a second centre that is looked at (surveillance camera). */
  updateWorld(px: number, pz: number, viewFactor: number, extra?: { x: number; z: number }): void;
  /** Once per frame, right after `updateWorld`; `busyMs` is the last frame's main-thread work. */
  pumpStream(busyMs: number): void;
  /** Once per frame before the render: follows materials whose colour is animated. */
  updateDrawn(): void;

  onObjs(message: { cx?: unknown; cz?: unknown; list?: unknown }): void;
  onObjsDone(message: { q?: unknown }): void;
  onObjAdd(o: PlacedObject): void;
  onObjDel(id: number): void;
  onObjBatch(message: { del?: unknown; add?: unknown }): void;
  /** Replaces the running events (`ev` of the welcome, `active` of `events`). */
  setEvents(codes: unknown): void;
  readonly activeEvents: ReadonlySet<string>;
  /** Shows and hides markers and event objects; call it when the world builder opens or closes. */
  syncMarkers(): void;
  /** After the terrain changed within [x0, z0, x1, z1]: new ground, objects seated anew. */
  terrRefresh(box: readonly [number, number, number, number]): void;

  /** Runs at once while nothing waits, else after everything that waits (paint, `objs_done`). */
  streamFn(work: () => void): void;
  readonly streamLength: number;
  /** Chunks in view that are not built yet. */
  readonly worldMissing: number;
  /** Object requests the server has not closed. */
  readonly loadOpen: ReadonlySet<number>;
  /** Forgets open requests; call it when a welcome arrives, before `buildWorld`. */
  resetRequests(): void;

  chunkAt(x: number, z: number): Chunk | undefined;
  objectOf(id: number): ObjectEntry | undefined;
  addListener(listener: ObjectListener): void;

  /** The kind's shared model. */
  kindModel(kind: string, ln?: unknown): KindModel;
  /** A copy of the kind's model to be drawn on its own (bags, previews); shares geometry and materials. */
  makeModel(kind: string, ln?: unknown): Group;
  /** Forgets the model of a kind whose catalog entry changed and rebuilds its loaded objects. */
  dropKind(kind: string): void;

  /** Counts for the console command `zqPerf`. */
  stats(camera?: Camera): CityStats;
}

export interface CityStats {
  fps: number;
  chunksVisible: number;
  chunksHidden: number;
  objects: number;
  queue: number;
}
