/*
 * Tilts plants around the player in step with the wind. The listener keeps a record of each
 * swaying plant that is built; update picks those in reach twice a second at most and tilts just
 * these on each call. Plants that drop out of the choice are set upright once.
 */
import type { ObjectEntry, ObjectListener, ObjectNode } from './types';
import type { WeatherFrame } from './weather';

/** Plants that move in the wind, and how much. */
export const WX_SWAY: ReadonlyMap<string, number> = new Map([
  ['tree', 1],
  ['pine', 0.8],
  ['birch', 1.1],
  ['oak', 0.7],
  ['palm', 1.3],
  ['bush', 0.5],
  ['bush_dead', 0.6],
]);

export interface SwayEnv {
  settings: Readonly<{ wxSway: boolean }>;
  heat(): number;
}

/**
 * `near` is true exactly while the record stands in the list of the same name.
 */
interface Swaying {
  node: ObjectNode;
  factor: number;
  phase: number;
  near: boolean;
}

/** Trees and bushes near the player lean in the wind. */
export function createSway({ settings, heat }: SwayEnv): {
  listener: ObjectListener;
  update(frame: Readonly<WeatherFrame>): void;
} {
  const plants = new Map<ObjectEntry, Swaying>();
  const near: Swaying[] = [];
  let listed = Number.NEGATIVE_INFINITY;
  /** Adds up, so that a rising wind quickens the swing without shaking the trees, rad. */
  let swing = 0;

  function choose({ p, cd }: Readonly<WeatherFrame>) {
    const reach = 26 * cd + 26;
    near.length = 0;
    for (const plant of plants.values()) {
      const { x, z } = plant.node.position;
      const inside = plant.node.shown && (x - p.x) ** 2 + (z - p.z) ** 2 < reach * reach;
      // plant.near still tells of the previous choice here, so only a plant that has just left is
      // straightened.
      if (inside) near.push(plant);
      else if (plant.near) plant.node.tilt(0, 0);
      plant.near = inside;
    }
  }

  function rest() {
    for (const plant of near) {
      plant.node.tilt(0, 0);
      plant.near = false;
    }
    near.length = 0;
    // Makes the next active update choose at once.
    listed = Number.NEGATIVE_INFINITY;
  }

  return {
    listener: {
      built(entry) {
        const { o, node } = entry;
        const factor = WX_SWAY.get(o.k);
        if (factor === undefined) return;
        // The id spreads the phases within one turn, so neighbours do not swing together: id 1
        // gives 2.399, id 3 gives 0.914.
        plants.set(entry, { node, factor, phase: (o.id * 2.399) % 6.283, near: false });
      },
      removed(entry) {
        const plant = plants.get(entry);
        if (!plant) return;
        plants.delete(entry);
        // Without the check, an index of -1 would remove the last plant instead.
        if (plant.near) near.splice(near.indexOf(plant), 1);
      },
    },
    update(frame) {
      if (!settings.wxSway || heat() <= 0.25) {
        if (near.length > 0) rest();
        return;
      }
      if (frame.now - listed >= 500) {
        listed = frame.now;
        choose(frame);
      }
      const { wind } = frame.weather;
      const t = frame.now / 1000;
      swing += frame.dt * (1.1 + wind);
      // Wind 0.1 gives 0.0205 and wind 1 gives 0.097, before a slow wave of about 18 s scales it
      // between 0.4 and 1.
      const gust = (0.012 + 0.085 * wind) * (0.7 + 0.3 * Math.sin(0.35 * t));
      for (const { node, factor, phase } of near) {
        // Runs from -0.12 to 1.12, so plants lean mostly to one side and barely swing past
        // upright.
        const beat = 0.6 + 0.4 * Math.sin(swing + phase) + 0.12 * Math.sin(3.7 * t + 2.3 * phase);
        const lean = gust * factor * beat;
        node.tilt(0.25 * lean, -lean);
      }
    },
  };
}
