import { createCanvas } from '@napi-rs/canvas';
import { decodeStrokeStandalone, dequantize } from '../app/game/paint/StrokeCodec';
import { surfaceLayout } from '../app/game/paint/strokeShape';
import { drawWall } from './wallPictures';
import type { Wall, WallStroke } from './walls';

/** Whoever has painted this near to a spot is marked, m. */
const NEAR = 1;
/** Longer edge of a picture that is kept or shown, pixels. */
const PICTURE = 1280;

export interface Spot {
  u: number;
  v: number;
}

/** What one account has painted on a wall. */
export interface Painter {
  uid: number;
  strokes: number;
  /** s since the epoch */
  first: number;
  last: number;
  color: [number, number, number];
  /** From the spot asked about, m. */
  dist: number | undefined;
  near: boolean;
}

/** Who has painted on a wall, the busiest first. */
export function paintersOf(strokes: readonly WallStroke[], { size }: Wall, spot?: Spot): Painter[] {
  const painters = new Map<number, Painter>();
  for (const { bytes, uid, at } of strokes) {
    if (uid === 0) continue;
    const { r, g, b, n, pts } = decodeStrokeStandalone(bytes);
    const painter = painters.get(uid) ?? {
      ...{ uid, strokes: 0, first: at, last: at, dist: undefined, near: false },
      color: [r, g, b],
    };
    painters.set(uid, painter);
    painter.strokes++;
    painter.last = at;
    painter.color = [r, g, b];
    if (!spot || !size) continue;
    for (let i = 0; i < n; i++) {
      const across = (dequantize(pts[i * 3]) - spot.u) * size.widthM;
      const up = (dequantize(pts[i * 3 + 1]) - spot.v) * size.heightM;
      painter.dist = Math.min(painter.dist ?? Number.POSITIVE_INFINITY, Math.hypot(across, up));
    }
    painter.near = painter.dist !== undefined && painter.dist <= NEAR;
  }
  return [...painters.values()].sort((a, b) => b.strokes - a.strokes);
}

/** A wall's strokes as a picture in Base64, over its stickers; nothing while its size is not known. */
export async function pictureOf(
  { sid, size }: Wall,
  strokes: readonly WallStroke[],
  stickers: readonly Uint8Array[] = [],
): Promise<{ image: string; mime: string } | undefined> {
  if (!size) return undefined;
  const { W, H } = surfaceLayout(size.widthM, size.heightM);
  const scale = Math.min(1, PICTURE / Math.max(W, H));
  const canvas = createCanvas(Math.ceil(W * scale), Math.ceil(H * scale));
  const context = canvas.getContext('2d');
  context.fillStyle = '#6c6f75';
  context.fillRect(0, 0, canvas.width, canvas.height);
  for (const layer of [stickers, strokes.map(({ bytes }) => bytes)]) {
    const drawn = await drawWall({ id: sid, ...size }, layer);
    context.drawImage(drawn, 0, 0, canvas.width, canvas.height);
  }
  return { image: (await canvas.encode('webp', 80)).toString('base64'), mime: 'image/webp' };
}
