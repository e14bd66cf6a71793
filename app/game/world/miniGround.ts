import { type MapEntry, type MapIndex, REACH } from './mapIndex';
import type { PaintObjs, Surface2D } from './mapPaint';
import type { Relief } from './relief';

export interface MiniGroundEnv {
  index: Pick<MapIndex, 'eachIn' | 'revision'>;
  paintObjs: PaintObjs;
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

/** Painted around what is shown, px: so far the player goes before it has to be painted again. */
const MARGIN = 30;
const MINI_HIDE = new Set(['grass_tall']);

/**
 * The map never turns, so the ground is painted once onto a larger picture and then only shifted. World and
 * picture meet on whole pixels: nothing shimmers while one walks.
 */
export function createMiniGround(env: MiniGroundEnv): MiniGround {
  const { index, paintObjs, relief, isTerrain } = env;
  const picture = new OffscreenCanvas(1, 1);
  // Thousands of small shapes: the processor paints them many times faster than the graphics card.
  const layer = picture.getContext('2d', { alpha: false, willReadFrequently: true })!;
  /** World position of the picture's corner, in real pixels. */
  let left = 0;
  let top = 0;
  let painted = '';
  const list: MapEntry[] = [];
  const collect = (entry: MapEntry) => {
    if (!isTerrain(entry.k) && !MINI_HIDE.has(entry.k)) list.push(entry);
  };

  function paint(x: number, z: number, half: number, k: number, density: number) {
    const width = picture.width / density;
    const height = picture.height / density;
    const X0 = -left / density;
    const Z0 = -top / density;
    const world = env.worldHalf();
    layer.setTransform(density, 0, 0, density, 0, 0);
    layer.fillStyle = '#0b0d11';
    layer.fillRect(0, 0, width, height);
    layer.save();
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
    const reach = half + MARGIN / k;
    paintObjs(layer, list, X0, Z0, k, () => relief.drawRelief(layer, x, z, reach, X0 + x * k, Z0 + z * k, k));
    layer.restore();
  }

  return {
    draw(g, x, z, half, width, height, density) {
      const k = width / 2 / half;
      const wide = Math.round(width * density);
      const high = Math.round(height * density);
      const margin = Math.round(MARGIN * density);
      const cornerX = Math.round((x * k - width / 2) * density);
      const cornerZ = Math.round((z * k - height / 2) * density);
      const state = `${index.revision} ${half} ${wide} ${high} ${density} ${env.worldHalf()}`;
      const isFar = Math.abs(cornerX - left - margin) > margin || Math.abs(cornerZ - top - margin) > margin;
      if (isFar || state !== painted) {
        painted = state;
        if (picture.width !== wide + 2 * margin) picture.width = wide + 2 * margin;
        if (picture.height !== high + 2 * margin) picture.height = high + 2 * margin;
        left = cornerX - margin;
        top = cornerZ - margin;
        paint(x, z, half, k, density);
      }
      g.drawImage(picture, cornerX - left, cornerZ - top, wide, high, 0, 0, wide / density, high / density);
    },
    outdate() {
      painted = '';
    },
  };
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
