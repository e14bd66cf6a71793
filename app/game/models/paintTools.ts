import { bucketDesignOf, canDesignOf, capDesignOf, rollerDesignOf } from './itemKind';
import { PART_NAMES } from './partNames';
import {
  CT,
  CY,
  DK,
  DK2,
  GOLD,
  GOLD_D,
  HANDLE,
  INK,
  LOOP,
  METAL,
  MILK,
  MILK_D,
  P,
  PLASTIC,
  PT,
  RING,
  SEG,
  SILVER,
  type SolidPart,
  STEEL_L,
  sprayCapParts,
  tile,
  VALVE,
} from './shorthand';
import type { Point } from './types';

/**
 * Item pictures of the painting gear, standing upright with the front toward +Z.
 * The maker logo and the tool in the hand find their places by part name.
 * The words by which an item asks for a design stand in `itemKind.ts`.
 */

export const CAN_DESIGNS = { can_black: 'Spraydose (Black)', can_gold: 'Spraydose (Gold)' } as const;
export const CAP_DESIGNS = {
  cap_skinny: 'Düse (Skinny)',
  cap_medium: 'Düse (Medium)',
  cap_fat: 'Düse (Fat)',
} as const;
export type CapDesign = keyof typeof CAP_DESIGNS;
export const ROLLER_DESIGNS = { roller_std: 'Farbroller', roller_wide: 'Farbroller (breit)' } as const;
export const BUCKET_DESIGNS = {
  bucket_open: 'Farbeimer (offen)',
  bucket_closed: 'Farbeimer (Deckel)',
} as const;

export interface Dripper {
  tool: string;
  /** Diameter of the felt tip. */
  mm: number;
  /** Bottle diameter and length (m). */
  d: number;
  L: number;
}

/** The marker sizes by tool code, as the server knows them. */
export const DRIPPERS: readonly Readonly<Dripper>[] = [
  { tool: 'dripper_8', mm: 8, d: 0.022, L: 0.085 },
  { tool: 'dripper_15', mm: 15, d: 0.03, L: 0.095 },
  { tool: 'dripper_25', mm: 25, d: 0.04, L: 0.105 },
];

/** The size nearest to a tip width; a tie keeps the middle size, no width gives it too. */
export function dripperSpecOf(widthCm = 0): Readonly<Dripper> {
  const mm = widthCm * 10;
  let nearest = DRIPPERS[1];
  if (mm <= 0) return nearest;
  for (const size of DRIPPERS) if (Math.abs(size.mm - mm) < Math.abs(nearest.mm - mm)) nearest = size;
  return nearest;
}

type Stroke = readonly [x0: number, x1: number, y0: number, y1: number];

const STEM: Stroke = [0, 0.3, 0, 1];
const TOP: Stroke = [0.3, 1, 0.7, 1];
const FOOT: Stroke = [0.3, 1, 0, 0.3];

/** Block letters of rectangles, in letter widths and heights. */
const GLYPHS: Readonly<Record<string, readonly Stroke[]>> = {
  // Thinner bars, or three of them would leave no gaps.
  B: [
    STEM,
    [0.3, 0.75, 0.8, 1],
    [0.3, 0.75, 0.42, 0.6],
    [0.3, 0.75, 0, 0.2],
    [0.7, 1, 0.58, 0.93],
    [0.7, 1, 0.07, 0.44],
  ],
  L: [STEM, FOOT],
  A: [STEM, [0.7, 1, 0, 1], [0.3, 0.7, 0.7, 1], [0.3, 0.7, 0.25, 0.55]],
  C: [STEM, TOP, FOOT],
  K: [STEM, [0.3, 0.6, 0.35, 0.65], [0.6, 1, 0.6, 1], [0.6, 1, 0, 0.4]],
  G: [STEM, TOP, FOOT, [0.7, 1, 0.3, 0.6], [0.5, 0.7, 0.4, 0.6]],
  O: [STEM, [0.7, 1, 0, 1], [0.3, 0.7, 0.7, 1], [0.3, 0.7, 0, 0.3]],
  D: [STEM, [0.3, 0.8, 0.7, 1], [0.3, 0.8, 0, 0.3], [0.7, 1, 0.12, 0.88]],
};

/** A word running up a can from y0 to y1, its letters' tops to the left. */
export function wordParts(
  word: string,
  color: string,
  y0: number,
  y1: number,
  xc: number,
  hg: number,
  r: number,
): SolidPart[] {
  const gap = 0.006;
  const length = (y1 - y0 - gap * (word.length - 1)) / word.length;
  return [...word].flatMap((letter, i) => {
    const start = y0 + i * (length + gap);
    return (GLYPHS[letter] ?? []).map(([left, right, low, high]) => {
      const x = xc - ((low + high) / 2 - 0.5) * hg;
      const y = start + ((left + right) / 2) * length;
      return tile(letter, color, x, y, hg * (high - low), length * (right - left), r);
    });
  });
}

export function canParts(design: string): SolidPart[] {
  const gold = design === 'can_gold';
  const [body, lettering, small] = gold ? [GOLD, INK, INK] : [INK, SILVER, 'acc'];
  const lines = [0.0125, 0.009, 0.0115, 0.0075, 0.0125, 0.0095];
  return [
    CY('Boden', SILVER, 0.003, 0.0625, 0.006),
    CY(PART_NAMES.can, body, 0.0795, 0.066, 0.147),
    CY('Ring', RING, 0.1545, 0.0675, 0.004),
    CT('Kuppel unten', 'acc', 0.1615, 0.063, 0.01, 0.86),
    CT('Kuppel oben', 'acc', 0.172, 0.0542, 0.011, 0.64),
    CY('Ventilring', RING, 0.181, 0.036, 0.007),
    ...sprayCapParts(0.1845, gold ? GOLD_D : INK),
    ...wordParts(gold ? 'GOLD' : 'BLACK', lettering, 0.022, 0.14, 0, 0.031, 0.033),
    ...lines.map((width, i) => tile('Textzeile', small, 0.0235, 0.128 - i * 0.008, width, 0.003, 0.033)),
    tile(PART_NAMES.canLogo, lettering, -0.0235, 0.092, 0.012, 0.014, 0.033),
    tile('Menge', lettering, 0.0235, 0.032, 0.01, 0.006, 0.033),
  ];
}

/** Needle hole, usual hole, wide opening: diameters of the insert and its hole. */
const NOZZLES: Readonly<Record<CapDesign, readonly [number, number]>> = {
  cap_skinny: [0.0095, 0.0008],
  cap_medium: [0.0135, 0.0016],
  cap_fat: [0.02, 0.0055],
};

export function capParts(design: string): SolidPart[] {
  const [insert, hole] = Object.hasOwn(NOZZLES, design) ? NOZZLES[design as CapDesign] : NOZZLES.cap_medium;
  return sprayCapParts(-0.014, INK, insert, hole, 0);
}

export function sprayPartsOf(
  kind: string,
  code?: string,
  name?: string,
  _color?: string,
  size?: number,
): SolidPart[] {
  return kind === 'can' ? canParts(canDesignOf(code, name)) : capParts(capDesignOf(code, name, size));
}

/** Height at which an upright roller is held, the middle of its handle; m. */
export const ROLLER_GRIP = -0.09;

export function rollerParts(design: string): SolidPart[] {
  const length = design === 'roller_wide' ? 0.3 : 0.2;
  const end = length / 2;
  const outer = end + 0.024;
  const bends: Point[] = [
    [outer, 0.13, 0],
    [outer, 0.06, 0],
    [0, 0.042, 0],
  ];
  const across = (n: string, s: 'cyl', c: string, x: number, d: number, sz: number) =>
    PT(n, s, c, x, 0.13, 0, d, d, sz, 0, 90);
  const wire = (n: string, a: Point, b: Point) => SEG(n, 'cyl', STEEL_L, a, b, 0.008, 0.008, { sg: 8 });
  return [
    { ...across(PART_NAMES.drum, 'cyl', 'acc', 0, 0.08, length), sg: 16 },
    { ...across('Walzenrand L', 'cyl', DK2, -end - 0.002, 0.0805, 0.006), sg: 16 },
    { ...across('Walzenrand R', 'cyl', DK2, end + 0.002, 0.0805, 0.006), sg: 16 },
    across('Nabe L', 'cyl', STEEL_L, -end - 0.0075, 0.022, 0.006),
    across('Achse', 'cyl', STEEL_L, end + 0.014, 0.01, 0.02),
    wire('Bügel hoch', bends[0], bends[1]),
    wire('Bügel quer', bends[1], bends[2]),
    wire('Bügel Stiel', bends[2], [0, 0, 0]),
    ...bends.map((at, i) => P(`Gelenk ${i + 1}`, 'sph', STEEL_L, ...at, 0.0095, 0.0095, 0.0095)),
    CY('Zwinge', STEEL_L, -0.002, 0.02, 0.022),
    CY(PART_NAMES.handle, HANDLE, ROLLER_GRIP, 0.032, 0.16),
    ...[-0.045, -0.09, -0.135].map((y, i) => CY(`Griffring ${i + 1}`, DK, y, 0.0335, 0.006)),
    CY('Griffende', DK2, -0.1755, 0.029, 0.011),
  ];
}

const BUCKET_H = 0.205;
const bucketRadius = (y: number) => 0.086 + (0.014 * y) / BUCKET_H;

/** A band of the tapered wall, its narrow end down. */
function wall(n: string, c: string, from: number, to: number, over: number): SolidPart {
  const [low, high] = [bucketRadius(from) + over, bucketRadius(to) + over];
  const middle = (from + to) / 2;
  return PT(n, 'cyl', c, 0, middle, 0, 2 * high, 2 * high, to - from, 90, 0, 0, { sg: 16, tp: low / high });
}

export function bucketParts(design: string): SolidPart[] {
  // Clear of the widening wall at its upper edge.
  const label = bucketRadius(0.133) + 0.0012;
  const steps = 10;
  const handle = Array.from({ length: steps + 1 }, (_, i): Point => {
    const angle = (Math.PI * i) / steps;
    return [-0.106 * Math.cos(angle), 0.188 + 0.105 * Math.sin(angle), 0];
  });
  return [
    wall('Eimer', PLASTIC, 0, BUCKET_H, 0),
    CY('Fuß', MILK_D, 0.004, 0.176, 0.008),
    wall('Farbband', 'acc', 0.05, 0.16, 0.0008),
    tile(PART_NAMES.label, '#f3f1e8', 0, 0.105, 0.075, 0.056, label),
    tile(PART_NAMES.labelTitle, INK, 0, 0.12, 0.052, 0.011, label + 0.0011),
    tile(PART_NAMES.labelLine1, DK2, 0, 0.103, 0.056, 0.004, label + 0.0011),
    tile(PART_NAMES.labelLine2, DK2, 0, 0.092, 0.044, 0.004, label + 0.0011),
    ...(design === 'bucket_closed'
      ? [
          CY('Verschlussring', METAL, 0.2, 0.21, 0.014),
          CY('Deckel', PLASTIC, 0.21, 0.204, 0.008),
          CY('Deckelplatte', MILK_D, 0.215, 0.17, 0.004),
          CY('Deckelmulde', PLASTIC, 0.2175, 0.13, 0.002),
        ]
      : [
          CY('Farbe', 'acc', 0.2055, 0.19, 0.003),
          LOOP('Rand', PLASTIC, 0, 0.204, 0, 0.21, 0.21, 0.016, 0.08, 16),
          tile('Tropfen', 'acc', 0.045, 0.172, 0.013, 0.06, 0.1005),
          tile('Tropfenkopf', 'acc', 0.045, 0.14, 0.018, 0.014, 0.1005),
        ]),
    ...handle
      .slice(1)
      .map((to, i) => SEG(`Bügel ${i + 1}`, 'cyl', METAL, handle[i], to, 0.005, 0.005, { sg: 6 })),
    PT('Öse L', 'cyl', METAL, -0.105, 0.188, 0, 0.018, 0.018, 0.008, 0, 90),
    PT('Öse R', 'cyl', METAL, 0.105, 0.188, 0, 0.018, 0.018, 0.008, 0, 90),
    PT('Bügelgriff', 'cyl', HANDLE, 0, 0.292, 0, 0.018, 0.018, 0.07, 0, 90),
  ];
}

export function markerIconParts(widthCm?: number): SolidPart[] {
  const { mm, d, L } = dripperSpecOf(widthCm);
  const tip = mm / 1000;
  const collar = tip + 0.004;
  return [
    CY(PART_NAMES.body, MILK, L / 2, d, L),
    CY(PART_NAMES.base, MILK_D, 0.003, 1.02 * d, 0.006),
    tile('Fenster', 'acc', 0.16 * d, L * 0.5, 0.2 * d, 0.66 * L, d / 2),
    tile(PART_NAMES.lettering, INK, -0.2 * d, L * 0.5, 0.26 * d, 0.7 * L, d / 2),
    CT(PART_NAMES.shoulder, MILK, L + 0.006, d, 0.012, collar / d),
    CY('Hals', MILK, L + 0.015, collar, 0.006),
    CY('Kragen', VALVE, L + 0.026, collar, 0.016),
    CY('Filz', 'acc', L + 0.027, tip, 0.018),
    P('Filzkuppe', 'sph', 'acc', 0, L + 0.036, 0, tip, 0.3 * tip, tip),
  ];
}

export function inkIconParts(): SolidPart[] {
  return [
    CY('Flasche', 'acc', 0.04, 0.052, 0.08),
    CT('Schulter', 'acc', 0.087, 0.052, 0.014, 0.5),
    CY('Hals', INK, 0.098, 0.024, 0.008),
    CY('Verschluss', INK, 0.111, 0.03, 0.018),
    CT('Tropfspitze', INK, 0.1325, 0.014, 0.025, 0.35),
    tile(PART_NAMES.label, '#f3f1e8', 0, 0.04, 0.038, 0.05, 0.026),
    tile(PART_NAMES.labelTitle, INK, 0, 0.052, 0.027, 0.008, 0.0271),
    tile(PART_NAMES.labelLine, DK2, 0, 0.038, 0.024, 0.003, 0.0271),
  ];
}

export function barParts(): SolidPart[] {
  return [
    CY('Endkappe', DK, 0.006, 0.021, 0.012),
    CY('Rohr 3', STEEL_L, 0.092, 0.016, 0.16),
    CY('Klemme 2', DK2, 0.175, 0.027, 0.02),
    CY('Rohr 2', STEEL_L, 0.255, 0.021, 0.16),
    CY('Klemme 1', DK2, 0.34, 0.033, 0.022),
    CY('Rohr 1', 'acc', 0.42, 0.026, 0.16),
    CY('Griff', HANDLE, 0.57, 0.034, 0.14),
    CY('Griffring 1', DK, 0.54, 0.0355, 0.006),
    CY('Griffring 2', DK, 0.6, 0.0355, 0.006),
    CY('Griffende', DK2, 0.645, 0.03, 0.01),
    CY('Gewinde', STEEL_L, 0.6625, 0.016, 0.025),
  ];
}

/** The bar under an upright roller, from 0 (retracted) to 4. */
export function barAttachParts(n: number): SolidPart[] {
  const step = Math.max(0, Math.min(4, Math.round(Number(n) || 0)));
  const extension = 0.075 * step;
  return [
    CY('Bar Adapter', STEEL_L, -0.188, 0.016, 0.016),
    CY('Bar Rohr 1', 'acc', -0.251, 0.026, 0.11),
    CY('Bar Klemme', DK2, -0.306, 0.032, 0.014),
    ...(step
      ? [
          CY('Bar Rohr 2', STEEL_L, -0.306 - extension / 2 + 0.02, 0.019, extension + 0.04),
          CY('Bar Endkappe', DK, -0.31 - extension, 0.021, 0.012),
        ]
      : [CY('Bar Endkappe', DK, -0.318, 0.028, 0.014)]),
  ];
}

export function rollerBucketPartsOf(
  kind: string,
  code?: string,
  name?: string,
  widthCm?: number,
): SolidPart[] {
  switch (kind) {
    case 'bar':
      return barParts();
    case 'roller':
      return rollerParts(rollerDesignOf(code, name, widthCm));
    case 'marker':
      return markerIconParts(widthCm);
    case 'ink':
      return inkIconParts();
    default:
      return bucketParts(bucketDesignOf(code, name));
  }
}
