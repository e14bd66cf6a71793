import { type Material, MeshBasicMaterial, MeshStandardMaterial } from 'three';

/**
 * Materials that kits build with and whose look day and night drive in every frame. Here they only
 * exist; the world gives them their shader and their colours.
 */

/** Two kinds of window glass: flats light up one by one, a stairwell as a whole. */
type FakeGlass = 'flat' | 'stair';

/** All window glass made so far, for whoever lights it. */
export const FAKE_GLASS: MeshStandardMaterial[] = [];

/** New window glass: opaque, always merged into one mesh per model, never covered by snow. */
export function makeFakeGlass(stair = false): MeshStandardMaterial {
  const glass = new MeshStandardMaterial({
    color: 0x1f2c3a,
    roughness: 0.22,
    metalness: 0,
    flatShading: true,
  });
  glass.userData.fakeGlass = (stair ? 'stair' : 'flat') satisfies FakeGlass;
  FAKE_GLASS.push(glass);
  return glass;
}

export function fakeGlassOf(material: Material): FakeGlass | undefined {
  return material.userData.fakeGlass;
}

/** Fluorescent tubes: steady ones, and those that flicker, all in one beat. */
export const TUBE_MAT = new MeshBasicMaterial({ color: 0xdff0ff });
export const TUBE_FL_MAT = new MeshBasicMaterial({ color: 0xdff0ff });

/** Lenses of all helipad lights; they blink together by night. */
export const HELI_BLINK_MAT = new MeshBasicMaterial({ color: 0xff2a2a });
