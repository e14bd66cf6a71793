import type { Group } from 'three';
import { wheelAt } from './kitFrame';
import { OX, oArc, oBox, om, oPlane } from './primitives';

// Tiles are 8 m squares. The road is 6 m wide and runs along z; curves join the south (+z) and the
// west (-x) edge around the tile corner (-4, 4).

const QUARTER_ARC = [0, Math.PI / 2] as const;

export function roadStraight(g: Group): void {
  oPlane(g, 6, 8, OX.asphalt, 0, 0.03, 0);
  for (const x of [-2.8, 2.8]) oPlane(g, 0.12, 8, OX.lineW, x, 0.04, 0);
  for (const z of [-2.8, 0, 2.8]) oPlane(g, 0.14, 1.6, OX.lineY, 0, 0.04, z);
}

export function roadCurve(g: Group): void {
  oArc(g, 1, 7, ...QUARTER_ARC, OX.asphalt, -4, 0.03, 4, 28);
  oArc(g, 1.15, 1.27, ...QUARTER_ARC, OX.lineW, -4, 0.04, 4, 20);
  oArc(g, 6.73, 6.85, ...QUARTER_ARC, OX.lineW, -4, 0.04, 4, 28);
  for (const [from, to] of [
    [0.12, 0.42],
    [0.62, 0.92],
    [1.12, 1.42],
  ]) {
    oArc(g, 3.93, 4.07, from, to, OX.lineY, -4, 0.04, 4, 6);
  }
}

export function pathCurve(g: Group): void {
  oArc(g, 2.5, 5.5, ...QUARTER_ARC, OX.path, -4, 0.02, 4, 24);
  oArc(g, 3.0, 3.4, ...QUARTER_ARC, OX.track, -4, 0.03, 4, 20);
  oArc(g, 4.6, 5.0, ...QUARTER_ARC, OX.track, -4, 0.03, 4, 20);
}

/** Wheel of a wreck, standing on the ground. */
export function wheel(g: Group, x: number, z: number): void {
  wheelAt(g, 0.38, 0.3, OX.tire, x, 0.38, z);
}

/** A car wreck of body colour `col`, `long` metres along x. */
export function carBuild(col: number, long = 4.2) {
  return (g: Group): void => {
    const body = om(col);
    oBox(g, long, 0.8, 1.8, body, 0, 0.7, 0);
    oBox(g, 0.5 * long, 0.7, 1.6, body, -0.08 * long, 1.45, 0);
    oBox(g, 0.5 * long + 0.02, 0.4, 1.62, OX.glass, -0.08 * long, 1.5, 0);
    oBox(g, 0.5, 0.25, 0.9, OX.rust, 0.3 * long, 1.14, 0.3);
    for (const x of [-0.32 * long, 0.32 * long]) for (const z of [-0.85, 0.85]) wheel(g, x, z);
  };
}
