/*
 * Builds the vault's models: a closed door in its wall, an open one to walk through, a wall of
 * deposit boxes and a safe. Round parts facing the front are discs, while the open door's leaf
 * uses wheels about the x axis because it stands at right angles to the wall. Bolts and hinges are
 * placed around the same centres as the leaf, so moving a door means moving its fittings as well.
 */
import type { Group } from 'three';
import { B } from '../bank/frame';
import { sides } from '../boxSets';
import { disc, rot, wheelAt } from '../kitFrame';
import { oBox as bx, oIco as ic, oPlane } from '../primitives';

/** A round plate lying on a face at `z`, towards +z. */
function plate(
  g: Group,
  rad: number,
  depth: number,
  m: typeof B.vault,
  x: number,
  y: number,
  z: number,
  seg = 24,
) {
  // A disc is placed by its middle, so half the depth is added and callers can name the face it
  // lies on. Depth 0.36 on a wall at 0.3 gives centre 0.48 and front 0.66.
  disc(g, rad, m, x, y, z + depth / 2, seg, depth);
}

export function vaultDoor(g: Group): void {
  const y = 1.75;
  const wall = 0.3;
  bx(g, 4.2, 3.6, 0.6, B.concreteD, 0, 1.8, 0);
  plate(g, 1.28, 0.2, B.steelD, 0, y, wall);
  plate(g, 1.12, 0.3, B.vaultD, 0, y, wall);
  plate(g, 1.0, 0.36, B.vault, 0, y, wall);
  for (let i = 0; i < 12; i++) {
    const a = (i * Math.PI) / 6;
    // Twelve bolts, 30 degrees apart, on radius 1.18: that is the ring left visible between the
    // plates of radius 1.12 and 1.28.
    disc(g, 0.06, B.steelL, 1.18 * Math.cos(a), y + 1.18 * Math.sin(a), 0.48, 8, 0.16);
  }
  disc(g, 0.3, B.steelL, 0, y, 0.7, 14, 0.16);
  disc(g, 0.12, B.steelD, 0, y, 0.8, 8, 0.24);
  for (const a of [0.4, 0.4 + Math.PI / 2]) {
    rot(bx(g, 0.9, 0.05, 0.05, B.steelL, 0, y, 0.9), 0, 0, a);
    // Bar and knobs share the angle a, and 0.45 is half the bar's length, so a knob lands on each
    // end.
    for (const s of [-0.45, 0.45]) ic(g, 0.07, B.steelL, s * Math.cos(a), y + s * Math.sin(a), 0.9);
  }
  disc(g, 0.17, B.black, 0.62, 2.35, 0.67, 16, 0.04);
  disc(g, 0.12, B.paper, 0.62, 2.35, 0.68, 16, 0.05);
  for (const hinge of [0.9, 1.75, 2.6]) bx(g, 0.2, 0.28, 0.2, B.steelD, -1.28, hinge, 0.4);
  bx(g, 3.6, 0.1, 0.04, B.gold, 0, 3.5, 0.31);
}

/** The way through is 2.0 × 2.3 m; the door stands open towards +z. */
export function vaultDoorOpen(g: Group): void {
  sides(g, 1.7, 3.6, 0.6, B.concreteD, 1.85, 1.8);
  bx(g, 2.0, 1.3, 0.6, B.concreteD, 0, 2.95, 0);
  sides(g, 0.14, 2.3, 0.7, B.steelD, 1.0, 1.15);
  bx(g, 2.28, 0.14, 0.7, B.steelD, 0, 2.3, 0);
  for (const y of [0.5, 1.15, 1.8]) bx(g, 0.16, 0.24, 0.16, B.steelD, -1.1, y, 0.4);
  // The leaf's lowest point is 1.2 - 1.12 = 0.08, just clear of the floor. The wider wheel is the
  // thinner one, so it shows as a rim around the middle of the leaf.
  wheelAt(g, 1.05, 0.4, B.vault, -1.15, 1.2, 1.45, 'x', 24);
  wheelAt(g, 1.12, 0.3, B.vaultD, -1.15, 1.2, 1.45, 'x', 24);
  for (let i = 0; i < 8; i++) {
    const a = (i * Math.PI) / 4;
    wheelAt(g, 0.06, 0.1, B.steelL, -0.93, 1.2 + 0.95 * Math.sin(a), 1.45 + 0.95 * Math.cos(a), 'x', 8);
  }
  oPlane(g, 1.9, 0.6, B.floorD, 0, 0.03, 0);
}

export function depositWall(g: Group): void {
  bx(g, 3.0, 2.6, 0.45, B.vaultD, 0, 1.3, 0);
  let bottom = 0.1;
  // The row heights add up to 2.32, so the boxes reach from 0.1 to 2.42 on a body 2.6 high.
  // Another row has to fit into what remains.
  for (const [row, height] of [0.28, 0.28, 0.28, 0.28, 0.28, 0.46, 0.46].entries()) {
    const y = bottom + height / 2;
    for (let c = 0; c < 6; c++) {
      const x = -1.2 + 0.48 * c;
      bx(g, 0.44, height - 0.03, 0.04, (row + c) % 2 ? B.vault : B.steelL, x, y, 0.24);
      bx(g, 0.04, 0.04, 0.02, B.goldD, x + 0.12, y, 0.265);
      bx(g, 0.09, 0.03, 0.01, B.paper, x - 0.1, bottom + height - 0.07, 0.262);
    }
    // Moved up only after the whole row, since its boxes and labels are measured from the same
    // lower edge.
    bottom += height;
  }
}

export function safe(g: Group): void {
  bx(g, 1.0, 1.3, 0.8, B.safeG, 0, 0.7, 0);
  sides(g, 0.14, 0.05, 0.14, B.steelD, 0.4, 0.025, 0.3);
  bx(g, 0.84, 1.14, 0.06, B.steelD, 0, 0.7, 0.41);
  disc(g, 0.15, B.gold, 0, 0.85, 0.455, 14, 0.03);
  disc(g, 0.05, B.steelD, 0, 0.85, 0.485, 8, 0.05);
  bx(g, 0.22, 0.04, 0.05, B.steelL, 0.18, 0.55, 0.465);
  for (const y of [0.35, 1.05]) bx(g, 0.06, 0.16, 0.08, B.steelL, -0.45, y, 0.42);
  bx(g, 0.7, 0.03, 0.02, B.goldD, 0, 1.2, 0.445);
}
