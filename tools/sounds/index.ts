/*
 * Maps each sound's file name, without folder and extension, to the function that renders it.
 * Nothing is rendered until an entry is called, and the spread of singleWeapons adds its own keys
 * as further file names.
 */
import type { Samples } from './dsp';
import { bikeIdle, bikeStart, engineLoop, heli } from './engines';
import { canRattle, roller, sprayHiss } from './paint';
import { hitFlesh, itemPickup, step, uiClick, zip } from './small';
import { dryFire, reload, shotPistol, shotRifle, shotShotgun, shotSniper, singleWeapons } from './weapons';
import { rain, windLoop } from './weather';
import { bite, die, growl, howl, hurt } from './wolf';

/** Every shipped sound by file name: a recipe that answers its channels. */
export const SOUNDS: Readonly<Record<string, () => Samples[]>> = {
  shot_rifle: shotRifle,
  shot_pistol: shotPistol,
  shot_shotgun: shotShotgun,
  shot_sniper: shotSniper,
  reload,
  dry_fire: dryFire,
  ...singleWeapons,
  hit_flesh: hitFlesh,
  // The number only changes the seed, which gives three variants of one footstep.
  step1: () => step(1),
  step2: () => step(2),
  step3: () => step(3),

  ui_click: uiClick,
  // Both come from one recipe, whose pitch and speed run in opposite directions.
  inv_open: () => zip(true),
  inv_close: () => zip(false),
  item_pickup: itemPickup,

  engine_loop: engineLoop,
  bike_start: bikeStart,
  bike_idle: bikeIdle,
  heli,
  rain,
  wind_loop: windLoop,

  spray_hiss: sprayHiss,
  can_rattle: canRattle,
  roller,

  wolf_growl: growl,
  wolf_howl: howl,
  wolf_bite: bite,
  wolf_hurt: hurt,
  wolf_die: die,
};
