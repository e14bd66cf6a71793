import type { BodyDefinition, PlacedObject } from '../../app/game/sim/types';
import type { TerrainRow } from '../../app/game/world/terrain';
import type { DayState } from '../families/day';
import type { AnimalRegion } from '../predators';

/** What stands in the world when the server starts. */
export interface City {
  /** Markers among the objects say where players start, where vehicles stand and where zones are. */
  objects: PlacedObject[];
  terrain: TerrainRow[];
  /** The clock at the start, where it differs from the usual morning. */
  day?: Partial<DayState>;
  /** Where wild animals live. */
  animals?: readonly AnimalRegion[];
  /** Solid bodies by kind key. */
  colliders: Record<string, BodyDefinition[]>;
  /** Kinds that nobody climbs onto. */
  climbDeny?: string[];
}
