import { type Camera, type Intersection, type Mesh, Raycaster, Vector2, Vector3 } from 'three';
import { clamp } from '../sim/math';
import { makeOutline } from './paintLayer';
import type { SurfaceEntry, Surfaces } from './surfaces';
import { isUpsideDown } from './wallStickers';

/** The paintable face under a point of the screen. */
export interface SurfaceHit {
  oid: number;
  mi: number;
  key: string;
  sid: number;
  /** Size of the face, m. */
  w: number;
  h: number;
  /** The point on the face, from the left and from the lower edge, 0 to 1. */
  u: number;
  v: number;
  /** The point in the world. */
  pt: [number, number, number];
  /** Unit axes of the face in the world. */
  fu: [number, number, number];
  fv: [number, number, number];
  /** −1 on an upright face whose v axis points down. */
  vs: 1 | -1;
}

/** The ray is followed in pieces of this length, so only what lies before the first hit is looked at; m. */
const PIECE = 8;
const MARGIN = 1;

export interface Picking {
  /** `point` in screen coordinates from −1 to 1; none when nothing is hit, or something without paint first. */
  pick(camera: Camera, point: { x: number; y: number }, reach?: number): SurfaceHit | undefined;
  /** Outlines a surface, or every surface of its object. */
  setHover(hit: SurfaceHit | null | undefined, whole?: boolean): void;
  /** A surface goes away. */
  forget(entry: SurfaceEntry): void;
}

export function createPicking(surfaces: Pick<Surfaces, 'near' | 'get' | 'ofObject' | 'layerOf'>): Picking {
  const raycaster = new Raycaster();
  const screen = new Vector2();
  const from = new Vector3();
  const to = new Vector3();
  const targets: Mesh[] = [];
  const hits: Intersection[] = [];
  let hovered: SurfaceEntry[] = [];
  let signature = '';

  function firstHit(reach: number): Intersection | undefined {
    const { ray } = raycaster;
    raycaster.far = reach;
    for (let start = 0; start < reach; start += PIECE) {
      const end = Math.min(start + PIECE, reach);
      ray.at(start, from);
      ray.at(end, to);
      targets.length = 0;
      const x = [from.x, to.x];
      const z = [from.z, to.z];
      const around = [
        Math.min(...x) - MARGIN,
        Math.min(...z) - MARGIN,
        Math.max(...x) + MARGIN,
        Math.max(...z) + MARGIN,
      ] as const;
      surfaces.near(around, targets, ray);
      hits.length = 0;
      const nearest = raycaster.intersectObjects(targets, false, hits)[0] as Intersection | undefined;
      if (nearest && nearest.distance <= end) return nearest;
    }
    return undefined;
  }

  return {
    pick(camera, point, reach = 60) {
      raycaster.setFromCamera(screen.set(point.x, point.y), camera);
      const hit = firstHit(reach);
      const entry: SurfaceEntry | undefined = hit?.object.userData.entry;
      return hit && entry && describeHit(entry, hit.point);
    },

    setHover(hit, whole = false) {
      const next = hit ? (whole ? `${hit.oid}` : hit.key) : '';
      if (next === signature) return;
      signature = next;
      for (const { outline } of hovered) if (outline) outline.visible = false;
      hovered = [];
      if (!hit) return;
      const one = surfaces.get(hit.sid);
      hovered = whole ? [...surfaces.ofObject(hit.oid)] : one ? [one] : [];
      for (const entry of hovered) {
        if (!entry.outline) {
          entry.outline = makeOutline(entry.face);
          const layer = surfaces.layerOf(entry);
          layer.add(entry.outline);
          layer.updateMatrixWorld(true);
        }
        entry.outline.visible = true;
      }
    },

    forget(entry) {
      if (!entry.outline) return;
      hovered = hovered.filter((other) => other !== entry);
      signature = '';
    },
  };
}

function describeHit({ ref, sid, face }: SurfaceEntry, point: Vector3): SurfaceHit {
  const { worldCenter, worldU, worldV, widthM, heightM } = face;
  const vs = isUpsideDown(face) ? -1 : 1;
  const offset = point.clone().sub(worldCenter);
  // The axes of a stretched slope are not at right angles.
  const [p, q, d] = [offset.dot(worldU), offset.dot(worldV), worldU.dot(worldV)];
  const [alongU, alongV] = [(p - d * q) / (1 - d * d), (q - d * p) / (1 - d * d)];
  return {
    ...ref,
    sid,
    w: widthM,
    h: heightM,
    u: clamp(alongU / widthM + 0.5, 0, 1),
    v: clamp((vs * alongV) / heightM + 0.5, 0, 1),
    pt: point.toArray(),
    fu: worldU.toArray(),
    fv: worldV.toArray(),
    vs,
  };
}
