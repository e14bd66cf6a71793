import type { Group } from 'three';
import { corners, sides } from '../boxSets';
import { QUARTER, rot, torus, tr } from '../kitFrame';
import { oBox as bx, oCone as co, oCyl as cy, oIco as ic, oPlane, oTor } from '../primitives';
import { T } from './frame';

// What the collapse left behind and what survivors made of it.

export function pumpWreck(g: Group): void {
  rot(bx(g, 0.6, 1.5, 0.5, T.redD, 0, 0.8, 0), 0, 0, 0.3);
  rot(bx(g, 0.4, 0.3, 0.04, T.glass, -0.1, 1.13, 0.26), 0, 0, 0.3);
  rot(bx(g, 0.7, 0.1, 0.6, T.white, 0.9, 0.06, 0.5), 0, 0.4, 0.04);
  for (let i = 0; i < 6; i++) {
    rot(bx(g, 0.4, 0.06, 0.06, T.black, 0.27 + 0.33 * i, 0.03, -0.25), 0, i % 2 ? 0.6 : -0.6, 0);
  }
  rot(bx(g, 0.24, 0.07, 0.07, T.steel, 2.1, 0.04, -0.13), 0, 0.2, 0);
}

export function bloodPool(g: Group): void {
  // Planes at one height would flicker where they overlap.
  oPlane(g, 1.6, 1.2, T.blood, 0, 0.03, 0, 0.3);
  oPlane(g, 0.7, 0.5, T.blood, 0.9, 0.032, -0.4);
  oPlane(g, 0.4, 2.4, T.blood, 0, 0.034, 1.5);
  oPlane(g, 0.25, 0.25, T.blood, -0.7, 0.03, 2.8);
}

export function bodyBag(g: Group): void {
  bx(g, 0.6, 0.16, 1.7, T.bagG, 0, 0.08, 0);
  bx(g, 0.5, 0.2, 0.7, T.bagG, 0, 0.16, -0.25);
  bx(g, 0.03, 0.02, 1.5, T.steel, 0, 0.165, 0);
  bx(g, 0.03, 0.02, 0.68, T.steel, 0, 0.265, -0.25);
}

export function jerryCans(g: Group): void {
  const can = (m: typeof T.canR, x: number, y: number) => {
    bx(g, 0.38, 0.55, 0.2, m, x, y, 0);
    bx(g, 0.18, 0.05, 0.06, T.black, x, y + 0.295, 0);
  };
  for (const [y, colours] of [
    [0.28, [T.canR, T.canO, T.canY]],
    [0.84, [T.canR, T.canO, T.canR]],
  ] as const) {
    for (const [i, x] of [-0.45, 0, 0.45].entries()) can(colours[i], x, y);
  }
  rot(bx(g, 0.38, 0.55, 0.2, T.canR, 0.9, 0.19, 0.3), 0, 0.3, QUARTER);
}

export function rubbish(g: Group): void {
  for (let i = 0; i < 6; i++) {
    const [x, z] = [0.6 * Math.cos(1.4 * i), 0.6 * Math.sin(1.4 * i)];
    ic(g, 0.35 + 0.08 * (i % 3), T.bag, x, 0.3 + 0.2 * (i % 2), z, 1.2, 0.8, 1);
  }
  for (const [x, y, z, rx, ry, rz] of [
    [-0.1, 0.75, 0.1, 0.1, 0.4, 0.15],
    [0.15, 1.0, 0, -0.1, 1.0, 0.1],
    [-0.05, 1.28, 0.05, 0.12, 0.1, -0.12],
  ]) {
    rot(bx(g, 0.5, 0.3, 0.4, T.mattress, x, y, z), rx, ry, rz);
  }
  torus(g, 0.28, 0.12, T.tire, 1.05, 0.36, 0.75, 12, -0.5, 0.5, 0);
}

export function barricade(g: Group): void {
  bx(g, 3.4, 1.4, 0.15, T.rust, 0, 0.8, 0);
  for (const s of [1, -1]) rot(bx(g, 3.2, 0.14, 0.08, T.plank, 0, 0.8, 0.12 + 0.02 * s), 0, 0, 0.36 * s);
  for (const x of [-1.7, 1.7]) for (const y of [0.12, 0.36, 0.6]) oTor(g, 0.3, 0.12, T.tire, x, y, 0);
  for (const x of [-1.2, -0.6, 0, 0.6, 1.2]) rot(co(g, 0.05, 0.9, T.steel, x, 0.9, 0.53), QUARTER);
}

export function survivorCamp(g: Group): void {
  bx(g, 2.4, 0.06, 0.06, T.wood, 0, 1.52, 0);
  sides(g, 0.07, 1.52, 0.07, T.wood, 1.2, 0.76);
  rot(bx(g, 2.4, 0.04, 1.7, T.tarp, 0, 1.03, -0.68), -0.64);
  rot(bx(g, 2.4, 0.04, 1.7, T.tarpB, 0, 1.03, 0.68), 0.64);
  bx(g, 1.8, 0.12, 0.8, T.mattress, 0, 0.06, 0);
  bx(g, 0.35, 0.1, 0.6, T.white, -0.68, 0.17, 0);
  for (let i = 0; i < 6; i++) {
    const a = (i * Math.PI) / 3;
    ic(g, 0.13, T.stone, 1.8 + 0.34 * Math.cos(a), 0.08, 0.8 + 0.34 * Math.sin(a));
  }
  co(g, 0.2, 0.55, T.fire, 1.8, 0.28, 0.8);
  co(g, 0.11, 0.35, T.fire2, 1.8, 0.5, 0.8);
  bx(g, 0.5, 0.5, 0.5, T.plank, -1.65, 0.25, 0.35);
  rot(bx(g, 0.4, 0.4, 0.4, T.canO, -1.6, 0.2, -0.3), 0, 0.3, 0);
}

/** Two sagging tapes of short pieces in alternating colours. */
export function barrierTape(g: Group): void {
  sides(g, 0.07, 1.3, 0.07, T.yellow, 2, 0.65);
  for (const [height, sag, phase] of [
    [1.15, 0.12, 0],
    [0.8, 0.1, 1],
  ]) {
    for (let i = 0; i < 10; i++) {
      const x = -1.8 + 0.4 * i;
      const y = height - sag * (1 - (x / 2) ** 2);
      const colour = (i + phase) % 2 ? T.white : T.red;
      rot(bx(g, 0.4, 0.07, 0.015, colour, x, y, 0), 0, 0, Math.atan((sag * x) / 2));
    }
  }
}

const BASKET = tr(0x9aa3ae, 0.55);

export function trolley(g: Group): void {
  bx(g, 0.55, 0.45, 0.9, BASKET, 0, 0.7, 0);
  bx(g, 0.5, 0.04, 0.85, T.steel, 0, 0.45, 0);
  bx(g, 0.55, 0.04, 0.04, T.steel, 0, 1.05, -0.5);
  sides(g, 0.03, 0.62, 0.03, T.steel, 0.25, 0.76, -0.48);
  corners(g, 0.03, 0.34, 0.03, T.steel, 0.2, 0.28, 0.36);
  for (const z of [-0.36, 0.36]) {
    for (const x of [-0.2, 0.2]) rot(cy(g, 0.07, 0.07, 0.04, T.black, x, 0.07, z), 0, 0, QUARTER);
  }
}
