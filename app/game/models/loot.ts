/*
 * Turns a shape name into a list of coloured solids for cartridges and junk. `ammoParts` lays
 * cartridges along Z around the middle, while the junk builders stack their parts upwards from the
 * ground at y = 0. Positions are centres and sizes are full extents, so neighbouring parts meet
 * where centre plus half the size agree. Both entry points accept any string and fall back to a
 * default shape. Lists are put together anew on each call, so a caller may change what it gets.
 */
import {
  BRASS,
  BRASS_D,
  BX,
  CT,
  CY,
  DARK,
  INK,
  P,
  PT,
  RING,
  SILVER,
  type SolidPart,
  STEEL,
  sprayCapParts,
  tile,
} from './shorthand';

/** Ammunition and junk loot: built-in models; "acc" is the item's colour. */

export const AMMO_SHAPES = {
  rifle: 'Gewehrpatrone',
  sniper: 'Scharfschützenpatrone',
  pistol: 'Pistolenpatrone',
  shotgun: 'Schrotpatrone',
  box: 'Munitionsschachtel',
} as const;

/**
 * The keys also type the `JUNK` table below: a shape added here does not compile until it has a
 * builder there.
 */
export const JUNK_SHAPES = {
  junk_can: 'Empty Can',
  junk_spraycan: 'Empty Spray Can',
  junk_bottle: 'Empty Bottle',
  junk_pet: 'Plastic Bottle',
  junk_cardboard: 'Cardboard',
  junk_newspaper: 'Old Newspaper',
  junk_battery: 'Used Battery',
  junk_cable: 'Copper Wire',
  junk_phone: 'Broken Phone',
  junk_watch: 'Wristwatch',
} as const;

/** A cylinder along Z: cartridges lie with their tip to the front. */
const rod = (n: string, c: string, d: number, length: number, z: number) =>
  P(n, 'cyl', c, 0, 0, z, d, d, length);

/**
 * The z values chain the parts together: in the shotgun shell the hull runs from -0.08 to 0.16,
 * the base from -0.16 to -0.08, and the primer begins at -0.16.
 */
export function ammoParts(shape: string): SolidPart[] {
  switch (shape) {
    case 'pistol':
      return [
        rod('Hülse', BRASS, 0.1, 0.16, -0.03),
        rod('Rand', BRASS_D, 0.108, 0.02, -0.11),
        rod('Zündkappe', STEEL, 0.04, 0.01, -0.12),
        P('Geschoss', 'sph', 'acc', 0, 0, 0.085, 0.092, 0.092, 0.12),
      ];
    case 'shotgun':
      return [
        rod('Hülse', 'acc', 0.16, 0.24, 0.04),
        rod('Boden', BRASS, 0.17, 0.08, -0.12),
        rod('Zündkappe', STEEL, 0.06, 0.012, -0.166),
        rod('Deckel', DARK, 0.14, 0.015, 0.1625),
      ];
    case 'box':
      return [
        P('Schachtel', 'box', 'acc', 0, 0, 0, 0.3, 0.14, 0.2),
        P('Deckel', 'box', DARK, 0, 0.075, 0, 0.31, 0.015, 0.21),
        P('Etikett', 'box', '#e8e8e8', 0, 0, 0.1005, 0.18, 0.07, 0.004),
      ];
    // Serves the rifle, the sniper and any unknown shape; only "sniper" gets the longer, thicker
    // case.
    default: {
      const [length, d] = shape === 'sniper' ? [0.36, 0.11] : [0.26, 0.1];
      // The longer case reaches further back, so that both tips sit at the same place.
      const centre = -0.03 - (length - 0.26) / 2;
      // Rifle: centre -0.03, so front 0.1 and back -0.16. Sniper: centre -0.08, so front 0.1 again
      // but back -0.26. Neck and bullet hang on `front`, rim and primer on `back`, so a new length
      // needs no other change.
      const [front, back] = [centre + length / 2, centre - length / 2];
      return [
        rod('Hülse', BRASS, d, length, centre),
        rod('Hals', BRASS, 0.75 * d, 0.05, front + 0.025),
        rod('Rand', BRASS_D, 1.08 * d, 0.02, back - 0.01),
        rod('Zündkappe', STEEL, 0.04, 0.01, back - 0.02),
        P('Geschoss', 'sph', 'acc', 0, 0, front + 0.09, 0.72 * d, 0.72 * d, 0.17),
      ];
    }
  }
}

/**
 * Functions instead of finished lists, so that two items never share a part. Printed or wrapped
 * layers are slightly larger than what they cover, such as a label of 0.0672 around a can of
 * 0.066; equal sizes would flicker.
 */
const JUNK: Record<keyof typeof JUNK_SHAPES, () => SolidPart[]> = {
  junk_can: () => [
    CY('Body', 'acc', 0.055, 0.066, 0.1),
    CY('Label', '#e9e9e9', 0.055, 0.0672, 0.028),
    CY('Bottom rim', SILVER, 0.0025, 0.058, 0.005),
    CY('Top rim', SILVER, 0.1065, 0.06, 0.005),
    CY('Opening', '#16171a', 0.109, 0.03, 0.001),
    BX('Tab', SILVER, 0, 0.1096, -0.012, 0.014, 0.0008, 0.026),
  ],
  // Each part starts where the one below ends: body up to 0.152, shoulder to 0.164, ring to 0.172,
  // which is the height handed to `sprayCapParts`. Whoever changes one height must move everything
  // above it.
  junk_spraycan: () => [
    CY('Body', 'acc', 0.077, 0.066, 0.15),
    CY('Band', INK, 0.08, 0.0668, 0.07),
    CY('Stripe', '#e9e9e9', 0.08, 0.0672, 0.012),
    CY('Bottom', STEEL, 0.004, 0.062, 0.008),
    CT('Shoulder', STEEL, 0.158, 0.064, 0.012, 0.7),
    CY('Ring', RING, 0.168, 0.044, 0.008),
    ...sprayCapParts(0.172),
  ],
  // Stacked the same way: body to 0.16, shoulder to 0.195, neck to 0.24. The dark mouth rises
  // 0.0008 above the lip, which ends at 0.249, and so passes for an opening.
  junk_bottle: () => [
    CY('Body', 'acc', 0.08, 0.07, 0.16),
    CT('Shoulder', 'acc', 0.1775, 0.07, 0.035, 0.4),
    CY('Neck', 'acc', 0.2175, 0.028, 0.045),
    CY('Lip', 'acc', 0.244, 0.033, 0.01),
    CY('Mouth', '#101214', 0.2492, 0.024, 0.0012),
    tile('Label', '#d8d2c0', 0, 0.08, 0.034, 0.07, 0.035),
  ],
  junk_pet: () => [
    CY('Body', 'acc', 0.085, 0.062, 0.17),
    CY('Ridge 1', '#5f9ab8', 0.03, 0.0645, 0.007),
    CY('Ridge 2', '#5f9ab8', 0.046, 0.0645, 0.007),
    CY('Label', '#e9e9e9', 0.105, 0.0635, 0.055),
    CT('Shoulder', 'acc', 0.186, 0.062, 0.032, 0.4),
    CY('Neck', 'acc', 0.207, 0.025, 0.01),
    CY('Cap', '#2f6fd0', 0.219, 0.03, 0.016),
  ],
  // The flap's tilt of -25 degrees lowers its right side by about 0.021, half its width times the
  // sine. From a centre at 0.043 its lower edge thus reaches the sheet's top at 0.018, close to
  // the right border at x = 0.13.
  junk_cardboard: () => [
    BX('Sheet', 'acc', 0, 0.009, 0, 0.26, 0.018, 0.2),
    // Folded back over the sheet from its right edge.
    BX('Folded flap', 'acc', 0.087, 0.043, 0, 0.1, 0.012, 0.198, -25),
    BX('Flutes', '#8f6e45', 0, 0.009, 0.1002, 0.256, 0.008, 0.0016),
    BX('Tape', '#d8c9a0', -0.03, 0.0184, 0, 0.035, 0.0012, 0.2),
    BX('Print', '#3a2a1c', -0.09, 0.0184, 0.045, 0.045, 0.0012, 0.06),
  ],
  // The top sheet ends at 0.029. All print is centred at 0.0294 and 0.0012 thick, so it sinks in
  // by 0.0002 and stands out by 0.001.
  junk_newspaper: () => [
    BX('Pages', '#cfcbbd', 0, 0.013, 0, 0.238, 0.026, 0.168),
    BX('Top sheet', 'acc', 0, 0.0275, 0, 0.24, 0.003, 0.17),
    BX('Headline', INK, 0, 0.0294, -0.06, 0.2, 0.0012, 0.022),
    BX('Photo', '#8a8a84', -0.055, 0.0294, 0.015, 0.09, 0.0012, 0.08),
    BX('Text 1', '#6a6a64', 0.055, 0.0294, -0.015, 0.09, 0.0012, 0.01),
    BX('Text 2', '#6a6a64', 0.055, 0.0294, 0.01, 0.09, 0.0012, 0.01),
    BX('Text 3', '#6a6a64', 0.045, 0.0294, 0.035, 0.07, 0.0012, 0.01),
    BX('Fold', '#a9a69a', 0, 0.0294, 0.075, 0.238, 0.0012, 0.005),
  ],
  junk_battery: () => [
    CY('Body', 'acc', 0.029, 0.032, 0.054),
    CY('Label', '#2a2c31', 0.02, 0.0326, 0.024),
    CY('Band', '#d9dce2', 0.035, 0.0327, 0.004),
    CY('Plus', STEEL, 0.058, 0.012, 0.004),
    CY('Minus', '#9a9ea6', 0.001, 0.026, 0.002),
    P('Corrosion', 'sph', '#8fcf9a', 0.009, 0.055, 0.008, 0.012, 0.007, 0.012),
  ],
  // The core is no real hole but a dark cylinder rising 0.00075 above the coil. The insulation
  // lies on the line of the loose end: 0.039 along x and 0.018 along z is a slope of about 25
  // degrees, the angle both are turned by.
  junk_cable: () => [
    CY('Coil', 'acc', 0.02, 0.1, 0.04),
    CY('Core', '#1a1b1e', 0.0205, 0.05, 0.0405),
    CY('Wrap 1', '#e0955a', 0.011, 0.1015, 0.006),
    CY('Wrap 2', '#e0955a', 0.029, 0.1015, 0.006),
    PT('Loose end', 'box', 'acc', 0.055, 0.004, 0.038, 0.06, 0.008, 0.008, 0, -25),
    PT('Insulation', 'box', '#2f6fd0', 0.094, 0.0045, 0.056, 0.03, 0.009, 0.009, 0, -25),
  ],
  // Layers towards the viewer: the body ends at z = 0.0045, the screen at 0.005 and the cracks at
  // 0.0054. The camera sits on the opposite side.
  junk_phone: () => [
    BX('Body', 'acc', 0, 0.0725, 0, 0.07, 0.145, 0.009),
    BX('Screen', '#0f1114', 0, 0.0725, 0.0045, 0.064, 0.126, 0.001),
    BX('Crack 1', '#cfd6e0', 0.006, 0.095, 0.0051, 0.058, 0.0016, 0.0006, 38),
    BX('Crack 2', '#cfd6e0', 0.003, 0.082, 0.0051, 0.05, 0.0014, 0.0006, -20),
    BX('Crack 3', '#cfd6e0', -0.006, 0.07, 0.0051, 0.07, 0.0014, 0.0006, 70),
    BX('Speaker', '#2b2f38', 0, 0.1395, 0.0046, 0.018, 0.0025, 0.001),
    BX('Camera', INK, -0.02, 0.125, -0.0048, 0.018, 0.022, 0.002),
  ],
  junk_watch: () => {
    // Height of the dial's centre. The lower strap is centred 0.05 below it and is 0.05 long, so
    // it ends at exactly 0.
    const y = 0.075;
    const tick = (n: string, x: number, up: number, w: number, h: number) =>
      BX(n, INK, x, y + up, 0.0074, w, h, 0.001);
    // The hands lie in front of the dial in separate layers, the minute hand foremost. Each is
    // shifted by half its length along its own direction, so that its inner end meets the centre:
    // for the hour hand 0.005 at 30 degrees gives 0.0025 and 0.0043. A new angle needs a new
    // shift.
    return [
      BX('Strap top', '#3a2a1f', 0, y + 0.05, 0, 0.028, 0.05, 0.004),
      BX('Strap bottom', '#3a2a1f', 0, y - 0.05, 0, 0.028, 0.05, 0.004),
      PT('Case', 'cyl', 'acc', 0, y, 0, 0.052, 0.052, 0.012, 0, 0, 0, { sg: 18 }),
      PT('Dial', 'cyl', '#e9e6da', 0, y, 0.0062, 0.044, 0.044, 0.0016, 0, 0, 0, { sg: 18 }),
      tick('Tick 12', 0, 0.017, 0.0025, 0.005),
      tick('Tick 6', 0, -0.017, 0.0025, 0.005),
      tick('Tick 3', 0.017, 0, 0.005, 0.0025),
      tick('Tick 9', -0.017, 0, 0.005, 0.0025),
      BX('Hour hand', INK, 0.0025, y + 0.0043, 0.0078, 0.0024, 0.01, 0.0008, -30),
      BX('Minute hand', INK, -0.0032, y + 0.0068, 0.0084, 0.0018, 0.015, 0.0008, 25),
      BX('Crown', 'acc', 0.028, y, 0, 0.005, 0.007, 0.006),
    ];
  },
};

/**
 * Own keys only: a name like "constructor" would otherwise find an inherited function. Unknown
 * shapes become an empty can.
 */
export function junkParts(shape: string): SolidPart[] {
  return Object.hasOwn(JUNK, shape) ? JUNK[shape as keyof typeof JUNK]() : JUNK.junk_can();
}
