/*
 * Builds the part lists of gear from fixed measures, newly on every call, so a caller may change
 * what it gets. Most models lie around their own centre and are moved onto the figure elsewhere,
 * as the default outfit does with pack and helmet; harnessWorn already uses the figure's heights.
 * Heavy versions add parts to the light list. The rope ends in the grappling hook, so the two
 * share a fixed meeting point.
 */
import {
  BX,
  DK,
  DK2,
  GATE,
  LOOP,
  OVAL,
  P,
  PT,
  ROPE_D,
  SEG,
  type SolidPart,
  STEEL_D,
  STEEL_L,
  STRAP_B,
  WEB,
} from './shorthand';
import type { Point } from './types';

/** Worn gear, devices and climbing gear: built-in models, front +Z; "acc" is the item's colour. */

export function packParts(): SolidPart[] {
  // The flap is slightly larger than the body, 0.355 against 0.34 wide and 0.2 against 0.18 deep,
  // because faces in the same plane would flicker. The front matters: DEFAULT_PACK negates x and
  // z, so the buckle at z 0.104 ends up at -0.26 - 0.104 = -0.364, behind the back.
  return [
    P('Körper', 'box', 'acc', 0, 0, 0, 0.34, 0.42, 0.18),
    P('Klappe', 'box', DK, 0, 0.17, 0, 0.355, 0.12, 0.2),
    P('Frontfach', 'box', 'acc', 0, -0.08, 0.12, 0.26, 0.2, 0.07),
    P('Tasche L', 'box', 'acc', -0.205, -0.09, 0, 0.07, 0.22, 0.12),
    P('Tasche R', 'box', 'acc', 0.205, -0.09, 0, 0.07, 0.22, 0.12),
    P('Schnalle', 'box', '#c9ccd2', 0, 0.14, 0.104, 0.06, 0.035, 0.012),
    P('Reißverschluss', 'box', DK, 0, -0.015, 0.1555, 0.21, 0.01, 0.005),
    P('Griff', 'box', DK, 0, 0.245, 0, 0.1, 0.03, 0.04),
  ];
}

export function vestParts(heavy = false): SolidPart[] {
  // The front panel reaches from z 0.02 to 0.12. The stripes start right there, at 0.1225 -
  // 0.0025, so a thicker panel would swallow them.
  const parts = [
    P('Vorne', 'box', 'acc', 0, 0, 0.07, 0.46, 0.5, 0.1),
    P('Hinten', 'box', 'acc', 0, 0, -0.07, 0.46, 0.5, 0.1),
    P('Schulter L', 'box', 'acc', -0.16, 0.285, 0, 0.12, 0.07, 0.24),
    P('Schulter R', 'box', 'acc', 0.16, 0.285, 0, 0.12, 0.07, 0.24),
    P('Seite L', 'box', DK, -0.245, 0, 0, 0.05, 0.3, 0.22),
    P('Seite R', 'box', DK, 0.245, 0, 0, 0.05, 0.3, 0.22),
    P('Streifen oben', 'box', '#d9dce2', 0, 0.06, 0.1225, 0.4, 0.035, 0.005),
    P('Streifen unten', 'box', '#d9dce2', 0, -0.02, 0.1225, 0.4, 0.035, 0.005),
    P('Tasche L', 'box', DK, -0.1, -0.17, 0.14, 0.14, 0.12, 0.05),
    P('Tasche R', 'box', DK, 0.1, -0.17, 0.14, 0.14, 0.12, 0.05),
  ];
  // The light vest is complete with ten parts; the heavy one has the same ten, then collar and
  // plate.
  if (!heavy) return parts;
  return [
    ...parts,
    P('Kragen', 'box', 'acc', 0, 0.3, 0, 0.3, 0.08, 0.2),
    P('Platte', 'box', DK2, 0, 0.12, 0.15, 0.3, 0.3, 0.04),
  ];
}

/** Around the centre of the head. */
export function helmetParts(heavy = false): SolidPart[] {
  // Heights count from the middle of the head: defaultHelmetModel adds 1.46, which puts the rim at
  // 1.525. The rim is 0.01 wider and deeper than the shell, so it stays visible all round.
  const parts = [
    P('Schale', 'dome', 'acc', 0, 0.16, 0, 0.36, 0.2, 0.38),
    P('Rand', 'box', DK, 0, 0.065, 0, 0.37, 0.03, 0.39),
    P('Abzeichen', 'box', DK, 0, 0.12, 0.185, 0.12, 0.05, 0.03),
  ];
  if (!heavy) return parts;
  // The comb's centre, 0.265, lies just above the shell's top at 0.16 + 0.1 = 0.26, so its lower
  // half sinks in and leaves no gap.
  return [
    ...parts,
    P('Stirnplatte', 'box', 'acc', 0, 0.1, 0.195, 0.28, 0.1, 0.04),
    P('Nackenschutz', 'box', DK2, 0, 0, -0.19, 0.3, 0.14, 0.05),
    P('Ohrschutz L', 'box', DK2, -0.19, 0.02, 0, 0.04, 0.12, 0.2),
    P('Ohrschutz R', 'box', DK2, 0.19, 0.02, 0, 0.04, 0.12, 0.2),
    P('Kamm', 'box', DK, 0, 0.265, 0, 0.05, 0.04, 0.3),
  ];
}

export function nvgParts(): SolidPart[] {
  // One piece for each eye, mirrored at x ±0.09, with its length along Z. The depths make the
  // pieces overlap: the tube ends at 0.155, the ring covers 0.15 to 0.17 and the lens begins at
  // 0.169.
  const pair = (name: string, c: string, d: number, length: number, z: number) => [
    P(`${name} L`, 'cyl', c, -0.09, 0, z, d, d, length),
    P(`${name} R`, 'cyl', c, 0.09, 0, z, d, d, length),
  ];
  return [
    P('Gehäuse', 'box', 'acc', 0, 0, -0.03, 0.36, 0.17, 0.15),
    ...pair('Tubus', DK, 0.12, 0.13, 0.09),
    ...pair('Ring', DK2, 0.14, 0.02, 0.16),
    ...pair('Linse', '#5dff7a', 0.095, 0.012, 0.175),
    ...pair('Okular', DK, 0.09, 0.05, -0.125),
    P('Brücke', 'box', DK2, 0, 0.115, -0.03, 0.2, 0.06, 0.1),
    P('Halter', 'box', DK, 0, 0.17, -0.03, 0.09, 0.05, 0.07),
    PT('Knopf', 'cyl', '#c9ccd2', 0.17, 0.05, -0.03, 0.035, 0.035, 0.045, 0, 90),
  ];
}

export function phoneParts(): SolidPart[] {
  // Everything shown on the screen shares one depth. The display ends at 0.0185 + 0.002 = 0.0205
  // and these begin at 0.0207, so they lie in front of it without touching.
  const shown = (n: string, c: string, x: number, y: number, w: number, h: number) =>
    P(n, 'box', c, x, y, 0.0212, w, h, 0.001);
  return [
    P('Gehäuse', 'box', 'acc', 0, 0, 0, 0.19, 0.36, 0.035),
    P('Display', 'box', '#0b1f27', 0, 0, 0.0185, 0.168, 0.322, 0.004),
    shown('Glanz', '#3dd6ff', 0, 0.06, 0.12, 0.06),
    shown('Zeile 1', '#3dd6ff', -0.01, -0.005, 0.1, 0.012),
    shown('Zeile 2', '#c6ff3d', -0.025, -0.035, 0.07, 0.012),
    P('Kamera', 'cyl', '#050709', 0.055, 0.155, 0.0212, 0.018, 0.018, 0.002),
    shown('Home', '#8b97aa', 0, -0.15, 0.06, 0.008),
  ];
}

/** Around the centre of the waist belt. */
export function harnessParts(): SolidPart[] {
  // Multiplying x by s mirrors the whole leg. `side` brings its own leading space for the part
  // names.
  const legLoop = (s: -1 | 1, side: string) => {
    const strap = (name: string, z: 1 | -1) =>
      SEG(
        `${name}${side}`,
        'box',
        DK,
        [0.065 * s, -0.035, 0.112 * z],
        [0.1 * s, -0.165, 0.072 * z],
        0.03,
        0.012,
      );
    // The angle leans each loop with the curve of the belt: 62 degrees at the right front and left
    // back, 118 at the other two. The product of both signs keeps the four symmetrical.
    const gearLoop = (name: string, z: 1 | -1) =>
      PT(`${name}${side}`, 'torus', DK, 0.166 * s, 0, 0.065 * z, 0.06, 0.085, 0.01, 0, 90 - 28 * s * z, 0, {
        th: 0.25,
      });
    // The trims sit on the edges of the leg loop: -0.2 ± 0.075 / 2 gives -0.1625 and -0.2375.
    // Changing the loop's height means moving both.
    return [
      LOOP(`Beinschlaufe${side}`, 'acc', 0.1 * s, -0.2, 0, 0.15, 0.15, 0.075, 0.3),
      LOOP(`Beinrand o${side}`, DK, 0.1 * s, -0.1625, 0, 0.152, 0.152, 0.008, 0.3),
      LOOP(`Beinrand u${side}`, DK, 0.1 * s, -0.2375, 0, 0.152, 0.152, 0.008, 0.3),
      P(`Beinschnalle${side}`, 'box', STEEL_L, 0.178 * s, -0.2, 0, 0.012, 0.045, 0.05),
      strap('Steg vorn', 1),
      strap('Steg hinten', -1),
      gearLoop('Materialschlaufe v', 1),
      gearLoop('Materialschlaufe h', -1),
    ];
  };
  return [
    LOOP('Hüftgurt', 'acc', 0, 0, 0, 0.36, 0.24, 0.07, 0.28, 24),
    LOOP('Gurtrand oben', DK, 0, 0.0355, 0, 0.362, 0.242, 0.008, 0.28, 24),
    LOOP('Gurtrand unten', DK, 0, -0.0355, 0, 0.362, 0.242, 0.008, 0.28, 24),
    P('Schnalle', 'box', STEEL_L, 0, 0, 0.125, 0.06, 0.05, 0.012),
    P('Schnallensteg', 'box', DK, 0, 0, 0.1315, 0.01, 0.036, 0.004),
    PT('Gurtende', 'box', WEB, 0.062, 0, 0.1205, 0.07, 0.035, 0.008, 0, 14),
    ...legLoop(-1, ' L'),
    ...legLoop(1, ' R'),
    SEG('Verbindung', 'box', DK, [-0.09, -0.165, 0.074], [0.09, -0.165, 0.074], 0.012, 0.022),
    P('Abseilschlaufe', 'box', WEB, 0, -0.075, 0.122, 0.028, 0.125, 0.012),
    OVAL('Karabiner', STEEL_L, 0, -0.158, 0.134, 0.062, 0.105, 0.015),
    P('Karabiner Schnapper', 'box', GATE, 0.0295, -0.158, 0.134, 0.01, 0.034, 0.016),
  ];
}

/** The harness on the figure (feet at y 0); `leg` is made once per side, −1 left and +1 right. */
export function harnessWorn(): { body: SolidPart[]; leg: (s: -1 | 1) => SolidPart[] } {
  const gearLoops: [number, number][] = [
    [-0.3, -0.07],
    [-0.3, 0.07],
    [0.3, -0.07],
    [0.3, 0.07],
  ];
  // The body is a finished list, but a leg is a function, so that each side gets parts of its own.
  return {
    body: [
      BX('Hüftgurt', 'acc', 0, 0.83, 0, 0.58, 0.09, 0.355, 0, { bv: 0.2 }),
      P('Gurtrand oben', 'box', DK, 0, 0.8775, 0, 0.585, 0.008, 0.36),
      P('Schnalle', 'box', STEEL_L, 0, 0.83, 0.1815, 0.09, 0.06, 0.012),
      P('Gurtende', 'box', WEB, 0.09, 0.83, 0.181, 0.08, 0.04, 0.008),
      P('Abseilschlaufe', 'box', WEB, 0, 0.745, 0.172, 0.03, 0.115, 0.012),
      OVAL('Karabiner', STEEL_L, 0, 0.7, 0.19, 0.06, 0.1, 0.014, 0.32),
      P('Karabiner Schnapper', 'box', GATE, 0.0295, 0.7, 0.19, 0.01, 0.034, 0.016),
      ...gearLoops.map(([x, z]) => P('Materialschlaufe', 'box', DK, x, 0.83, z, 0.02, 0.05, 0.04)),
    ],
    leg: (s) => {
      // Further offsets also carry the sign: the buckle lands outside at ±0.258, the webbing
      // inside at ±0.1. The webbing spans y 0.6475 to 0.7925 and so reaches into both leg loop and
      // belt.
      const x = 0.14 * s;
      return [
        BX('Beinschlaufe', 'acc', x, 0.62, 0, 0.225, 0.085, 0.27, 0, { bv: 0.2 }),
        P('Beinschnalle', 'box', STEEL_L, x + 0.118 * s, 0.62, 0, 0.012, 0.05, 0.05),
        P('Steg vorn', 'box', DK, x - 0.04 * s, 0.72, 0.138, 0.035, 0.145, 0.014),
        P('Steg hinten', 'box', DK, x - 0.04 * s, 0.72, -0.138, 0.035, 0.145, 0.014),
      ];
    },
  };
}

/** A grappling hook: its eye, where the rope ends, lies at (cx, y0, 0); every length is times sc. */
export function anchorParts(cx = 0, y0 = 0.42, sc = 1): SolidPart[] {
  // Takes a distance from the shaft, a height above the eye and an angle around the shaft. Only
  // these offsets are scaled, so the eye stays put at every size. With the defaults, 0.1 out and
  // 0.215 up at a quarter turn gives (0, 0.635, 0.1).
  const at = (out: number, up: number, angle = 0): Point => [
    cx + out * sc * Math.cos(angle),
    y0 + up * sc,
    out * sc * Math.sin(angle),
  ];
  const rod = (n: string, c: string, a: Point, b: Point, t: number, extra: { sg: number; tp?: number }) =>
    SEG(n, 'cyl', c, a, b, t * sc, t * sc, extra);
  return [
    OVAL('Öse', STEEL_L, ...at(0, 0), 0.075 * sc, 0.075 * sc, 0.016 * sc, 0.42),
    rod('Schaft', STEEL_D, at(0, 0.03), at(0, 0.2), 0.028, { sg: 8 }),
    P('Kralle Nabe', 'sph', STEEL_D, ...at(0, 0.205), 0.05 * sc, 0.05 * sc, 0.05 * sc),
    PT('Hülse', 'cyl', DK2, ...at(0, 0.07), 0.04 * sc, 0.04 * sc, 0.03 * sc, 90, 0, 0, { sg: 12 }),
    ...[0, 1, 2, 3].flatMap((i) => {
      const angle = (i * Math.PI) / 2;
      // The claw rises from the shaft and then hooks down: with the defaults its heights are 0.62,
      // 0.665, 0.635 and 0.575. Neighbouring rods share a point, so the claw has no gaps.
      const [root, bend, down, tip] = [
        at(0, 0.2),
        at(0.055, 0.245, angle),
        at(0.1, 0.215, angle),
        at(0.118, 0.155, angle),
      ];
      return [
        rod(`Kralle a${i}`, STEEL_D, root, bend, 0.02, { sg: 6 }),
        rod(`Kralle b${i}`, STEEL_D, bend, down, 0.018, { sg: 6 }),
        rod(`Kralle c${i}`, STEEL_L, down, tip, 0.016, { sg: 6, tp: 0.25 }),
      ];
    }),
  ];
}

export function ropeParts(): SolidPart[] {
  // The turn of 90 degrees lays the ring flat. Rings are 0.05 thick but stacked 0.045 apart, so
  // each presses a little into the next.
  const coil = (n: string, c: string, y: number, d: number) =>
    PT(n, 'torus', c, 0, y, 0, d, d, 0.05, 90, 0, 0, { th: 0.34, sg: 22 });
  // Three segments need these four points. The last lies inside the eye of the hook placed at
  // (0.04, 0.42) below, so hook and rope end must move together.
  const end: Point[] = [
    [0.09, 0.17, 0.075],
    [0.125, 0.25, 0.05],
    [0.07, 0.33, 0.02],
    [0.04, 0.395, 0.005],
  ];
  return [
    coil('Seilbund 1', 'acc', 0.025, 0.3),
    coil('Seilbund 2', ROPE_D, 0.07, 0.3),
    coil('Seilbund 3', 'acc', 0.115, 0.29),
    coil('Seilbund 4', ROPE_D, 0.16, 0.27),
    LOOP('Binderiemen', STRAP_B, 0, 0.095, 0, 0.312, 0.312, 0.045, 0.06, 22),
    ...['acc', ROPE_D, 'acc'].map((c, i) =>
      SEG(`Seil ${i + 1}`, 'cyl', c, end[i], end[i + 1], 0.034, 0.034, { sg: 8 }),
    ),
    ...anchorParts(0.04, 0.42, 1),
  ];
}
