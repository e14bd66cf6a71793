import { WebGLRenderer } from 'three';
import { contextOf, createPaintCanvas } from './paintCanvas';
import type { PaintContext, PaintSprite } from './paintContext';
import { decodeStrokes, type Stroke, StrokeLog, strokeSeed } from './StrokeCodec';
import { LARGE_STROKES, SAMPLE_WALL, sampleStrokes } from './sampleWall';
import { drawStrokeEnd, drawStrokePoint, makeSpriteCache } from './sprayRender';
import { createRng, surfaceLayout } from './strokeShape';
import { PaintSurface } from './wall/PaintSurface';
import { paintBytes } from './wall/paintMemory';

export const page = true;

const STROKES = 2000;
/** Both loops take turns and the best of some rounds counts, so that other work on the machine matters little. */
const STROKES_PER_TURN = 50;
const ROUNDS = 4;
const WALLS = 300;

interface Stamp {
  image: PaintSprite;
  place: [x: number, y: number, width: number, height: number];
  alpha: number;
  /** Of a slanting stamp. */
  transform: [number, number, number, number, number, number] | null;
}

export default async function measurePaint(report: (name: string, value: number, unit: string) => void) {
  const strokes = sampleStrokes(STROKES);
  measureDrawing(strokes, report);
  measureDecoding(strokes, report);
  await measureSteps(report);
  await measureCrowd(report);
  await measureMemory(report);
}

/** A wall is redrawn, and beside it nothing but its stamps: the same images, places and opacities. */
function measureDrawing(strokes: Stroke[], report: (name: string, value: number, unit: string) => void) {
  const { W, H } = surfaceLayout(SAMPLE_WALL.widthM, SAMPLE_WALL.heightM);
  const getSprite = makeSpriteCache(createPaintCanvas);
  const wall = contextOf(createPaintCanvas(W, H));
  const bare = contextOf(createPaintCanvas(W, H));
  let stamps = 0;
  let wallMs = 0;
  let bareMs = 0;
  for (let first = 0; first < strokes.length; first += STROKES_PER_TURN) {
    const turn = strokes.slice(first, first + STROKES_PER_TURN);
    const recorded = recordStamps((context) => drawStrokes(context, turn, getSprite));
    stamps += recorded.length;
    let wallBest = Number.POSITIVE_INFINITY;
    let bareBest = Number.POSITIVE_INFINITY;
    for (let round = 0; round < ROUNDS; round++) {
      // Copies, because a stroke remembers its drips.
      const fresh = turn.map((stroke) => ({ ...stroke }));
      const start = performance.now();
      drawStrokes(wall, fresh, getSprite);
      wall.getImageData(0, 0, 1, 1);
      const middle = performance.now();
      drawStamps(bare, recorded);
      bare.getImageData(0, 0, 1, 1);
      wallBest = Math.min(wallBest, middle - start);
      bareBest = Math.min(bareBest, performance.now() - middle);
    }
    wallMs += wallBest;
    bareMs += bareBest;
  }
  report('stamps of a redrawn wall of 2,000 strokes', stamps / wallMs, 'per ms');
  report('the same, as a ratio to a bare loop', bareMs / wallMs, '(0.8 to reach)');
}

function drawStrokes(
  context: PaintContext,
  strokes: Stroke[],
  getSprite: ReturnType<typeof makeSpriteCache>,
): void {
  const { W, H, pxPerM } = surfaceLayout(SAMPLE_WALL.widthM, SAMPLE_WALL.heightM);
  for (const stroke of strokes) {
    const rng = createRng(strokeSeed(stroke), SAMPLE_WALL.id);
    for (let i = 0; i < stroke.n; i++) drawStrokePoint(context, W, H, pxPerM, getSprite, stroke, i, rng);
    drawStrokeEnd(context, W, H, pxPerM, stroke);
  }
}

function recordStamps(draw: (context: PaintContext) => void): Stamp[] {
  const stamps: Stamp[] = [];
  let transform: Stamp['transform'] = null;
  const ignore = () => {};
  const context: PaintContext = {
    globalAlpha: 1,
    fillStyle: '',
    strokeStyle: '',
    lineWidth: 1,
    lineCap: '',
    beginPath: ignore,
    closePath: ignore,
    moveTo: ignore,
    lineTo: ignore,
    arc: ignore,
    ellipse: ignore,
    fill: ignore,
    stroke: ignore,
    fillRect: ignore,
    setTransform(...given) {
      transform = given[4] === 0 && given[5] === 0 ? null : given;
    },
    drawImage(image, ...place) {
      stamps.push({ image, place, alpha: context.globalAlpha, transform });
    },
  };
  draw(context);
  return stamps;
}

function drawStamps(context: PaintContext, stamps: Stamp[]): void {
  for (const { image, place, alpha, transform } of stamps) {
    context.globalAlpha = alpha;
    if (transform) context.setTransform(...transform);
    context.drawImage(image, place[0], place[1], place[2], place[3]);
    if (transform) context.setTransform(1, 0, 0, 1, 0, 0);
  }
}

function measureDecoding(strokes: Stroke[], report: (name: string, value: number, unit: string) => void) {
  const log = new StrokeLog();
  for (const stroke of strokes) log.append(stroke);
  const bytes = log.bytes();
  let best = Number.POSITIVE_INFINITY;
  for (let round = 0; round < 50; round++) {
    const start = performance.now();
    decodeStrokes(bytes);
    best = Math.min(best, performance.now() - start);
  }
  report('strokes decoded', strokes.length / best, 'per ms');
  report('bytes per stroke', bytes.length / strokes.length, 'bytes');
}

/**
 * The longest step that large strokes ever cause, with all that the canvases have put off. Canvases are made before:
 * their memory is the system's affair.
 */
async function measureSteps(report: (name: string, value: number, unit: string) => void) {
  const walls = [1, 2].map((id) => new PaintSurface({ id, widthM: 8, heightM: 8 }));
  walls[0].link([{ surface: walls[1], ox: -2048, oy: 0 }]);
  const dots = sampleStrokes(1);
  let longest = 0;
  for (const { stroke } of LARGE_STROKES) {
    // Many short rounds, of which the best counts: in a long one other programs always come in between.
    let best = Number.POSITIVE_INFINITY;
    for (let round = 0; round < 4 * ROUNDS; round++) {
      for (const wall of walls) wall.addStrokes(dots);
      while (PaintSurface.activeCount() > 0) await nextFrame();
      walls[0].addStrokes([{ ...stroke }]);
      let most = 0;
      for (let frame = 0; frame < 10; frame++) {
        const start = performance.now();
        PaintSurface.updateActive();
        for (const { texture } of walls) contextOf(texture!.image).getImageData(0, 0, 1, 1);
        most = Math.max(most, performance.now() - start);
        await new Promise((resolve) => setTimeout(resolve));
      }
      best = Math.min(best, most);
      for (const wall of walls) wall.reset();
    }
    longest = Math.max(longest, best);
  }
  report('longest step, whatever stroke arrives', longest, 'ms (12 at most)');
  report('the largest stamp alone', measureLargestStamp(), 'ms');
}

/** No step can be shorter than that. On a busy machine both figures grow. */
function measureLargestStamp(): number {
  const context = contextOf(createPaintCanvas(2048, 2048));
  const sprite = makeSpriteCache(createPaintCanvas)(200, 0, 0, true);
  let best = Number.POSITIVE_INFINITY;
  for (let round = 0; round < 10; round++) {
    const start = performance.now();
    context.setTransform(1900, 0, 0, 1500, 1024, 1024);
    context.drawImage(sprite, -1, -1, 2, 2);
    context.getImageData(0, 0, 1, 1);
    best = Math.min(best, performance.now() - start);
  }
  return best;
}

/**
 * Forty players on ten walls, each with a new point in every frame and a new stroke when one is finished: what bringing
 * it to the graphics card takes. Its own work is waited for between the frames and counts apart.
 */
async function measureCrowd(report: (name: string, value: number, unit: string) => void) {
  const renderer = new WebGLRenderer();
  const gl = renderer.getContext();
  const waitForCard = () => {
    const start = performance.now();
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    return performance.now() - start;
  };
  let sent = 0;
  PaintSurface.setRenderer({
    ...renderer,
    copyTextureToTexture(part, ...rest) {
      sent += part.width * part.height;
      renderer.copyTextureToTexture(part, ...rest);
    },
  });
  const walls = Array.from({ length: 10 }, (_, id) => new PaintSurface({ ...SAMPLE_WALL, id }));
  let uploadMs = 0;
  for (const { picture } of walls) {
    const upload = picture.upload.bind(picture);
    picture.upload = () => {
      // What the canvas has put off belongs to the drawing.
      picture.use().getImageData(0, 0, 1, 1);
      const start = performance.now();
      const isDone = upload();
      uploadMs += performance.now() - start;
      return isDone;
    };
  }
  const strokes = sampleStrokes(STROKES);
  for (const wall of walls) wall.addStrokes([strokes.pop()!]);
  while (PaintSurface.activeCount() > 0) await nextFrame();
  waitForCard();

  const players = Array.from({ length: 40 }, () => ({ stroke: strokes.pop()!, left: 0 }));
  for (const [i, player] of players.entries()) player.left = (i % player.stroke.n) + 1;
  const frames = 300;
  uploadMs = sent = 0;
  let cardMs = 0;
  for (let frame = 0; frame < frames; frame++) {
    for (const [i, player] of players.entries()) {
      if (--player.left > 0) continue;
      walls[i % walls.length].addStrokes([player.stroke]);
      player.stroke = strokes.pop()!;
      player.left = player.stroke.n;
    }
    PaintSurface.updateActive();
    cardMs += waitForCard();
    await new Promise((resolve) => setTimeout(resolve));
  }
  const { W, H } = walls[0];
  report('40 players on 10 walls: uploads', uploadMs / frames, 'ms per frame');
  report('the same, pixels sent', (100 * sent) / frames / W / H, '% of a wall per frame');
  report('the same, the work of a card in software', cardMs / frames, 'ms per frame');
  for (const wall of walls) wall.reset();
  PaintSurface.setRenderer(null);
  renderer.dispose();
}

/** Walls as they stand in a quarter: all arrive at once, then they are left alone. */
async function measureMemory(report: (name: string, value: number, unit: string) => void) {
  const strokes = sampleStrokes(20);
  const walls = Array.from({ length: WALLS }, (_, id) => new PaintSurface({ ...SAMPLE_WALL, id }));
  for (const wall of walls) wall.addStrokes(strokes.map((stroke) => ({ ...stroke })));
  let most = 0;
  while (PaintSurface.activeCount() > 0) {
    await nextFrame();
    most = Math.max(most, paintBytes().canvases);
  }
  let before = 0;
  while (before !== paintBytes().canvases) {
    before = paintBytes().canvases;
    for (const until = performance.now() + 3000; performance.now() < until; ) await nextFrame();
  }
  report('300 walls of 8 × 3 m arriving at once, at most', most / 2 ** 20, 'MB');
  report('300 painted walls of 8 × 3 m, at rest', before / 2 ** 20, 'MB');
  for (const wall of walls) wall.reset();
}

async function nextFrame(): Promise<void> {
  PaintSurface.updateActive(14);
  await new Promise((resolve) => setTimeout(resolve));
}
