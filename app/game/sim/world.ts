import type { Ground, MoveTable, SimWorld } from './types';

/** Nobody moves before the server's table is there. */
const STILL: MoveTable = {
  speed: 0,
  sprintMult: 1,
  staminaMax: 0,
  staminaRegen: 0,
  sprintDrain: 0,
  sprintResume: 0,
  jumpVel: 0,
  jumpCost: 0,
  gravity: 0,
  standTol: 0,
  climbCost: 0,
  climbMaxH: 0,
  climbReach: 0,
  climbDepth: 0,
  standMinChord: 0,
  standMinW: 0,
  vaultMaxH: 0,
};

/** The world as it is before the welcome. */
export function createSimWorld(terrain: Ground, wxGripNow: () => number): SimWorld {
  return {
    CMD_DT: 1 / 60,
    MAP_HALF: 30,
    MV: STILL,
    VEH: null,
    COL: null,
    CLIMB_DENY: new Set(),
    colCells: new Map(),
    colOf: new Map(),
    terrain,
    vehData: [],
    ropeHave: false,
    ropeCount: 0,
    wxGripNow,
  };
}

/** The entry of a table keyed by text from outside; an inherited name is no entry. */
export function entryOf<T>(table: Record<string, T> | null | undefined, key: string): T | undefined {
  return table && Object.hasOwn(table, key) ? table[key] : undefined;
}
