import type { Group } from 'three';
import { sides } from '../boxSets';
import { drawers, N } from '../interiorHome/frame';
import { entriesOf, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy } from '../primitives';
import type { CatalogEntry } from '../types';

/** The origin lies on the front edge of the long top; the return reaches towards +z. */
function cornerDesk(g: Group): void {
  bx(g, 1.8, 0.04, 0.8, N.woodL, 0, 0.74, -0.4);
  bx(g, 0.8, 0.04, 1.2, N.woodL, 0.5, 0.74, 0.6);
  for (const [x, z] of [
    [-0.88, -0.75],
    [0.88, -0.75],
    [0.88, 1.15],
    [0.12, 1.15],
  ]) {
    bx(g, 0.05, 0.72, 0.05, N.greyD, x, 0.36, z);
  }
  bx(g, 0.04, 0.4, 1.0, N.greyL, 0.12, 0.52, 0.6);
}

function officeChair(g: Group): void {
  for (let i = 0; i < 5; i++) {
    const a = (i * 2 * Math.PI) / 5;
    const [x, z] = [Math.cos(a), Math.sin(a)];
    rot(bx(g, 0.3, 0.03, 0.05, N.black, 0.15 * x, 0.1, 0.15 * z), 0, -a, 0);
    bx(g, 0.05, 0.05, 0.05, N.black, 0.3 * x, 0.04, 0.3 * z);
  }
  cy(g, 0.03, 0.03, 0.35, N.chrome, 0, 0.3, 0, 6);
  bx(g, 0.5, 0.08, 0.5, N.black, 0, 0.5, 0);
  bx(g, 0.46, 0.5, 0.07, N.black, 0, 0.82, -0.23);
  bx(g, 0.04, 0.2, 0.04, N.black, 0, 0.65, -0.22);
  sides(g, 0.04, 0.03, 0.3, N.black, 0.26, 0.68);
  sides(g, 0.03, 0.15, 0.03, N.black, 0.26, 0.6, 0.05);
}

function whiteboard(g: Group): void {
  bx(g, 1.4, 0.95, 0.03, N.white, 0, 1.4, 0);
  for (const y of [1.89, 0.92]) bx(g, 1.4, 0.03, 0.05, N.chrome, 0, y, 0);
  sides(g, 0.03, 0.97, 0.05, N.chrome, 0.7, 1.4);
  for (const x of [-0.55, 0.55]) {
    bx(g, 0.04, 0.9, 0.04, N.greyD, x, 0.45, -0.1);
    bx(g, 0.06, 0.04, 0.4, N.greyD, x, 0.04, -0.1);
  }
  bx(g, 0.5, 0.02, 0.01, N.blue, -0.3, 1.6, 0.02);
  bx(g, 0.4, 0.02, 0.01, N.red, -0.35, 1.5, 0.02);
  bx(g, 0.3, 0.02, 0.01, N.green, 0.2, 1.3, 0.02);
  bx(g, 0.5, 0.06, 0.04, N.greyL, 0, 0.9, 0.04);
}

function serverRack(g: Group): void {
  bx(g, 0.62, 2.0, 0.9, N.black, 0, 1.0, 0);
  bx(g, 0.5, 1.8, 0.02, N.greyD, 0, 1.0, 0.46);
  for (let i = 0; i < 9; i++) {
    const y = 0.2 + 0.19 * i;
    bx(g, 0.5, 0.15, 0.015, N.greyD, 0, y, 0.47);
    bx(g, 0.03, 0.03, 0.012, i % 3 ? N.led : N.ledR, 0.2, y, 0.48);
    bx(g, 0.03, 0.03, 0.012, N.ledB, 0.15, y, 0.48);
  }
}

function pinboard(g: Group): void {
  bx(g, 1.2, 0.8, 0.03, N.cork, 0, 1.6, 0);
  for (const y of [2.02, 1.18]) bx(g, 1.28, 0.04, 0.05, N.woodD, 0, y, 0);
  sides(g, 0.04, 0.84, 0.05, N.woodD, 0.62, 1.6);
  for (const [m, x, y] of [
    [N.paper, -0.35, 1.7],
    [N.yellow, 0, 1.55],
    [N.pSky, 0.35, 1.72],
    [N.paper, 0.3, 1.4],
    [N.fab2, -0.25, 1.4],
  ] as const) {
    bx(g, 0.22, 0.28, 0.01, m, x, y, 0.02);
    bx(g, 0.03, 0.03, 0.02, N.red, x, y + 0.1, 0.03);
  }
}

const office = entriesOf('Büro');
const officeProp = entriesOf('Büro', { nomap: true });

export const OFFICE: readonly CatalogEntry[] = [
  office('in_office_desk', 'Bürotisch mit Schubladen', 1.0, (g) => {
    bx(g, 1.6, 0.04, 0.8, N.woodL, 0, 0.74, 0);
    bx(g, 0.45, 0.7, 0.7, N.greyL, 0.55, 0.36, 0);
    drawers(g, 3, 0.4, 0.05, 0.6, N.grey, 0.36, 0.55);
    bx(g, 0.04, 0.72, 0.7, N.greyD, -0.75, 0.36, 0);
    bx(g, 1.0, 0.4, 0.03, N.greyL, -0.2, 0.52, -0.33);
  }),
  office('in_office_desk_l', 'Eck-Schreibtisch (L-Form)', 1.4, cornerDesk),
  officeProp('in_office_chair', 'Bürostuhl', 0.4, officeChair),
  office('in_filing', 'Aktenschrank (4 Schübe)', 0.4, (g) => {
    bx(g, 0.45, 1.3, 0.65, N.greyL, 0, 0.65, 0);
    drawers(g, 4, 0.4, 0.05, 1.2, N.grey, 0.33);
    for (const y of [0.28, 0.58, 0.88, 1.18]) bx(g, 0.1, 0.04, 0.012, N.paper, 0, y, 0.345);
  }),
  office('in_whiteboard', 'Whiteboard (rollbar)', 0.8, whiteboard),
  office('in_copier', 'Kopierer / Großdrucker', 0.6, (g) => {
    bx(g, 0.7, 0.85, 0.65, N.white2, 0, 0.43, 0);
    bx(g, 0.72, 0.12, 0.68, N.greyL, 0, 0.91, 0);
    bx(g, 0.5, 0.02, 0.4, N.glass, 0, 0.98, 0);
    bx(g, 0.25, 0.1, 0.04, N.greyD, 0.2, 0.75, 0.33);
    bx(g, 0.04, 0.03, 0.012, N.led, 0.24, 0.75, 0.355);
    bx(g, 0.5, 0.03, 0.4, N.paper, 0, 0.6, 0.2);
  }),
  office('in_watercooler', 'Wasserspender', 0.3, (g) => {
    bx(g, 0.32, 0.9, 0.32, N.white2, 0, 0.45, 0);
    cy(g, 0.14, 0.14, 0.38, N.water, 0, 1.12, 0, 10);
    cy(g, 0.06, 0.1, 0.06, N.blueD, 0, 1.34, 0);
    bx(g, 0.06, 0.04, 0.05, N.blue, -0.07, 0.7, 0.17);
    bx(g, 0.06, 0.04, 0.05, N.red, 0.07, 0.7, 0.17);
    bx(g, 0.2, 0.02, 0.1, N.greyD, 0, 0.55, 0.18);
  }),
  office('in_cubicle', 'Trennwand (Büro, Stoff)', 0.9, (g) => {
    bx(g, 1.6, 1.5, 0.06, N.fab1, 0, 0.8, 0);
    bx(g, 1.64, 0.04, 0.08, N.greyD, 0, 1.56, 0);
    sides(g, 0.06, 1.5, 0.12, N.greyD, 0.8, 0.8);
    bx(g, 0.3, 0.2, 0.01, N.paper, -0.3, 1.1, 0.035);
    bx(g, 0.2, 0.2, 0.01, N.yellow, 0.2, 1.2, 0.035);
  }),
  office('in_reception', 'Empfangstresen', 1.5, (g) => {
    bx(g, 2.6, 1.0, 0.7, N.woodD, 0, 0.5, 0);
    bx(g, 2.7, 0.06, 0.85, N.woodL, 0, 1.03, 0);
    bx(g, 2.6, 0.12, 0.35, N.woodL, 0, 1.14, -0.2);
    for (const x of [-0.8, 0, 0.8]) bx(g, 0.7, 0.8, 0.02, N.wood, x, 0.5, 0.36);
    bx(g, 0.3, 0.02, 0.2, N.brass, 0.9, 1.07, 0.15);
  }),
  office('in_server_rack', 'Serverschrank', 0.5, serverRack),
  officeProp('in_noticeboard', 'Pinnwand (Wand)', 0.7, pinboard),
  officeProp('in_trash_office', 'Papierkorb', 0.2, (g) => {
    cy(g, 0.15, 0.12, 0.3, N.greyD, 0, 0.15, 0);
    bx(g, 0.1, 0.1, 0.1, N.paper, 0, 0.33, 0);
  }),
];
