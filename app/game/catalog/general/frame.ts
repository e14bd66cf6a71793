import { Group, type Material } from 'three';
import { rot, wheelAt } from '../kitFrame';
import { OM, oBox, oCyl } from '../primitives';
import { CW, CWD, Z } from './materials';

/** What the general kits share: materials, short adders and the builds that several kinds have in common. */
export { rot } from '../kitFrame';
export { oBox as bx, oCone as co, oCyl as cy, oIco as ic, oPlane as pl } from '../primitives';
export { CW, CWD, Z } from './materials';
export { letterColumns, neonSign, neonText, pzLetters } from './neon';

type BuildModel = (g: Group) => void;
type Opening = 'solid' | 'door' | 'win';

/** A wall piece 4 m wide, `h` high and `T` thick: whole, with a 2 m door opening, or with a 2 m window. */
export function wall(mat: Material, matD: Material, kind: Opening, h = 3, T = 0.3): BuildModel {
  return (g) => {
    if (kind === 'solid') {
      oBox(g, 4, h, T, mat, 0, h / 2, 0);
    } else {
      for (const x of [-1.5, 1.5]) oBox(g, 1, h, T, mat, x, h / 2, 0);
    }
    if (kind === 'door') {
      oBox(g, 2, h - 2.2, T, mat, 0, 2.2 + (h - 2.2) / 2, 0);
      for (const x of [-1.0, 1.0]) oBox(g, 0.1, 2.2, T + 0.08, Z.trim, x, 1.1, 0);
      oBox(g, 2.1, 0.1, T + 0.08, Z.trim, 0, 2.2, 0);
    }
    if (kind === 'win') {
      oBox(g, 2, 0.85, T, mat, 0, 0.425, 0);
      oBox(g, 2, h - 2.0, T, mat, 0, 2.0 + (h - 2.0) / 2, 0);
      oBox(g, 2, 1.15, 0.05, Z.glass, 0, 1.425, 0);
      oBox(g, 0.06, 1.15, T + 0.06, Z.trim, 0, 1.425, 0);
      oBox(g, 2.1, 0.08, T + 0.1, Z.trim, 0, 0.88, 0);
      oBox(g, 2.1, 0.08, T + 0.1, Z.trim, 0, 2.0, 0);
    }
    oBox(g, 4.1, 0.12, T + 0.1, Z.trim, 0, h + 0.06, 0);
    oBox(g, 4.06, 0.2, T + 0.06, matD, 0, 0.1, 0);
  };
}

/** A concrete cellar wall 4 m wide and 2.6 m high; the window sits just under the ceiling. */
export function cellarWall(kind: Opening): BuildModel {
  return (g) => {
    if (kind === 'solid') {
      oBox(g, 4, 2.6, 0.3, CW, 0, 1.3, 0);
    } else {
      for (const x of [-1.25, 1.25]) oBox(g, 1.5, 2.6, 0.3, CW, x, 1.3, 0);
    }
    if (kind === 'win') {
      oBox(g, 1, 1.95, 0.3, CW, 0, 0.975, 0);
      oBox(g, 1, 0.15, 0.3, CW, 0, 2.525, 0);
      oBox(g, 1, 0.5, 0.04, Z.glass, 0, 2.2, 0);
      for (const y of [1.95, 2.45]) oBox(g, 1.1, 0.06, 0.36, Z.trim, 0, y, 0);
      for (const x of [-0.5, 0.5]) oBox(g, 0.06, 0.56, 0.36, Z.trim, x, 2.2, 0);
      for (const x of [-0.25, 0, 0.25]) oCyl(g, 0.012, 0.012, 0.5, Z.steelD, x, 2.2, 0.18, 6);
    }
    if (kind === 'door') {
      oBox(g, 1, 0.6, 0.3, CW, 0, 2.3, 0);
      for (const x of [-0.5, 0.5]) oBox(g, 0.08, 2.0, 0.36, Z.steelD, x, 1.0, 0);
      oBox(g, 1.08, 0.08, 0.36, Z.steelD, 0, 2.0, 0);
      oBox(g, 0.9, 1.95, 0.08, Z.cGreyD, 0, 0.975, 0.02);
      for (const y of [0.5, 1.45]) oBox(g, 0.7, 0.4, 0.02, Z.cGrey, 0, y, 0.07);
      oBox(g, 0.04, 0.14, 0.06, Z.chrome, 0.32, 1.0, 0.1);
      for (const y of [0.3, 1.65]) oBox(g, 0.06, 0.12, 0.06, Z.steelD, -0.46, y, 0.06);
    }
    oBox(g, 4.06, 0.2, 0.36, CWD, 0, 0.1, 0);
    oBox(g, 4.1, 0.12, 0.4, CWD, 0, 2.66, 0);
  };
}

/** An interior plaster wall 4 m wide and 2.6 m high, whole or with a 1.6 m door opening. */
export function intWall(door: boolean): BuildModel {
  return (g) => {
    if (!door) {
      oBox(g, 4, 2.6, 0.15, Z.plaster, 0, 1.3, 0);
      // 5 mm proud of the wall all round: flush, the two would flicker.
      oBox(g, 4.01, 0.12, 0.16, Z.plasterD, 0, 0.06, 0);
      return;
    }
    for (const x of [-1.4, 1.4]) oBox(g, 1.2, 2.6, 0.15, Z.plaster, x, 1.3, 0);
    oBox(g, 1.6, 0.6, 0.15, Z.plaster, 0, 2.3, 0);
    for (const x of [-0.8, 0.8]) oBox(g, 0.08, 2.0, 0.2, Z.trim, x, 1.0, 0);
    oBox(g, 1.7, 0.08, 0.2, Z.trim, 0, 2.0, 0);
  };
}

/** A flat roof slab with edge trims along x. */
export function roofSlab(w: number, d: number, m: Material): BuildModel {
  return (g) => {
    oBox(g, w, 0.3, d, m, 0, 0.15, 0);
    for (const z of [-d / 2, d / 2]) oBox(g, w + 0.3, 0.1, 0.18, Z.trim, 0, 0.35, z);
  };
}

/** An open gable roof of two plates, ridge along x, eaves at y 0; the caller lifts the returned group. */
export function gable(g: Group, w: number, d: number, m: Material, rise: number): Group {
  const slope = Math.atan2(rise, d / 2);
  const length = Math.hypot(rise, d / 2) + 0.3;
  const roof = new Group();
  for (const s of [-1, 1]) {
    rot(oBox(roof, w + 0.3, 0.14, length, m, 0, rise / 2, (s * d) / 4), s * slope);
  }
  g.add(roof);
  return roof;
}

/** A stack of sandbags, every other row a little askew. */
export function sb(g: Group, x: number, z: number, ry = 0, rows = 3): void {
  for (let i = 0; i < rows; i++) {
    rot(oBox(g, 1.1, 0.4, 0.55, OM.sand, x, 0.2 + 0.4 * i, z), 0, ry + (i % 2) * 0.08);
  }
}

/** A 6 m shipping container of body colour `m` with ribs of `d`. */
export function cont(m: Material, d: Material): BuildModel {
  return (g) => {
    oBox(g, 6, 2.6, 2.4, m, 0, 1.3, 0);
    for (const x of [-2.2, -1.1, 0, 1.1, 2.2]) oBox(g, 0.08, 2.5, 2.46, d, x, 1.3, 0);
  };
}

/** A wheel standing on the ground, its axle along z. */
export function wheelR(g: Group, x: number, z: number, r: number, w = 0.3) {
  return wheelAt(g, r, w, Z.black, x, r, z);
}
