import type { CatalogEntry } from '../catalog/types';
import type { SimWorld } from '../sim/types';
import { entryOf } from '../sim/world';
import { createMapIndex, type MapIndex } from './mapIndex';
import { createMapPainter, type PaintObjs } from './mapPaint';
import { createMapStyles } from './mapStyle';
import { createMinimap, type Minimap, type MinimapEnv } from './minimap';
import type { Terrain } from './terrain';
import { createWorldLayer } from './worldLayer';

export interface MapsEnv extends Omit<MinimapEnv, 'index' | 'paintInPieces' | 'sim' | 'terrain'> {
  catalog: ReadonlyMap<string, CatalogEntry>;
  sim: SimWorld;
  terrain: Terrain;
  clock(): number;
}

/** Everything that shows the city from above: what stands where, how it is drawn, and the map in the corner. */
export interface Maps {
  index: MapIndex;
  minimap: Minimap;
  paintObjs: PaintObjs;
  /** The whole world as one picture. */
  bigLayerCanvas: ReturnType<typeof createWorldLayer>;
  /** The looks of kinds have changed. */
  forgetStyles(): void;
}

export function createMaps(env: MapsEnv): Maps {
  const { catalog, sim, terrain, clock } = env;
  const index = createMapIndex(catalog);
  const styles = createMapStyles({
    catalog,
    bodiesOf: (kind) => entryOf(sim.COL?.kinds, kind),
    terrainKinds: terrain.DEFS,
  });
  index.join({ clear: styles.clear });
  const { paintObjs, paintInPieces } = createMapPainter(styles);
  return {
    index,
    paintObjs,
    minimap: createMinimap({ ...env, index, paintInPieces }),
    bigLayerCanvas: createWorldLayer({ index, paintObjs, worldHalf: () => sim.MAP_HALF, clock }),
    forgetStyles: styles.clear,
  };
}
