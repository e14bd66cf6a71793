/*
 * Pins down the built-in models: how many parts each has, where the important ones sit, and that
 * builders hand out lists of their own. Parts are mostly found by name, so renaming one breaks the
 * tests that look for it. The last test compares whole transformation matrices, because the turned
 * angles may be written in several equal ways.
 */
import { Matrix4 } from 'three';
import { expect, test } from 'vitest';
import { partMesh } from './build';
import { DEFAULT_PACK, defaultHelmetModel } from './defaultOutfit';
import {
  DEFAULT_BIKE,
  DEFAULT_HELI,
  DEFAULT_PIZZA_SCOOTER,
  DEFAULT_SCOOTER,
  vehDef,
} from './defaultVehicles';
import {
  anchorParts,
  harnessParts,
  harnessWorn,
  helmetParts,
  nvgParts,
  packParts,
  phoneParts,
  ropeParts,
  vestParts,
} from './gear';
import { AMMO_SHAPES, ammoParts, JUNK_SHAPES, junkParts } from './loot';
import {
  barAttachParts,
  barParts,
  bucketParts,
  canParts,
  capParts,
  inkIconParts,
  markerIconParts,
  rollerBucketPartsOf,
  rollerParts,
} from './paintTools';
import { stickerPaperParts, stickerPartsOf, stickerSheetParts } from './stickers';
import { TOOL_POSE, toolDefaults, toolParts, toolPartsUpright } from './toolModels';
import type { Part } from './types';

/**
 * A missing name gives undefined despite the `!`, so the read that follows fails the test.
 */
const named = (parts: readonly Part[], n: string) => parts.find((part) => part.n === n)!;

// An exact count catches a part lost or doubled by accident. A model changed on purpose needs its
// new number here.
test.each<[string, number, () => readonly Part[]]>([
  ['backpack', 8, packParts],
  ['vest', 10, vestParts],
  ['heavy vest', 12, () => vestParts(true)],
  ['helmet', 3, helmetParts],
  ['heavy helmet', 8, () => helmetParts(true)],
  ['night vision', 12, nvgParts],
  ['phone', 7, phoneParts],
  ['harness', 26, harnessParts],
  ['worn harness', 11, () => harnessWorn().body],
  ['worn leg loop', 4, () => harnessWorn().leg(1)],
  ['hook', 16, anchorParts],
  ['rope', 24, ropeParts],
  ['black can', 38, () => canParts('')],
  ['gold can', 34, () => canParts('can_gold')],
  ['cap', 5, () => capParts('')],
  ['roller', 17, () => rollerParts('')],
  ['open bucket', 24, () => rollerBucketPartsOf('?')],
  ['closed bucket', 24, () => bucketParts('bucket_closed')],
  ['marker', 9, markerIconParts],
  ['ink', 8, inkIconParts],
  ['bar', 11, barParts],
  ['retracted bar', 4, () => barAttachParts(-1)],
  ['sticker paper', 11, stickerPaperParts],
  ['sticker sheet', 20, stickerSheetParts],
  ['sticker', 3, () => stickerPartsOf('Sticker_Paper')],
  ['marker in hand', 5, () => toolParts('marker')],
  ['roller in hand', 7, () => toolParts('roller')],
  ['can in hand', 9, () => toolParts('')],
  ['dripper in hand', 11, () => toolParts('dripper_25')],
  ['motorbike', 21, () => vehDef('constructor').parts],
  ['scooter', 17, () => DEFAULT_SCOOTER.parts],
  ['pizza scooter', 28, () => DEFAULT_PIZZA_SCOOTER.parts],
  ['helicopter', 22, () => vehDef('heli').parts],
])('%s: %i parts', (_, count, build) => expect(build()).toHaveLength(count));

test('junk and ammunition of every shape stand on the ground or lie around the middle', () => {
  const sizes = Object.keys(JUNK_SHAPES).map((shape) => junkParts(shape).length);
  // In the order of the keys of `JUNK_SHAPES`. The spray can's 11 are six parts of its own and
  // five from `sprayCapParts`.
  expect(sizes).toEqual([6, 11, 6, 7, 5, 8, 6, 6, 7, 11]);
  expect(junkParts('constructor')).toEqual(junkParts('junk_can'));
  expect(Object.keys(AMMO_SHAPES).map((shape) => ammoParts(shape).length)).toEqual([5, 5, 4, 4, 3]);
  for (const [shape, primer] of [
    ['rifle', -0.18],
    ['sniper', -0.28],
  ] as const) {
    // The same bullet position for both shapes, since both cases end in front at 0.1 and the
    // bullet is centred 0.09 further on.
    expect(named(ammoParts(shape), 'Geschoss').z).toBeCloseTo(0.19);
    // The longer case reaches further back.
    expect(named(ammoParts(shape), 'Zündkappe').z).toBeCloseTo(primer);
  }
});

test('a builder hands out fresh lists', () => {
  const { leg } = harnessWorn();
  for (const build of [packParts, () => leg(1), () => canParts(''), () => toolDefaults('can').parts]) {
    // Spoils the first result and builds again; a list or part kept by the builder would show the
    // 99.
    build()[0].x = 99;
    expect(build()[0].x).not.toBe(99);
  }
  // The left and right leg loops must be mirror images: with the sign of x turned, one gives the
  // other.
  const mirrored = leg(-1).map((part) => ({ ...part, x: -part.x }));
  expect(mirrored.map((part) => part.x)).toEqual(leg(1).map((part) => part.x));
});

test('a hook twice as large keeps its eye', () => {
  const [small, large] = [anchorParts(0.04, 0.42, 1), anchorParts(0.04, 0.42, 2)];
  // Size must not move the hook: the first part keeps the given x and y even at double size.
  expect([large[0].x, large[0].y, large[0].sx]).toEqual([0.04, 0.42, 0.15]);
  // Measured from the hook's own x of 0.04. The plain coordinate includes that offset and would
  // not double.
  const reach = (parts: Part[]) => named(parts, 'Kralle c0').x! - 0.04;
  expect(reach(large)).toBeCloseTo(2 * reach(small));
});

test('worn models sit on the figure', () => {
  expect(named(DEFAULT_PACK.parts, 'Körper')).toMatchObject({ x: 0, y: 1.04, z: -0.26 });
  expect(named(DEFAULT_PACK.parts, 'Frontfach')).toMatchObject({ x: 0, y: 0.96, z: -0.38 });
  // `Object.is` tells -0 from 0, which `===` does not; mirroring or scaling a zero easily leaves a
  // -0 behind.
  expect(DEFAULT_PACK.parts.some((part) => Object.is(part.x, -0))).toBe(false);
  expect(named(defaultHelmetModel().parts, 'Schale').y).toBe(1.62);
  for (const { parts } of [DEFAULT_BIKE, DEFAULT_SCOOTER, DEFAULT_PIZZA_SCOOTER, DEFAULT_HELI]) {
    // Matches the German and the English name. Exactly one part per vehicle may carry it.
    expect(parts.filter((part) => /scheinwerfer|headlight/i.test(part.n!))).toHaveLength(1);
  }
});

test('lettering, marker and bar keep what others build on', () => {
  // Each letter of the lettering is a part whose name is that single character.
  const letters = (design: string) => canParts(design).filter((part) => part.n.length === 1);
  // The two designs differ by four letters, as do the 38 and 34 parts in the table above.
  expect([letters('can_black').length, letters('can_gold').length]).toEqual([19, 15]);
  const marker = markerIconParts(2.5);
  for (const n of ['Körper', 'Boden']) {
    const part = named(marker, n);
    // These cylinders stand upright, so their height is `sz`, and centre minus half of it is the
    // lower end. It has to stay at 0 when the marker is enlarged, here by 2.5.
    expect(part.y! - part.sz! / 2).toBeCloseTo(0, 10);
  }
  const end = barAttachParts(7).at(-1)!;
  expect(end.y - end.sz / 2).toBeCloseTo(-0.616);
  // A step between two whole ones gives the same list as the next whole step.
  expect(barAttachParts(2.5)).toEqual(barAttachParts(3));
});

test('tool defaults are copies; unknown tools start as a can', () => {
  expect(toolDefaults('nothing')).toEqual(toolDefaults('can'));
  const tool = toolDefaults('dripper_25');
  expect(tool.muzzle).toEqual([0, 0, 0.07225]);
  expect(tool.grip.l).toBeNull();
  // Changes a nested object on purpose: a shallow copy would still share `carry` with `TOOL_POSE`.
  tool.carry.x = 99;
  expect(TOOL_POSE.dripper_25.carry.x).toBe(0.3);
});

test('a tool stood upright turns as one body', () => {
  expect(toolPartsUpright(undefined)).toEqual([]);
  // A quarter turn backwards around X makes the old z the new height and the old y the negative
  // depth: y 0.02 and z 0.1 become y 0.1 and z -0.02. Fields left out come back as 0.
  expect(toolPartsUpright([{ y: 0.02, z: 0.1 }])).toEqual([
    { x: 0, y: 0.1, z: -0.02, rx: -90, ry: 0, rz: 0 },
  ]);
  // A part already turned by 90 ends at 0; the other gets -90 and keeps its own rz.
  expect(toolPartsUpright([{ rx: 90 }, { rz: 30 }]).map(({ rx, rz }) => [rx, rz])).toEqual([
    [0, 0],
    [-90, 30],
  ]);
  expect(named(toolPartsUpright(toolParts('marker')), 'Spitze').y).toBe(0.1);

  // The expected result: the quarter turn applied from the left, so it acts after the part's own
  // rotation and also swings its position around the origin.
  const quarter = new Matrix4().makeRotationX(-Math.PI / 2);
  const matrixOf = (part: Part) => {
    // Sizes of 1 keep scaling out of the comparison.
    const mesh = partMesh({ sx: 1, sy: 1, sz: 1, ...part });
    mesh.updateMatrix();
    return mesh.matrix;
  };
  // Awkward angles: with ry at 90 the first and third rotation share one axis, so different
  // triples describe the same turn. Simply adding -90 to rx would fail for several of these.
  for (const part of [
    { ry: 90 },
    { rx: 20, ry: 40, rz: -130, x: 1 },
    { rx: -70, ry: 180, rz: 10 },
    { ry: 90, rz: 90 },
  ]) {
    const expected = quarter.clone().multiply(matrixOf(part));
    matrixOf(toolPartsUpright([part])[0]).elements.forEach((value, i) => {
      // Four decimals leave room for rounding in the angles.
      expect(value).toBeCloseTo(expected.elements[i], 4);
    });
  }
});
