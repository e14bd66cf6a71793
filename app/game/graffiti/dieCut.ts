import { drawingSurface } from '../models/surface';
import { clamp } from '../sim/math';

/** Copies of the silhouette, all round, that make up the white border. */
const COPIES = 24;
/** One soft shadow alone would hardly show. */
const SHADOWS = 3;

/** Width of the white border, as a share of the motif's edge. */
const BORDER = 0.022;

/** A motif with the white border that is left when it is cut out along its shape, and `room` px round that. */
export function dieCut(picture: HTMLCanvasElement, room: number): HTMLCanvasElement {
  const size = picture.width;
  const border = Math.max(2, Math.round(BORDER * size));
  const pad = border + room;
  const { canvas: silhouette, context: white } = drawingSurface(size, size)!;
  white.drawImage(picture, 0, 0);
  white.globalCompositeOperation = 'source-in';
  white.fillStyle = '#fff';
  white.fillRect(0, 0, size, size);

  const { canvas: sticker, context } = drawingSurface(size + 2 * pad, size + 2 * pad)!;
  for (let i = 0; i < COPIES; i++) {
    const angle = (2 * Math.PI * i) / COPIES;
    context.drawImage(silhouette, pad + border * Math.cos(angle), pad + border * Math.sin(angle));
  }
  context.drawImage(picture, pad, pad);
  return sticker;
}

/** A finished sticker with a soft shadow, `edge` px large, as a data URL. */
export function makeStickerIcon(picture: HTMLCanvasElement, edge: number): string {
  const cut = dieCut(picture, 10);
  const { canvas: sticker, context } = drawingSurface(cut.width, cut.width)!;
  context.shadowColor = '#0006';
  context.shadowBlur = 7;
  context.shadowOffsetY = 2;
  for (let i = 0; i < SHADOWS; i++) context.drawImage(cut, 0, 0);
  return shrink(sticker, edge).toDataURL('image/png');
}

/** Pixel edge of a sticker's picture at the inventory's icon scale. */
export function iconSize(iconScale: number | undefined): number {
  const scale = iconScale === undefined ? Math.max(2.5, 2 * devicePixelRatio) : Math.max(1, iconScale);
  return clamp(Math.round(74 * scale), 96, 256);
}

/** Halving keeps a small picture sharp. */
function shrink(picture: HTMLCanvasElement, target: number): HTMLCanvasElement {
  let result = picture;
  while (result.width / 2 >= target) result = scaled(result, Math.round(result.width / 2));
  return result.width > target ? scaled(result, target) : result;
}

function scaled(picture: HTMLCanvasElement, edge: number): HTMLCanvasElement {
  const { canvas, context } = drawingSurface(edge, edge)!;
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, 0, 0, edge, edge);
  return canvas;
}
