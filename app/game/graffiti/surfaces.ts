import { Box3, type BufferGeometry, type Group, type LineLoop, type Material, Mesh } from 'three';
import { SURFACES, type WallRecord } from '../paint/graffitiWorldData';
import { PaintSurface } from '../paint/PaintSurface';
import { linkOffset, type SurfaceFrame } from '../paint/paintLink';
import { MAX_OID, splitSurfaceId, surfaceIdOf } from '../paint/paintProtocol';
import { SPILL_PX } from '../paint/strokeShape';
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

/** One paintable surface. Until it is painted it costs only its ray target. */
export interface SurfaceEntry {
  ref: SurfaceRef;
  sid: number;
  node: ObjectNode;
  candidate: ReliefCandidate;
  face: PaintFace;
  frame: SurfaceFrame;
  surface: PaintSurface;
  targets: Target[];
  /** Set while the face stands upright: where it is, for the spray tool. */
  wall: WallRecord | undefined;
  /** What is drawn on the face; made at the first need. */
  layer: Group | undefined;
  painted: boolean;
  outline: LineLoop | undefined;
  /** The server was told its size. */
  sizeSent: boolean;
}

/** A mesh that rays can hit: a part of an object, which only hides, or the target of a surface. */
export interface Target {
  mesh: Mesh;
  node: ObjectNode;
  entry: SurfaceEntry | undefined;
}

interface PaintedObject {
  oid: number;
  node: ObjectNode;
  relief: boolean;
  bounds: Box3;
  /** Its surfaces by face index; missing until somebody needs them. */
  entries: Map<number, SurfaceEntry> | undefined;
  blockers: { part: PlacedMesh; target: Target }[];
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
  /** Appends what rays can hit within a rectangle, without what is hidden; keeps the wall records there true. */
  near(x0: number, z0: number, x1: number, z1: number, list: Target[]): Target[];
  /** The group in the frame of a face that holds everything drawn on it. */
  layerOf(entry: SurfaceEntry): Group;
}

/**
 * Finds and holds the paintable surfaces of the loaded world. An object is only noted when it loads; its faces are
 * made when the player comes near, when paint or stickers arrive for it, or when paint beside it can spill over.
 */
export function createSurfaces(env: SurfacesEnv): Surfaces {
  const objects = new Map<number, PaintedObject>();
  const byNode = new Map<ObjectNode, PaintedObject>();
  const bySid = new Map<number, SurfaceEntry>();
  const { gridAdd, gridRemove, gridQuery } = createSurfaceGrid<Target>();
  const objectGrid = createSurfaceGrid<PaintedObject>();
  const box = new Box3();

  function registerNode(node: ObjectNode, objectId: number, { relief }: { relief: boolean }) {
    const oid = Number(objectId);
    if (!Number.isSafeInteger(oid) || oid < 1 || oid > MAX_OID) return;
    const before = objects.get(oid);
    if (before) unregisterNode(before.node);
    const object: PaintedObject = {
      oid,
      node,
      relief,
      bounds: boundsOf(node),
      entries: undefined,
      blockers: [],
    };
    objects.set(oid, object);
    byNode.set(node, object);
    objectGrid.gridAdd(object, object.bounds);
    if (env.isAwaited(oid) || isBesidePaint(object)) open(object);
  }

  function unregisterNode(node: ObjectNode) {
    const object = byNode.get(node);
    if (!object) return;
    env.endStroke(object.oid);
    byNode.delete(node);
    objects.delete(object.oid);
    objectGrid.gridRemove(object);
    for (const { target } of object.blockers) gridRemove(target);
    for (const entry of object.entries?.values() ?? []) {
      entry.surface.onUse = null;
      env.removed(entry);
      unlinkNeighbors(entry);
      for (const target of entry.targets) gridRemove(target);
      SURFACES.delete(entry.sid);
      bySid.delete(entry.sid);
      freeLayer(entry);
    }
  }

  function moveNode(node: ObjectNode) {
    const object = byNode.get(node);
    if (!object) return;
    object.bounds = boundsOf(node);
    objectGrid.gridAdd(object, object.bounds);
    if (!object.entries) return;
    for (const { part, target } of object.blockers) {
      part.matrix.multiplyMatrices(node.matrixWorld, part.mesh.matrixWorld);
      placeBlocker(part, target);
    }
    for (const entry of object.entries.values()) {
      unlinkNeighbors(entry);
      place(entry);
    }
    for (const entry of object.entries.values()) linkNeighbors(entry);
  }

  /** Makes the surfaces of an object. */
  function open(object: PaintedObject): Map<number, SurfaceEntry> {
    if (object.entries) return object.entries;
    const { oid, node } = object;
    object.entries = new Map();
    const { faces, parts } = numberFaces(node.model.root, node.matrixWorld);
    const candidates = faces.map((face) => ({
      ...face,
      face: placeFace(face.shape, face.part.matrix),
      covered: false,
      relief: [],
    }));
    if (object.relief) markRelief(candidates);
    for (const part of parts) {
      const mesh = new Mesh<BufferGeometry, Material | Material[]>(part.mesh.geometry, part.mesh.material);
      mesh.matrixAutoUpdate = false;
      const target = { mesh, node, entry: undefined };
      object.blockers.push({ part, target });
      placeBlocker(part, target);
    }
    for (const candidate of candidates) {
      if (candidate.covered) continue;
      const entry = createSurface(oid, node, candidate);
      object.entries.set(candidate.mi, entry);
      linkNeighbors(entry);
      env.added(entry);
    }
    return object.entries;
  }

  function placeBlocker({ mesh, matrix }: PlacedMesh, target: Target) {
    const geometry = target.node.reshaped.get(mesh) ?? mesh.geometry;
    target.mesh.geometry = geometry;
    target.mesh.matrix.copy(matrix);
    target.mesh.matrixWorld.copy(matrix);
    if (!geometry.boundingBox) geometry.computeBoundingBox();
    if (geometry.boundingBox) gridAdd(target, box.copy(geometry.boundingBox).applyMatrix4(matrix));
  }

  function createSurface(oid: number, node: ObjectNode, candidate: ReliefCandidate): SurfaceEntry {
    const { mi, face, shape } = candidate;
    const ref = { oid, mi, key: `${oid}:${mi}` };
    const sid = surfaceIdOf(oid, mi);
    const surface = new PaintSurface({ id: sid, widthM: face.widthM, heightM: face.heightM });
    surface.graffitiRef = ref;
    surface.isShown = () => node.shown;
    const entry: SurfaceEntry = {
      ref,
      sid,
      node,
      candidate,
      face,
      frame: frameOf(face, surface),
      surface,
      targets: [],
      wall: undefined,
      layer: undefined,
      painted: false,
      outline: undefined,
      sizeSent: false,
    };
    surface.onUse = () => buildOverlay(entry);
    const addTarget = (geometry: BufferGeometry, isRelief: boolean) => {
      const mesh = makeProxy(geometry);
      const scale = { u: face.scaleU, v: face.scaleV };
      mesh.userData = { surface, graffitiRef: ref, graffitiScale: scale, graffitiRelief: isRelief };
      entry.targets.push({ mesh, node, entry });
    };
    addTarget(faceGeometry(shape), false);
    for (const part of candidate.relief) {
      const { proxy, uv } = projectRelief(candidate, part);
      addTarget(flatGeometry(proxy, uv), true);
    }
    bySid.set(sid, entry);
    place(entry);
    return entry;
  }

  /** Gives a surface its place in the world, at first and after its object has moved. */
  function place(entry: SurfaceEntry) {
    const { candidate, surface, sid } = entry;
    candidate.face = placeFace(candidate.shape, candidate.part.matrix);
    entry.face = candidate.face;
    entry.frame = frameOf(entry.face, surface);
    entry.wall = wallOf(entry.face);
    SURFACES.delete(sid);
    for (const [i, target] of entry.targets.entries()) {
      placeProxy(target.mesh, candidate.part.matrix, entry.face, i === 0);
      gridAdd(target, boundsOfFace(entry.face, box));
    }
  }

  /** Paint mist reaches over the edge onto faces that continue this one. */
  function linkNeighbors(entry: SurfaceEntry) {
    const { surface, frame } = entry;
    for (const { entry: other } of around(boundsOfFace(entry.face, box), surface.pxPerM)) {
      if (!other || other === entry || surface.neighbors.some((link) => link.surface === other.surface))
        continue;
      const offset = linkOffset(frame, other.frame, SPILL_PX);
      if (!offset) continue;
      surface.neighbors.push({ surface: other.surface, ox: offset.ox, oy: offset.oy });
      other.surface.neighbors.push({ surface, ox: -offset.ox, oy: -offset.oy });
    }
  }

  function unlinkNeighbors({ surface }: SurfaceEntry) {
    for (const { surface: other } of surface.neighbors) {
      const back = other.neighbors.findIndex((link) => link.surface === surface);
      if (back >= 0) other.neighbors.splice(back, 1);
    }
    surface.neighbors.length = 0;
  }

  /** Everything that mist of a surface could reach. */
  function around({ min, max }: Box3, pxPerM: number): Target[] {
    const reach = spillReach(pxPerM);
    return gridQuery(min.x - reach, min.z - reach, max.x + reach, max.z + reach, []);
  }

  function isBesidePaint({ bounds }: PaintedObject): boolean {
    return around(bounds, 256).some(({ entry }) => entry?.painted);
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
    const { candidate, face, surface } = entry;
    const { min, max } = boundsOfFace(face, box);
    const reach = spillReach(surface.pxPerM);
    openWithin(min.x - reach, min.z - reach, max.x + reach, max.z + reach);
    if (entry.painted) return;
    entry.painted = true;
    const layer = layerOf(entry);
    const material = makePaintMaterial();
    surface.material = material;
    layer.add(makeOverlay(face, candidate.shape, material));
    const thickness = isGlass(candidate.material) ? glassThickness(face, glassFaces(entry)) : 0;
    if (thickness > 0) {
      const back = makeGlassBack(candidate.shape, material, thickness, candidate.part.matrix);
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
      entry.node.add(entry.layer);
      entry.layer.updateMatrixWorld(true);
    }
    return entry.layer;
  }

  function freeLayer({ surface, layer, candidate, targets }: SurfaceEntry) {
    surface.reset();
    surface.material?.dispose();
    for (const material of surface.extraMaterials) material.dispose();
    for (const { mesh } of targets) mesh.removeFromParent();
    if (!layer) return;
    layer.removeFromParent();
    const shared = faceGeometry(candidate.shape);
    for (const child of layer.children) {
      const { geometry } = child as Mesh;
      if (geometry !== shared) geometry.dispose();
    }
  }

  return {
    registerNode,
    unregisterNode,
    moveNode,
    get(sid) {
      const object = objects.get(splitSurfaceId(sid).oid);
      if (object) open(object);
      return bySid.get(sid);
    },
    ofObject(oid) {
      const object = objects.get(oid);
      return object ? open(object).values() : [];
    },
    near(x0, z0, x1, z1, list) {
      openWithin(x0, z0, x1, z1);
      const start = list.length;
      gridQuery(x0, z0, x1, z1, list);
      let kept = start;
      for (let i = start; i < list.length; i++) {
        const target = list[i];
        const { shown } = target.node;
        if (shown) list[kept++] = target;
        const { entry } = target;
        if (entry?.wall && shown !== SURFACES.has(entry.sid)) {
          if (shown) SURFACES.set(entry.sid, entry.wall);
          else SURFACES.delete(entry.sid);
        }
      }
      list.length = kept;
      return list;
    },
    layerOf,
  };
}

const spillReach = (pxPerM: number) => SPILL_PX / pxPerM + 0.1;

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
