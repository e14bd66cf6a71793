import { STICKER_SID } from '../../graffiti/motif';
import {
  encodeStrokeStandalone,
  MARKER_CAP,
  quantize,
  type Stroke,
  strokeSeed,
} from '../../paint/StrokeCodec';
import { createRng } from '../../paint/strokeShape';
import type { Random } from '../../sim/random';
import { CANVAS_PX, type Paper } from './paper';
import type { Tool } from './tools';

/** A longer line goes on as another stroke. */
const STROKE_POINTS = 48;
/** Positions nearer to the last point add nothing, px. */
const STEP_PX = 1.4;
const MARKER_STEP_PX = 2.5;
/** Room that a press needs, bytes. */
const RESERVE = 400;

/** Canvas pixels, y down. */
export interface Point {
  x: number;
  y: number;
}

export interface Brush {
  tool: Tool;
  /** mm */
  size: number;
  rgb: readonly [r: number, g: number, b: number];
}

export interface DrawingEnv {
  paper: Paper;
  brush(): Brush;
  limits(): { maxStrokes: number; maxBytes: number };
  /** No stroke fits any more. */
  full(): void;
  /** Strokes have come or gone. */
  changed(): void;
}

/** The strokes of the design in progress, and the one under the pen. */
export function createDrawing(env: DrawingEnv) {
  const { paper } = env;
  const strokes: Uint8Array[] = [];
  /** Taken back, the last one last. */
  const redo: Uint8Array[] = [];
  let edge = 1;
  let live: { stroke: Stroke; pts: Uint16Array; random?: Random; last: Point } | null = null;

  function begin(at: Point) {
    const { tool, size, rgb } = env.brush();
    const [r, g, b] = rgb;
    const pts = new Uint16Array(STROKE_POINTS * 3);
    const look = { cap: tool.cap, flow: tool.flow, dense: true, tilt: null };
    live = { stroke: { ...look, r, g, b, size, n: 0, pts }, pts, last: at };
    paper.begin();
    addPoint(at, tool.distance);
  }

  /** Draws with the seed and the quantized places that every later drawing has: the pixels are the same. */
  function addPoint(at: Point, distance: number) {
    if (!live) return;
    const { stroke, pts } = live;
    const i = stroke.n++;
    pts.set([quantize(at.x / CANVAS_PX), quantize(1 - at.y / CANVAS_PX), distance], i * 3);
    live.random ??= createRng(strokeSeed(stroke), STICKER_SID);
    live.last = at;
    paper.drawPoint(stroke, i, live.random);
  }

  const isFull = () => strokes.length >= env.limits().maxStrokes;
  /** Packed size of the design. */
  const bytes = () => strokes.reduce((sum, { length }) => sum + 2 + length, 0);

  function finish() {
    if (!live) return;
    strokes.push(encodeStrokeStandalone(live.stroke));
    live = null;
    redo.length = 0;
    paper.end();
    env.changed();
  }

  function replace(list: readonly Uint8Array[], newEdge: number) {
    live = null;
    strokes.splice(0, strokes.length, ...list);
    redo.length = 0;
    edge = newEdge;
    paper.load(strokes, edge);
    env.changed();
  }

  function shift(from: Uint8Array[], to: Uint8Array[]) {
    finish();
    const stroke = from.pop();
    if (!stroke) return;
    to.push(stroke);
    paper.refresh();
    env.changed();
  }

  return {
    strokes: strokes as readonly Uint8Array[],
    get edge() {
      return edge;
    },
    get canRedo() {
      return redo.length > 0;
    },
    bytes,
    /** False: the design is full. */
    startDraw(at: Point): boolean {
      finish();
      if (isFull() || bytes() > env.limits().maxBytes - RESERVE) {
        env.full();
        return false;
      }
      begin(at);
      return true;
    },
    drawMove(positions: Iterable<Point>) {
      for (const at of positions) {
        if (!live) return;
        const { stroke, pts, last } = live;
        const step = stroke.cap === MARKER_CAP ? MARKER_STEP_PX : STEP_PX;
        if (Math.hypot(at.x - last.x, at.y - last.y) < step) continue;
        if (stroke.n === STROKE_POINTS) {
          finish();
          if (isFull()) return;
          begin(last);
        }
        addPoint(at, pts[2]);
      }
    },
    finish,
    /** Takes the live stroke away as if it had never begun. */
    cancelLive() {
      if (!live) return;
      live = null;
      paper.refresh();
    },
    /** While the window is closed. */
    rest: paper.rest,
    goOn: paper.refresh,
    undo: () => shift(strokes, redo),
    redoDo: () => shift(redo, strokes),
    /** Another design; the old one is gone, with the stroke under the pen and all that was taken back. */
    replace,
  };
}
