import type { CatalogEntry } from '../../catalog/types';
import { HIDE, inHide } from '../../sim/bounds';
import { clamp, toNumber } from '../../sim/math';
import type { ColShape, Point, SimWorld } from '../../sim/types';
import type { City } from '../../world/city';
import { hangingBox, middleOf } from './hanging';
import { type BodyHit, type Rays, WORLD_TO, type WorldHit } from './rays';
import { type BuilderState, inHundredths, type KindRules, SCALES } from './state';

/** The point under the pointer. */
export interface BuilderPoint extends Point {
  /** There is one. */
  ok: boolean;
  /** Height of the next object above the ground, m. */
  y: number;
  /** Rotation of the object of the same kind that it is stacked on, rad. */
  rot: number | undefined;
  /** At eye height: how far above the ground the pointer meets something, m. */
  hitY: number | undefined;
  /** And how far from the eye, or how far it has looked, m; 0 in the other views. */
  away: number;
  /** The body that it meets there; none: the ground. */
  body: ColShape | undefined;
}

/** Tiles dock to those whose edge is this near, m. */
const DOCKING = 6;
/** A docking tile that is shifted along the edge by less than this stands flush, m. */
const FLUSH = 3;
const ROOM_INSET = 0.5;

export interface PlacingEnv {
  state: Readonly<BuilderState>;
  rules: KindRules;
  rays: Rays;
  sim: Pick<SimWorld, 'MAP_HALF' | 'terrain'>;
  city: Pick<City, 'eachWithin' | 'kindModel' | 'objectOf'>;
  bFloor(): number;
  /** The builder looks from the player's eyes. */
  isEgo(): boolean;
}

/** Where a click would place the object in hand: what one sees is where it lands. */
export function createPlacing({ state, rules, rays, sim, city, bFloor, isEgo }: PlacingEnv) {
  /** Half the edge of the widest tile that can stand somewhere; prefab ones stand as their parts. */
  const widest = Math.max(0, ...[...rules.catalog.values()].map(({ grid = 0, pf }) => (pf ? 0 : grid)));
  const reach = DOCKING + (widest * SCALES[1]) / 2;
  const nowhere = { ok: false, y: 0, rot: undefined, hitY: undefined, away: 0, body: undefined };
  const bPos: BuilderPoint = { x: 0, z: 0, ...nowhere };

  /** Half a tile's edge as it is placed, m. */
  const half = (entry: CatalogEntry | undefined, scale: number) => ((entry?.grid ?? 0) * scale) / 2;

  /** Takes the pointer's point; `covered`: a window lies over the city. */
  function aimPoint(covered: boolean): void {
    Object.assign(bPos, nowhere);
    if (state.bOverPanel || covered) return;
    const seen = isEgo() ? rays.rayWorld() : undefined;
    if (isEgo()) bPos.away = seen?.away ?? WORLD_TO;
    const hit = seen ?? rays.rayGround(bFloor());
    if (!hit) return;
    if (seen) bPos.hitY = seen.y - sim.terrain.height(seen.x, seen.z);
    bPos.body = seen?.body;
    const isPlacing = state.bTool === 'place';
    const isTerrain = rules.isTerrain(state.bKind);
    const entry = rules.catalog.get(state.bKind);
    const grid = state.bTool === 'pfcap' ? 0 : (entry?.grid ?? 0);
    const spot: Point = { x: hit.x, z: hit.z };
    const stacked =
      isPlacing && state.bStack && !seen && !isTerrain ? rays.rayBody(hit.x, hit.z, true) : undefined;
    const isCentred = stacked !== undefined && stackOn(stacked, spot, grid);
    const held = isPlacing && seen ? heldAt(seen) : 0;
    // The grid would carry what hangs on a wall into it, or off it.
    const isOnWall = held > 0 && seen?.on === 'wall';
    if (isPlacing && state.bSnap && !isCentred && !isOnWall) {
      const step = state.bSnapStep || grid || 1;
      spot.x = Math.round(spot.x / step) * step;
      spot.z = Math.round(spot.z / step) * step;
    }
    if (isPlacing && state.bAdj && grid > 0) dock(spot, hit, half(entry, state.bScale));
    keepInside(spot, hit, grid, isOnWall ? 0 : ROOM_INSET);
    bPos.x = spot.x;
    bPos.z = spot.z;
    bPos.ok = true;
    if (!isPlacing || isTerrain) return;
    const ground = sim.terrain.height(bPos.x, bPos.z);
    const base = seen
      ? Math.max(0, seen.y - ground - held)
      : stacked
        ? rays.stackBase(bPos.x, bPos.z, stacked.top)
        : bFloor();
    bPos.y = inHundredths(base + state.bLift);
  }

  /** Height of the object in hand, above its base, that comes to where the pointer meets something, m. */
  function heldAt({ on }: WorldHit): number {
    const box = on === 'floor' ? null : hangingBox(city.kindModel(state.bKind, state.bLen));
    return box ? (on === 'wall' ? middleOf(box) : box.max.y) * state.bScale : 0;
  }

  /** Moves the point onto the aimed body; true: onto the middle of an object of the same kind. */
  function stackOn({ body, x, z }: BodyHit, spot: Point, grid: number): boolean {
    spot.x = x;
    spot.z = z;
    const below = city.objectOf(body.id)?.o;
    if (!below || !state.bSnap || grid > 0 || String(below.k) !== state.bKind) return false;
    spot.x = toNumber(below.x);
    spot.z = toNumber(below.z);
    bPos.rot = toNumber(below.r);
    return true;
  }

  /** Moves a tile edge to edge with the nearest one. */
  function dock(spot: Point, hit: Point, h: number): void {
    const from = { ...spot };
    let nearest = DOCKING;
    city.eachWithin(hit, h + reach, ({ o }) => {
      const n = half(rules.catalog.get(o.k), o.s || 1);
      if (n === 0) return;
      const { x: cx, z: cz } = o;
      const [dx, dz] = [hit.x - cx, hit.z - cz];
      if (Math.max(Math.abs(dx), Math.abs(dz)) > n + h + DOCKING) return;
      const flush = (centre: number, value: number) => (Math.abs(value - centre) < FLUSH ? centre : value);
      const aside = (distance: number) => (distance < 0 ? -1 : 1) * (n + h);
      const isAlongX = Math.abs(dx) >= Math.abs(dz);
      const x = isAlongX ? cx + aside(dx) : flush(cx, from.x);
      const z = isAlongX ? flush(cz, from.z) : cz + aside(dz);
      const distance = Math.hypot(x - hit.x, z - hit.z);
      if (distance >= nearest) return;
      nearest = distance;
      spot.x = x;
      spot.z = z;
    });
  }

  function keepInside(spot: Point, hit: Point, grid: number, roomInset: number): void {
    const isOnMap = state.bTool === 'delete' || state.bTool === 'lassign';
    if (inHide(hit.x, hit.z) && !isOnMap) {
      const inset = grid / 2 || roomInset;
      spot.x = clamp(spot.x, HIDE.x0 + inset, HIDE.x1 - inset);
      spot.z = clamp(spot.z, HIDE.z0 + inset, HIDE.z1 - inset);
      return;
    }
    // Objects of the room lie outside the map: what is pointed at there stays where it is.
    if (inHide(hit.x, hit.z)) return;
    const edge = sim.MAP_HALF - (grid > 0 ? grid / 2 : 1);
    spot.x = clamp(spot.x, -edge, edge);
    spot.z = clamp(spot.z, -edge, edge);
  }

  return { bPos: bPos as Readonly<BuilderPoint>, aimPoint };
}
