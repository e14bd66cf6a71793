import type { Group, Material, Mesh, Scene } from 'three';
import type { CatalogEntry } from '../catalog/types';
import type { ViewRect } from '../core/session';
import { colAdd, colRemove } from '../sim/collision';
import { toNumber } from '../sim/math';
import type { PlacedObject, Point, SimWorld } from '../sim/types';
import type { Send } from '../wire';
import { createBatches } from './batches';
import { createStreaming } from './chunkRequests';
import { createChunks } from './chunks';
import { CHUNK } from './groundMesh';
import { createKindModels } from './kindModels';
import { type CutAway, createPlacedObjects } from './placedObjects';
import { readObjects } from './readObjects';
import { createStreamQueue } from './streamQueue';
import { loadTerrain, type Terrain, type TerrainBox, terrainDesc } from './terrain';
import type { Chunk, KindModel, ObjectEntry, ObjectListener, PaintableObjects, World } from './types';

/** What the streamed city uses of the rest of the game. */
export interface CityEnv {
  scene: Scene;
  send: Send;
  /** Monotonic clock in milliseconds. */
  clock: () => number;
  catalog: ReadonlyMap<string, CatalogEntry>;
  terrain: Terrain;
  /** The collision grid is filled here. */
  sim: SimWorld;
  paint: PaintableObjects;
  /** True while the loading screen is up: bigger time budgets, chunks shown at once. */
  loading: () => boolean;
  /** Marks loading activity. */
  loadTouch: () => void;
  /** True while the world builder is open: markers and objects of all events are drawn. */
  builderOpen: () => boolean;
  /** Every added and deleted object of the whole world, loaded or not (map index, builder history). */
  changes?: { added(o: PlacedObject): void; deleted(id: number): void };
  /** The terrain changed (map relief). */
  terrainChanged?: () => void;
  /** Kinds that move in the wind. */
  sways?: (kind: string) => boolean;
  /** Called once for every material that is drawn (snow cover). */
  prepareMaterial?: (material: Material) => void;
  /** A new batch was made: its shader and picture can go to the graphics card before it is first seen. */
  prepareBatch?: (batch: Mesh) => void;
  /** Anisotropic filtering the renderer offers. */
  maxAnisotropy?: number;
}

/** The streamed city: what the frame loop, the dispatcher and other features call. */
export interface City {
  /** None until the welcome. */
  readonly world: World | null;
  /** Creates the world once; a second call does nothing. */
  buildWorld(half: number): void;
  setViewRect(rect: ViewRect): void;
  /** Forgets open requests; call it when a welcome arrives, before `buildWorld`. */
  resetRequests(): void;

  /**
   * Once per frame. `sight` is how far the fog lets the player see at eye height (0 from above), `extra` a
   * second centre that is looked at (surveillance camera).
   */
  updateWorld(px: number, pz: number, viewFactor: number, sight?: number, extra?: Point | null): void;
  /** Once per frame, right after `updateWorld`; `busyMs` is the last frame's main-thread work. */
  pumpStream(busyMs: number): void;
  /** Once per frame before the render: follows materials whose colour is animated. */
  followColours(): void;

  onTerr(message: { defs?: unknown; list?: unknown }): void;
  onObjs(message: { cx?: unknown; cz?: unknown; list?: unknown }): void;
  onObjsDone(message: { q?: unknown }): void;
  onObjAdd(o: PlacedObject): void;
  onObjDel(id: number): void;
  onObjBatch(message: { del?: unknown; add?: unknown }): void;
  /** Replaces the running events (`ev` of the welcome, `active` of `events`). */
  setEvents(codes: unknown): void;
  readonly activeEvents: ReadonlySet<string>;
  cutAway: CutAway;
  /** Shows and hides markers and event objects; call it when the world builder opens or closes. */
  syncMarkers(): void;

  /** Runs at once while nothing waits, else after everything that waits (paint). */
  streamFn(work: () => void): void;
  readonly streamLength: number;
  /** Chunks in view that are not built yet. */
  readonly worldMissing: number;
  /** When they were last looked for, ms. */
  readonly lookedAt: number;
  /** Object requests the server has not closed. */
  readonly loadOpen: ReadonlySet<number>;

  chunkAt(x: number, z: number): Chunk | undefined;
  /** Visits the loaded objects of the nine chunks around a point. */
  eachAround(p: Readonly<Point>, visit: (entry: ObjectEntry) => void): void;
  /** Visits the loaded objects of every chunk that lies within a distance of a point on each axis, m. */
  eachWithin(p: Readonly<Point>, reach: number, visit: (entry: ObjectEntry) => void): void;
  /** Number of loaded objects. */
  readonly loaded: number;
  objectOf(id: number): ObjectEntry | undefined;
  addListener(listener: ObjectListener): void;

  /** The kind's shared model. */
  kindModel(kind: string, ln?: unknown): KindModel;
  /** A copy of the kind's model to be drawn on its own (bags, previews); shares geometry and materials. */
  makeModel(kind: string, ln?: unknown): Group;
  /** Kinds that may be needed: their models are made while there is time. */
  prepareKinds(kinds: Iterable<string>): void;
  /** Makes the next of them; false: all are made. */
  prepareNext(): boolean;
  /** After the catalog entry of a kind changed: its loaded objects are built anew. */
  rebuildKind(kind: string): void;
  /** What only the welcome brings, for the graphics card to know before. */
  samples(): Mesh[];

  stats(): CityStats;
}

export interface CityStats {
  fps: number;
  chunksVisible: number;
  chunksHidden: number;
  objects: number;
  queue: number;
}

export function createCity(env: CityEnv): City {
  const { scene, terrain, sim, paint } = env;
  const listeners: ObjectListener[] = [];
  const models = createKindModels(env);
  const batches = createBatches(env);
  scene.add(batches.group);
  const objects = createPlacedObjects({
    models,
    batches,
    terrain,
    paint,
    listeners,
    collision: { colAdd: (o) => colAdd(sim, o), colRemove: (id) => colRemove(sim, id) },
    builderOpen: env.builderOpen,
  });
  const chunks = createChunks({ ...env, release: objects.release, shown: objects.showChunk });
  const streaming = createStreaming({ ...env, chunks });
  const ahead = new Set<string>();
  const queue = createStreamQueue({ ...env, spare: prepareNext });

  function prepareNext(): boolean {
    // The pictures of ground tiles take longest.
    const kinds = [...ahead];
    const kind = kinds.find((one) => one.startsWith('ground_')) ?? kinds[0];
    if (kind === undefined) return false;
    ahead.delete(kind);
    // Before there is a world nobody knows which kinds stand in it: their geometry would only take room.
    batches.prepare(models.model(kind), chunks.world !== null);
    return true;
  }

  function terrRefresh([x0, z0, x1, z1]: TerrainBox): void {
    env.terrainChanged?.();
    const touches = (chunk: Chunk, margin: number) =>
      chunk.x1 + margin >= x0 &&
      chunk.x0 - margin <= x1 &&
      chunk.z1 + margin >= z0 &&
      chunk.z0 - margin <= z1;
    for (const chunk of chunks.world?.chunks.values() ?? []) {
      if (touches(chunk, 0)) {
        chunks.applyChunkGround(chunk);
        objects.reseat(chunk);
      } else if (touches(chunk, CHUNK)) {
        // Floors reach over the edge of their chunk.
        objects.reseat(chunk, true);
      }
    }
  }

  /** Terrain pieces change the height field; true when the object was one. */
  function addTerrain(o: PlacedObject): boolean {
    if (!terrain.isKind(o.k)) return false;
    const piece = terrain.add(terrainDesc(o));
    if (piece) terrRefresh(terrain.bbox(piece));
    return true;
  }

  function build(o: PlacedObject): void {
    const chunk = chunks.chunkAt(o.x, o.z);
    if (chunk) objects.addObject(chunk, o);
  }

  function eachWithin({ x, z }: Readonly<Point>, reach: number, visit: (entry: ObjectEntry) => void): void {
    const x0 = Math.floor((x - reach) / CHUNK) * CHUNK;
    const z0 = Math.floor((z - reach) / CHUNK) * CHUNK;
    for (let cx = x0; cx <= x + reach; cx += CHUNK) {
      for (let cz = z0; cz <= z + reach; cz += CHUNK) chunks.chunkAt(cx, cz)?.objs.forEach(visit);
    }
  }

  function onObjDel(id: number): void {
    env.changes?.deleted(id);
    const piece = terrain.remove(id);
    if (piece) {
      terrRefresh(terrain.bbox(piece));
      return;
    }
    queue.strike(id);
    objects.removeObject(id);
  }

  return {
    get world() {
      return chunks.world;
    },
    buildWorld(half) {
      // From now on the map tells which kinds are needed.
      ahead.clear();
      chunks.buildWorld(half);
    },
    setViewRect: streaming.setViewRect,
    resetRequests: streaming.resetRequests,
    updateWorld: streaming.updateWorld,
    pumpStream: queue.pumpStream,
    followColours: () => batches.followColours(env.loading()),

    onTerr(message) {
      loadTerrain(terrain, message);
      terrRefresh([-1e9, -1e9, 1e9, 1e9]);
    },
    onObjs({ cx, cz, list }) {
      const chunk = streaming.claimAnswer(toNumber(cx), toNumber(cz));
      if (!chunk || !Array.isArray(list)) return;
      queue.addObjects({
        list: readObjects(list),
        build: (o) => objects.addObject(chunk, o),
        wanted: () => chunks.chunkAt(chunk.x0, chunk.z0) === chunk,
      });
    },
    onObjsDone({ q }) {
      queue.streamFn(() => streaming.closeRequest(toNumber(q)));
    },
    onObjAdd(added) {
      for (const o of readObjects([added])) {
        env.changes?.added(o);
        if (!addTerrain(o)) build(o);
      }
    },
    onObjDel,
    onObjBatch({ del, add }) {
      if (Array.isArray(del)) for (const id of del) onObjDel(toNumber(id));
      const added = Array.isArray(add) ? readObjects(add) : [];
      for (const o of added) env.changes?.added(o);
      queue.addObjects({ list: added.filter((o) => !addTerrain(o)), build });
    },
    setEvents: objects.setEvents,
    get activeEvents() {
      return objects.activeEvents;
    },
    cutAway: objects.cutAway,
    syncMarkers: objects.syncMarkers,

    streamFn: queue.streamFn,
    get streamLength() {
      return queue.length;
    },
    get worldMissing() {
      return streaming.worldMissing;
    },
    get lookedAt() {
      return streaming.lookedAt;
    },
    loadOpen: streaming.loadOpen,

    chunkAt: chunks.chunkAt,
    eachAround: (p, visit) => eachWithin(p, CHUNK, visit),
    eachWithin,
    get loaded() {
      return objects.loaded;
    },
    objectOf: objects.objectOf,
    addListener(listener) {
      listeners.push(listener);
    },

    kindModel: models.model,
    makeModel: models.makeModel,
    prepareKinds(kinds) {
      // A kind that is built at its true length has many models; which, only its objects tell.
      for (const kind of kinds)
        if (env.catalog.has(kind) && !env.catalog.get(kind)?.lenBuild) ahead.add(kind);
    },
    prepareNext,
    samples: chunks.samples,
    rebuildKind(kind) {
      const rebuild = () => {
        const rebuilt = objects.takeKind(kind);
        for (const model of models.drop(kind)) batches.drop(model);
        for (const o of rebuilt) build(o);
      };
      if (paint.keepPaint) paint.keepPaint(rebuild);
      else rebuild();
    },

    stats() {
      const all = [...(chunks.world?.chunks.values() ?? [])];
      const visible = all.filter((chunk) => chunk.visible).length;
      return {
        fps: Math.round(1000 / queue.frameEma),
        chunksVisible: visible,
        chunksHidden: all.length - visible,
        objects: all.reduce((sum, chunk) => sum + chunk.objs.size, 0),
        queue: queue.length,
      };
    },
  };
}
