/*
 * Builds the furniture of the banking hall out of simple shapes, each function filling the group
 * it receives. Models stand on y 0 with their front towards +z, and wall pieces have the wall at z
 * 0. Heights are worked out by hand so that a part rests on the one below: changing one thickness
 * means moving what stands on it. Loops place the repeated parts, and the only shared pieces are
 * the barrier post and the imported lettering.
 */
import type { Group } from 'three';
import { B } from '../bank/frame';
import { txt } from '../bank/lettering';
import { sides } from '../boxSets';
import { disc, QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco as ic, oPlane as pl } from '../primitives';

export function counter(g: Group): void {
  bx(g, 4.0, 1.0, 0.7, B.wood, 0, 0.5, 0);
  bx(g, 3.8, 0.8, 0.04, B.woodL, 0, 0.5, 0.36);
  bx(g, 4.1, 0.06, 0.85, B.marble, 0, 1.03, 0);
  for (const x of [-2, 0, 2]) bx(g, 0.06, 0.95, 0.06, B.steelD, x, 1.5, -0.2);
  bx(g, 4.06, 0.06, 0.08, B.steelD, 0, 1.98, -0.2);
  // The panes start at 1.72 - 0.25 = 1.47 while the marble ends at 1.06, which leaves an opening
  // of 0.41 above the trays. Their upper edge, 1.97, reaches into the rail that starts at 1.95.
  sides(g, 1.8, 0.5, 0.03, B.glass, 1.0, 1.72, -0.2);
  for (const x of [-1, 1]) {
    bx(g, 0.5, 0.03, 0.4, B.steelL, x, 1.07, -0.2);
    bx(g, 0.4, 0.18, 0.06, B.black, x, 2.1, -0.2);
    bx(g, 0.26, 0.03, 0.02, B.ledR, x, 2.1, -0.165);
  }
}

/** Adviser's desk: the adviser sits at -z, the two customers at +z. */
export function adviserDesk(g: Group): void {
  // The top's surface is 0.75 + 0.025 = 0.775, and the things on the desk are placed from it: the
  // sheet is 0.012 thick, so its centre is 0.781. The side panels end at 0.725, the underside.
  bx(g, 1.8, 0.05, 0.9, B.woodL, 0, 0.75, 0);
  sides(g, 0.05, 0.725, 0.8, B.wood, 0.85, 0.3625);
  bx(g, 1.65, 0.4, 0.03, B.wood, 0, 0.5, -0.36);
  bx(g, 0.55, 0.34, 0.04, B.black, 0.4, 1.05, 0.05);
  bx(g, 0.06, 0.14, 0.04, B.black, 0.4, 0.83, 0.1);
  bx(g, 0.24, 0.015, 0.18, B.black, 0.4, 0.783, 0.1);
  bx(g, 0.42, 0.02, 0.14, B.black, 0.4, 0.785, -0.24);
  bx(g, 0.3, 0.08, 0.03, B.gold, -0.15, 0.815, 0.36);
  rot(bx(g, 0.21, 0.012, 0.3, B.paper, -0.5, 0.781, -0.1), 0, 0.2, 0);
  // The backs are at z 1.4, beyond the seats at 1.15, so both chairs face the desk. Their legs are
  // 0.41 high, which is where the seat cushion begins.
  for (const x of [-0.45, 0.45]) {
    bx(g, 0.5, 0.08, 0.5, B.leather, x, 0.45, 1.15);
    bx(g, 0.5, 0.4, 0.07, B.leather, x, 0.69, 1.4);
    for (const z of [0.94, 1.36])
      for (const s of [-0.21, 0.21]) bx(g, 0.04, 0.41, 0.04, B.steelD, x + s, 0.205, z);
  }
}

export function officeChair(g: Group): void {
  for (let i = 0; i < 5; i++) {
    const a = (i * 2 * Math.PI) / 5;
    const [x, z] = [Math.cos(a), Math.sin(a)];
    // A positive turn about y swings +x towards -z, so the arm needs -a to point at (cos a, sin
    // a). Its centre at 0.16 is half its length, so it runs from the hub to 0.32, where the castor
    // sits.
    rot(bx(g, 0.32, 0.04, 0.05, B.steelD, 0.16 * x, 0.1, 0.16 * z), 0, -a, 0);
    ic(g, 0.045, B.black, 0.32 * x, 0.045, 0.32 * z);
  }
  cy(g, 0.03, 0.03, 0.35, B.steelD, 0, 0.29, 0);
  bx(g, 0.5, 0.1, 0.5, B.leather, 0, 0.5, 0);
  // A negative turn about x leans the upper edge back, towards -z.
  rot(bx(g, 0.48, 0.55, 0.08, B.leather, 0, 0.82, -0.25), -0.1);
}

export function waitingBench(g: Group): void {
  for (const x of [-0.6, 0, 0.6]) {
    bx(g, 0.54, 0.06, 0.48, B.navy, x, 0.46, 0);
    rot(bx(g, 0.54, 0.45, 0.05, B.navy, x, 0.72, -0.26), -0.12);
    bx(g, 0.06, 0.1, 0.3, B.steelD, x, 0.385, 0);
  }
  bx(g, 1.8, 0.08, 0.08, B.steelD, 0, 0.3, 0);
  for (const x of [-0.9, 0.9]) {
    for (const z of [-0.2, 0.2]) bx(g, 0.05, 0.66, 0.05, B.steelD, x, 0.33, z);
    bx(g, 0.06, 0.04, 0.48, B.steelD, x, 0.67, 0);
  }
}

/** A gold barrier post. */
function stanchion(g: Group, x: number, z: number): void {
  cy(g, 0.2, 0.22, 0.05, B.goldD, x, 0.025, z, 10);
  cy(g, 0.03, 0.03, 0.9, B.gold, x, 0.5, z, 6);
  ic(g, 0.06, B.goldL, x, 0.97, z);
}

export function ropeBarrier(g: Group): void {
  for (const x of [-2, 0, 2]) stanchion(g, x, 0);
  // Cylinders are built upright; a quarter turn about z lays the rope along x. At 1.9 long and
  // centred on ±1 it fills the space between posts 2 m apart.
  for (const x of [-1, 1]) rot(cy(g, 0.018, 0.018, 1.9, B.red, x, 0.86, 0, 5), 0, 0, QUARTER);
}

export function ticketMachine(g: Group): void {
  bx(g, 0.4, 1.3, 0.35, B.navy, 0, 0.65, 0);
  bx(g, 0.44, 0.05, 0.39, B.steelD, 0, 1.32, 0);
  bx(g, 0.28, 0.12, 0.02, B.ledA, 0, 1.1, 0.18);
  bx(g, 0.2, 0.2, 0.03, B.gold, 0, 0.85, 0.18);
  bx(g, 0.2, 0.03, 0.02, B.black, 0, 0.6, 0.18);
  bx(g, 0.1, 0.14, 0.008, B.paper, 0, 0.53, 0.184);
}

export function carpet(g: Group): void {
  // One height: the layers of the materials decide what shows.
  pl(g, 4, 2, B.carpetG, 0, 0.04, 0);
  // Each plane shrinks by the same amount in both directions, so the visible borders are even all
  // round: 0.15, then 0.25, then 0.075.
  pl(g, 3.7, 1.7, B.carpet, 0, 0.04, 0);
  pl(g, 3.2, 1.2, B.carpetG2, 0, 0.04, 0);
  pl(g, 3.05, 1.05, B.carpet2, 0, 0.04, 0);
}

export function pottedPlant(g: Group): void {
  cy(g, 0.3, 0.22, 0.45, B.pot, 0, 0.225, 0);
  cy(g, 0.27, 0.27, 0.02, B.black, 0, 0.45, 0);
  cy(g, 0.04, 0.05, 0.8, B.wood, 0, 0.85, 0, 6);
  ic(g, 0.38, B.plant, 0, 1.4, 0);
  ic(g, 0.3, B.plantL, 0.25, 1.1, 0.1);
  ic(g, 0.28, B.plant, -0.25, 1.05, -0.1);
}

export function grandfatherClock(g: Group): void {
  bx(g, 0.55, 0.3, 0.35, B.wood, 0, 0.15, 0);
  bx(g, 0.42, 1.5, 0.28, B.woodL, 0, 1.05, 0);
  bx(g, 0.02, 0.7, 0.01, B.gold, 0, 1.2, 0.146);
  disc(g, 0.08, B.gold, 0, 0.82, 0.148, 12, 0.014);
  // The pane's back is at 0.158 and the case's front at 0.14. Rod and bob, which reach 0.151 and
  // 0.155, hang in that narrow space; a thicker bob would break through the glass.
  bx(g, 0.26, 1.1, 0.02, B.glassD, 0, 1.07, 0.168);
  bx(g, 0.5, 0.5, 0.3, B.wood, 0, 2.05, 0);
  disc(g, 0.2, B.paper, 0, 2.05, 0.155, 16, 0.02);
  // The long hand points up and the short one to the viewer's right, so the clock stands at three.
  // Both begin at 0.165, the front of the dial.
  bx(g, 0.015, 0.14, 0.01, B.black, 0, 2.11, 0.17);
  bx(g, 0.1, 0.015, 0.01, B.black, 0.045, 2.05, 0.17);
  bx(g, 0.54, 0.08, 0.34, B.gold, 0, 2.34, 0);
}

export function bankerLamp(g: Group): void {
  cy(g, 0.12, 0.12, 0.03, B.goldD, 0, 0.015, 0);
  cy(g, 0.015, 0.015, 0.3, B.gold, 0, 0.18, 0, 6);
  bx(g, 0.34, 0.02, 0.08, B.plantL, 0, 0.36, 0);
  // Two slanted strips make a gabled shade: the sign s moves the strip to its side and also tips
  // its outer edge down.
  for (const s of [1, -1]) rot(bx(g, 0.34, 0.02, 0.09, B.plant, 0, 0.335, 0.07 * s), 0.6 * s);
}

/** LED board: the colours follow from the place in the grid. */
export function stockBoard(g: Group): void {
  bx(g, 2.4, 1.2, 0.12, B.black, 0, 1.8, 0);
  sides(g, 0.1, 1.2, 0.1, B.steelD, 1.0, 0.6);
  for (const y of [2.43, 1.17]) bx(g, 2.46, 0.06, 0.16, B.steelD, 0, y, 0);
  const colours = [B.ledR, B.ledR, B.ledG, B.ledG, B.ledA];
  for (let r = 0; r < 5; r++) {
    for (let c = 0; c < 6; c++) {
      const y = 2.28 - 0.2 * r;
      // The index is fixed by row and column, so the board looks the same on each build. Row 1,
      // column 2 gives 13 % 5 = 3, green. A step sideways adds 3 and a step down adds 2 modulo 5,
      // so direct neighbours never share an index, though two indices may share a colour.
      bx(g, 0.18, 0.07, 0.03, colours[(7 * r + 3 * c) % 5], -0.95 + 0.38 * c, y, 0.07);
      bx(g, 0.1, 0.05, 0.02, B.steelL, -1.08 + 0.38 * c, y, 0.07);
    }
  }
}

/** Coin with a B on a wall at z 0. */
export function logoCoin(g: Group): void {
  // The smaller the disc, the further its front comes out: 0.1, 0.115 and 0.13, which gives the
  // coin its steps. The letter begins at 0.12, slightly sunk into the innermost disc.
  disc(g, 0.8, B.goldD, 0, 2.5, 0.05, 20, 0.1);
  disc(g, 0.7, B.gold, 0, 2.5, 0.06, 20, 0.11);
  disc(g, 0.55, B.goldL, 0, 2.5, 0.07, 20, 0.12);
  txt(g, 'B', 0, 2.15, 0.14, 0.14, B.goldD, 0.04);
}

export function securityGate(g: Group): void {
  sides(g, 0.12, 2.2, 0.8, B.steelL, 0.55, 1.1);
  sides(g, 0.2, 0.05, 0.9, B.steelD, 0.595, 0.025);
  // The light strips sit on the inner faces of the posts and set the clear width: 2 * (0.485 -
  // 0.01) = 0.95.
  sides(g, 0.02, 1.6, 0.05, B.ledG, 0.485, 1.1);
  bx(g, 1.22, 0.24, 0.8, B.steelL, 0, 2.3, 0);
  bx(g, 0.4, 0.12, 0.02, B.black, 0, 2.3, 0.41);
  bx(g, 0.05, 0.05, 0.03, B.ledR, 0.32, 2.3, 0.41);
}
