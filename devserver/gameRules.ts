import type { MoveTable } from '../app/game/sim/types';

/** Half size of the map, m. */
export const MAP = 320;
export const SEED = 20471;
/** Input commands per second. */
export const CMD_RATE = 60;
/** Snapshots per second. */
export const STATE_RATE = 20;
export const MAX_HP = 100;

/** The area a player sees, m at view factor 1: as far as the daytime fog lets him look in any direction. */
export const VIEW = { min: 0.5, max: 1.5, side: 54, fwd: 54, back: 54 };

export const MOVE: MoveTable = {
  speed: 4,
  sprintMult: 1.7,
  crouchMult: 0.5,
  backMult: 0.7,
  staminaMax: 100,
  staminaRegen: 12,
  sprintDrain: 15,
  sprintResume: 20,
  // Whoever jumps from the second step of a stair stays under the ceiling beside it.
  jumpVel: 4.6,
  jumpCost: 10,
  gravity: 14,
  maxSlope: 0.9,
  standTol: 0.1,
  climbCost: 15,
  climbMaxH: 2.1,
  climbReach: 0.5,
  climbDepth: 1.6,
  standMinChord: 0.5,
  standMinW: 0.4,
  // A garden fence, 1.04 m, is vaulted.
  vaultMaxH: 1.1,
};

/** Bodies of players, m: the radius, and the height below which an object is walked over. */
export const BODY = { pr: 0.35, hmin: 0.25, et: 2, ph: 1.8 };

/** A late step of the player must not refuse what his own screen allowed, m. */
export const REACH_GRACE = 0.5;

export const RANKS = {
  user: { code: 'user', name: 'Player', level: 0, color: '#c8ccd4' },
  supporter: { code: 'supporter', name: 'Supporter', level: 10, color: '#6fcf97' },
  moderator: { code: 'moderator', name: 'Moderator', level: 50, color: '#3dd6ff' },
  admin: { code: 'admin', name: 'Admin', level: 100, color: '#ff5a4f' },
};
