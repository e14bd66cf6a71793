import type { Group } from 'three';
import { QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy } from '../primitives';
import { T, wheel } from './frame';

/** A fuel truck along x, its cab towards -x. */
export function tanker(burnt: boolean) {
  const tank = burnt ? T.burnt : T.tankSil;
  const bands = burnt ? T.rustD : T.steelD;
  return (g: Group): void => {
    bx(g, 8.4, 0.4, 2.2, T.steelD, 0, 0.75, 0);
    rot(cy(g, 1.05, 1.05, 5.6, tank, 1.0, 1.95, 0, 12), 0, 0, QUARTER);
    for (const x of [-1.2, 0.2, 1.6, 3.0]) {
      rot(cy(g, 1.09, 1.09, 0.1, bands, x, 1.95, 0, 12), 0, 0, QUARTER);
    }
    cy(g, 0.3, 0.3, 0.16, bands, 1.0, 3.05, 0);

    bx(g, 2.0, 2.2, 2.3, burnt ? T.burnt : T.cab, -3.3, 1.95, 0);
    bx(g, 0.08, 0.9, 1.9, T.glass, -4.32, 2.55, 0);
    bx(g, 0.2, 0.4, 2.3, T.steelD, -4.4, 1.0, 0);

    for (const z of [-0.8, 0.8]) bx(g, 0.05, 1.5, 0.05, T.steelD, 4.35, 1.4, z);
    for (const y of [0.8, 1.2, 1.6, 2.0]) bx(g, 0.05, 0.05, 1.6, T.steelD, 4.35, y, 0);
    for (const x of [-3.3, 0.2, 1.6, 3.0]) for (const z of [-1.15, 1.15]) wheel(g, x, z);

    if (burnt) {
      rot(bx(g, 1.4, 0.9, 0.2, T.black, 1.4, 2.4, 0.89), -0.47);
      rot(bx(g, 0.6, 0.5, 0.05, T.rustD, 2.3, 1.3, 1.0), 0, 0, 0.6);
    } else {
      for (const z of [-1.08, 1.08]) {
        rot(bx(g, 0.55, 0.55, 0.04, T.yellow, 1.0, 2.0, z), 0, 0, Math.PI / 4);
      }
    }
  };
}
