import { type BufferGeometry, type Group, type Mesh, Object3D } from 'three';
import type { Chunk, KindModel, ObjectNode } from './types';

/** Joins its chunk's scene group only when something is attached: most nodes stay out of every frame. */
export class PlacedNode extends Object3D implements ObjectNode {
  readonly model: KindModel;
  readonly reshaped = new Map<Mesh, BufferGeometry>();
  readonly #chunk: Chunk;
  readonly #onTilt: (x: number, z: number) => void;

  constructor(model: KindModel, chunk: Chunk, onTilt: (x: number, z: number) => void) {
    super();
    this.model = model;
    this.#chunk = chunk;
    this.#onTilt = onTilt;
    this.matrixAutoUpdate = false;
  }

  get shown(): boolean {
    return this.visible && this.#chunk.visible;
  }

  tilt(x: number, z: number): void {
    this.#onTilt(x, z);
  }

  override add(...objects: Object3D[]): this {
    super.add(...objects);
    if (!this.parent && objects.length > 0) (this.#chunk.group as Group).add(this);
    return this;
  }
}
