/** A printed sheet as the windows show it, px; A-series paper. */
export const SHEET_W = 420;
export const SHEET_H = 594;
const MARGIN = 30;
const GAP = 18;
/** With more of them there is nothing but gaps. */
const MOST_COLS = 20;
const MOST_ROWS = 30;

export interface Grid {
  cols: number;
  rows: number;
}

export interface SheetLayout {
  /** Edge of a sticker. */
  cell: number;
  /** Upper left corners, row by row. */
  places: readonly { x: number; y: number }[];
}

/** Square cells as large as the sheet allows, in its middle. */
export function layOutSheet(grid: Grid): SheetLayout {
  const cols = Math.min(grid.cols, MOST_COLS);
  const rows = Math.min(grid.rows, MOST_ROWS);
  const room = (length: number, count: number) => (length - 2 * MARGIN - (count - 1) * GAP) / count;
  const cell = Math.min(room(SHEET_W, cols), room(SHEET_H, rows));
  const start = (length: number, count: number) => (length - count * cell - (count - 1) * GAP) / 2;
  const [left, top] = [start(SHEET_W, cols), start(SHEET_H, rows)];
  const places = Array.from({ length: cols * rows }, (_, i) => ({
    x: left + (i % cols) * (cell + GAP),
    y: top + Math.floor(i / cols) * (cell + GAP),
  }));
  return { cell, places };
}

/** A grid for stickers whose sheet does not name its own. */
export function gridOf(count: number): Grid {
  const cols = count <= 4 ? 2 : Math.ceil(Math.sqrt((count * SHEET_H) / SHEET_W / 1.4));
  return { cols, rows: Math.ceil(count / cols) };
}
