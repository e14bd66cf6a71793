import {
  type BufferGeometry,
  type Material,
  MathUtils,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
} from 'three';
import { clamp, toNumber } from '../sim/math';
import { camoGeo, camoMat } from './camo';
import { logoMesh } from './logos';
import { boxDetail, cylinderDetail, isHexColor, ringDetail, sizeOf } from './partMath';
import { roundedBox, unitShape } from './shapes';
import type { Part } from './types';

export interface BuildContext {
  /** Materials for the palette names ("acc", "team", "uniform" …); taken unchanged. */
  palette?: Readonly<Record<string, Material>>;
  /** The maker that logo parts "*" stand for. */
  maker?: string;
}

const NO_COLOR = '#555c6e';

/**
 * Adds one mesh per part in list order: child i of an empty group is part i.
 * Geometries and materials are shared by everything built here: replace them on a mesh, never change
 * or free them.
 */
export function buildParts<G extends Object3D>(
  group: G,
  parts: readonly Part[] | null | undefined,
  context: BuildContext = {},
): G {
  for (const part of parts ?? []) group.add(partMesh(part, context));
  return group;
}

/** The mesh of one part; its role and movement group stand in `userData.k` and `userData.g`. */
export function partMesh(part: Part, context: BuildContext = {}): Mesh {
  return tagged((part.lg && logoMesh(part, context.maker)) || solidMesh(part, context), part);
}

function solidMesh(part: Part, context: BuildContext): Mesh {
  const size = [sizeOf(part.sx), sizeOf(part.sy), sizeOf(part.sz)] as const;
  const { bv, bq } = boxDetail(part);
  const rounded = () => sizedGeometry(roundedKey(size, bv, bq), () => roundedBox(...size, bv, bq));

  const camo = part.cm && camoMat(part.cm);
  if (camo) {
    const key = ['camo', shapeKey(part), ...size, bv && `${bv},${bq}`, camo.T.toFixed(3)].join('|');
    const make = () => (bv ? camoGeo(rounded(), [1, 1, 1], camo.T) : camoGeo(unitGeo(part), size, camo.T));
    return new Mesh(sizedGeometry(key, make), camo.material);
  }
  if (bv) return new Mesh(rounded(), materialOf(part, context));
  const mesh = new Mesh(unitGeo(part), materialOf(part, context));
  mesh.scale.set(...size);
  return mesh;
}

function tagged(mesh: Mesh, part: Part): Mesh {
  mesh.position.set(part.x || 0, part.y || 0, part.z || 0);
  const [rx, ry, rz] = [part.rx, part.ry, part.rz].map((angle) => MathUtils.degToRad(angle || 0));
  mesh.rotation.set(rx, ry, rz, 'YXZ');
  mesh.userData.k = part.k ?? '';
  if (part.g) mesh.userData.g = part.g;
  return mesh;
}

const litMaterials = new Map<string, MeshStandardMaterial>();
const glowMaterials = new Map<string, MeshBasicMaterial>();

function materialOf(part: Part, { palette = {} }: BuildContext): Material {
  const color = part.c ?? '';
  const isHex = isHexColor(color);
  if (isHex && toNumber(part.lt)) return glowMaterial(color);
  if (Object.hasOwn(palette, color)) return palette[color];
  return litMaterial(isHex ? color : NO_COLOR, clamp(toNumber(part.mt), 0, 1));
}

/** The scenes have no environment map: full metalness would be black, a faint glow keeps gold bright. */
export function litMaterial(color: string, metal = 0): MeshStandardMaterial {
  return remembered(litMaterials, metal > 0 ? `${color}|${metal}` : color, () => {
    const material = new MeshStandardMaterial({ color, flatShading: true, roughness: 1, metalness: 0 });
    if (metal > 0) {
      material.metalness = 0.65 * metal;
      material.roughness = 1 - 0.72 * metal;
      material.emissive.set(color);
      material.emissiveIntensity = 0.22 * metal;
    }
    return material;
  });
}

function glowMaterial(color: string): MeshBasicMaterial {
  return remembered(glowMaterials, color, () => new MeshBasicMaterial({ color }));
}

const unitGeometries = new Map<string, BufferGeometry>();

/** The shared unit solid of a part's shape; what varies with fine detail has a limited cache. */
function unitGeo(part: Part): BufferGeometry {
  const key = shapeKey(part);
  const make = () => unitShape(part);
  return part.s === 'tube' || part.s === 'torus'
    ? sizedGeometry(key, make)
    : remembered(unitGeometries, key, make);
}

function shapeKey(part: Part): string {
  switch (part.s) {
    case 'cyl': {
      const { sg, tp } = cylinderDetail(part);
      return sg === 10 && tp === 1 ? 'cyl' : `cyl|${sg}|${tp.toFixed(3)}`;
    }
    case 'tube':
    case 'torus': {
      const { sg, th, an } = ringDetail(part, part.s);
      return `${part.s}|${sg}|${th.toFixed(3)}|${an.toFixed(1)}`;
    }
    case 'sph':
    case 'dome':
    case 'wedge':
      return part.s;
    default:
      return 'box';
  }
}

function roundedKey(size: readonly number[], bv: number, bq: number): string {
  return ['round', ...size.map((side) => side.toFixed(4)), bv.toFixed(3), bq].join('|');
}

const MAX_SIZED = 1500;
const sizedGeometries = new Map<string, BufferGeometry>();

/**
 * Geometries that depend on exact sizes. Only the older half is let go at once, so that never all models
 * are rebuilt in one frame. A freed geometry still on a mesh keeps drawing.
 */
function sizedGeometry(key: string, make: () => BufferGeometry): BufferGeometry {
  const known = sizedGeometries.get(key);
  if (known) return known;
  if (sizedGeometries.size > MAX_SIZED) {
    let excess = Math.floor(sizedGeometries.size / 2);
    for (const [oldest, geometry] of sizedGeometries) {
      if (excess-- <= 0) break;
      geometry.dispose();
      sizedGeometries.delete(oldest);
    }
  }
  const geometry = make();
  sizedGeometries.set(key, geometry);
  return geometry;
}

function remembered<T>(cache: Map<string, T>, key: string, make: () => T): T {
  const known = cache.get(key);
  if (known !== undefined) return known;
  const made = make();
  cache.set(key, made);
  return made;
}
