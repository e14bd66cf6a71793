import type { Group } from 'three';
import { bas, entriesOf, palette, tr, wheelAt } from '../kitFrame';
import { flush, gm, oBox, om } from '../primitives';
import { txt } from './lettering';

/** Materials of the bank kit, outside and inside. */
export const B = {
  ...palette(om, {
    stone: 0xd8d2c4,
    stoneD: 0xb3aa94,
    concrete: 0xcfd2d6,
    concreteD: 0x9a9ea6,
    marble: 0xe6e2da,
    gold: 0xc9a227,
    goldL: 0xe2c04a,
    goldD: 0x8f7418,
    navy: 0x1f3a5f,
    navyD: 0x14263f,
    wood: 0x5a3d26,
    woodL: 0x7a5636,
    leather: 0x6b2a24,
    pallet: 0x9a6a3a,
    steel: 0x7b8088,
    steelL: 0xa4a9b3,
    steelD: 0x3c4250,
    vault: 0x8d949e,
    vaultD: 0x555b66,
    safeG: 0x2f3a36,
    black: 0x15161a,
    white: 0xf2f2f2,
    paper: 0xe8e2c8,
    red: 0xa3202a,
    yellow: 0xd9b83a,
    tire: 0x1c1d21,
    cashG: 0x5f9a63,
    cashD: 0x3d6e45,
    bag: 0x8a7f6a,
    plant: 0x2f6a35,
    plantL: 0x3f8a45,
    pot: 0xb06a3a,
  }),
  glass: tr(0x7fb4d8, 0.35),
  glassD: tr(0x24323f, 0.7),
  wrap: tr(0xffffff, 0.18),
  ...palette(bas, {
    ledG: 0x5dff8a,
    ledR: 0xff4a4a,
    ledA: 0xffc050,
    screen: 0x4aa3ff,
    lampW: 0xfff2b0,
    signL: 0xffd75e,
  }),
  floor: gm(0xcfcac0, 2),
  floorD: gm(0x6f6a64, 3),
  tileM: gm(0xb9bcc2, 2),
  // Each layer of a carpet lies over the one before it.
  carpetG: gm(0xc9a227, 6),
  carpet: gm(0x7a1f2a, 7),
  carpetG2: gm(0xc9a227, 8),
  carpet2: gm(0x7a1f2a, 9),
};

flush(B.gold);

/** A tyre with its axle along x. */
export function wheelY(g: Group, x: number, y: number, z: number, r: number, w: number): void {
  wheelAt(g, r, w, B.tire, x, y, z, 'x');
}

/** A cash machine facing +z. */
export function atmUnit(g: Group, ox = 0, oz = 0): void {
  const front = (w: number, h: number, d: number, m: typeof B.black | typeof B.ledG, x: number, y: number) =>
    oBox(g, w, h, d, m, ox + x, y, oz + 0.3 + d / 2);
  oBox(g, 1.0, 0.12, 0.72, B.concreteD, ox, 0.06, oz);
  oBox(g, 0.9, 1.85, 0.6, B.steelL, ox, 1.045, oz);
  oBox(g, 0.9, 0.34, 0.64, B.navyD, ox, 2.14, oz);
  txt(g, 'ATM', ox, 2.03, oz + 0.33, 0.04, B.signL, 0.03);
  front(0.58, 0.43, 0.02, B.black, 0, 1.6);
  front(0.5, 0.35, 0.03, B.screen, 0, 1.6);
  front(0.42, 0.3, 0.02, B.steelD, -0.12, 1.15);
  for (let row = 0; row < 4; row++) {
    for (let column = 0; column < 3; column++) {
      front(0.07, 0.045, 0.035, B.steelL, -0.22 + 0.1 * column, 1.04 + 0.065 * row);
    }
  }
  front(0.2, 0.06, 0.02, B.black, 0.27, 1.25);
  front(0.2, 0.012, 0.02, B.ledG, 0.27, 1.19);
  front(0.22, 0.05, 0.02, B.black, 0.27, 1.0);
  front(0.52, 0.14, 0.02, B.black, 0, 0.78);
  front(0.46, 0.02, 0.03, B.ledA, 0, 0.78);
}

export const bank = entriesOf('Bank');
