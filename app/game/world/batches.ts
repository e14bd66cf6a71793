import {
  type BatchedMesh,
  type BufferAttribute,
  type BufferGeometry,
  Group,
  type Material,
  type Matrix4,
  type Mesh,
  type MeshBasicMaterial,
  type Object3D,
} from 'three';
import { type BatchPages, createBatchPages, type Instance, type Slot } from './batchPages';
import type { BatchStyle } from './batchStyle';
import { type DrawnPart, drawnKind, joinPieces, paintVertices, shownOpacity, type Tint } from './drawnKind';
import type { KindModel } from './types';

/**
 * Draws all placed objects in a few batches. For shaders that are patched from outside:
 * - `USE_BATCHING` is defined, and `batchingMatrix` is the object's transform (its model frame to the world);
 * - materials with `userData.snowInColour` carry the snow strength of each vertex in `vColor.a`.
 */
export interface Batches {
  /** Everything drawn, to be added to the scene. */
  readonly group: Group;
  /** `matrix` is the object's own transform and is read again whenever the object is drawn anew. */
  add(model: KindModel, matrix: Matrix4, visible: boolean): DrawnObject;
  /** Parts of a model that no batch draws (sprites, lines), placed in the model's frame. */
  looseOf(model: KindModel): readonly Object3D[];
  /** Frees the drawn form of a model nobody shows any more. */
  drop(model: KindModel): void;
  /** Makes the drawn form of a model before anybody shows it; else just what opens a new batch. */
  prepare(model: KindModel, all: boolean): void;
  /**
   * Once per frame before the render: follows materials whose colour is animated. `all` draws empty batches
   * too, so that the graphics card gets to know them.
   */
  followColours(all?: boolean): void;
}

export interface DrawnObject {
  setVisible(visible: boolean): void;
  /** Draws the object there, until it is drawn anew. */
  setMatrix(matrix: Matrix4): void;
  /** Draws these floors of the model with their own geometry; an empty map goes back to the model's. */
  reshape(floors: ReadonlyMap<Mesh, BufferGeometry>): void;
  /** Draws the roof of a building, or leaves it out. */
  setRoof(shown: boolean): void;
  remove(): void;
}

export interface BatchesEnv {
  /** Called once for every material that draws a batch (snow cover). */
  prepareMaterial?: (material: Material) => void;
  /** A new batch was made: its shader and picture can go to the graphics card before it is first seen. */
  prepareBatch?: (batch: Mesh) => void;
  /** Kinds whose objects move in the wind: they get batches of their own, which are uploaded often. */
  sways?: (kind: string) => boolean;
}

/** Where a material's colour was written. */
interface Painted {
  r: number;
  g: number;
  b: number;
  opacity: number;
  places: Set<Place>;
}

interface Place {
  mesh: BatchedMesh;
  tint: Tint;
  offset: number;
}

interface Filled {
  slot: Slot;
  places: Place[];
}

interface PartSlots {
  part: DrawnPart;
  pages: BatchPages;
  /** Models made at run time may be replaced. */
  passing: boolean;
  /** What objects of the model share, by what is left out: reshaped floors (1), roofs (2). */
  shared: Map<number, Filled | undefined>;
}

const NO_FLOORS: ReadonlyMap<Mesh, BufferGeometry> = new Map();

export function createBatches({ prepareMaterial, prepareBatch, sways }: BatchesEnv = {}): Batches {
  const group = new Group();
  group.matrixAutoUpdate = false;
  const pagesByStyle = new Map<string, BatchPages>();
  const kinds = new Map<KindModel, { loose: Object3D[]; parts: PartSlots[] }>();
  const painted = new Map<Material, Painted>();

  function pagesOf(style: BatchStyle, swaying: boolean): BatchPages {
    const key = swaying ? `${style.key} sway` : style.key;
    const known = pagesByStyle.get(key);
    if (known) return known;
    const material = style.material();
    if (style.tinted) prepareMaterial?.(material);
    const { renderOrder } = style;
    const pages = createBatchPages({ parent: group, material, renderOrder, onPage: prepareBatch });
    pagesByStyle.set(key, pages);
    return pages;
  }

  function kindOf(model: KindModel) {
    const known = kinds.get(model);
    if (known) return known;
    const drawn = drawnKind(model);
    const swaying = Boolean(model.entry && sways?.(model.entry.k));
    const parts = drawn.parts.map<PartSlots>((part) => ({
      part,
      pages: pagesOf(part.style, swaying),
      passing: Boolean(model.entry?.mp || model.entry?.pf),
      shared: new Map(),
    }));
    const made = { loose: drawn.loose, parts };
    kinds.set(model, made);
    return made;
  }

  function fill(
    { part, pages, passing }: PartSlots,
    pieces: DrawnPart['pieces'],
    reshaped?: ReadonlyMap<Mesh, BufferGeometry>,
  ): Filled | undefined {
    if (pieces.length === 0) return undefined;
    const { geometry, tints } = joinPieces(pieces, part.style, reshaped);
    const slot = reshaped || passing ? pages.lend(geometry) : pages.add(geometry);
    if (!part.style.tinted) return { slot, places: [] };
    const offset = slot.mesh.getGeometryRangeAt(slot.geometryId)!.vertexStart;
    const places = tints.map((tint) => {
      const place = { mesh: slot.mesh, tint, offset };
      remember(place);
      return place;
    });
    return { slot, places };
  }

  function share(slots: PartSlots, noFloors = false, noRoofs = false): Filled | undefined {
    const { pieces } = slots.part;
    const key = Number(noFloors) + 2 * Number(noRoofs && pieces.some(({ roof }) => roof));
    if (!slots.shared.has(key)) {
      const kept = pieces.filter(({ floor, roof }) => !(noFloors && floor) && !(noRoofs && roof));
      slots.shared.set(key, fill(slots, kept));
    }
    return slots.shared.get(key);
  }

  function remember(place: Place): void {
    const material = place.tint.material as MeshBasicMaterial;
    let known = painted.get(material);
    if (!known) {
      const { r, g, b } = material.color;
      known = { r, g, b, opacity: shownOpacity(material), places: new Set() };
      painted.set(material, known);
    }
    known.places.add(place);
  }

  function forget({ slot, places }: Filled, pages: BatchPages): void {
    for (const place of places) {
      const known = painted.get(place.tint.material);
      known?.places.delete(place);
      if (known?.places.size === 0) painted.delete(place.tint.material);
    }
    pages.free(slot);
  }

  function follow(known: Painted, material: Material): void {
    const { color } = material as MeshBasicMaterial;
    const opacity = shownOpacity(material);
    if (color.r === known.r && color.g === known.g && color.b === known.b && opacity === known.opacity)
      return;
    known.r = color.r;
    known.g = color.g;
    known.b = color.b;
    known.opacity = opacity;
    for (const { mesh, tint, offset } of known.places) {
      const attribute = mesh.geometry.attributes.color as BufferAttribute;
      paintVertices(attribute.array as Uint16Array, tint, offset);
      attribute.addUpdateRange((offset + tint.start) * 4, tint.count * 4);
      attribute.needsUpdate = true;
    }
  }

  function add(model: KindModel, matrix: Matrix4, visible: boolean): DrawnObject {
    const { parts } = kindOf(model);
    const own: { filled: Filled; pages: BatchPages }[] = [];
    const instances: { instance: Instance; pages: BatchPages }[] = [];
    let shown = visible;
    let roofed = true;
    let reshaped = NO_FLOORS;

    function place(filled: Filled | undefined, pages: BatchPages): void {
      if (filled) instances.push({ instance: pages.place(filled.slot, matrix, shown), pages });
    }

    function clear(): void {
      for (const { instance, pages } of instances) pages.remove(instance);
      for (const { filled, pages } of own) forget(filled, pages);
      instances.length = 0;
      own.length = 0;
    }

    function draw(): void {
      clear();
      for (const slots of parts) {
        const floors = reshaped.size > 0 ? slots.part.pieces.filter(({ floor }) => floor) : [];
        place(share(slots, floors.length > 0, !roofed), slots.pages);
        const filled = fill(slots, floors, reshaped);
        if (!filled) continue;
        own.push({ filled, pages: slots.pages });
        place(filled, slots.pages);
      }
    }

    draw();
    return {
      setVisible(next) {
        if (next === shown) return;
        shown = next;
        for (const { instance } of instances) instance.mesh.setVisibleAt(instance.id, next);
      },
      setMatrix(next) {
        for (const { instance } of instances) instance.mesh.setMatrixAt(instance.id, next);
      },
      reshape(floors) {
        reshaped = floors;
        draw();
      },
      setRoof(next) {
        if (next === roofed) return;
        roofed = next;
        draw();
      },
      remove: clear,
    };
  }
  return {
    group,
    add,
    looseOf: (model) => kindOf(model).loose,
    drop(model) {
      for (const { shared, pages } of kinds.get(model)?.parts ?? [])
        for (const filled of shared.values()) if (filled) forget(filled, pages);
      kinds.delete(model);
    },
    prepare(model, all) {
      for (const slots of kindOf(model).parts) if (all || slots.pages.isEmpty) share(slots);
    },
    followColours(all = false) {
      for (const pages of pagesByStyle.values()) pages.showUsed(all);
      painted.forEach(follow);
    },
  };
}
