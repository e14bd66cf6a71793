import {
  BufferGeometry,
  CanvasTexture,
  CylinderGeometry,
  Float32BufferAttribute,
  Mesh,
  MeshStandardMaterial,
  PlaneGeometry,
  SRGBColorSpace,
} from 'three';
import { clamp, toNumber } from '../sim/math';
import { drawInitials, drawingOf, LOGO_SIZE } from './logoDrawings';
import { PART_NAMES } from './partNames';
import { type DrawingSurface, drawingSurface } from './surface';
import type { ItemLook, Part } from './types';

/** The makers offered in the model editor. */
export const LOGO_MAKERS = ['RUZEV', 'Zirir & Ovover', 'ZORAR'] as const;

/** Folders searched for a maker's own picture, relative to the game page. */
export const LOGO_DIRS = ['../logos/', 'logos/'] as const;

/** Called with the maker's name when the picture of a logo already handed out has changed. */
export const logoHooks: { on: ((maker: string) => void)[] } = { on: [] };

export type LogoKind = 'can' | 'bucket' | 'ink' | 'marker' | 'roller';

const textures = new Map<string, CanvasTexture>();
const materials = new Map<string, MeshStandardMaterial>();
const geometries = new Map<string, BufferGeometry>();

/** One spelling of a maker's name; the empty text means no maker. */
export function logoKey(maker: unknown): string {
  return typeof maker === 'string' ? maker.trim().toLowerCase() : '';
}

/** Base name of the picture file: "Neon/Works!" is looked for as neon-works.png. */
export function logoFileName(maker: string): string {
  return logoKey(maker)
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}

export function logoMaterial(maker: string): MeshStandardMaterial | null {
  const key = logoKey(maker);
  const map = key && (textures.get(key) ?? makeTexture(key, maker));
  if (!map) return null;
  let material = materials.get(key);
  if (!material) {
    material = new MeshStandardMaterial({
      map,
      // Cut out instead of blended: logos need no sorting.
      alphaTest: 0.5,
      roughness: 0.7,
      metalness: 0,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -2,
    });
    materials.set(key, material);
  }
  return material;
}

function makeTexture(key: string, maker: string): CanvasTexture | null {
  const surface = drawingSurface(LOGO_SIZE, LOGO_SIZE);
  if (!surface) return null;
  const draw = drawingOf(key);
  if (draw) draw(surface.context);
  else drawInitials(surface.context, maker);
  const texture = new CanvasTexture(surface.canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 4;
  textures.set(key, texture);
  if (typeof Image !== 'undefined') void searchPicture(surface, texture, maker);
  return texture;
}

/** A picture in one of the folders replaces the drawing; none is normal. */
async function searchPicture(surface: DrawingSurface, texture: CanvasTexture, maker: string) {
  const name = logoFileName(maker);
  if (!name) return;
  for (const folder of LOGO_DIRS) {
    const picture = await loadPicture(`${folder}${name}.png`);
    if (!picture) continue;
    const scale = Math.min(LOGO_SIZE / picture.width, LOGO_SIZE / picture.height);
    const [width, height] = [picture.width * scale, picture.height * scale];
    surface.context.clearRect(0, 0, LOGO_SIZE, LOGO_SIZE);
    surface.context.drawImage(picture, (LOGO_SIZE - width) / 2, (LOGO_SIZE - height) / 2, width, height);
    texture.needsUpdate = true;
    for (const listener of [...logoHooks.on]) {
      try {
        listener(maker);
      } catch (error) {
        console.error(error);
      }
    }
    return;
  }
}

function loadPicture(address: string): Promise<HTMLImageElement | null> {
  return new Promise((resolve) => {
    const picture = new Image();
    picture.onload = () => resolve(picture.width && picture.height ? picture : null);
    picture.onerror = () => resolve(null);
    picture.src = address;
  });
}

/** Flat, or bent around Y with a radius; `taper` is the change of radius per metre of height. */
export function logoGeometry(width: number, height: number, radius = 0, taper = 0): BufferGeometry {
  const key = [width, height, radius, taper].map((value) => value.toFixed(5)).join('|');
  let geometry = geometries.get(key);
  if (!geometry) {
    geometry = radius > 0 ? bentSheet(width, height, radius, taper) : new PlaneGeometry(width, height);
    geometries.set(key, geometry);
  }
  return geometry;
}

function bentSheet(width: number, height: number, radius: number, taper: number): BufferGeometry {
  const arc = Math.min(1.2 * Math.PI, width / radius);
  const segments = clamp(Math.ceil(arc / (Math.PI / 9)), 2, 6);
  const change = (taper * height) / 2;
  const bottom = Math.max(0.0001, radius - change);
  return new CylinderGeometry(radius + change, bottom, height, segments, 1, true, -arc / 2, arc);
}

/** Without a single corner, but with a list of them, as everybody who reads a mesh expects. */
const NOTHING = new BufferGeometry().setAttribute('position', new Float32BufferAttribute([], 3));

/**
 * The mesh of a logo part. "*" without a known maker gives an invisible one, so that mesh i stays part i;
 * null: there is nothing to show, build an ordinary part.
 */
export function logoMesh(part: Part, maker?: string): Mesh | null {
  const ofItem = part.lg === '*';
  const material = logoMaterial((ofItem ? maker : part.lg) ?? '');
  if (!material) {
    if (!ofItem) return null;
    const placeholder = new Mesh(NOTHING);
    placeholder.visible = false;
    return placeholder;
  }
  const geometry = logoGeometry(part.sx || 0.03, part.sy || 0.03, toNumber(part.lr), toNumber(part.lt));
  return new Mesh(geometry, material);
}

/** Puts the maker in place of "*"; the same list when there is nothing to replace. */
export function resolveLogos(parts: readonly Part[], maker: string): readonly Part[] {
  if (!Array.isArray(parts) || !logoKey(maker) || !parts.some((part) => part.lg === '*')) return parts;
  return parts.map((part) => (part.lg === '*' ? { ...part, lg: maker } : part));
}

interface Placement {
  host: string;
  fits?: (host: Part) => boolean;
  removed: readonly string[];
  place: (host: Part) => Part;
}

const isCylinder = (part: Part) => part.s === 'cyl';
const isStanding = (part: Part) => isCylinder(part) && part.rx === 90;

/**
 * On the label of an upright bottle or bucket. A plate is flat and gets a flat logo: a bent one would sink
 * into it at both sides.
 */
function onLabel(host: Part, y: number, size: number, taper?: number): Part {
  const [x, z] = [host.x ?? 0, host.z ?? 0];
  const distance = Math.hypot(x, z);
  const front = distance + (host.sz || 0.0025) / 2 + 0.0004;
  if ((host.s ?? 'box') !== 'box' || !distance) {
    return { x: 0, y, z: 0, sx: size, sy: size, lr: front, ry: 0, ...(taper && { lt: taper }) };
  }
  const out = front / distance;
  return { x: x * out, y, z: z * out, sx: size, sy: size, ry: host.ry ?? 0 };
}

const PLACEMENTS: Record<LogoKind, Placement> = {
  can: {
    host: PART_NAMES.can,
    removed: [PART_NAMES.canLogo],
    place(host) {
      const standing = isStanding(host);
      const diameter = standing ? host.sx! : 0.066;
      const size = Math.min(0.045, 0.55 * diameter);
      const centre = standing
        ? { x: host.x, y: host.y! + 0.085 * host.sz!, z: host.z }
        : { x: 0, y: 0.092, z: 0 };
      return { ...centre, sx: size, sy: size, lr: diameter / 2 + 0.0005, ry: -52 };
    },
  },
  bucket: {
    host: PART_NAMES.label,
    removed: [PART_NAMES.labelTitle, PART_NAMES.labelLine1, PART_NAMES.labelLine2],
    place: (host) => onLabel(host, host.y ?? 0, 0.05, 0.0683),
  },
  ink: {
    host: PART_NAMES.label,
    removed: [PART_NAMES.labelTitle, PART_NAMES.labelLine],
    place: (host) => onLabel(host, (host.y ?? 0) + 0.002, 0.034),
  },
  marker: {
    host: PART_NAMES.body,
    fits: isStanding,
    removed: [PART_NAMES.lettering],
    place(host) {
      const size = Math.min(0.8 * host.sx!, 0.5 * host.sz!);
      return { x: 0, y: host.y, z: 0, sx: size, sy: size, lr: host.sx! / 2 + 0.0005, ry: -38 };
    },
  },
  roller: {
    host: PART_NAMES.handle,
    fits: isCylinder,
    removed: [],
    place: (host) => ({ x: 0, y: -0.0675, z: 0, sx: 0.026, sy: 0.026, lr: host.sx! / 2 + 0.0005, ry: 0 }),
  },
};

/** A standard item model with its maker's logo; a list that carries a logo keeps its own. */
export function withMakerLogo(parts: readonly Part[], kind: string, maker: string): readonly Part[] {
  if (!Array.isArray(parts) || !logoKey(maker)) return parts;
  if (parts.some((part) => part.lg)) return resolveLogos(parts, maker);
  if (!Object.hasOwn(PLACEMENTS, kind)) return parts;
  const { host: name, fits = () => true, removed, place } = PLACEMENTS[kind as LogoKind];
  const host = parts.find((part) => part.n === name);
  if (!host || !fits(host)) return parts;
  const logo: Part = {
    n: 'Hersteller-Logo',
    s: 'box',
    c: '#ffffff',
    ...place(host),
    sz: 0.001,
    rx: 0,
    rz: 0,
    lg: maker,
  };
  return [...parts.filter((part) => !removed.includes(part.n ?? '')), logo];
}

/** Where an item carries its maker's logo; caps and bars carry none. */
export function logoKindOf(type: ItemLook | null | undefined): LogoKind | null {
  if (type?.spray === 'can') return 'can';
  const roller = type?.roller ?? '';
  return roller !== 'can' && Object.hasOwn(PLACEMENTS, roller) ? (roller as LogoKind) : null;
}

const MAKER_WORDS: readonly (readonly [RegExp, string])[] = [
  [/^ruzev\b/i, 'RUZEV'],
  [/^zorar\b/i, 'ZORAR'],
  [/^bm\b/i, 'Zirir & Ovover'],
];

export function makerOfType(type: ItemLook | null | undefined): string {
  if (type?.maker) return type.maker;
  return MAKER_WORDS.find(([word]) => word.test(type?.name ?? ''))?.[1] ?? '';
}
