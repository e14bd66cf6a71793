import type { Group } from 'three';
import { bas, entriesOf, palette, tr, wheelAt } from '../kitFrame';
import { flush, gm, om } from '../primitives';

const stain = { transparent: true, opacity: 0.85 };

/** Materials of the gas station kit. */
export const T = {
  ...palette(om, {
    red: 0x8f3a2e,
    redD: 0x6a2a22,
    white: 0xcfcabb,
    yellow: 0xc9a227,
    black: 0x15161a,
    steel: 0x6a7283,
    steelD: 0x3c4250,
    conc: 0x8b93a6,
    concD: 0x6a6f7a,
    wall: 0x9a937f,
    roofD: 0x4a3a30,
    rust: 0x7b4a30,
    rustD: 0x5a3524,
    burnt: 0x2a2623,
    tankSil: 0xa9aeb6,
    cab: 0x7a2f28,
    bag: 0x1c1f22,
    bagG: 0x3a3d3a,
    tarp: 0x4a6a4a,
    tarpB: 0x2f5578,
    mattress: 0x8a7f6a,
    wood: 0x7a4b2a,
    plank: 0x9a6a3a,
    canR: 0xb3322a,
    canO: 0x4b5133,
    canY: 0xd9b83a,
    canB: 0x2f5f8f,
    blueBr: 0x2f6fb5,
    stone: 0x777c88,
    tire: 0x1c1d21,
    lampOff: 0x9a9684,
  }),
  glass: tr(0x1b2430, 0.55),
  glassB: tr(0x7fa0b8, 0.35),
  ...palette(bas, { scrawl: 0xa31818, digit: 0xff4a30, fire: 0xff8a2a, fire2: 0xffd24a }),
  blood: gm(0x5a0f10, 5, stain),
  oil: gm(0x0e0e12, 5, stain),
  floor: gm(0x7d8088, 2),
  wet: gm(0x3a3f48, 2),
  lineW: gm(0xdcdcdc, 4),
};

flush(T.wood, T.concD);

/** A tyre standing on the ground, its axle along z. */
export function wheel(g: Group, x: number, z: number, r = 0.5, w = 0.4): void {
  wheelAt(g, r, w, T.tire, x, r, z);
}

export const station = entriesOf('Tankstelle');
