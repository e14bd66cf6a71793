/*
 * Builds a campfire out of primitives added to the caller's group, from the ash bed up to the pot.
 * Every mesh takes one of the materials made once in `FSM`, so copies of the fire share them.
 */
import type { Group } from 'three';
import { bas, palette, QUARTER, rot } from './kitFrame';
import { oBox, oCyl, om } from './primitives';

const FSM = {
  ...palette(om, { stone: 0x6b6e73, ash: 0x2a2623, log: 0x5a4028, pot: 0x2b2d31 }),
  ...palette(bas, { flame: 0xff8a1f, flameIn: 0xffd24a }),
};

/** A campfire with a cooking pot; its light comes from the light pool. */
export function firestation(g: Group): void {
  const { stone, ash, log, pot, flame, flameIn } = FSM;
  oCyl(g, 0.62, 0.66, 0.06, ash, 0, 0.03, 0, 14);
  // Nine stones stand 40 degrees apart on a ring of radius 0.58; turning each by its own angle
  // keeps its 0.26 side pointing outwards.
  for (let i = 0; i < 9; i++) {
    const a = (i / 9) * 2 * Math.PI;
    rot(oBox(g, 0.2, 0.16, 0.26, stone, 0.58 * Math.sin(a), 0.1, 0.58 * Math.cos(a)), 0, a);
  }
  for (let i = 0; i < 3; i++) {
    // Each log runs through the centre, so steps of 60 degrees already spread six ends evenly.
    rot(oCyl(g, 0.055, 0.055, 0.75, log, 0, 0.17, 0, 6), 0, (i * Math.PI) / 3 + 0.3, QUARTER);
  }
  rot(oBox(g, 0.22, 0.45, 0.22, flame, 0, 0.4, 0), 0, 0.6);
  rot(oBox(g, 0.13, 0.62, 0.13, flameIn, 0.02, 0.45, 0.02), 0, 0.2);
  rot(oBox(g, 0.12, 0.3, 0.12, flame, 0.2, 0.3, -0.12), 0, 1.0);
  rot(oBox(g, 0.12, 0.26, 0.12, flame, -0.18, 0.28, 0.14), 0, 0.3);
  for (const x of [-0.62, 0.62]) oCyl(g, 0.03, 0.035, 1.0, log, x, 0.5, 0, 5);
  rot(oCyl(g, 0.025, 0.025, 1.3, log, 0, 1.0, 0, 5), 0, 0, QUARTER);
  oBox(g, 0.02, 0.1, 0.02, log, 0, 0.93, 0);
  oCyl(g, 0.2, 0.16, 0.22, pot, 0, 0.8, 0, 10);
  oCyl(g, 0.215, 0.215, 0.03, pot, 0, 0.92, 0, 10);
}
