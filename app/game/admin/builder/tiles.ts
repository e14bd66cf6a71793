import type { CatalogEntry } from '../../catalog/types';
import { rowsOf } from '../../reading';
import { clamp, toNumber } from '../../sim/math';
import type { City } from '../../world/city';
import { isWithinLimits } from '../../world/objectLimits';
import { uiConfirm } from '../dialog';
import type { Rectangle } from './marks';
import type { BuilderPoint } from './placing';
import type { WorldChanges } from './worldChanges';

/** A template of ground and objects that is placed like one object. */
export interface TileDef {
  code: string;
  name: string;
  /** m, along x and z */
  w: number;
  d: number;
  /** Number of its parts. */
  n: number;
  /** Some of them: kind, x, z, rotation, scale, height. */
  prev: readonly (readonly unknown[])[];
}

export const tileKind = ({ code }: Pick<TileDef, 'code'>) => `pf_${code}`;

export function readTiles(list: unknown): TileDef[] {
  return rowsOf(list, ({ code, name, w, d, n, prev }) => ({
    ...{ code: String(code), name: String(name), w: toNumber(w), d: toNumber(d), n: toNumber(n) },
    prev: Array.isArray(prev)
      ? prev.filter((row) => Array.isArray(row) && isWithinLimits({ x: row[1], z: row[2], s: row[4] }))
      : [],
  }));
}

/** Kinds of the catalog; square tiles dock and keep to their own edge. */
export function tileEntries(
  tiles: readonly TileDef[],
  catalog: ReadonlyMap<string, CatalogEntry>,
  makeModel: City['makeModel'],
): CatalogEntry[] {
  return tiles.map((tile) => ({
    k: tileKind(tile),
    name: tile.name,
    cat: 'Tiles',
    pf: true,
    r: Math.max(tile.w, tile.d) / 2,
    grid: tile.w === tile.d ? tile.w : 0,
    build(group) {
      for (const [kind, x, z, rot, scale, y] of tile.prev) {
        const entry = catalog.get(String(kind));
        if (!entry || entry.pf) continue;
        const part = makeModel(entry.k);
        part.position.set(toNumber(x), toNumber(y), toNumber(z));
        part.rotation.y = toNumber(rot);
        part.scale.setScalar(toNumber(scale, 1) || 1);
        group.add(part);
      }
    },
  }));
}

/** What a generated tile may hold, with the range of its scale. */
export const PF_LAYERS: readonly (readonly [kind: string, label: string, least?: number, most?: number])[] = [
  ['pine', 'Tanne', 0.8, 1.35],
  ['tree', 'Laubbaum', 0.8, 1.35],
  ['birch', 'Birke', 0.8, 1.3],
  ['oak', 'Eiche', 0.8, 1.3],
  ['bush', 'Busch'],
  ['bush_dead', 'Dornbusch'],
  ['grass_tall', 'Hohes Gras'],
  ['fern', 'Farn'],
  ['flowers', 'Blumen'],
  ['rock', 'Fels klein', 0.6, 1.5],
  ['rock_big', 'Fels groß', 0.7, 1.4],
  ['rock_flat', 'Felsplatte', 0.7, 1.4],
  ['stump', 'Baumstumpf'],
  ['log', 'Baumstamm'],
];
const PF_SCALE = [0.8, 1.2] as const;

/** Recipes: the ground, and objects for each 100 m². */
export const PF_PRESETS: Readonly<
  Record<string, { ground: string; layers: Readonly<Record<string, number>> }>
> = {
  Leer: { ground: 'ground_grass', layers: {} },
  Wald: {
    ground: 'ground_forest',
    layers: { pine: 3, tree: 0.8, bush: 1.5, grass_tall: 4, fern: 1.5, rock: 0.3, stump: 0.2, log: 0.2 },
  },
  Wiese: {
    ground: 'ground_grass',
    layers: { tree: 0.15, bush: 0.4, grass_tall: 6, flowers: 0.8, rock: 0.1 },
  },
  Steppe: { ground: 'ground_steppe', layers: { bush_dead: 0.6, grass_tall: 4, rock: 0.4, rock_flat: 0.1 } },
};

export const TILE_SIZES = [32, 48, 64, 96, 128] as const;
export const CAPTURE_STEPS = [8, 4, 2, 1, 0.5] as const;
export const PF_CAP_HINT =
  'Draufsicht: Mausrad = Zoom, Mittelmaus ziehen = Karte verschieben. Zwei Zellen (Raster unten wählbar, 1 m für ' +
  'Gebäude) anklicken, alles dazwischen (ohne Gelände und Spawnpunkte) wird zur Vorlage.';

/** What the administrator has written into the forms. */
export interface TileForms {
  capture: { name: string; step: number; replace: boolean };
  recipe: {
    name: string;
    size: number;
    ground: string;
    preset: string;
    layers: Map<string, string>;
    seed: string;
  };
}

export interface TileToolsEnv {
  changes: Pick<WorldChanges, 'ask'>;
  mapHalf(): number;
  tiles(): readonly TileDef[];
  hasGround(kind: string): boolean;
  bNote(text: string, ok: boolean): void;
  /** The area is captured: back to placing. */
  done(): void;
}

export type TileTools = ReturnType<typeof createTileTools>;

/** Makes templates: from what stands in the city, and by recipe. */
export function createTileTools({ changes, mapHalf, tiles, hasGround, bNote, done }: TileToolsEnv) {
  const forms: TileForms = {
    capture: { name: '', step: 1, replace: true },
    recipe: { name: '', size: 64, ground: '', preset: '', layers: new Map(), seed: '' },
  };
  let bCap: { cx: number; cz: number; s: number } | undefined;
  let asking = false;

  function useRecipe(name: string): void {
    const { ground, layers } = PF_PRESETS[name];
    forms.recipe.preset = name;
    if (hasGround(ground) || !forms.recipe.ground) forms.recipe.ground = ground;
    for (const [kind] of PF_LAYERS) forms.recipe.layers.set(kind, String(layers[kind] ?? 0));
  }
  useRecipe('Leer');

  /** The cells between the marked one and the pointer's, both included. */
  function pfCapRect({ x, z }: { x: number; z: number }): Rectangle {
    const s = bCap?.s ?? forms.capture.step;
    const [cx, cz] = [cellIn(x, s, mapHalf()), cellIn(z, s, mapHalf())];
    const from = bCap ?? { cx, cz };
    return {
      x0: Math.min(from.cx, cx) * s,
      z0: Math.min(from.cz, cz) * s,
      x1: (Math.max(from.cx, cx) + 1) * s,
      z1: (Math.max(from.cz, cz) + 1) * s,
    };
  }

  /** The name as it is sent, and whether it takes the place of a tile; none: not to be sent. */
  async function nameFor(written: string): Promise<{ name: string; overwrite: boolean } | undefined> {
    const name = written.trim();
    if (!name) {
      bNote('Bitte erst einen Namen eingeben', false);
      return undefined;
    }
    const overwrite = tiles().some((tile) => isSameName(tile.name, name));
    if (!overwrite) return { name, overwrite };
    const question = `Tile "${name}" gibt es schon. Überschreiben? Alle platzierten Exemplare ändern sich.`;
    const options = { title: 'Tile überschreiben', okText: 'Überschreiben', danger: true };
    return (await uiConfirm(question, options)) ? { name, overwrite } : undefined;
  }

  async function pfCapClick(p: Readonly<BuilderPoint>): Promise<void> {
    if (asking) return;
    if (!bCap) {
      const s = forms.capture.step;
      bCap = { cx: cellIn(p.x, s, mapHalf()), cz: cellIn(p.z, s, mapHalf()), s };
      return;
    }
    const area = { ...pfCapRect(p), step: bCap.s, replace: forms.capture.replace };
    asking = true;
    const named = await nameFor(forms.capture.name);
    asking = false;
    if (!named || !changes.ask('pf_capture', { ...named, ...area })) return;
    bCap = undefined;
    done();
  }

  return {
    forms,
    useRecipe,
    pfCapClick,
    dropCorner(): void {
      bCap = undefined;
    },
    setStep(step: number): void {
      forms.capture.step = step;
      bCap = undefined;
    },
    /** What is marked while the pointer is at a point, and how to go on. */
    pfCapUpdate(p: Readonly<BuilderPoint>): { area: Rectangle; step: number; text: string } {
      const area = pfCapRect(p);
      const { x0, z0, x1, z1 } = area;
      const middle = `${Math.round((x0 + x1) / 2)} / ${Math.round((z0 + z1) / 2)}`;
      const text = bCap
        ? `Auswahl: ${x1 - x0} × ${z1 - z0} m, Mitte ${middle} - zweite Ecke anklicken`
        : 'Erste Zelle anklicken (Ecke des Blocks)';
      return { area, step: bCap?.s ?? forms.capture.step, text };
    },
    async generate(): Promise<void> {
      const { size, ground, seed, layers, name } = forms.recipe;
      const wanted = PF_LAYERS.flatMap(([k, , smin = PF_SCALE[0], smax = PF_SCALE[1]]) => {
        const d = toNumber(layers.get(k));
        return d > 0 ? [{ k, d, smin, smax }] : [];
      });
      const named = await nameFor(name);
      if (!named) return;
      const fixed = toNumber(seed) !== 0 && { seed: toNumber(seed) };
      changes.ask('pf_gen', { ...named, size, ground, layers: wanted, ...fixed });
    },
    /** Deletes the template in hand with everything that was placed of it. */
    async remove(kind: string): Promise<void> {
      const tile = tiles().find((other) => tileKind(other) === kind);
      if (!tile) {
        bNote('Erst ein Tile im Katalog wählen', false);
        return;
      }
      const question = `Tile "${tile.name}" samt ALLER platzierten Exemplare löschen?`;
      const options = { title: 'Tile löschen', okText: 'Löschen', danger: true };
      if (await uiConfirm(question, options)) changes.ask('pf_remove', { code: tile.code });
    },
  };
}

/** The server may tidy names. */
function isSameName(a: string, b: string): boolean {
  const [one, other] = [a, b].map((name) => name.trim().replace(/\s+/g, ' ').toLowerCase());
  return one === other;
}

function cellIn(at: number, step: number, half: number): number {
  const last = Math.floor(half / step);
  return clamp(Math.floor(at / step), -last, last - 1);
}
