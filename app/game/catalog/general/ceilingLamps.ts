import type { Group, Material } from 'three';
import { TUBE_MAT } from '../dayMaterials';
import { QUARTER, rot } from '../kitFrame';
import { OX, oBox, oCyl } from '../primitives';

// Lamps for a ceiling at 4.5 m, the height of the warehouse hall; the origin is on the floor below.

const STEEL = OX.steelD;

/** Twin fluorescent tubes of material `m` in a tray on two chains. */
export function indTube2(m: Material) {
  return (g: Group): void => {
    oBox(g, 1.3, 0.05, 0.3, STEEL, 0, 4.1, 0);
    for (const z of [-0.15, 0.15]) oBox(g, 1.3, 0.07, 0.02, STEEL, 0, 4.115, z);
    for (const z of [-0.08, 0.08]) rot(oCyl(g, 0.022, 0.022, 1.2, m, 0, 4.06, z), 0, 0, QUARTER);
    for (const x of [-0.5, 0.5]) oCyl(g, 0.008, 0.008, 0.4, STEEL, x, 4.3, 0, 4);
    for (const x of [-0.5, 0.5]) oBox(g, 0.1, 0.03, 0.1, STEEL, x, 4.485, 0);
  };
}

/** A round high-bay lamp on a rod. */
export function indHighbay(g: Group): void {
  oCyl(g, 0.015, 0.015, 0.4, STEEL, 0, 4.3, 0, 4);
  oBox(g, 0.12, 0.03, 0.12, STEEL, 0, 4.485, 0);
  oCyl(g, 0.12, 0.34, 0.2, STEEL, 0, 4.1, 0, 12);
  oCyl(g, 0.3, 0.3, 0.03, TUBE_MAT, 0, 3.985, 0, 12);
}
