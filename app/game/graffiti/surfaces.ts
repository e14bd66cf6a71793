import { Box3, type BufferGeometry, type Group, type LineLoop, type Material, Mesh, type Ray } from 'three';
import { SURFACES, type WallRecord } from '../paint/graffitiWorldData';
import { MAX_OID, splitSurfaceId, surfaceIdOf } from '../paint/paintProtocol';
import { MAX_TEX, SPILL_PX } from '../paint/strokeShape';
import { PaintSurface } from '../paint/wall/PaintSurface';
import { linkOffset } from '../paint/wall/paintLink';
import type { Neighbor } from '../paint/wall/paintWork';
import type { ObjectNode, PaintableObjects } from '../world/types';
import { numberFaces, type PaintFace, type PlacedMesh, placeFace } from './faces';
import {
  faceGeometry,
  flatGeometry,
  makeGlassBack,
  makeHull,
  makeLayer,
  makeOverlay,
  makePaintMaterial,
  makeProxy,
  placeProxy,
} from './paintLayer';
import { glassThickness, markRelief, projectRelief, type ReliefCandidate } from './relief';
import { boundsOfFace, frameOf, wallOf } from './surfaceFrame';
import { createSurfaceGrid } from './surfaceGrid';

export interface SurfaceRef {
  oid: number;
  mi: number;
  /** Object id and face index, joined by a colon. */
  key: string;
}

/** One paintable surface. What it needs to be hit, painted or drawn is made when that first happens. */
export interface SurfaceEntry {
  readonly ref: SurfaceRef;
  readonly sid: number;
  readonly node: ObjectNode;
  readonly candidate: ReliefCandidate;
  readonly face: PaintFace;
  readonly surface: PaintSurface;
  /** Where the face stands upright, for the spray tool; missing until the player is near. */
  wall: WallRecord | null | undefined;
  /** What is drawn on the face. */
  layer: Group | undefined;
  painted: boolean;
  outline: LineLoop | undefined;
  /** The server was told its size. */
  sizeSent: boolean;
}

/** Something that rays can hit: a part of an object, which only hides, or the target of a surface. */
interface Target {
  node: ObjectNode;
  part: PlacedMesh;
  entry: SurfaceEntry | undefined;
  /** The relief part that leads to the surface. */
  relief: ReliefCandidate | undefined;
  bounds: Box3;
  mesh: Mesh | undefined;
}

/** On the ground plane: x0, z0, x1, z1. */
export type Rectangle = readonly [number, number, number, number];

interface PaintedObject {
  oid: number;
  node: ObjectNode;
  relief: boolean;
  bounds: Box3;
  parts: PlacedMesh[];
  /** Its surfaces by face index; missing until somebody needs them. */
  entries: Map<number, SurfaceEntry> | undefined;
  targets: Target[];
}

export interface SurfacesEnv {
  /** Ends a stroke that runs on the object; its surfaces are about to go. */
  endStroke(oid: number): void;
  /** Whether something already waits for the surfaces of an object. */
  isAwaited(oid: number): boolean;
  added(entry: SurfaceEntry): void;
  removed(entry: SurfaceEntry): void;
}

export interface Surfaces extends Required<PaintableObjects> {
  get(sid: number): SurfaceEntry | undefined;
  ofObject(oid: number): Iterable<SurfaceEntry>;
  /**
   * Appends what rays can hit within a rectangle, without what is hidden, and keeps the wall records there true.
   * Ray targets of surfaces carry their entry in `userData`. With a ray, only what it can hit; `width` is how far
   * the real ray may lie beside it, m.
   */
  near(rectangle: Rectangle, list: Mesh[], ray?: Ray, width?: number): Mesh[];
  /** The group in the frame of a face that holds everything drawn on it. */
  layerOf(entry: SurfaceEntry): Group;
  /** Takes all paint off a face of an object, or with −1 off all of them; answers how many faces there are. */
  wipe(oid: number, mi: number): number;
}

/**
 * Finds and holds the paintable surfaces of the loaded world. An object is only noted when it loads; its faces are
 * found when the player comes near, when paint or stickers arrive for it, or when paint beside it can spill over.
 */
export function createSurfaces(env: SurfacesEnv): Surfaces {
  const objects = new Map<number, PaintedObject>();
  const byNode = new Map<ObjectNode, PaintedObject>();
  /** Those that were aimed at or painted. */
  const made = new Map<number, PaintSurface>();
  const { gridAdd, gridRemove, gridQuery } = createSurfaceGrid<Target>();
  const objectGrid = createSurfaceGrid<PaintedObject>();
  const paintGrid = createSurfaceGrid<SurfaceEntry>();
  const box = new Box3();
  const found: Target[] = [];
  /** Painted surfaces of objects that are built anew. Those whose part has gone wait here: it may come back. */
  const kept = new Map<number, PaintSurface>();
  let isRebuilding = false;

  function registerNode(node: ObjectNode, objectId: number, { relief }: { relief: boolean }) {
    const oid = Number(objectId);
    if (!Number.isSafeInteger(oid) || oid < 1 || oid > MAX_OID) return;
    const before = objects.get(oid);
    if (before) unregisterNode(before.node);
    const bounds = boundsOf(node);
    const object: PaintedObject = { oid, node, relief, bounds, parts: [], entries: undefined, targets: [] };
    objects.set(oid, object);
    byNode.set(node, object);
    objectGrid.gridAdd(object, bounds);
    if (env.isAwaited(oid) || paintAround(bounds).length > 0) open(object);
  }

  function unregisterNode(node: ObjectNode) {
    const object = byNode.get(node);
    if (!object) return;
    env.endStroke(object.oid);
    byNode.delete(node);
    objects.delete(object.oid);
    objectGrid.gridRemove(object);
    for (const target of object.targets) gridRemove(target);
    for (const entry of object.entries?.values() ?? []) {
      env.removed(entry);
      SURFACES.delete(entry.sid);
      paintGrid.gridRemove(entry);
      freePaint(entry);
    }
    if (!isRebuilding) dropKept(object.oid, -1);
    if (object.entries) linkAround(object.bounds);
  }

  function dropKept(oid: number, mi: number) {
    for (const [sid, surface] of kept) {
      const ref = splitSurfaceId(sid);
      if (ref.oid !== oid || (mi >= 0 && ref.mi !== mi)) continue;
      kept.delete(sid);
      surface.reset();
    }
  }

  function moveNode(node: ObjectNode) {
    const object = byNode.get(node);
    if (!object) return;
    const before = object.bounds;
    object.bounds = boundsOf(node);
    objectGrid.gridAdd(object, object.bounds);
    if (!object.entries) return;
    for (const { mesh, matrix } of object.parts) matrix.multiplyMatrices(node.matrixWorld, mesh.matrixWorld);
    for (const target of object.targets) gridRemove(target);
    object.targets = [];
    for (const entry of object.entries.values()) {
      entry.candidate.face = placeFace(entry.candidate.shape, entry.candidate.part.matrix);
      if (entry.painted) paintGrid.gridAdd(entry, boundsOfFace(entry.face, box));
    }
    addTargets(object, object.entries.values());
    linkAround(before.union(object.bounds));
  }

  /** Finds the surfaces of an object. */
  function open(object: PaintedObject): Map<number, SurfaceEntry> {
    if (object.entries) return object.entries;
    const { oid, node } = object;
    const { faces, parts } = numberFaces(node.model.root, node.matrixWorld);
    const candidates = faces.map((found): ReliefCandidate => {
      const face = placeFace(found.shape, found.part.matrix);
      return { ...found, face, covered: false, relief: [] };
    });
    if (object.relief) markRelief(candidates);
    const entries = new Map<number, SurfaceEntry>();
    for (const candidate of candidates) {
      if (!candidate.covered) entries.set(candidate.mi, createSurface(oid, node, candidate));
    }
    object.parts = parts;
    object.entries = entries;
    addTargets(object, entries.values());
    linkAround(object.bounds);
    for (const entry of entries.values()) env.added(entry);
    return entries;
  }

  function createSurface(oid: number, node: ObjectNode, candidate: ReliefCandidate): SurfaceEntry {
    const sid = surfaceIdOf(oid, candidate.mi);
    return {
      ref: { oid, mi: candidate.mi, key: `${oid}:${candidate.mi}` },
      sid,
      node,
      candidate,
      get face() {
        return candidate.face;
      },
      get surface() {
        return made.get(sid) ?? makeSurface(this);
      },
      wall: undefined,
      layer: undefined,
      painted: false,
      outline: undefined,
      sizeSent: false,
    };
  }

  function makeSurface(entry: SurfaceEntry): PaintSurface {
    const { widthM, heightM } = entry.face;
    const surface = new PaintSurface({ id: entry.sid, widthM, heightM });
    surface.isShown = () => entry.node.shown;
    surface.onUse = () => buildOverlay(entry);
    made.set(entry.sid, surface);
    return surface;
  }

  function addTargets({ node, parts, targets }: PaintedObject, entries: Iterable<SurfaceEntry>) {
    const add = (part: PlacedMesh, bounds: Box3, entry?: SurfaceEntry, relief?: ReliefCandidate) => {
      const target = { node, part, entry, relief, bounds, mesh: undefined };
      targets.push(target);
      gridAdd(target, bounds);
    };
    for (const part of parts) {
      const geometry = shapeOf(node, part);
      if (!geometry.boundingBox) geometry.computeBoundingBox();
      add(part, new Box3().copy(geometry.boundingBox ?? box.makeEmpty()).applyMatrix4(part.matrix));
    }
    for (const entry of entries) {
      const { part, relief } = entry.candidate;
      const bounds = boundsOfFace(entry.face, new Box3());
      entry.wall = undefined;
      SURFACES.delete(entry.sid);
      add(part, bounds, entry);
      for (const covered of relief) add(part, bounds, entry, covered);
    }
  }

  function makeMesh({ node, part, entry, relief }: Target): Mesh {
    if (!entry) {
      const blocker = new Mesh<BufferGeometry, Material | Material[]>(
        shapeOf(node, part),
        part.mesh.material,
      );
      blocker.matrixAutoUpdate = false;
      blocker.matrix.copy(part.matrix);
      blocker.matrixWorld.copy(part.matrix);
      return blocker;
    }
    const { face, candidate } = entry;
    const projected = relief && projectRelief(candidate, relief);
    const mesh = makeProxy(
      projected ? flatGeometry(projected.proxy, projected.uv) : faceGeometry(face.shape),
    );
    placeProxy(mesh, part.matrix, face, !relief);
    mesh.userData = {
      entry,
      get surface() {
        return entry.surface;
      },
      graffitiScale: { u: face.scaleU, v: face.scaleV },
      graffitiRelief: relief !== undefined,
    };
    return mesh;
  }

  function syncWall(entry: SurfaceEntry, shown: boolean) {
    entry.wall ??= wallOf(entry.face) ?? null;
    if (!entry.wall || shown === SURFACES.has(entry.sid)) return;
    if (shown) SURFACES.set(entry.sid, entry.wall);
    else SURFACES.delete(entry.sid);
  }

  /** Painted surfaces whose mist can reach into a box. */
  function paintAround({ min, max }: Box3): SurfaceEntry[] {
    return paintGrid.gridQuery(min.x - FARTHEST, min.z - FARTHEST, max.x + FARTHEST, max.z + FARTHEST, []);
  }

  function linkAround(bounds: Box3) {
    for (const entry of paintAround(bounds)) linkNeighbors(entry);
  }

  /** Paint mist reaches over the edge onto faces that continue this one. */
  function linkNeighbors({ sid, face, surface }: SurfaceEntry) {
    const reach = spillReach(surface.pxPerM);
    const { min, max } = boundsOfFace(face, box).expandByScalar(reach);
    const frame = frameOf(face);
    const linked = new Set([sid]);
    const neighbors: Neighbor[] = [];
    for (const { entry, bounds } of gridQuery(min.x, min.z, max.x, max.z, [])) {
      if (!entry || linked.has(entry.sid) || !bounds.intersectsBox(box)) continue;
      linked.add(entry.sid);
      const offset = linkOffset(frame, frameOf(entry.face), SPILL_PX);
      if (offset) neighbors.push({ surface: entry.surface, ...offset });
    }
    surface.link(neighbors);
  }

  function openWithin(x0: number, z0: number, x1: number, z1: number) {
    for (const object of objectGrid.gridQuery(x0, z0, x1, z1, [])) {
      const { min, max } = object.bounds;
      if (object.entries || max.x < x0 || min.x > x1 || max.z < z0 || min.z > z1) continue;
      open(object);
    }
  }

  /** The paint layer, built right before the first paint lands on the surface. */
  function buildOverlay(entry: SurfaceEntry) {
    if (entry.painted) return;
    const { candidate, face, surface } = entry;
    const bounds = boundsOfFace(face, new Box3()).expandByScalar(spillReach(surface.pxPerM));
    openWithin(bounds.min.x, bounds.min.z, bounds.max.x, bounds.max.z);
    entry.painted = true;
    paintGrid.gridAdd(entry, boundsOfFace(face, box));
    linkNeighbors(entry);

    const layer = layerOf(entry);
    const material = makePaintMaterial();
    surface.material = material;
    layer.add(makeOverlay(face, material));
    const thickness = isGlass(candidate.material) ? glassThickness(face, glassFaces(entry)) : 0;
    if (thickness > 0) {
      const back = makeGlassBack(face.shape, material, thickness, candidate.part.matrix);
      surface.extraMaterials.push(back.material);
      layer.add(back);
    }
    for (const part of candidate.relief) {
      const { hull, uv } = projectRelief(candidate, part);
      layer.add(makeHull(flatGeometry(hull, uv), material));
    }
    layer.updateMatrixWorld(true);
  }

  function* glassFaces({ ref, candidate }: SurfaceEntry) {
    for (const other of objects.get(ref.oid)?.entries?.values() ?? []) {
      if (other.candidate.part === candidate.part && isGlass(other.candidate.material)) yield other.face;
    }
  }

  function layerOf(entry: SurfaceEntry): Group {
    if (!entry.layer) {
      const { part, shape } = entry.candidate;
      entry.layer = makeLayer(part.mesh.matrixWorld, shape);
      entry.node.addOn(part.mesh, entry.layer);
      entry.layer.updateMatrixWorld(true);
    }
    return entry.layer;
  }

  function freePaint({ sid, layer, face }: SurfaceEntry) {
    const surface = made.get(sid);
    made.delete(sid);
    if (surface) {
      surface.onUse = null;
      surface.link([]);
      if (isRebuilding && (surface.texture || surface.isBusy)) {
        surface.isShown = () => false;
        kept.set(sid, surface);
      } else surface.reset();
      for (const material of [surface.material, ...surface.extraMaterials]) material?.dispose();
    }
    if (!layer) return;
    layer.removeFromParent();
    // The flat geometry belongs to every object of the kind.
    const shared = faceGeometry(face.shape);
    for (const { geometry } of layer.children as Mesh[]) if (geometry !== shared) geometry.dispose();
  }

  function get(sid: number): SurfaceEntry | undefined {
    const { oid, mi } = splitSurfaceId(sid);
    const object = objects.get(oid);
    return object && open(object).get(mi);
  }

  function ofObject(oid: number): Iterable<SurfaceEntry> {
    const object = objects.get(oid);
    return object ? open(object).values() : [];
  }

  return {
    registerNode,
    unregisterNode,
    moveNode,
    layerOf,
    get,
    ofObject,
    near([x0, z0, x1, z1], list, ray, width = 0) {
      openWithin(x0, z0, x1, z1);
      found.length = 0;
      for (const target of gridQuery(x0, z0, x1, z1, found)) {
        const { node, part, entry, bounds } = target;
        if (bounds.max.x < x0 || bounds.min.x > x1 || bounds.max.z < z0 || bounds.min.z > z1) continue;
        const shown = node.shows(part.mesh);
        if (entry) syncWall(entry, shown);
        if (!shown || (ray && !ray.intersectsBox(box.copy(bounds).expandByScalar(width)))) continue;
        target.mesh ??= makeMesh(target);
        list.push(target.mesh);
      }
      return list;
    },
    wipe(oid, mi) {
      dropKept(oid, mi);
      let wiped = 0;
      for (const { ref, sid } of ofObject(oid)) {
        if (mi >= 0 && ref.mi !== mi) continue;
        made.get(sid)?.wipe();
        wiped++;
      }
      return wiped;
    },
    keepPaint(work) {
      isRebuilding = true;
      try {
        work();
      } finally {
        isRebuilding = false;
      }
      for (const [sid, surface] of kept) {
        const entry = get(sid);
        if (!entry) continue;
        kept.delete(sid);
        entry.surface.adopt(surface);
        surface.reset();
      }
    },
  };
}

const spillReach = (pxPerM: number) => SPILL_PX / pxPerM + 0.1;
/** Long walls have few pixels for each metre, so their mist reaches farther; the longest counted here is 40 m. */
const FARTHEST = spillReach(MAX_TEX / 40);

/** Floors that follow the terrain have a shape of their own. */
function shapeOf(node: ObjectNode, { mesh }: PlacedMesh): BufferGeometry {
  return node.reshaped.get(mesh) ?? mesh.geometry;
}

function isGlass(material: Material | undefined): boolean {
  return material?.transparent === true && material.opacity < 0.95;
}

const modelBounds = new WeakMap<object, Box3>();

function boundsOf(node: ObjectNode): Box3 {
  node.updateWorldMatrix(true, false);
  const { root } = node.model;
  let bounds = modelBounds.get(root);
  if (!bounds) {
    bounds = new Box3().setFromObject(root);
    modelBounds.set(root, bounds);
  }
  return bounds.clone().applyMatrix4(node.matrixWorld);
}
