import { setRunTimeEntries } from '../catalog/registry';
import type { CatalogEntry } from '../catalog/types';
import { buildParts } from '../models/build';
import type { Part, PropModel } from '../models/types';
import { clamp } from '../sim/math';
import type { SimWorld } from '../sim/types';
import type { City } from './city';

/** Kind keys of these objects begin so; nothing else may take the place of a built-in kind. */
const PREFIX = 'mp_';
const USUAL_CATEGORY = 'Eigene';
/** Limits of the pick radius, m. */
const LEAST_RADIUS = 0.5;
const MOST_RADIUS = 60;

export interface CustomPropsEnv {
  /** The saved models by their code. */
  models(): ReadonlyMap<string, PropModel>;
  sim: Pick<SimWorld, 'COL'>;
  city: Pick<City, 'world' | 'rebuildKind'>;
}

/** The objects that administrators have built themselves: kinds of the catalog like all others. */
export interface CustomProps {
  /** Brings the catalog, the colliders and what stands in the city in line with the saved models. */
  propApply(): void;
  /** Tells that the entries were replaced. */
  onChange(listener: () => void): void;
}

export function createCustomProps({ models, sim, city }: CustomPropsEnv): CustomProps {
  const listeners: (() => void)[] = [];
  /** The models as they were applied last, as text. */
  const propSigs = new Map<string, string>();

  /** Codes of models that came, went or are different. */
  function changes(props: ReadonlyMap<string, PropModel>): string[] {
    const gone = [...propSigs.keys()].filter((code) => !props.has(code));
    for (const code of gone) propSigs.delete(code);
    const changed = [...props].filter(([code, model]) => {
      const text = JSON.stringify(model);
      const differs = propSigs.get(code) !== text;
      propSigs.set(code, text);
      return differs;
    });
    return [...gone, ...changed.map(([code]) => code)];
  }

  return {
    onChange: (listener) => void listeners.push(listener),
    propApply() {
      const props = new Map([...models()].filter(([code]) => code.startsWith(PREFIX)));
      const changed = changes(props);
      if (changed.length === 0) return;
      setRunTimeEntries('mp', propEntries(props));
      // Before the world stands, the colliders of the welcome count.
      if (city.world) {
        for (const code of changed) {
          const bodies = props.get(code)?.col;
          if (sim.COL && bodies?.length) sim.COL.kinds[code] = bodies;
          else if (sim.COL) delete sim.COL.kinds[code];
          // What stands of a deleted one stays until the server takes it away.
          if (props.has(code)) city.rebuildKind(code);
        }
      }
      for (const listener of listeners) listener();
    },
  };
}

/** The catalog's entries, by category and name. */
export function propEntries(props: ReadonlyMap<string, PropModel>): CatalogEntry[] {
  const place = (code: string, { cat = '', name }: PropModel) => `${cat} ${name || code}`;
  return [...props]
    .sort(([a, one], [b, other]) => place(a, one).localeCompare(place(b, other)))
    .map(([code, { name, cat, parts }]) => ({
      k: code,
      name: name || code,
      cat: cat || USUAL_CATEGORY,
      mp: true,
      r: propRadius(parts),
      // The meshes of parts are never joined: mesh i is part i, and each face has its own paint.
      build: (group) => void buildParts(group, parts),
    }));
}

/** How far from the origin an object is still pointed at, m. */
export function propRadius(parts: readonly Part[]): number {
  const reach = ({ x = 0, z = 0, sx = 0, sz = 0 }: Part) => Math.hypot(x, z) + Math.max(sx, sz) / 2;
  return clamp(Math.max(0, ...parts.map(reach)), LEAST_RADIUS, MOST_RADIUS);
}
