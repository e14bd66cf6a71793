import { clamp } from '../../sim/math';
import type { SquareLook } from './marks';
import type { BuilderPoint } from './placing';
import {
  type Cell,
  type GridObject,
  RN_CELL,
  type RoadFamily,
  rnDiff,
  rnKey,
  rnPath,
  rnScan,
} from './roadPlan';
import type { WorldChanges } from './worldChanges';

/** Most pieces that one stroke may change. */
const MOST_CHANGES = 700;
/** Half a tile: nothing is laid beyond the edge of the map, m. */
const EDGE = RN_CELL / 2;

export interface RoadBrushEnv {
  changes: Pick<WorldChanges, 'roadset' | 'roadBusy'>;
  isOnline(): boolean;
  /** Every object of the world that the map knows. */
  objects(): Iterable<GridObject>;
  mapHalf(): number;
  show(path: readonly Cell[], look: SquareLook): void;
  bNote(text: string, ok: boolean): void;
}

export type RoadBrush = ReturnType<typeof createRoadBrush>;

/** Draws roads and sidewalks cell by cell; the tiles choose and turn themselves. */
export function createRoadBrush(env: RoadBrushEnv) {
  const bRoad = {
    layer: 'road' as 'road' | 'walk',
    fam: 'mark' as RoadFamily,
    /** Sidewalks come by themselves beside wide roads. */
    walk: true,
    corner: 'sw_corner_r2',
    trees: false,
    erase: false,
  };
  let start: Cell | undefined;
  let hover: Cell | undefined;
  /** Shift: the stroke turns a corner. */
  let shift = false;
  let shown = '';

  function preview(): void {
    const look = bRoad.erase ? 'erase' : start ? 'stroke' : 'pointer';
    const next = hover ? [start, hover, start && shift, look].join(' ') : '';
    if (next === shown) return;
    shown = next;
    env.show(hover ? rnPath(start ?? hover, hover, shift) : [], look);
  }

  function roadCommit(cells: readonly Cell[]): void {
    if (!env.isOnline()) return;
    if (env.changes.roadBusy) {
      env.bNote('Einen Moment, der Server arbeitet noch …', false);
      return;
    }
    const scan = rnScan(env.objects());
    const roads = new Map(scan.roads);
    const walks = new Set(scan.walks);
    const changed = new Set<string>();
    for (const cell of cells) {
      const key = rnKey(...cell);
      changed.add(key);
      if (bRoad.layer === 'road') {
        if (bRoad.erase) roads.delete(key);
        else {
          roads.set(key, bRoad.fam);
          walks.delete(key);
        }
      } else if (bRoad.erase) walks.delete(key);
      else if (!roads.has(key)) walks.add(key);
    }
    const options = { ...bRoad, walk: bRoad.layer === 'road' && bRoad.walk };
    const { del, add } = rnDiff(scan, roads, walks, options, changed, env.mapHalf() - EDGE);
    if (del.length + add.length === 0) env.bNote('Nichts zu ändern', false);
    else if (del.length + add.length > MOST_CHANGES)
      env.bNote('Strecke zu lang (höchstens ca. 150 Zellen auf einmal)', false);
    else env.changes.roadset(del, add);
  }

  return {
    bRoad,
    hasLine: () => start !== undefined,
    endLine(): void {
      start = undefined;
    },
    setShift(held: boolean): void {
      shift = held;
    },
    /** Once per frame; without a point when the brush is not in hand. */
    roadUpdate(p: Readonly<BuilderPoint> | undefined): void {
      if (!p) start = undefined;
      const last = Math.floor((env.mapHalf() - EDGE) / RN_CELL);
      const cell = (at: number) => clamp(Math.round(at / RN_CELL), -last, last);
      hover = p?.ok ? [cell(p.x), cell(p.z)] : undefined;
      preview();
    },
    roadClick(): void {
      if (!hover) return;
      if (!start) {
        start = hover;
        env.bNote(
          bRoad.erase
            ? 'Jetzt das Ende der Strecke anklicken'
            : 'Weiterklicken setzt die Strecke · Shift = Winkel · Esc = beenden',
          true,
        );
        return;
      }
      roadCommit(rnPath(start, hover, shift));
      // Drawn strokes go on from their end, erased ones stand alone.
      start = bRoad.erase ? undefined : hover;
    },
  };
}
