import { packStrokes, toB64 } from '../app/game/graffiti/motif';
import { encodeStrokeStandalone, MARKER_CAP, quantize } from '../app/game/paint/StrokeCodec';

/** What an account owns at its first login; a slot means worn, none means in the backpack. */
export interface StartItem {
  code: string;
  qty?: number;
  slot?: string;
  /** ml, or seconds of a cap's life. */
  ml?: number;
  paint?: string;
  /** Name of a design in `START_MOTIFS`. */
  motif?: string;
}

export const START_ITEMS: readonly StartItem[] = [
  { code: 'pack_day', slot: 'backpack' },
  { code: 'phone_1', slot: 'device' },
  { code: 'climb_harness', slot: 'harness' },
  { code: 'roller_18', slot: 'weapon1', ml: 180, paint: 'f58214:1.2' },
  { code: 'marker_15', slot: 'grenade', ml: 14, paint: 'd41c5c:1.4' },
  { code: 'sticker', slot: 'stickers', qty: 12, motif: 'Star' },
  { code: 'sticker', slot: 'stickers', qty: 5, motif: 'Crown' },
  { code: 'can_black', qty: 3 },
  { code: 'can_white' },
  { code: 'can_chrome', ml: 310 },
  { code: 'can_red' },
  { code: 'can_yellow', ml: 64 },
  { code: 'can_lime' },
  { code: 'can_blue', ml: 220 },
  { code: 'gold_pink' },
  { code: 'pack_tour' },
  { code: 'climb_rope', qty: 5 },
  { code: 'gold_cyan', ml: 480 },
  { code: 'can_violet' },
  { code: 'bar_2' },
  { code: 'bucket_white' },
  { code: 'cap_skinny', qty: 2 },
  { code: 'cap_medium', ml: 1260 },
  { code: 'cap_fat', ml: 270 },
  { code: 'cap_fat', ml: 0 },
  { code: 'cap_calligraphy' },
  { code: 'ink_magenta' },
  { code: 'energy_drink', qty: 4 },
  { code: 'sticker', qty: 3, motif: 'Star' },
  { code: 'junk_wire', qty: 6 },
  { code: 'junk_paper', qty: 4 },
];

/** What lies on the shelf of a new account. */
export const START_SHELF: readonly StartItem[] = [
  { code: 'gold_black', ml: 560 },
  { code: 'gold_red' },
  { code: 'can_orange', qty: 3 },
  { code: 'can_green', qty: 3 },
  { code: 'can_teal', ml: 90 },
  { code: 'can_cyan', qty: 2 },
  { code: 'can_pink', ml: 150 },
  { code: 'can_brown' },
  { code: 'roller_30', ml: 300, paint: 'eceae2:1.2' },
  { code: 'nvg_1' },
  { code: 'helmet_cap' },
  { code: 'vest_1' },
  { code: 'bucket_orange', ml: 1400 },
  { code: 'marker_8', ml: 5, paint: '1a1a2e:1.4' },
  { code: 'marker_25' },
  { code: 'cap_fat', qty: 10 },
  { code: 'cap_calligraphy', qty: 4 },
  { code: 'sticker', qty: 24, motif: 'Crown' },
  { code: 'sticker', qty: 2, motif: 'Star' },
  { code: 'sticker_paper', qty: 12 },
  { code: 'repair_kit', qty: 2 },
  { code: 'fuel_can', ml: 3 },
  { code: 'junk_watch', qty: 4 },
  { code: 'junk_wire', qty: 10 },
  { code: 'energy_drink', qty: 6 },
  { code: 'snack' },
];

/** Designs of the first stickers: lines on a square of 1 × 1, up and to the right. */
const MOTIFS: Record<string, readonly { color: number; points: readonly (readonly [number, number])[] }[]> = {
  Star: [{ color: 0xd41c5c, points: ring(5, 0.42, 2) }],
  Crown: [
    {
      color: 0xf5a524,
      points: [
        [0.15, 0.25],
        [0.12, 0.72],
        [0.34, 0.48],
        [0.5, 0.82],
        [0.66, 0.48],
        [0.88, 0.72],
        [0.85, 0.25],
        [0.15, 0.25],
      ],
    },
  ],
};

/** Edge of the designs, m. */
export const START_MOTIF_M = 0.12;

/** Packed strokes in Base64, by the design's name. */
export const START_MOTIFS: ReadonlyMap<string, string> = new Map(
  Object.entries(MOTIFS).map(([name, lines]) => [
    name,
    toB64(packStrokes(lines.map(({ color, points }) => line(color, points)))),
  ]),
);

/** The corners of a star: every `step`th of `count` points on a circle. */
function ring(count: number, radius: number, step: number): [number, number][] {
  return Array.from({ length: count + 1 }, (_, i) => {
    const angle = Math.PI / 2 + (i * step * 2 * Math.PI) / count;
    return [0.5 + radius * Math.cos(angle), 0.5 + radius * Math.sin(angle)];
  });
}

function line(color: number, corners: readonly (readonly [number, number])[]): Uint8Array {
  const pts = corners.flatMap(([u, v]) => [quantize(u), quantize(v), 0]);
  const [r, g, b] = [color >> 16, (color >> 8) & 255, color & 255];
  const n = corners.length;
  return encodeStrokeStandalone({
    cap: MARKER_CAP,
    r,
    g,
    b,
    size: 5,
    flow: 255,
    dense: false,
    n,
    pts,
    tilt: null,
  });
}
