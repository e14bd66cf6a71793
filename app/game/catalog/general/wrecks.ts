import { entriesOf, QUARTER } from '../kitFrame';
import { OM, OX, om } from '../primitives';
import { carBuild } from '../sharedBuilds';
import type { CatalogEntry } from '../types';
import { bx, cy, gable, ic, rot, wheelR, Z } from './frame';

const { cos, sin } = Math;

const wreck = entriesOf('Wracks');

/** Wrecks, their front towards +x; only the army truck faces -x. */
export const CATALOG_WRECKS: readonly CatalogEntry[] = [
  wreck('van', 'Transporter-Wrack', 3.0, (g) => {
    bx(g, 5, 1.5, 2, Z.white, 0, 1.15, 0);
    bx(g, 1.4, 0.9, 1.9, Z.white, 1.9, 0.8, 0);
    bx(g, 0.1, 0.7, 1.7, OX.glass, 2.5, 1.45, 0);
    bx(g, 4.9, 0.12, 2.02, Z.cGrey, 0, 1.95, 0);
    bx(g, 3.4, 0.1, 0.04, Z.red, -0.4, 1.2, 1.02);
    for (const x of [-1.6, 1.6]) for (const z of [-0.95, 0.95]) wheelR(g, x, z, 0.38);
  }),
  wreck('pickup', 'Pickup-Wrack', 2.8, (g) => {
    const body = om(0x6d4a2a);
    bx(g, 1.6, 0.9, 1.8, body, 1.0, 0.85, 0);
    bx(g, 1.1, 0.6, 1.6, body, 0.8, 1.55, 0);
    bx(g, 1.12, 0.45, 1.62, OX.glass, 0.8, 1.55, 0);
    bx(g, 2.2, 0.55, 1.8, body, -1.2, 0.85, 0);
    for (const z of [-0.9, 0.9]) bx(g, 2.2, 0.35, 0.08, body, -1.2, 1.3, z);
    for (const x of [-1.5, 1.4]) for (const z of [-0.9, 0.9]) wheelR(g, x, z, 0.38);
  }),
  wreck('jeep', 'Militärjeep', 2.4, (g) => {
    bx(g, 3.6, 0.8, 1.8, Z.olive, 0, 0.75, 0);
    bx(g, 1.2, 0.5, 1.8, Z.olive, 1.2, 1.3, 0);
    rot(bx(g, 0.06, 0.6, 1.7, OX.glass, 0.65, 1.55, 0), 0, 0, 0.3);
    bx(g, 0.1, 0.6, 1.7, Z.steelD, -1.0, 1.3, 0);
    for (const z of [-0.5, 0.5]) bx(g, 0.5, 0.1, 0.5, Z.olive2, -0.2, 1.2, z);
    rot(cy(g, 0.35, 0.35, 0.2, Z.black, -1.9, 1.1, 0, 10), 0, 0, QUARTER);
    for (const x of [-1.2, 1.2]) for (const z of [-0.95, 0.95]) wheelR(g, x, z, 0.4);
  }),
  wreck('truck_mil', 'Militär-Lkw', 4.0, (g) => {
    bx(g, 2.0, 2.0, 2.4, Z.olive, -2.8, 1.6, 0);
    bx(g, 0.1, 0.9, 2.0, OX.glass, -3.8, 2.1, 0);
    bx(g, 5.2, 2.6, 2.5, Z.olive2, 1.0, 2.1, 0);
    gable(g, 5.4, 2.5, Z.khaki, 0.5).position.set(1.0, 3.4, 0);
    bx(g, 7.4, 0.35, 2.2, Z.steelD, 0, 0.6, 0);
    for (const x of [-2.8, 0.2, 2.2]) for (const z of [-1.2, 1.2]) wheelR(g, x, z, 0.5, 0.4);
  }),
  wreck('tank_wreck', 'Panzerwrack', 4.0, (g) => {
    for (const z of [-1.3, 1.3]) {
      bx(g, 6.2, 0.9, 0.7, Z.black, 0, 0.55, z);
      for (let i = 0; i < 6; i++) rot(cy(g, 0.32, 0.32, 0.72, Z.steelD, -2.5 + i, 0.4, z), QUARTER);
    }
    bx(g, 5.6, 1.0, 2.4, Z.burnt, 0, 1.2, 0);
    rot(bx(g, 1.2, 0.8, 2.4, Z.burnt, 2.4, 1.2, 0), 0, 0, 0.5);
    cy(g, 1.2, 1.3, 0.8, Z.rustD, -0.2, 2.1, 0, 10);
    rot(cy(g, 0.12, 0.12, 4.2, Z.black, 2.2, 2.4, 0.3, 6), 0, 0, QUARTER - 0.2);
    bx(g, 0.5, 0.2, 0.5, Z.black, -0.4, 2.65, 0.6);
  }),
  wreck('heli_wreck', 'Hubschrauberwrack', 4.5, (g) => {
    ic(g, 1.2, Z.burnt, 0, 1.1, 0, 1.5, 0.9, 0.9);
    bx(g, 4.5, 0.35, 0.35, Z.burnt, -3.2, 1.4, 0);
    rot(bx(g, 0.1, 1.0, 0.1, Z.burnt, -5.2, 1.7, 0), 0, 0, 0.3);
    bx(g, 0.1, 0.8, 0.1, Z.steelD, 0, 2.3, 0);
    rot(bx(g, 4.6, 0.04, 0.3, Z.black, 1.4, 1.9, 1.0), 0, 0.5, 0.3);
    for (const z of [-0.8, 0.8]) bx(g, 2.6, 0.08, 0.08, Z.steelD, 0.2, 0.15, z);
    for (const x of [-0.6, 0.8]) for (const z of [-0.8, 0.8]) bx(g, 0.06, 0.6, 0.06, Z.steelD, x, 0.45, z);
    rot(bx(g, 1.2, 0.06, 0.9, OX.glass, 1.2, 1.5, 0), 0, 0, -0.5);
  }),
  wreck('tractor', 'Traktor-Wrack', 2.6, (g) => {
    const body = om(0x3f6a3a);
    bx(g, 2.4, 0.9, 1.1, body, 0.6, 1.0, 0);
    bx(g, 1.2, 1.6, 1.3, body, -0.5, 1.7, 0);
    bx(g, 1.22, 0.8, 1.32, OX.glass, -0.5, 1.9, 0);
    bx(g, 1.4, 0.1, 1.5, Z.steelD, -0.5, 2.55, 0);
    for (const z of [-0.945, 0.945]) wheelR(g, -0.9, z, 0.85, 0.5);
    for (const z of [-0.7, 0.7]) wheelR(g, 1.4, z, 0.5, 0.3);
    cy(g, 0.08, 0.08, 0.9, Z.steelD, 1.5, 1.8, 0.35, 6);
  }),
  wreck('car_burnt', 'Autowrack ausgebrannt', 2.3, carBuild(0x2a2623)),
  wreck('trailer', 'Wohnwagen-Wrack', 3.0, (g) => {
    bx(g, 5, 2.2, 2.2, Z.white, 0, 1.5, 0);
    bx(g, 5.05, 0.25, 2.25, Z.cGreen, 0, 1.0, 0);
    bx(g, 1.2, 0.7, 0.04, Z.glass, -0.8, 1.9, 1.11);
    bx(g, 0.8, 1.6, 0.04, Z.fab1, 1.4, 1.4, 1.11);
    bx(g, 2.2, 0.08, 0.08, Z.steelD, 3.4, 0.5, 0);
    for (const z of [-1.05, 1.05]) wheelR(g, 0.2, z, 0.4);
  }),
  wreck('rubble_pile', 'Trümmerhaufen', 2.2, (g) => {
    ic(g, 1.8, Z.rubbleG, 0, 0.5, 0, 1.1, 0.5, 1);
    for (let i = 0; i < 9; i++) {
      const a = 1.9 * i;
      const chunk = i % 2 ? OM.concrete : Z.brickD;
      ic(g, 0.3 + 0.12 * (i % 3), chunk, 1.3 * cos(a), 0.55 + 0.16 * (i % 4), 1.1 * sin(a), 1, 0.8, 1);
    }
    for (let i = 0; i < 3; i++) {
      rot(bx(g, 0.04, 1.3, 0.04, OX.steelD, -0.4 + 0.5 * i, 1.1, 0.2), 0.6 - 0.5 * i, 0, 0.8);
    }
  }),
];
