import { Box3 } from 'three';
import { inHide } from '../../sim/bounds';
import type { PlacedObject } from '../../sim/types';
import type { City } from '../../world/city';
import type { KindModel, ObjectEntry, ObjectNode } from '../../world/types';
import { hangingBox } from './hanging';
import type { BuilderPoint } from './placing';
import type { Rays } from './rays';
import type { KindRules } from './state';

/** Whatever is smaller is still pointed at from this far, m. */
const LEAST_RADIUS = 0.8;
/** Objects whose middles are this near stand at one spot, m. */
const SAME_SPOT = 0.6;
/** Ground is chosen only where nothing stands on it. */
const GROUND_LAST = 1000;

export interface HoverEnv {
  rules: KindRules;
  rays: Rays;
  city: Pick<City, 'eachWithin' | 'objectOf'>;
  /** An object of the storeys above the player, in the building that he stands in: not drawn from above. */
  isOverhead(id: number): boolean;
  /** The farthest that a loaded object is pointed at, m. */
  widestRadius(): number;
}

export type Hover = ReturnType<typeof createHover>;

/** The object under the pointer, and what stands at the same spot. */
export function createHover({ rules, rays, city, isOverhead, widestRadius }: HoverEnv) {
  let bSame: readonly PlacedObject[] = [];
  let bCycleI = 0;
  let bCycleKey = '';
  const boxes = new WeakMap<KindModel, Box3>();

  const radiusOf = (o: PlacedObject) => pickRadius(rules, o);

  const isDrawn = (p: Readonly<BuilderPoint>, o: PlacedObject) => p.away > 0 || !isOverhead(o.id);

  /** The box of what begins above the player's eyes, such as a ceiling. */
  function boxAbove({ model, position, scale }: ObjectNode): Box3 | null {
    let box = boxes.get(model);
    if (!box) {
      box = new Box3().setFromObject(model.root);
      boxes.set(model, box);
    }
    return !box.isEmpty() && position.y + box.min.y * scale.y > rays.eye.y ? box : null;
  }

  /** What is found only where it is seen: who looks at the floor under it doesn't mean it. */
  const isHigh = (node: ObjectNode) => hangingBox(node.model) !== null || boxAbove(node) !== null;

  /** The nearest object; at eye height the storeys are told apart. */
  function nearest(p: Readonly<BuilderPoint>, fits: (o: PlacedObject) => boolean): PlacedObject | undefined {
    let best: PlacedObject | undefined;
    let least = Number.POSITIVE_INFINITY;
    city.eachWithin(p, widestRadius(), ({ o, node }) => {
      if (!fits(o) || (p.away > 0 && isHigh(node))) return;
      const [dx, dz] = [p.x - o.x, p.z - o.z];
      let distance = Math.hypot(dx, dz);
      const { grid, pf } = rules.catalog.get(o.k) ?? {};
      if (grid && !pf) {
        const half = (grid * (o.s || 1)) / 2;
        const [c, s] = [Math.cos(o.r ?? 0), Math.sin(o.r ?? 0)];
        if (Math.abs(dx * c - dz * s) > half || Math.abs(dx * s + dz * c) > half) return;
        distance += GROUND_LAST;
      } else {
        if (p.hitY !== undefined) distance = Math.hypot(distance, (o.y ?? 0) - p.hitY);
        if (distance > radiusOf(o)) return;
      }
      if (distance >= least || !isDrawn(p, o)) return;
      least = distance;
      best = o;
    });
    return best;
  }

  /** At eye height: the lamp, picture, sign or ceiling in front of all bodies; most have none themselves. */
  function hanging(p: Readonly<BuilderPoint>, fits: (o: PlacedObject) => boolean): PlacedObject | undefined {
    if (p.away === 0) return undefined;
    // The box of a ceiling takes in its beams, and the lamps between them.
    return (
      firstBox(p.away, fits, ({ node }) => hangingBox(node.model)) ??
      firstBox(p.away, fits, ({ o, node }) => (rays.hasBody(o.id) ? null : boxAbove(node)))
    );
  }

  function firstBox(
    within: number,
    fits: (o: PlacedObject) => boolean,
    boxOf: (entry: ObjectEntry) => Box3 | null,
  ): PlacedObject | undefined {
    let least = within;
    let best: PlacedObject | undefined;
    city.eachWithin(rays.eye, within, (entry) => {
      const box = fits(entry.o) ? boxOf(entry) : null;
      const away = box ? rays.rayBox(box, entry.node) : least;
      if (away >= least) return;
      least = away;
      best = entry.o;
    });
    return best;
  }

  /** What the pointer meets first; seen from above only if it is a body that speaks for its object. */
  function aimed(p: Readonly<BuilderPoint>, fits: (o: PlacedObject) => boolean): PlacedObject | undefined {
    const body = p.hitY === undefined ? rays.rayBody(p.x, p.z, false, p.away > 0)?.body : p.body;
    const o = body && city.objectOf(body.id)?.o;
    if (!o || !fits(o)) return undefined;
    return p.away > 0 || body.top || o.y || inHide(o.x, o.z) ? o : undefined;
  }

  return {
    /** The chosen object and all others at its spot, the one under the pointer first. */
    get bSame() {
      return bSame;
    },
    cycle(way: 1 | -1) {
      bCycleI += way;
    },
    /** The object that a click acts on. */
    choose(
      p: Readonly<BuilderPoint> | undefined,
      fits: (o: PlacedObject) => boolean,
    ): PlacedObject | undefined {
      // A sign may have nothing but the sky behind it.
      const first = p && (hanging(p, fits) ?? (p.ok ? (aimed(p, fits) ?? nearest(p, fits)) : undefined));
      if (!p || !first) {
        bSame = [];
        bCycleI = 0;
        return undefined;
      }
      const others: PlacedObject[] = [];
      const { x, z } = first;
      city.eachWithin({ x, z }, SAME_SPOT, ({ o }) => {
        const away = Math.hypot(o.x - x, o.z - z);
        if (o !== first && away < SAME_SPOT && fits(o) && isDrawn(p, o)) others.push(o);
      });
      others.sort((a, b) => (b.y ?? 0) - (a.y ?? 0) || a.id - b.id);
      bSame = [first, ...others];
      const key = bSame.map(({ id }) => id).join();
      if (key !== bCycleKey) bCycleI = 0;
      bCycleKey = key;
      bCycleI = (bCycleI + bSame.length) % bSame.length;
      return bSame[bCycleI];
    },
  };
}

/** How far from its middle an object is pointed at, m. */
export function pickRadius({ catalog }: KindRules, o: PlacedObject): number {
  const r = catalog.get(o.k)?.r ?? LEAST_RADIUS;
  return Math.max(r * (o.s || 1), LEAST_RADIUS);
}
