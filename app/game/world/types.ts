import type { BufferGeometry, Group, Mesh, Object3D } from 'three';
import type { CatalogEntry } from '../catalog/types';
import type { PlacedObject } from '../sim/types';

/**
 * The logical form of a kind: what picking, face numbering and paint work on.
 * Built once, shared by every object of the kind and never drawn itself: read only.
 */
export interface KindModel {
  /** Kind key, with the length step for kinds built at their true length. */
  readonly key: string;
  readonly entry: CatalogEntry | undefined;
  /** Meshes in the order in which faces are numbered; their matrices are relative to this group. */
  readonly root: Group;
  /** Horizontal planes, which follow the terrain and take no paint. */
  readonly floors: readonly Mesh[];
  readonly roofs: readonly Mesh[];
  /** How far it spreads from its origin over the ground, m. */
  readonly reach: number;
}

/**
 * A placed object's node: an empty scene node with the object's transform (`position`, `rotation.y`,
 * `scale`, `matrixWorld` are current). The object itself is drawn by the batches. Whatever is added to the
 * node (paint layers, stickers, outlines) is drawn in the object's frame and shown and hidden with it.
 */
export interface ObjectNode extends Object3D {
  readonly model: KindModel;
  /** Floors of this object that were laid over the terrain: mesh of the model to its own geometry. */
  readonly reshaped: ReadonlyMap<Mesh, BufferGeometry>;
  /** False while the object is not drawn: its chunk is only preloaded, its event does not run, a marker. */
  readonly shown: boolean;
  /** Whether a mesh of the model is drawn: the roof is left out for who is seen from above under it. */
  shows(part: Mesh): boolean;
  /** Adds what lies on a mesh of the model: it is left out of the picture together with it. */
  addOn(part: Mesh, thing: Object3D): void;
  /** Tilts the drawn object about the world's x and z axes through its origin, in radians (wind). */
  tilt(x: number, z: number): void;
}

/** A loaded object. */
export interface ObjectEntry {
  readonly o: PlacedObject;
  readonly node: ObjectNode;
  readonly chunk: Chunk;
  /** Editor marker: drawn only while the world builder is open. */
  readonly marker: boolean;
  /** Code of the seasonal event the object belongs to. */
  readonly ev: string | undefined;
}

/** One loaded square of the world, 32 m wide. */
export interface Chunk {
  readonly cx: number;
  readonly cz: number;
  readonly x0: number;
  readonly z0: number;
  readonly x1: number;
  readonly z1: number;
  /** Ground and object nodes. */
  readonly group: Group;
  readonly ground: Mesh;
  /** Loaded objects by id, in the order they were built. */
  readonly objs: ReadonlyMap<number, ObjectEntry>;
  /** False while the chunk is only preloaded. */
  readonly visible: boolean;
}

export interface World {
  /** Half the edge of the square map in metres. */
  readonly half: number;
  /** Loaded chunks by `chunkKey`, oldest first. */
  readonly chunks: ReadonlyMap<number, Chunk>;
  /** True until the first chunks around the player were built. */
  readonly first: boolean;
  /** Range of chunk numbers on both axes. */
  readonly cMin: number;
  readonly cMax: number;
}

/** Told about every loaded object: light pool, snow, window glass, sway, interaction scans join here. */
export interface ObjectListener {
  built?(entry: ObjectEntry): void;
  /** The terrain under the object changed: its height or the shape of its floors is new. */
  moved?(entry: ObjectEntry): void;
  /** Called before the object is taken away. */
  removed?(entry: ObjectEntry): void;
}

/** Paint hooks of the graffiti feature. */
export interface PaintableObjects {
  registerNode(node: ObjectNode, objectId: number, options: { relief: boolean }): void;
  unregisterNode(node: ObjectNode): void;
  /** The node's world transform changed; its faces keep their paint. */
  moveNode?(node: ObjectNode): void;
  /** Objects that are taken away and registered anew while `work` runs keep their paint. */
  keepPaint?(work: () => void): void;
}
