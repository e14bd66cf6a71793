/*
 * Fills a design with 500 strokes on a real canvas, timing the pen's moves in each, and then times
 * 100 undos in a row. Late strokes are compared with early ones, and undos with late strokes, so
 * that most results are ratios, which depend less on the speed of the machine.
 */
import { mulberry32 } from '../../sim/random';
import { createDrawing, type Point } from './drawing';
import { CANVAS_PX, createPaper } from './paper';
import { TOOLS } from './tools';

export const page = true;

const STROKES = 500;
const POINTS = 40;
const UNDOS = 100;

/** How long the pen and Undo wait in a design without room for another stroke. */
export default async function measureStudio(report: (name: string, value: number, unit: string) => void) {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = CANVAS_PX;
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  const random = mulberry32(3);
  // Read by `brush` at each call, so changing it between strokes is enough to switch tools.
  let tool = TOOLS[0];
  const drawing = createDrawing({
    paper: createPaper(context),
    brush: () => ({ tool, size: tool.size, rgb: [220, 38, 38] }),
    limits: () => ({ maxStrokes: STROKES, maxBytes: 150_000 }),
    full() {},
    changed() {},
  });
  /** Canvases put off their work until somebody looks. */
  const timed = (run: () => void) => {
    const start = performance.now();
    run();
    context.getImageData(0, 0, 1, 1);
    return performance.now() - start;
  };

  drawing.replace([], 0.25);
  const lines: number[] = [];
  for (let i = 0; i < STROKES; i++) {
    tool = TOOLS[i % TOOLS.length];
    let [x, y] = [100 + 440 * random(), 100 + 440 * random()];
    const moves = Array.from({ length: POINTS }, (_, step): Point => {
      // Steps of 7 px whose direction turns by 1/8 radian, so the line bends and covers fresh
      // ground.
      x += 7 * Math.cos(i + step / 8);
      y += 7 * Math.sin(i + step / 8);
      return { x, y };
    });
    drawing.startDraw({ x, y });
    // Only the 40 moves are timed; starting and finishing the stroke stay outside.
    lines.push(timed(() => drawing.drawMove(moves)));
    drawing.finish();
  }
  // Sorts a copy, because `lines` must keep its order for the slices. Of 100 times it takes the
  // 51st, which a single slow run hardly shifts.
  const middle = (times: number[]) => [...times].sort((a, b) => a - b)[times.length >> 1];
  const late = middle(lines.slice(-100));
  report('Studio: a point under the pen at 500 strokes', late / POINTS, 'ms');
  report('… as a multiple of one in an empty design', late / middle(lines.slice(0, 100)), '×');
  const undos = Array.from({ length: UNDOS }, () => timed(drawing.undo));
  report('Undo, as a multiple of drawing the stroke', middle(undos) / late, '×');
  // The slowest one counts by itself, as a pause now and then would not show in the middle value.
  report('… the slowest of 100', Math.max(...undos) / late, '×');
}
