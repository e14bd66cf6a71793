import { Color, type MeshStandardMaterial, Vector3 } from 'three';
import { FAKE_GLASS, fakeGlassOf, HELI_BLINK_MAT, TUBE_FL_MAT } from '../catalog/dayMaterials';
import type { DayFrame } from './daylight';
import { GLASS_FRAGMENT, GLASS_FRAGMENT_HEAD, GLASS_VERTEX, GLASS_VERTEX_HEAD } from './glassShader';
import { HELI_BLINK_RATE } from './lightKinds';

const HELI_BLINK_ON = new Color(0xff2a2a);
const HELI_BLINK_OFF = new Color(0x3a0a0a);
const TUBE = new Color(0xdff0ff);
/** After so many seconds both waves of the flicker begin again together. */
const TV_CYCLE = 20 * Math.PI;

export interface WindowGlassEnv {
  /** How far the player is inside a building, 0 .. 1. */
  indoors(): number;
  /** Wall clock, ms: stairwells light up at the same minute for everybody. */
  wallClock?: () => number;
}

/** Gives the window glass its shader; the returned function lights windows, tubes and helipads each frame. */
export function createWindowGlass({ indoors, wallClock = Date.now }: WindowGlassEnv) {
  const winU = {
    uWinNight: { value: 0 },
    uWinIn: { value: 0 },
    uWinP: { value: new Vector3() },
    /** Game hours. */
    uWinHour: { value: 12 },
    /** Seconds, for the flicker of television. */
    uWinT: { value: 0 },
    /** Minutes and seconds of the wall clock. */
    uWinMin: { value: 0 },
    uWinSec: { value: 0 },
  };
  for (const glass of FAKE_GLASS) patchGlass(glass, winU);

  return ({ now, phase, night, p }: Readonly<DayFrame>): void => {
    const blink = night > 0.3 && Math.sin(now * HELI_BLINK_RATE) > 0.2;
    HELI_BLINK_MAT.color.copy(blink ? HELI_BLINK_ON : HELI_BLINK_OFF);
    TUBE_FL_MAT.color.copy(TUBE).multiplyScalar(0.15 + 0.85 * tubeFlick(now));
    winU.uWinNight.value = night;
    winU.uWinIn.value = indoors();
    winU.uWinP.value.set(p.x, 0, p.z);
    winU.uWinHour.value = phase * 24;
    winU.uWinT.value = (now / 1000) % TV_CYCLE;
    const wall = wallClock();
    winU.uWinMin.value = Math.floor(wall / 60_000) % 1024;
    winU.uWinSec.value = (wall / 1000) % 60;
  };
}

/** Brightness of the flickering tubes at a time in ms, 0.05 .. 1: a cycle of 7 s. */
export function tubeFlick(now: number): number {
  const c = (now % 7000) / 1000;
  if (c > 5.4 && c < 6.5) return Math.sin(0.045 * now) + Math.sin(0.11 * now) > 0.2 ? 1 : 0.05;
  if (c > 2 && c < 2.12) return 0.1;
  if (c > 2.4 && c < 2.46) return 0.2;
  return 1;
}

function patchGlass(glass: MeshStandardMaterial, winU: Record<string, { value: unknown }>): void {
  const stair = fakeGlassOf(glass) === 'stair';
  glass.customProgramCacheKey = () => (stair ? 'fakeGlassS' : 'fakeGlass');
  glass.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, winU);
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', `#include <common>\n${GLASS_VERTEX_HEAD}`)
      .replace('#include <project_vertex>', `#include <project_vertex>\n${GLASS_VERTEX}`);
    shader.fragmentShader = shader.fragmentShader
      .replace(
        '#include <common>',
        `#include <common>\n${stair ? '#define STAIRWELL\n' : ''}${GLASS_FRAGMENT_HEAD}`,
      )
      .replace('#include <emissivemap_fragment>', `#include <emissivemap_fragment>\n${GLASS_FRAGMENT}`);
  };
}
