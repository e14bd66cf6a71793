import { BoxGeometry, type BufferGeometry, Group, type Material, Mesh, type Object3D } from 'three';
import { CHUNK, createGroundLook, terrainChunkGeo } from './groundMesh';
import type { Chunk, ObjectEntry, World } from './types';

export interface ChunksEnv {
  scene: Object3D;
  terrain: {
    /** Exact ground height. */
    raw(x: number, z: number): number;
    /** Whether terrain lies in the cell of these chunk numbers. */
    touches(cx: number, cz: number): boolean;
  };
  prepareMaterial?: (material: Material) => void;
  maxAnisotropy?: number;
  /** Releases an object whose chunk goes. */
  release: (entry: ObjectEntry) => void;
  /** The chunk is shown from now on, or no longer. */
  shown: (chunk: Chunk) => void;
}

/** A chunk as its owner writes it. */
export interface LoadedChunk extends Chunk {
  objs: Map<number, ObjectEntry>;
  visible: boolean;
  /** How far its objects stick out over its edges, m. */
  reach: number;
  /** Its own terrain mesh; none while the ground is the shared plane. */
  gGeo: BufferGeometry | undefined;
}

export interface LoadedWorld extends World {
  chunks: Map<number, LoadedChunk>;
  first: boolean;
}

export interface Chunks {
  readonly world: LoadedWorld | null;
  buildWorld(half: number): void;
  /** Builds the chunk with its ground; it is not shown yet. */
  buildChunk(cx: number, cz: number): LoadedChunk;
  disposeChunk(chunk: LoadedChunk): void;
  setVisible(chunk: LoadedChunk, visible: boolean): void;
  applyChunkGround(chunk: LoadedChunk): void;
  chunkAt(x: number, z: number): LoadedChunk | undefined;
  /** Flat ground, terrain and a wall, for the graphics card to know before there is a world. */
  samples(): Mesh[];
}

/** Chunk numbers joined to one number. */
export function chunkKey(cx: number, cz: number): number {
  return (cx + 32768) * 65536 + cz + 32768;
}

export function createChunks(env: ChunksEnv): Chunks {
  const { scene, terrain } = env;
  const look = createGroundLook(env.maxAnisotropy);
  env.prepareMaterial?.(look.flat);
  env.prepareMaterial?.(look.terrain);
  let world: LoadedWorld | null = null;

  function buildWorld(half: number): void {
    if (world) return;
    const cMin = Math.floor(-half / CHUNK);
    const cMax = Math.ceil(half / CHUNK) - 1;
    world = { half, chunks: new Map(), first: true, cMin, cMax };
    for (const edge of [-half, half]) {
      scene.add(boundary(2 * half, 0.5, 0, edge, look.wall), boundary(0.5, 2 * half, edge, 0, look.wall));
    }
  }

  function buildChunk(cx: number, cz: number): LoadedChunk {
    const x0 = cx * CHUNK;
    const z0 = cz * CHUNK;
    const group = new Group();
    group.matrixAutoUpdate = false;
    group.visible = false;
    const ground = new Mesh<BufferGeometry, Material>(look.plane, look.flat);
    ground.position.set(x0, 0, z0);
    ground.updateMatrix();
    ground.matrixAutoUpdate = false;
    group.add(ground);
    scene.add(group);
    const chunk: LoadedChunk = {
      ...{ cx, cz, x0, z0, x1: x0 + CHUNK, z1: z0 + CHUNK },
      ...{ group, ground, gGeo: undefined, objs: new Map(), visible: false, reach: 0 },
    };
    applyChunkGround(chunk);
    world!.chunks.set(chunkKey(cx, cz), chunk);
    return chunk;
  }

  function applyChunkGround(chunk: LoadedChunk): void {
    const before = chunk.gGeo;
    if (terrain.touches(chunk.cx, chunk.cz)) {
      chunk.gGeo = terrainChunkGeo(terrain.raw, chunk.x0, chunk.z0);
      chunk.ground.geometry = chunk.gGeo;
      chunk.ground.material = look.terrain;
    } else if (before) {
      chunk.gGeo = undefined;
      chunk.ground.geometry = look.plane;
      chunk.ground.material = look.flat;
    }
    before?.dispose();
  }

  return {
    get world() {
      return world;
    },
    buildWorld,
    buildChunk,
    applyChunkGround,
    disposeChunk(chunk) {
      world!.chunks.delete(chunkKey(chunk.cx, chunk.cz));
      scene.remove(chunk.group);
      for (const entry of chunk.objs.values()) env.release(entry);
      chunk.objs.clear();
      chunk.gGeo?.dispose();
    },
    setVisible(chunk, visible) {
      if (chunk.visible === visible) return;
      chunk.visible = visible;
      chunk.group.visible = visible;
      env.shown(chunk);
    },
    samples: () => [
      new Mesh(look.plane, look.flat),
      new Mesh(
        terrainChunkGeo(() => 0, 0, 0),
        look.terrain,
      ),
      new Mesh(look.plane, look.wall),
    ],
    chunkAt: (x, z) => world?.chunks.get(chunkKey(Math.floor(x / CHUNK), Math.floor(z / CHUNK))),
  };
}

function boundary(width: number, depth: number, x: number, z: number, material: Material): Mesh {
  const wall = new Mesh(new BoxGeometry(width, 1.5, depth), material);
  wall.position.set(x, 0.75, z);
  wall.updateMatrix();
  wall.matrixAutoUpdate = false;
  return wall;
}
