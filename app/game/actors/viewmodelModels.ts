import {
  Box3,
  BoxGeometry,
  Group,
  type Material,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
  Vector3,
} from 'three';
import type { HeldTool } from '../graffiti/gear';
import { buildParts } from '../models/build';
import { tintMarkerSpec } from '../models/itemSpec';
import { buildMerged } from '../models/merge';
import { ROLLER_GRIP } from '../models/paintTools';
import { isHexColor } from '../models/partMath';
import { PART_NAMES } from '../models/partNames';
import type { IconSpec, Part } from '../models/types';
import type { HeldTools } from './heldTools';
import { plainMaterial } from './palettes';

/** A roller's drum: `spin` turns about its own z axis, which is the drum's. */
export interface Drum {
  pivot: Object3D;
  spin: Object3D;
  /** m */
  r: number;
}

/** A tool as the first-person view holds it. */
export interface HeldSpec {
  model: Object3D;
  /** Upright from bottom to nozzle along +Y, or along z with the tip at the end farther from the grip. */
  mode: 'upright' | 'forward';
  /** z of the grip (m), for `forward`. */
  gripZ: number;
  spin: Drum | null;
  /** Frees what the model alone owns; everything else is shared. */
  dispose(): void;
}

export interface ViewmodelModelsEnv {
  /** What an item's picture shows. */
  itemIconSpec(code: string): IconSpec | null;
  tools: Pick<HeldTools, 'toolModel' | 'toolPoseOf'>;
}

const NO_COLOR = '#555c6e';

/** Chooses and builds the model of the tool in the own hand; each call makes a new one. */
export function createViewmodelModels({ itemIconSpec, tools }: ViewmodelModelsEnv) {
  return function heldSpec(held: HeldTool): HeldSpec {
    const spec = held.item ? itemIconSpec(held.item) : null;
    if (spec?.parts.length) {
      if (held.kind === 'can') return canSpec(spec, held.color);
      if (held.kind === 'roller') return rollerSpec(spec, held.color);
      if (held.kind === 'marker') return markerSpec(spec, held);
    }
    const standardCan = held.kind === 'can' && held.code === 'can';
    return {
      model: tools.toolModel(held.code, held.color),
      mode: standardCan ? 'upright' : 'forward',
      gripZ: tools.toolPoseOf(held.code).grip.r[2],
      spin: null,
      dispose() {},
    };
  };
}

function canSpec({ parts }: IconSpec, color: string): HeldSpec {
  const model = buildMerged(new Group(), parts, { palette: { acc: plainMaterial(color) } });
  return { model, mode: 'upright', gripZ: 0, spin: null, dispose() {} };
}

function rollerSpec({ parts }: IconSpec, color: string): HeldSpec {
  const paint = plainMaterial(color);
  const inner = buildParts(new Group(), parts, { palette: { acc: paint } });
  const spin = rollerDrum(inner, parts);
  const stripe = spin?.spin.children[1] as Mesh<BoxGeometry, MeshStandardMaterial> | undefined;
  return {
    model: pointingAhead(inner),
    mode: 'forward',
    gripZ: ROLLER_GRIP,
    spin,
    dispose() {
      paint.dispose();
      stripe?.geometry.dispose();
      stripe?.material.dispose();
    },
  };
}

function markerSpec(spec: IconSpec, { empty, color }: HeldTool): HeldSpec {
  const filled = !empty && isHexColor(color) ? tintMarkerSpec(spec, color) : spec;
  const accent = plainMaterial(filled.acc || color || NO_COLOR);
  const parts = unfightMarkerParts(filled.parts);
  const inner = buildParts(new Group(), parts, { palette: { acc: accent } });
  const own: Material[] = [accent];
  inner.traverse((object) => {
    if (!(object instanceof Mesh) || Array.isArray(object.material)) return;
    // Where two parts share a face, the later one lies on top.
    const layer = own.length;
    const material = object.material.clone() as Material;
    material.polygonOffset = true;
    material.polygonOffsetFactor = -layer;
    material.polygonOffsetUnits = -4 * layer;
    object.material = material;
    own.push(material);
  });
  const model = pointingAhead(inner);
  return {
    model,
    mode: 'forward',
    gripZ: new Box3().setFromObject(model).getCenter(new Vector3()).z - 0.01,
    spin: null,
    dispose() {
      for (const material of own) material.dispose();
    },
  };
}

/** Item models stand upright: their top becomes the front. */
function pointingAhead(inner: Object3D): Group {
  inner.rotation.x = Math.PI / 2;
  return new Group().add(inner);
}

const STRIPE_COLOR = '#7d8086';

/** Makes the drum of a roller able to turn, with stripes that show it; none: it has no drum. */
export function rollerDrum(inner: Object3D, parts: readonly Part[]): Drum | null {
  const index = parts.findIndex(({ n, s }) => n === PART_NAMES.drum && s === 'cyl');
  const mesh = inner.children[index];
  if (!(mesh instanceof Mesh)) return null;
  const r = (parts[index].sx || 0.08) / 2;
  const length = parts[index].sz || 0.2;

  const pivot = new Group();
  pivot.position.copy(mesh.position);
  pivot.rotation.copy(mesh.rotation);
  mesh.position.set(0, 0, 0);
  mesh.rotation.set(0, 0, 0);
  const spin = new Group().add(mesh);

  const geometry = new BoxGeometry(0.003, 0.012, 0.96 * length);
  const material = plainMaterial(STRIPE_COLOR);
  for (let k = 0; k < 4; k++) {
    const angle = (k * Math.PI) / 2;
    const stripe = new Mesh(geometry, material);
    stripe.position.set(Math.cos(angle) * (r + 0.0005), Math.sin(angle) * (r + 0.0005), 0);
    stripe.rotation.z = angle;
    spin.add(stripe);
  }
  inner.add(pivot.add(spin));
  return { pivot, spin, r };
}

/** How far the body's bottom is raised into the base, m. */
const RAISED = 0.0012;

/** A marker's body and base may end in one plane, which would flicker between their colours. */
export function unfightMarkerParts(parts: readonly Part[]): readonly Part[] {
  const body = parts.find(({ n }) => n === PART_NAMES.body);
  const base = parts.find(({ n }) => n === PART_NAMES.base);
  if (body?.s !== 'cyl' || base?.s !== 'cyl') return parts;
  const { y = 0, sz = 0 } = body;
  const apart = Math.abs(y - sz / 2 - ((base.y ?? 0) - (base.sz ?? 0) / 2));
  if (apart > 0.0001 || sz <= 3 * RAISED) return parts;
  const raised = { ...body, y: y + RAISED / 2, sz: sz - RAISED };
  return parts.map((part) => (part === body ? raised : part));
}
