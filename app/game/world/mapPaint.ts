import type { MapEntry } from './mapIndex';
import { type MapShape, type MapStyle, type MapStyles, TREE_GREEN } from './mapStyle';

/** A 2D surface of the page. */
export type Surface2D = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/**
 * Paints entries as symbols seen from above; the world point (x, z) lands at (X0 + x·k, Z0 + z·k).
 * `mid` runs once, over the ground and under the objects. `big` is the plain rendition of the whole world.
 */
export type PaintObjs = (
  g: Surface2D,
  list: Iterable<MapEntry>,
  X0: number,
  Z0: number,
  k: number,
  mid?: (() => void) | null,
  big?: boolean,
) => void;

/** The same in pieces, for a surface that is seen only when the last one is done. */
export type PaintInPieces = (...of: Parameters<PaintObjs>) => Generator<undefined, void>;

/** Small nature, left out where the whole world is shown. */
const BIG_MAP_HIDE = new Set([
  ...['grass_tall', 'bush', 'bush_dead', 'pebbles', 'rock', 'flowers', 'fern', 'stump', 'log', 'snow_pile'],
  'cactus',
]);
/** Trees keep bigger dots there, so that a forest reads as one. */
const BIG_MAP_TREE = new Set(['tree', 'pine', 'birch', 'oak', 'palm', 'snow_pine', 'tree_dead']);

const CENTRE_LINE = 'rgba(255,205,70,.7)';
const DASHES = [-3.6, -1.6, 0.4, 2.4].map((start): MapShape => ({ b: [0, start + 0.55, 0.12, 0.55] }));
/** Of a building's shadow, to the right and down, px. */
const SHADOW = 2;

/** An object's own axes on the surface. */
interface Frame {
  x: number;
  y: number;
  /** Pixels for one metre along local x and along local z. */
  sx: number;
  sz: number;
  cos: number;
  sin: number;
  r: number;
  /** Radius of the whole symbol, px. */
  size: number;
  /** Added to boxes on each side, px. */
  grow: number;
}

export function createMapPainter({ mapStyle }: Pick<MapStyles, 'mapStyle'>) {
  const frame: Frame = { x: 0, y: 0, sx: 0, sz: 0, cos: 1, sin: 0, r: 0, size: 0, grow: 0 };

  const paintInPieces: PaintInPieces = function* (g, list, X0, Z0, k, mid, big = false) {
    const layers: MapEntry[][] = [[], [], [], [], [], []];
    for (const entry of list) {
      if (!big || !BIG_MAP_HIDE.has(entry.k)) layers[mapStyle(entry.k).layer].push(entry);
    }

    function place({ x, z, r, s, ln }: MapEntry, { ext }: MapStyle): Frame {
      frame.x = X0 + x * k;
      frame.y = Z0 + z * k;
      frame.sz = s * k;
      frame.sx = s * k * ln;
      frame.r = r;
      frame.cos = Math.cos(r);
      frame.sin = Math.sin(r);
      frame.size = ext * s * k * Math.max(1, ln);
      return frame;
    }

    for (const [layer, entries] of layers.entries()) {
      if (layer === 4) mid?.();
      yield;
      // A house put together from pieces is one body: what is beneath them comes before all of them.
      for (const entry of big ? [] : entries) {
        const style = mapStyle(entry.k);
        if (!style.piece) continue;
        paintBase(g, style, place(entry, style));
        yield;
      }
      for (const entry of entries) {
        yield;
        const style = mapStyle(entry.k);
        place(entry, style);
        if (frame.size < 0.8) {
          const side = big && BIG_MAP_TREE.has(entry.k) ? 3 : 1.6;
          g.fillStyle = style.col;
          g.fillRect(frame.x - side / 2, frame.y - side / 2, side, side);
          continue;
        }
        if (style.bld && !style.piece && !big) paintBase(g, style, frame);
        // Half a pixel more closes the seams between tiles.
        frame.grow = layer < 4 ? 0.5 : 0;
        fillShapes(g, style.sh, frame, style.col);
        frame.grow = 0;
        if (!big) paintDetails(g, style, frame);
        if (style.dash && frame.size > 6) fillShapes(g, DASHES, frame, CENTRE_LINE);
      }
    }
  };

  const paintObjs: PaintObjs = (...of) => {
    for (const _ of paintInPieces(...of));
  };
  return { paintObjs, paintInPieces };
}

/** A building's shadow and edge, to be covered by its fill. */
function paintBase(g: Surface2D, { sh }: MapStyle, frame: Frame) {
  if (frame.size <= 3) return;
  const firstBox = sh.findIndex(({ b }) => b);
  frame.x += SHADOW;
  frame.y += SHADOW;
  fillShapes(g, sh.slice(0, firstBox + 1), frame, 'rgba(0,0,0,.5)');
  frame.x -= SHADOW;
  frame.y -= SHADOW;
  // The inner half of the line disappears.
  strokeShapes(
    g,
    sh.filter(({ b }) => b),
    frame,
    'rgba(12,14,20,.65)',
    2,
  );
}

function paintDetails(g: Surface2D, { sh, bld, roof, layer, col }: MapStyle, frame: Frame) {
  // Keeps small props visible on light pavement.
  if (layer === 4 && !bld && frame.size > 2 && col !== TREE_GREEN)
    strokeShapes(g, sh, frame, 'rgba(10,12,18,.6)', 1);
  if (!roof || frame.size <= 3) return;
  for (const { b } of sh) {
    if (!b) continue;
    const [x, z, halfWidth, halfDepth] = b;
    fillShapes(g, [{ b: [x, z + halfDepth / 2, halfWidth, halfDepth / 2] }], frame, 'rgba(0,0,0,.2)');
    strokeShapes(g, [{ b: [x, z, halfWidth, 0] }], frame, 'rgba(255,255,255,.35)', 1);
  }
}

function fillShapes(g: Surface2D, shapes: readonly MapShape[], frame: Frame, colour: string) {
  g.fillStyle = colour;
  paintShapes(g, shapes, frame, 'fill');
}

function strokeShapes(
  g: Surface2D,
  shapes: readonly MapShape[],
  frame: Frame,
  colour: string,
  width: number,
) {
  g.strokeStyle = colour;
  g.lineWidth = width;
  paintShapes(g, shapes, frame, 'stroke');
}

function paintShapes(g: Surface2D, shapes: readonly MapShape[], frame: Frame, way: 'fill' | 'stroke') {
  for (const shape of shapes) {
    if (isUpright(shape, frame)) {
      g[`${way}Rect`](...uprightBox(shape.b!, frame));
      continue;
    }
    g.beginPath();
    trace(g, shape, frame);
    g[way]();
  }
}

/** Most boxes stand in line with the map; as rectangles they are painted many times faster than as paths. */
function isUpright({ b }: MapShape, { cos, sin }: Frame): boolean {
  return b !== undefined && Math.abs(cos * sin) < 1e-3;
}

function uprightBox(
  [u, v, halfWidth, halfDepth]: NonNullable<MapShape['b']>,
  { x, y, sx, sz, cos, sin, grow }: Frame,
): [x: number, y: number, width: number, height: number] {
  const along = Math.abs(halfWidth * sx) + grow;
  const across = Math.abs(halfDepth * sz) + grow;
  const isTurned = Math.abs(sin) > 0.5;
  const halfX = isTurned ? across : along;
  const halfY = isTurned ? along : across;
  const cx = x + u * sx * cos + v * sz * sin;
  const cy = y - u * sx * sin + v * sz * cos;
  return [cx - halfX, cy - halfY, 2 * halfX, 2 * halfY];
}

/** Adds a shape to the path. Its corners are worked out here: lines keep their width, nothing is to restore. */
function trace(g: Surface2D, { b, c }: MapShape, { x, y, sx, sz, cos, sin, r, grow }: Frame) {
  const [u, v] = b ?? c;
  const cx = x + u * sx * cos + v * sz * sin;
  const cy = y - u * sx * sin + v * sz * cos;
  if (c) {
    const radius = c[2];
    g.moveTo(cx + radius * sx * cos, cy - radius * sx * sin);
    g.ellipse(cx, cy, radius * sx, radius * sz, -r, 0, 2 * Math.PI);
    return;
  }
  const halfWidth = b[2] * sx + grow;
  const halfDepth = b[3] * sz + grow;
  const ax = halfWidth * cos;
  const ay = -halfWidth * sin;
  const bx = halfDepth * sin;
  const by = halfDepth * cos;
  g.moveTo(cx + ax + bx, cy + ay + by);
  g.lineTo(cx - ax + bx, cy - ay + by);
  g.lineTo(cx - ax - bx, cy - ay - by);
  g.lineTo(cx + ax - bx, cy + ay - by);
  g.closePath();
}
