/*
 * Builds the flat part lists for a pile of sticker paper, a printed sheet and a single sticker, as
 * thin layers stacked upward from about y = 0. stickerPartsOf picks the builder from a kind
 * string, and each call makes a new list. Parts coloured 'acc' take the item's accent colour,
 * while the rest keep their own.
 */
import { BX, INK, PT, type SolidPart } from './shorthand';

/** Sticker paper, printed sheets and single stickers, lying flat. */

export const STICKER_TEMPLATES = {
  stk_paper: 'Sticker Paper',
  stk_sheet: 'Sticker Sheet',
  stk_sticker: 'Sticker (Platzhalter)',
} as const;

const A4 = [0.21, 0.297] as const;
const VIOLET = '#b06bff';

export function stickerPaperParts(): SolidPart[] {
  const turns = [2.2, -1.6, 1.2, -2.4, 1.8, -0.8];
  const sheet = 0.003;
  // Upper face of the pile: 0.004 of backing plus six sheets of 0.003 gives 0.022. Band and labels
  // are placed from it, so they rise when a turn is added.
  const top = 0.004 + turns.length * sheet;
  return [
    BX('Rückseite', '#b39a72', 0, 0.002, 0, A4[0] + 0.004, 0.004, A4[1] + 0.004),
    ...turns.map((ry, i) => {
      const color = i % 2 ? '#d5d8dc' : '#f2f3f5';
      return PT(`Bogen ${i + 1}`, 'box', color, 0, 0.004 + (i + 0.5) * sheet, 0, A4[0], sheet, A4[1], 0, ry);
    }),
    BX('Banderole', 'acc', 0, top / 2 + 0.0005, 0, A4[0] + 0.016, top + 0.002, 0.085),
    BX('Etikett', '#f3f1e8', 0, top + 0.002, 0, 0.11, 0.0012, 0.06),
    BX('Etikett Titel', INK, 0, top + 0.003, -0.01, 0.085, 0.0012, 0.016),
    BX('Etikett Zeile', '#6a6a64', 0, top + 0.003, 0.014, 0.07, 0.0012, 0.007),
  ];
}

export function stickerSheetParts(): SolidPart[] {
  const diamonds = new Set([2, 3, 6]);
  return [
    BX('Trägerrand', '#b8bcc4', 0, 0.001, 0, A4[0] + 0.008, 0.002, A4[1] + 0.008),
    BX('Bogen', '#eef0f3', 0, 0.0027, 0, ...([A4[0], 0.0014, A4[1]] as const)),
    ...[0, 1, 2].flatMap((row) =>
      [0, 1].flatMap((column) => {
        // Counts from 1 along the rows: row 1, column 0 gives 3, which is a diamond.
        const number = 2 * row + column + 1;
        const [x, z] = [column ? 0.051 : -0.051, (row - 1) * 0.094];
        const motif = diamonds.has(number)
          ? PT(`Motiv ${number}`, 'box', VIOLET, x, 0.0062, z, 0.042, 0.0012, 0.042, 0, 45)
          : PT(`Motiv ${number}`, 'cyl', 'acc', x, 0.0062, z, 0.058, 0.058, 0.0012, 90, 0, 0, { sg: 16 });
        // Each layer starts at or just inside the one below: the cut ends at 0.0044, the sticker
        // at 0.0056, the motif at 0.0068.
        return [
          BX(`Schnitt ${number}`, '#8b93a0', x, 0.0038, z, 0.09, 0.0012, 0.084),
          BX(`Sticker ${number}`, '#ffffff', x, 0.005, z, 0.085, 0.0012, 0.079),
          motif,
        ];
      }),
    ),
  ];
}

/** Shown while a sticker's own motif loads. */
export function stickerParts(): SolidPart[] {
  return [
    BX('Rand', '#f4f6f8', 0, 0.001, 0, 0.12, 0.002, 0.12),
    PT('Motiv', 'cyl', 'acc', 0, 0.0028, 0, 0.08, 0.08, 0.0016, 90, 0, 0, { sg: 16 }),
    PT('Akzent', 'box', VIOLET, 0, 0.0044, 0, 0.036, 0.0016, 0.036, 0, 45),
  ];
}

/** Serves icon kinds and template keys alike. */
export function stickerPartsOf(kind: string): SolidPart[] {
  // Paper is tested first, so a kind with both words gives paper; one with neither ends at the
  // single sticker.
  if (kind.includes('paper')) return stickerPaperParts();
  return kind.includes('sheet') ? stickerSheetParts() : stickerParts();
}
