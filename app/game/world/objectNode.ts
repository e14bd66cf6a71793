import { type BufferGeometry, Euler, Group, Matrix4, type Mesh, Object3D, Quaternion } from 'three';
import type { Chunk, KindModel, ObjectNode } from './types';

/** Joins its chunk's scene group only when something is attached: most nodes stay out of every frame. */
export class PlacedNode extends Object3D implements ObjectNode {
  readonly model: KindModel;
  readonly reshaped = new Map<Mesh, BufferGeometry>();
  readonly #chunk: Chunk;
  readonly #draw: (matrix: Matrix4) => void;
  /** What is attached; it leans with the drawn object. */
  #attached: Group | undefined;
  /** The part of it that stands on the roof. */
  #onRoof: Group | undefined;

  /** `draw` is given the transform that the object is drawn with, which may lean; it must not keep it. */
  constructor(model: KindModel, chunk: Chunk, draw: (matrix: Matrix4) => void) {
    super();
    this.model = model;
    this.#chunk = chunk;
    this.#draw = draw;
    this.matrixAutoUpdate = false;
  }

  get shown(): boolean {
    return this.visible && this.#chunk.visible;
  }

  shows(part: Mesh): boolean {
    return this.shown && !(this.#onRoof?.visible === false && this.model.roofs.includes(part));
  }

  tilt(x: number, z: number): void {
    const { position, rotation, scale } = this;
    // About the world's axes: the object's own turn comes first.
    leaning.compose(position, turn.setFromEuler(tilted.set(x, rotation.y, z, 'XZY')), scale);
    this.#draw(leaning);
    if (!this.#attached) return;
    this.#attached.matrix.copy(this.matrix).invert().multiply(leaning);
    this.#attached.matrixWorldNeedsUpdate = true;
  }

  addOn(part: Mesh, thing: Object3D): void {
    if (this.model.roofs.includes(part)) this.#roof().add(thing);
    else this.add(thing);
  }

  /** Draws what stands on the roof, or leaves it out. */
  showRoof(shown: boolean): void {
    this.#roof().visible = shown;
  }

  #roof(): Group {
    if (!this.#onRoof) {
      this.#onRoof = new Group();
      this.#onRoof.matrixAutoUpdate = false;
      this.add(this.#onRoof);
    }
    return this.#onRoof;
  }

  override add(...objects: Object3D[]): this {
    if (!this.#attached) {
      this.#attached = new Group();
      this.#attached.matrixAutoUpdate = false;
      super.add(this.#attached);
      (this.#chunk.group as Group).add(this);
    }
    this.#attached.add(...objects);
    return this;
  }
}

const tilted = new Euler();
const turn = new Quaternion();
const leaning = new Matrix4();
