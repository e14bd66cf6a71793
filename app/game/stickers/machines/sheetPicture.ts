import { SHEET_H, SHEET_W, type SheetLayout } from './sheetLayout';

/** Canvas pixels for each pixel of the layout. */
const DENSITY = 2;
const PAPER = '#f4f4ef';

/** A canvas that a sheet is drawn on, in pixels of the layout. */
export function createSheetCanvas(): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  canvas.width = SHEET_W * DENSITY;
  canvas.height = SHEET_H * DENSITY;
  const context = canvas.getContext('2d')!;
  context.scale(DENSITY, DENSITY);
  context.imageSmoothingQuality = 'high';
  return context;
}

export function drawPaper(context: CanvasRenderingContext2D): void {
  context.fillStyle = PAPER;
  context.fillRect(0, 0, SHEET_W, SHEET_H);
}

/** In the middle of the sheet, above what lies there. */
export function writeOnSheet(context: CanvasRenderingContext2D, text: string): void {
  context.font = '600 22px "Barlow Condensed"';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.lineJoin = 'round';
  context.lineWidth = 14;
  context.strokeStyle = PAPER;
  context.strokeText(text, SHEET_W / 2, SHEET_H / 2);
  context.fillStyle = '#59616f';
  context.fillText(text, SHEET_W / 2, SHEET_H / 2);
}

export function drawStickers(
  context: CanvasRenderingContext2D,
  { cell, places }: SheetLayout,
  picture: HTMLCanvasElement,
): void {
  for (const { x, y } of places) context.drawImage(picture, x, y, cell, cell);
}

/** Dashed squares, `inset` px within the places. */
export function drawCutLines(
  context: CanvasRenderingContext2D,
  { cell, places }: SheetLayout,
  inset: number,
  width: number,
): void {
  const edge = cell - 2 * inset;
  context.strokeStyle = '#bdbdb2';
  context.lineWidth = width;
  context.setLineDash([5, 4]);
  for (const { x, y } of places) context.strokeRect(x + inset, y + inset, edge, edge);
  context.setLineDash([]);
}
