import { clamp } from '../../sim/math';

/** Most pictures of a post; equal to the server's limit. */
export const MAX_IMGS = 6;
/** Larger photos are encoded anew before they are sent, bytes. */
const MAX_RAW = 300 * 1024;
/** The longer side of a photo that was encoded anew, px. */
const LONGEST = 900;
const QUALITY = 0.7;
/** Diameter of the round preview of a profile picture, px. */
export const AVD = 132;
const AVATAR = { edge: 256, quality: 0.85 };
export const ZOOM_MAX = 3;

const PREFIX = 'data:image/jpeg;base64,';

/** The Base64 part of a JPEG; empty for anything else. */
export const bytesOf = (data: string): string => (data.startsWith(PREFIX) ? data.slice(PREFIX.length) : '');

export const isTooLarge = (data: string): boolean => !bytesOf(data) || data.length * 0.75 > MAX_RAW;

/** A photo as it is posted: as it was taken, or smaller. Empty: it can't be read. */
export async function prepared(data: string): Promise<string> {
  if (!isTooLarge(data)) return bytesOf(data);
  const image = await decoded(data);
  if (!image) return '';
  const scale = Math.min(1, LONGEST / Math.max(image.naturalWidth, image.naturalHeight));
  const side = (length: number) => Math.max(1, Math.round(length * scale));
  const [width, height] = [side(image.naturalWidth), side(image.naturalHeight)];
  return drawn(width, height, QUALITY, (brush) => brush.drawImage(image, 0, 0, width, height));
}

/** Which square of a photo becomes the profile picture. Positions run from 0 to 1. */
export interface Crop {
  zoom: number;
  cx: number;
  cy: number;
}

export const CENTRED: Crop = { zoom: 1, cx: 0.5, cy: 0.5 };

export interface Size {
  w: number;
  h: number;
}

const sideOf = ({ w, h }: Size, zoom: number) => Math.min(w, h) / zoom;
const placed = (corner: number, room: number) => (room > 0 ? clamp(corner / room, 0, 1) : 0.5);

/** Zooms about the middle of what is seen. */
export function zoomedCrop(crop: Crop, size: Size | null, wanted: number): Crop {
  const zoom = clamp(wanted, 1, ZOOM_MAX);
  if (!size) return { ...crop, zoom };
  const [before, after] = [sideOf(size, crop.zoom), sideOf(size, zoom)];
  const move = (length: number, at: number) =>
    placed((length - before) * at + before / 2 - after / 2, length - after);
  return { zoom, cx: move(size.w, crop.cx), cy: move(size.h, crop.cy) };
}

/** The photo follows the pointer; distances in px of the preview. */
export function movedCrop(crop: Crop, size: Size, dx: number, dy: number): Crop {
  const side = sideOf(size, crop.zoom);
  const move = (length: number, at: number, by: number) =>
    placed((length - side) * at - (by * side) / AVD, length - side);
  return { ...crop, cx: move(size.w, crop.cx, dx), cy: move(size.h, crop.cy, dy) };
}

/** Where the photo lies in the preview, px. */
export function previewPlace({ zoom, cx, cy }: Crop, { w, h }: Size) {
  const side = sideOf({ w, h }, zoom);
  const scale = AVD / side;
  const px = (value: number) => `${value.toFixed(1)}px`;
  return {
    width: px(w * scale),
    height: px(h * scale),
    left: px(-(w - side) * cx * scale),
    top: px(-(h - side) * cy * scale),
  };
}

/** The profile picture as Base64; empty: the photo can't be read. */
export async function cropped(data: string, { zoom, cx, cy }: Crop): Promise<string> {
  const image = await decoded(data);
  if (!image) return '';
  const { naturalWidth: w, naturalHeight: h } = image;
  const side = sideOf({ w, h }, zoom);
  const { edge, quality } = AVATAR;
  return drawn(edge, edge, quality, (brush) =>
    brush.drawImage(image, (w - side) * cx, (h - side) * cy, side, side, 0, 0, edge, edge),
  );
}

export async function sizeOf(data: string): Promise<Size | null> {
  const image = await decoded(data);
  return image && { w: image.naturalWidth, h: image.naturalHeight };
}

async function decoded(data: string): Promise<HTMLImageElement | null> {
  const image = new Image();
  image.src = data;
  return image.decode().then(
    () => image,
    () => null,
  );
}

function drawn(
  width: number,
  height: number,
  quality: number,
  draw: (brush: CanvasRenderingContext2D) => void,
): string {
  const surface = document.createElement('canvas');
  surface.width = width;
  surface.height = height;
  draw(surface.getContext('2d')!);
  return bytesOf(surface.toDataURL('image/jpeg', quality));
}
