import { type MapEntry, type MapIndex, REACH } from './mapIndex';
import type { PaintInPieces, Surface2D } from './mapPaint';
import type { Relief } from './relief';

export interface MiniGroundEnv {
  index: Pick<MapIndex, 'eachIn' | 'revision'>;
  paintInPieces: PaintInPieces;
  relief: Pick<Relief, 'drawRelief'>;
  isTerrain(kind: string): boolean;
  /** Half size of the square world, m. */
  worldHalf(): number;
}

/** Everything on the minimap that stands still. */
export interface MiniGround {
  /**
   * Draws the surroundings of (x, z) into the rectangle from the surface's corner on, `width` × `height`
   * display pixels with `density` real ones each; `half` metres fit from its middle to the side.
   */
  draw(
    g: Surface2D,
    x: number,
    z: number,
    half: number,
    width: number,
    height: number,
    density: number,
  ): void;
  /** Painted anew at the next drawing. */
  outdate(): void;
}

/** Painted around what is shown, px: so far the player goes before the next picture has to be there. */
const MARGIN = 30;
/** It is begun after this share of that way, and gets at least so much of each drawing, ms. */
const BEGIN = 2 / 3;
const PIECE_MS = 1;
/** Pieces between two looks at the clock, which is dearer than most of them. */
const PIECES = 32;
const MINI_HIDE = new Set(['grass_tall']);

/** The ground around a place. World and picture meet on whole pixels: nothing shimmers while one walks. */
interface Picture {
  canvas: OffscreenCanvas;
  layer: OffscreenCanvasRenderingContext2D;
  /** World position of its corner, in real pixels. */
  left: number;
  top: number;
  /** Zoom and size. */
  format: string;
  /** What the world looked like. */
  version: number;
}

/**
 * The map never turns, so the ground is painted once onto a larger picture and then only shifted. Before the player
 * comes to its edge the next one is painted in pieces, as it is when something has changed.
 */
export function createMiniGround(env: MiniGroundEnv): MiniGround {
  const { index, paintInPieces, relief, isTerrain } = env;
  let shown = createPicture();
  let next = createPicture();
  /** What is left to paint of the next picture. */
  let pieces: ReturnType<typeof paint> | null = null;
  /** How many of them are done, and of how many. */
  let done = 0;
  let count = 0;
  let outdated = 0;
  /** What is to be seen, with the player in the middle. */
  const wanted = { left: 0, top: 0, format: '', version: -1 };
  let margin = 0;
  const list: MapEntry[] = [];
  const collect = (entry: MapEntry) => {
    if (!isTerrain(entry.k) && !MINI_HIDE.has(entry.k)) list.push(entry);
  };

  function* paint({ canvas, layer, left, top }: Picture, half: number, k: number, density: number) {
    const width = canvas.width / density;
    const height = canvas.height / density;
    const X0 = -left / density;
    const Z0 = -top / density;
    const world = env.worldHalf();
    layer.setTransform(density, 0, 0, density, 0, 0);
    layer.fillStyle = '#0b0d11';
    layer.fillRect(0, 0, width, height);
    layer.beginPath();
    layer.rect(X0 - world * k, Z0 - world * k, 2 * world * k, 2 * world * k);
    layer.clip();
    layer.fillStyle = '#2b3a2a';
    layer.fillRect(0, 0, width, height);
    paintGrid(layer, X0, Z0, k, width, height, half <= 40 ? 10 : 50);
    list.length = 0;
    const x0 = -X0 / k;
    const z0 = -Z0 / k;
    index.eachIn(x0 - REACH, z0 - REACH, x0 + width / k + REACH, z0 + height / k + REACH, collect);
    count = list.length;
    const [x, z] = [x0 + width / k / 2, z0 + height / k / 2];
    const reach = half + MARGIN / k;
    const drawRelief = () => relief.drawRelief(layer, x, z, reach, width / 2, height / 2, k);
    yield* paintInPieces(layer, list, X0, Z0, k, drawRelief);
  }

  /** How far the player is from the middle of a picture, px. */
  const far = ({ left, top }: Picture) => Math.max(Math.abs(wanted.left - left), Math.abs(wanted.top - top));
  const fits = (picture: Picture) => picture.format === wanted.format && far(picture) <= margin;

  /** Goes on with the next picture, at least until a share of it is done, and shows it when all is. */
  function goOn(share: number): void {
    const end = performance.now() + PIECE_MS;
    const isDue = () => share >= 1 || done < share * count || done % PIECES > 0 || performance.now() < end;
    for (; pieces && isDue(); done++) {
      if (!pieces.next().done) continue;
      pieces = null;
      [shown, next] = [next, shown];
    }
    // Asks for a pixel: otherwise the browser puts all painting off until the picture is shown.
    if (pieces) next.layer.getImageData(0, 0, 1, 1);
  }

  return {
    draw(g, x, z, half, width, height, density) {
      const k = width / 2 / half;
      const wide = Math.round(width * density);
      const high = Math.round(height * density);
      margin = Math.round(MARGIN * density);
      const cornerX = Math.round((x * k - width / 2) * density);
      const cornerZ = Math.round((z * k - height / 2) * density);
      // While the list of all objects is arriving, the map keeps what it has.
      const isSettled = wanted.version === index.revision + outdated;
      wanted.version = index.revision + outdated;
      wanted.format = `${half} ${wide} ${high} ${density} ${env.worldHalf()}`;
      wanted.left = cornerX - margin;
      wanted.top = cornerZ - margin;

      if (!fits(next)) pieces = null;
      const isWhole = fits(shown);
      const isOld = isSettled && shown.version !== wanted.version;
      if (!pieces && (!isWhole || isOld || far(shown) > BEGIN * margin)) {
        // Also takes away the last clip.
        next.canvas.width = wide + 2 * margin;
        next.canvas.height = high + 2 * margin;
        // Whoever is on his way goes on.
        const ahead = isWhole ? 0.5 : 0;
        next.left = wanted.left + Math.round((wanted.left - shown.left) * ahead);
        next.top = wanted.top + Math.round((wanted.top - shown.top) * ahead);
        next.format = wanted.format;
        next.version = wanted.version;
        pieces = paint(next, half, k, density);
        done = 0;
      }
      // On a fast ride or a slow machine few drawings are left until the edge: each does its part.
      goOn(isWhole ? (far(shown) / margin - BEGIN) / (1 - BEGIN) : 1);
      const { canvas, left, top } = shown;
      g.drawImage(canvas, cornerX - left, cornerZ - top, wide, high, 0, 0, wide / density, high / density);
    },
    outdate() {
      outdated++;
    },
  };
}

function createPicture(): Picture {
  const canvas = new OffscreenCanvas(1, 1);
  // Thousands of small shapes: the processor paints them many times faster than the graphics card.
  const layer = canvas.getContext('2d', { alpha: false, willReadFrequently: true })!;
  return { canvas, layer, left: 0, top: 0, format: '', version: -1 };
}

function paintGrid(
  g: Surface2D,
  X0: number,
  Z0: number,
  k: number,
  width: number,
  height: number,
  step: number,
) {
  g.strokeStyle = 'rgba(255,255,255,.06)';
  g.lineWidth = 1;
  g.beginPath();
  const gap = step * k;
  for (let X = X0 - Math.floor(X0 / gap) * gap; X <= width; X += gap) {
    g.moveTo(X, 0);
    g.lineTo(X, height);
  }
  for (let Z = Z0 - Math.floor(Z0 / gap) * gap; Z <= height; Z += gap) {
    g.moveTo(0, Z);
    g.lineTo(width, Z);
  }
  g.stroke();
}
