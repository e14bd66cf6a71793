import type { BufferGeometry, Mesh } from 'three';
import { evOfKind } from '../catalog/events';
import { NO_PAINT_CATS, NO_PAINT_KINDS } from '../catalog/registry';
import { inHide } from '../sim/bounds';
import type { PlacedObject } from '../sim/types';
import type { Batches, DrawnObject } from './batches';
import type { LoadedChunk } from './chunks';
import { floorReach, laidFloor } from './floors';
import type { KindModels } from './kindModels';
import { PlacedNode } from './objectNode';
import type { Chunk, ObjectEntry, ObjectListener, PaintableObjects } from './types';

export interface PlacedObjectsEnv {
  models: KindModels;
  batches: Batches;
  terrain: {
    height(x: number, z: number): number;
    any(x0: number, z0: number, x1: number, z1: number): boolean;
  };
  collision: { colAdd(o: PlacedObject): void; colRemove(id: number): void };
  paint: PaintableObjects;
  listeners: readonly ObjectListener[];
  builderOpen: () => boolean;
}

export interface PlacedObjects {
  /** Builds an object into its chunk; nothing when the chunk already has it. One of the same id elsewhere goes. */
  addObject(chunk: LoadedChunk, o: PlacedObject): void;
  /** Takes a loaded object away; false when it is not loaded. */
  removeObject(id: number): boolean;
  /** Takes all loaded objects of a kind away and returns them. */
  takeKind(kind: string): PlacedObject[];
  /** Releases what an object holds outside its chunk. */
  release(entry: ObjectEntry): void;
  objectOf(id: number): ObjectEntry | undefined;
  /** Number of loaded objects. */
  readonly loaded: number;
  /** Stands the chunk's objects, or just those with floors, on the terrain as it is now. */
  reseat(chunk: Chunk, floorsOnly?: boolean): void;
  /** Draws the chunk's objects, or no longer. */
  showChunk(chunk: Chunk): void;
  syncMarkers(): void;
  cutAway: CutAway;
  setEvents(codes: unknown): void;
  readonly activeEvents: ReadonlySet<string>;
}

/** Leaves an object or its roof out of the picture, or draws it again: the player stands under it, seen from above. */
export type CutAway = (entry: ObjectEntry, part: 'object' | 'roof', away: boolean) => void;

interface LoadedObject extends ObjectEntry {
  node: PlacedNode;
  chunk: LoadedChunk;
  drawn: DrawnObject;
  /** Has bodies in the collision grid. */
  solid: boolean;
  cutAway: boolean;
}

export function createPlacedObjects(env: PlacedObjectsEnv): PlacedObjects {
  const { models, batches, terrain, collision, paint, listeners } = env;
  const loaded = new Map<number, LoadedObject>();
  let activeEvents: ReadonlySet<string> = new Set();

  function addObject(chunk: LoadedChunk, o: PlacedObject): void {
    if (!o || chunk.objs.has(o.id)) return;
    // It stands elsewhere now; a second one could never be taken away.
    removeObject(o.id);
    const kind = o.k;
    const model = models.model(kind, o.ln);
    const node = new PlacedNode(model, chunk, (matrix) => drawn.setMatrix(matrix));
    place(node, o);
    for (const part of batches.looseOf(model)) {
      const copy = part.clone(false);
      copy.applyMatrix4(part.parent!.matrixWorld);
      node.add(copy);
    }
    const marker = Boolean(model.entry?.marker);
    const ev = evOfKind(kind);
    node.visible = gate(marker, ev);
    const drawn = batches.add(model, node.matrix, node.shown);
    const entry: LoadedObject = { o, node, chunk, marker, ev, drawn, solid: false, cutAway: false };
    chunk.objs.set(o.id, entry);
    chunk.reach = Math.max(chunk.reach, overhang(chunk, node));
    loaded.set(o.id, entry);
    seat(entry);
    if (paintable(entry, kind)) paint.registerNode(node, o.id, { relief: kind.startsWith('mp_') });
    syncBodies(entry);
    for (const listener of listeners) listener.built?.(entry);
  }

  function gate(marker: boolean, ev: string | undefined): boolean {
    return env.builderOpen() || (!marker && (ev === undefined || activeEvents.has(ev)));
  }

  function syncBodies(entry: LoadedObject): void {
    const solid = entry.ev === undefined || activeEvents.has(entry.ev);
    if (solid === entry.solid) return;
    entry.solid = solid;
    if (solid) collision.colAdd(entry.o);
    else collision.colRemove(entry.o.id);
  }

  /**
   * An unstacked object with floors stays at height 0 and its floors follow the terrain; every other object
   * stands rigid on the ground under its origin.
   */
  function seat({ o, node, drawn }: LoadedObject): void {
    const { x, z, y = 0 } = o;
    const { floors } = node.model;
    const laid = floors.length > 0 && y === 0;
    node.position.y = laid ? 0 : terrain.height(x, z) + y;
    node.updateMatrix();
    node.updateMatrixWorld(true);
    const before = new Map(node.reshaped);
    node.reshaped.clear();
    if (laid) {
      const scale = node.scale.y;
      for (const floor of floors) {
        const reach = floorReach(floor, node.matrix);
        if (terrain.any(x - reach, z - reach, x + reach, z + reach))
          node.reshaped.set(floor, laidFloor(floor, node.matrix, scale, terrain.height));
      }
    }
    drawn.setMatrix(node.matrix);
    if (before.size > 0 || node.reshaped.size > 0) drawn.reshape(node.reshaped);
    free(before);
  }

  function release(entry: ObjectEntry): void {
    const { o, node, drawn, solid } = entry as LoadedObject;
    for (const listener of listeners) listener.removed?.(entry);
    if (loaded.get(o.id) === entry) loaded.delete(o.id);
    if (solid) collision.colRemove(o.id);
    paint.unregisterNode(node);
    drawn.remove();
    free(node.reshaped);
    node.removeFromParent();
  }

  function syncMarkers(): void {
    for (const entry of loaded.values()) if (entry.marker || entry.ev !== undefined) showOrHide(entry);
  }

  function showOrHide({ node, drawn, marker, ev, cutAway }: LoadedObject): void {
    node.visible = gate(marker, ev) && !cutAway;
    drawn.setVisible(node.shown);
  }

  function removeObject(id: number): boolean {
    const entry = loaded.get(id);
    if (!entry) return false;
    entry.chunk.objs.delete(id);
    release(entry);
    return true;
  }

  return {
    addObject,
    release,
    syncMarkers,
    cutAway(entry, part, away) {
      const object = entry as LoadedObject;
      if (part === 'roof') {
        object.drawn.setRoof(!away);
        object.node.showRoof(!away);
        return;
      }
      object.cutAway = away;
      showOrHide(object);
    },
    removeObject,
    takeKind(kind) {
      const taken = [...loaded.values()].map(({ o }) => o).filter(({ k }) => String(k) === kind);
      for (const { id } of taken) removeObject(id);
      return taken;
    },
    objectOf: (id) => loaded.get(id),
    get loaded() {
      return loaded.size;
    },
    reseat(chunk, floorsOnly = false) {
      for (const entry of chunk.objs.values()) {
        if (floorsOnly && entry.node.model.floors.length === 0) continue;
        seat(entry as LoadedObject);
        paint.moveNode?.(entry.node);
        for (const listener of listeners) listener.moved?.(entry);
      }
    },
    showChunk(chunk) {
      for (const entry of chunk.objs.values()) {
        const { drawn, node } = entry as LoadedObject;
        drawn.setVisible(node.shown);
      }
    },
    setEvents(codes) {
      activeEvents = new Set(Array.isArray(codes) ? codes.map(String) : []);
      syncMarkers();
      for (const entry of loaded.values()) if (entry.ev !== undefined) syncBodies(entry);
    },
    get activeEvents() {
      return activeEvents;
    },
  };
}

function place(node: PlacedNode, o: PlacedObject): void {
  const { entry } = node.model;
  const s = o.s || 1;
  const ln = o.ln || 1;
  node.position.set(o.x, 0, o.z);
  node.rotation.y = o.r ?? 0;
  node.scale.set(entry?.lenBuild ? s : s * ln, entry?.hl ? s * ln : s, s);
  node.updateMatrix();
}

/** How far an object sticks out over the edges of its chunk at most, m. */
function overhang({ x0, z0, x1, z1 }: Chunk, { model, position: { x, z }, scale }: PlacedNode): number {
  const reach = model.reach * Math.max(scale.x, scale.z);
  return reach - Math.min(x - x0, x1 - x, z - z0, z1 - z);
}

function paintable({ o, node }: ObjectEntry, kind: string): boolean {
  const cat = node.model.entry?.cat;
  if ((cat !== undefined && NO_PAINT_CATS.has(cat)) || NO_PAINT_KINDS.has(kind)) return false;
  return !inHide(o.x, o.z);
}

function free(reshaped: ReadonlyMap<Mesh, BufferGeometry>): void {
  for (const geometry of reshaped.values()) geometry.dispose();
}
