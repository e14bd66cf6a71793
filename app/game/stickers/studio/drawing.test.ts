/*
 * Draws with real brushes on a Node canvas and checks two things: which strokes are stored, and
 * whether the pixels equal a fresh drawing of those strokes. Time is mocked. Held at 0, a redraw
 * is done in one go; moved on at each reading, it is spread over frames, which the tests collect
 * and run by hand. Tests that change the clock set it back to 0 before they draw the picture to
 * compare with.
 */
import { createCanvas } from '@napi-rs/canvas';
import { beforeAll, expect, test, vi } from 'vitest';
import { renderStrokes } from '../../graffiti/motif';
import { installNodeCanvas } from '../../paint/nodeCanvas';
import { decodeStrokeStandalone } from '../../paint/StrokeCodec';
import { makeSpriteCache } from '../../paint/sprayRender';
import { mulberry32 } from '../../sim/random';
import { createDrawing, type Point } from './drawing';
import { CANVAS_PX, type CanvasContext, createPaper } from './paper';
import { TOOLS } from './tools';

beforeAll(() => {
  installNodeCanvas();
  // No redraw is ever too long for one slice.
  vi.spyOn(performance, 'now').mockReturnValue(0);
  vi.stubGlobal('cancelAnimationFrame', () => {});
});

/**
 * `limits` and `brush` are handed out as the very objects that the drawing reads, so a test can
 * change them halfway.
 */
function setUp(edge = 0.25) {
  const context = createCanvas(CANVAS_PX, CANVAS_PX).getContext('2d');
  const limits = { maxStrokes: 500, maxBytes: 150_000 };
  const brush = { tool: TOOLS[0], size: 6, rgb: [220, 38, 38] as const };
  const full = vi.fn();
  const drawing = createDrawing({
    paper: createPaper(context as unknown as CanvasContext),
    brush: () => brush,
    limits: () => limits,
    full,
    changed() {},
  });
  drawing.replace([], edge);
  // A copy of the pixels, so later drawing doesn't alter a picture taken earlier.
  const pixels = () => Buffer.from(context.getImageData(0, 0, CANVAS_PX, CANVAS_PX).data);
  return { drawing, limits, brush, full, pixels };
}

/** Positions 5 px apart, row by row. */
const path = (count: number, from = 0): Point[] =>
  Array.from({ length: count }, (_, i) => ({ x: 5 * ((from + i) % 120) + 5, y: 20 + Math.floor(i / 120) }));

const pointsOf = (strokes: readonly Uint8Array[]) => strokes.map((bytes) => decodeStrokeStandalone(bytes).n);

test('a long line is stored as strokes that join, and taken back one by one', () => {
  const { drawing } = setUp();
  const [first, ...others] = path(130);
  drawing.startDraw(first);
  // Too near to count.
  drawing.drawMove([{ x: first.x + 2, y: first.y }, ...others]);
  drawing.finish();
  // 130 points make 132 stored ones, because the last point of a stroke is stored again as the
  // first of the next, at two joins.
  expect(pointsOf(drawing.strokes)).toEqual([48, 48, 36]);
  const [a, b] = drawing.strokes.map(decodeStrokeStandalone);
  // Three numbers are stored per point, of which x and y are compared: point 47, the last of the
  // first stroke, with point 0 of the second.
  expect(Array.from(b.pts).slice(0, 2)).toEqual(Array.from(a.pts).slice(47 * 3, 47 * 3 + 2));
  for (let i = 0; i < 3; i++) drawing.undo();
  expect(drawing.strokes).toEqual([]);
});

test('a full design takes no more strokes', () => {
  const { drawing, limits, full } = setUp();
  limits.maxStrokes = 2;
  const press = () => {
    const [first, ...others] = path(120);
    const began = drawing.startDraw(first);
    drawing.drawMove(others);
    drawing.finish();
    return began;
  };
  expect(press()).toBe(true);
  // The line would need a third stroke, and its rest is dropped. `full` stays silent until the
  // next press is refused at its start.
  expect(pointsOf(drawing.strokes)).toEqual([48, 48]);
  expect(full).not.toHaveBeenCalled();
  expect(press()).toBe(false);
  expect(full).toHaveBeenCalledOnce();
  drawing.undo();
  // One stroke is left, so the count has room again; now the 399 bytes that remain are too few to
  // begin with.
  limits.maxBytes = drawing.bytes() + 399;
  expect(press()).toBe(false);
});

test('the pen does not wait for a long design that is still being drawn', () => {
  let now = 0;
  const frames: (() => void)[] = [];
  // Each look at the clock finds 9 ms gone, so a slice of redrawing is soon used up and the rest
  // goes to later frames.
  vi.mocked(performance.now).mockImplementation(() => (now += 9));
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => frames.push(frame));
  const others = setUp();
  for (let i = 0; i < 12; i++) {
    // The stroke before is still live here. Starting another one keeps it, which is why a single
    // `finish` after the loop leaves 12 strokes.
    others.drawing.startDraw({ x: 40 * i + 20, y: 100 });
    others.drawing.drawMove([{ x: 40 * i + 20, y: 500 }]);
  }
  others.drawing.finish();
  const { drawing, pixels } = setUp();
  drawing.replace(others.drawing.strokes, 0.25);
  const line = (y: number) => {
    drawing.startDraw({ x: 20, y });
    drawing.drawMove([{ x: 600, y }]);
  };
  line(200);
  line(300);
  // Taken before a single frame has run, while the replaced design is still incomplete.
  const early = pixels();
  // Frames that ask for further frames add to this array, and the loop reaches those too.
  for (const frame of frames) frame();
  drawing.finish();
  const shown = pixels();
  expect(early.equals(shown)).toBe(false);
  vi.mocked(performance.now).mockReturnValue(0);
  drawing.replace([...drawing.strokes], 0.25);
  // The 12 strokes that were put in and the two lines drawn during the redraw.
  expect(drawing.strokes).toHaveLength(14);
  expect(pixels().equals(shown)).toBe(true);
});

test('lines to and fro are drawn in many frames; what is taken back before its end leaves nothing', () => {
  let now = 0;
  const frames: (() => void)[] = [];
  vi.mocked(performance.now).mockImplementation(() => (now += 9));
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => frames.push(frame));
  const { drawing, brush, pixels } = setUp();
  [, brush.tool] = TOOLS;
  // 90 points that cross 600 px each time: a lot of paint for few points, and more than one stroke
  // holds, so two are stored.
  const scribble = Array.from({ length: 90 }, (_, i) => ({ x: i % 2 ? 620 : 20, y: 20 + 3 * i }));
  drawing.startDraw(scribble[0]);
  drawing.drawMove(scribble);
  drawing.finish();
  drawing.replace([...drawing.strokes], 0.25);
  for (let i = 0; i < 15; i++) frames[i]();
  // Takes back the second stroke in the middle of the redraw. The frames still to come must
  // neither bring it back nor leave a part of it.
  drawing.undo();
  for (let i = 15; i < frames.length; i++) frames[i]();
  const shown = pixels();
  expect(drawing.strokes).toHaveLength(1);
  // Shows that the work really was spread, and that the undo after 15 frames came before its end.
  expect(frames.length).toBeGreaterThan(25);
  vi.mocked(performance.now).mockReturnValue(0);
  drawing.replace([...drawing.strokes], 0.25);
  expect(pixels().equals(shown)).toBe(true);
});

// Makes 120 random steps and compares the canvas, byte for byte, with a plain rendering of the
// stored strokes. The seed is fixed, so a failing turn can be repeated.
test('whatever is drawn, taken back and put back, the canvas shows the strokes as others will see them', () => {
  const { drawing, brush, pixels } = setUp(0.18);
  const random = mulberry32(5);
  const fresh = createCanvas(CANVAS_PX, CANVAS_PX).getContext('2d');
  const getSprite = makeSpriteCache(createCanvas);
  const line = () => {
    // Changes the tool, size and colour for each line, so that a redraw with the brush of now
    // instead of the stroke's own would show.
    brush.tool = TOOLS[Math.floor(random() * TOOLS.length)];
    brush.size = brush.tool.size;
    brush.rgb = [Math.floor(random() * 256), 90, 200] as never;
    drawing.startDraw({ x: random() * 640, y: random() * 640 });
    drawing.drawMove(Array.from({ length: 6 }, () => ({ x: random() * 640, y: random() * 640 })));
  };
  const steps: Record<string, () => void> = {
    draw() {
      line();
      drawing.finish();
    },
    cancel() {
      line();
      drawing.cancelLive();
    },
    // Ends the stroke under the pen first.
    undoWhileDrawing() {
      line();
      drawing.undo();
    },
    undo: () => drawing.undo(),
    undoMany() {
      for (let i = 0; i < 11; i++) drawing.undo();
    },
    redo: () => drawing.redoDo(),
    rest: () => drawing.rest(),
  };
  // `draw` stands four times among ten names, so the design tends to keep some strokes despite the
  // undos.
  const names = ['draw', 'draw', 'draw', ...Object.keys(steps)];
  for (let turn = 0; turn < 120; turn++) {
    // The first 25 turns only draw, which leaves enough strokes for the 11 undos of `undoMany`.
    const name = turn < 25 ? 'draw' : names[Math.floor(random() * names.length)];
    steps[name]();
    // Compares after turns 0, 4, 8 and so on; the steps between them run unchecked, and an error
    // that they leave shows at the next comparison.
    if (turn % 4) continue;
    fresh.clearRect(0, 0, CANVAS_PX, CANVAS_PX);
    renderStrokes(fresh, CANVAS_PX, CANVAS_PX, CANVAS_PX / 0.18, getSprite, drawing.strokes);
    const expected = Buffer.from(fresh.getImageData(0, 0, CANVAS_PX, CANVAS_PX).data);
    expect(pixels().equals(expected), `turn ${turn} after ${name}`).toBe(true);
  }
});
