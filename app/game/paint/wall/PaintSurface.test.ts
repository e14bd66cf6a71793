import { createCanvas } from '@napi-rs/canvas';
import type { Texture } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { drawWallPicture } from '../../../../devserver/wallPictures';
import { installNodeCanvas, pixelsOf } from '../nodeCanvas';
import {
  decodeStrokes,
  encodeStrokeStandalone,
  MARKER_CAP,
  markErase,
  type Stroke,
  strokeSeed,
} from '../StrokeCodec';
import { sampleStrokes } from '../sampleWall';
import { keepArrival, paintLatency } from './arrivals';
import type { OverlayMaterial } from './PaintPicture';
import { PaintSurface } from './PaintSurface';
import { paintBytes, paintMemory } from './paintMemory';
import { paintOpts } from './paintUpload';

installNodeCanvas();

const uploaded = new WeakMap<Texture, number>();
const renderer = {
  full: [] as Texture[],
  parts: [] as { width: number; height: number; x: number; y: number }[],
  initTexture(texture: Texture) {
    if (uploaded.get(texture) === texture.version) return;
    uploaded.set(texture, texture.version);
    renderer.full.push(texture);
    texture.onUpdate?.(texture);
  },
  copyTextureToTexture(
    source: Texture,
    _target: Texture,
    _region: unknown,
    { x, y }: { x: number; y: number },
  ) {
    const { width, height } = source.image as OffscreenCanvas;
    renderer.parts.push({ width, height, x, y });
  },
};

const surfaces: PaintSurface[] = [];
function createSurface(id = 1, widthM = 2, heightM = 2): PaintSurface {
  const surface = new PaintSurface({ id, widthM, heightM });
  surface.material = { visible: false, map: null } as OverlayMaterial;
  surfaces.push(surface);
  return surface;
}

/** A straight line; coordinates as shares of the surface. */
function line(from: [number, number], to: [number, number], change: Partial<Stroke> = {}): Stroke {
  const pts = [from, to].flatMap(([u, v]) => [Math.round(u * 16383), Math.round(v * 16383), 20]);
  const paint = { cap: 1, r: 200, g: 0, b: 0, size: 8, flow: 255, dense: true };
  return { ...paint, n: 2, pts, tilt: [127, 127, 127, 127], ...change };
}

/** Enough time for all that can be drawn, also on a busy machine, ms. */
const PLENTY = 10_000;

function settle(): void {
  for (let pass = 0; PaintSurface.activeCount() > 0; pass++) {
    if (pass > 500) throw new Error('Surfaces never come to rest');
    PaintSurface.updateActive(PLENTY);
  }
}

/** Draws on until a value is as expected. */
const whileDrawing = <T>(value: () => T) =>
  expect.poll(() => {
    PaintSurface.updateActive(PLENTY);
    return value();
  });
/** Lets everything be drawn, server pictures as well. */
const rest = () => whileDrawing(() => PaintSurface.activeCount()).toBe(0);

const pixels = (surface: PaintSurface) => Buffer.from(pixelsOf(surface.texture!.image));
const alphaAt = (surface: PaintSurface, u: number, v: number) =>
  pixels(surface)[(Math.floor((1 - v) * surface.H) * surface.W + Math.floor(u * surface.W)) * 4 + 3];

const crossing = line([0.97, 0.3], [0.985, 0.7], { size: 20 });
const eraser = line([0.99, 0.45], [0.99, 0.55], { size: 20, erase: true });
/** Runs down in drips right at the edge. */
const held = line([0, 0], [0, 0], {
  ...{ cap: MARKER_CAP, size: 15, tilt: null, n: 60 },
  pts: Array.from({ length: 60 }, () => [16340, 12000, 10]).flat(),
});
const pictureOf = (strokes: Stroke[]) =>
  drawWallPicture(
    { id: 1, widthM: 2, heightM: 2 },
    strokes.map((stroke) => {
      const bytes = encodeStrokeStandalone(stroke);
      return stroke.erase ? markErase(bytes) : bytes;
    }),
  );

beforeEach(() => {
  renderer.full.length = renderer.parts.length = 0;
  paintOpts.partialUpload = true;
  PaintSurface.setRenderer(renderer as never);
});
afterEach(() => {
  for (const surface of surfaces.splice(0)) surface.reset();
  paintLatency.ms = 0;
  vi.restoreAllMocks();
});

test('a stroke drawn over several frames looks and is logged as one drawn at once', () => {
  const strokes = sampleStrokes(12);
  const [whole, pieces] = [createSurface(), createSurface()];
  whole.addStrokes(strokes);
  whole.update(PLENTY);
  pieces.addStrokes(strokes.map((stroke) => ({ ...stroke })));
  let steps = 0;
  while (pieces.getBytes().length < whole.getBytes().length) {
    PaintSurface.updateActive(Number.MIN_VALUE);
    steps++;
  }
  expect(steps).toBeGreaterThanOrEqual(strokes.reduce((points, { n }) => points + n, 0));
  expect(pixels(pieces).equals(pixels(whole))).toBe(true);
  expect(decodeStrokes(pieces.getBytes())).toEqual(strokes);
});

test('nothing overtakes a server picture that is still being decoded', async () => {
  const surface = createSurface();
  const picture = await drawWallPicture({ id: 1, widthM: 2, heightM: 2 }, [
    encodeStrokeStandalone(line([0.2, 0.2], [0.8, 0.2])),
  ]);
  surface.addBaseImage(picture);
  // Removes what the picture shows, so it must come after it.
  surface.addStrokes([line([0.1, 0.2], [0.9, 0.2], { size: 60, erase: true }), line([0.2, 0.7], [0.8, 0.7])]);
  PaintSurface.updateActive();
  expect([surface.texture, PaintSurface.activeCount()]).toEqual([null, 1]);
  await rest();
  expect(alphaAt(surface, 0.5, 0.2)).toBeLessThan(40);
  expect(alphaAt(surface, 0.5, 0.7)).toBeGreaterThan(200);
  expect(decodeStrokes(surface.getBytes())).toHaveLength(1);
});

/** The same picture, which says that it has 23,000² pixels. */
function exaggerate(picture: Buffer): Uint8Array {
  picture.writeUInt32BE(23_000, 16);
  picture.writeUInt32BE(23_000, 20);
  return new Uint8Array(picture);
}

test.each([
  ['cannot be read', new Uint8Array([0x89, 1, 2])],
  ['would take gigabytes', exaggerate(createCanvas(8, 8).toBuffer('image/png'))],
])('a picture that %s is skipped before it is unpacked', async (_, picture) => {
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {});
  const unpack = vi.spyOn(globalThis, 'createImageBitmap');
  const surface = createSurface(77);
  surface.addBaseImage(picture);
  surface.addStrokes([line([0.2, 0.7], [0.8, 0.7])]);
  await whileDrawing(() => complaint.mock.calls.length).toBe(1);
  settle();
  expect(complaint.mock.calls[0].slice(0, 2)).toEqual(['Snapshot unreadable', 77]);
  expect(unpack).not.toHaveBeenCalled();
  expect(alphaAt(surface, 0.5, 0.7)).toBeGreaterThan(200);
});

test('a reset surface is empty, hidden and never gets the picture it was waiting for', async () => {
  const surface = createSurface();
  surface.addStrokes([line([0, 0], [1, 1])]);
  settle();
  expect(surface.material).toMatchObject({ visible: true, map: surface.texture });
  surface.addBaseImage(new Uint8Array(createCanvas(512, 512).toBuffer('image/png')));
  surface.reset();
  await new Promise((resolve) => setTimeout(resolve, 30));
  PaintSurface.updateActive();
  expect(surface.texture).toBeNull();
  expect(surface.material).toMatchObject({ visible: false, map: null });
  expect([PaintSurface.activeCount(), surface.getBytes().length]).toEqual([0, 1]);
});

test.each([
  ['with a margin all round', 192, 192, 'inner'],
  ['with a margin on the sides', 192, 0, 'inner'],
  ['of another size', 100, 100, 'stretched'],
])('a server picture %s', async (_, moreX, moreY, part) => {
  const surface = createSurface();
  const canvas = createCanvas(512 + moreX, 512 + moreY);
  // Fills exactly the wall within the margins.
  canvas.getContext('2d').fillRect(moreX / 2, moreY / 2, 512, 512);
  surface.addBaseImage(new Uint8Array(canvas.toBuffer('image/png')));
  await whileDrawing(() => surface.texture).not.toBeNull();
  expect(alphaAt(surface, 0.5, 0.5)).toBe(255);
  expect(alphaAt(surface, 0.001, 0.999)).toBe(part === 'inner' ? 255 : 0);
});

test('mist reaches over an edge, alike for a stroke and for a server picture of it', async () => {
  const stroke = line([0.99, 0.3], [0.99, 0.7], { size: 20 });
  const pair = (id: number) => {
    const [left, right] = [createSurface(id), createSurface(id + 1)];
    left.link([{ surface: right, ox: -512, oy: 0 }]);
    right.link([{ surface: left, ox: 512, oy: 0 }]);
    return { left, right };
  };
  const live = pair(1);
  live.left.addStrokes([stroke, line([0.2, 0.5], [0.3, 0.5])]);
  const pictured = pair(1);
  const wall = { id: 1, widthM: 2, heightM: 2 };
  pictured.left.addBaseImage(await drawWallPicture(wall, [encodeStrokeStandalone(stroke)]));
  await rest();
  for (const { right } of [live, pictured]) {
    expect(alphaAt(right, 0.005, 0.5)).toBeGreaterThan(100);
    expect(alphaAt(right, 0.2, 0.5)).toBe(0);
  }
  expect(live.right.getBytes()).toHaveLength(1);
});

test.each([
  ['spray', {}],
  ['marker', { cap: MARKER_CAP, tilt: null }],
])(
  '%s of others that arrives while a stroke is being made lies under it, as for everybody else',
  (_, change) => {
    // Across the first point, then across the line to the second.
    const theirs = [0.2, 0.35].map((u) => line([u, 0.2], [u, 0.7], { b: 250 }));
    const own = line([0.2, 0.4], [0.5, 0.45], change);
    Object.assign(own, { n: 3, pts: [...Array.from(own.pts), 14000, 7000, 20] });
    own.tilt &&= Array.from({ length: 6 }, () => 127);
    const [painter, witness] = [createSurface(), createSurface()];
    for (const surface of [painter, witness]) surface.addStrokes(sampleStrokes(5));
    settle();
    const rng = painter.createRng(strokeSeed(own));
    const live = { ...own, n: 0 };
    for (let i = 0; i < own.n; i++) {
      live.n++;
      painter.drawPoint(live, i, rng);
      painter.addStrokes(theirs.slice(i, i + 1));
      // Step by step: in no frame the stroke is missing.
      while (painter.isBusy) {
        painter.update(Number.MIN_VALUE);
        expect(alphaAt(painter, 0.2, 0.4)).toBeGreaterThan(100);
      }
    }
    painter.finishStroke(live);
    painter.commitStroke(live);
    witness.addStrokes([...theirs, own]);
    settle();
    expect(pixels(painter).equals(pixels(witness))).toBe(true);
  },
);

/** Draws a stroke of the player's own and hands it in, as the spray tool does. */
function paint(surface: PaintSurface, stroke: Stroke): void {
  const rng = surface.createRng(strokeSeed(stroke));
  for (let i = 0; i < stroke.n; i++) surface.drawPoint(stroke, i, rng);
  surface.finishStroke(stroke);
  surface.commitStroke(stroke);
}

/** Stops the clock; the answer lets time pass, and then everything be drawn. */
function holdClock() {
  let now = performance.now();
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  return (ms: number) => {
    now += ms;
    PaintSurface.updateActive(PLENTY);
    settle();
  };
}

/** A wall as everybody else sees it who has these strokes in this order. */
function seenByOthers(strokes: Stroke[]): Buffer {
  const witness = createSurface();
  witness.addStrokes(strokes.map((stroke) => ({ ...stroke })));
  settle();
  return pixels(witness);
}

test('what others sent before they had the own stroke comes under it, later paint over it', () => {
  const pass = holdClock();
  paintLatency.ms = 200;
  const own = [line([0.1, 0.5], [0.9, 0.5]), line([0.1, 0.4], [0.9, 0.6], { cap: MARKER_CAP, tilt: null })];
  const [before, after, late] = [0.3, 0.6, 0.8].map((u) => line([u, 0.2], [u, 0.8], { b: 250 }));
  const painter = createSurface();
  for (const stroke of own) paint(painter, stroke);
  pass(100);
  painter.addStrokes([before]);
  // Came in now, but is heard only when its objects stand.
  const hear = keepArrival(() => painter.addStrokes([late]));
  pass(300);
  hear();
  painter.addStrokes([after]);
  pass(0);
  expect(pixels(painter).equals(seenByOthers([before, late, ...own, after]))).toBe(true);
});

test('what is painted while older paint is still being drawn ends on top, however much it is', () => {
  const older = sampleStrokes(8);
  const own = [0.2, 0.4, 0.6].map((v) => line([0.1, v], [0.9, v + 0.2], { size: 120, flow: 60 }));
  const painter = createSurface();
  painter.addStrokes(older);
  for (const stroke of own) {
    paint(painter, stroke);
    for (let frame = 0; frame < 20; frame++) PaintSurface.updateActive(Number.MIN_VALUE);
    expect(painter.isBusy).toBe(true);
  }
  settle();
  expect(pixels(painter).equals(seenByOthers([...older, ...own]))).toBe(true);
});

const own = line([0.1, 0.5], [0.9, 0.5]);
const wall = [0.3, 0.7].map((u) => line([u, 0.2], [u, 0.8], { b: 250 }));
const sticker = wall.map((stroke) => ({ ...stroke, erase: true }));
test.each([
  ['lie over the wall that comes next', 0, wall, [...wall, own]],
  ['lie over a wall that takes its time', 600, wall, [...wall, own]],
  ['stay when none comes', 0, [], [own]],
  ['are there once when they come with it', 0, [own, ...wall], [own, ...wall]],
  ['give way to a sticker that comes later', 300, sticker, [own, ...sticker]],
])('own strokes on their way when the wall is wiped %s; older ones go', (_, wait, next, expected) => {
  const pass = holdClock();
  paintLatency.ms = 200;
  const painter = createSurface();
  paint(painter, line([0.1, 0.8], [0.9, 0.8]));
  pass(300);
  paint(painter, own);
  painter.wipe();
  pass(wait);
  painter.addStrokes(next.map((stroke) => ({ ...stroke })));
  pass(0);
  expect(alphaAt(painter, 0.5, 0.5)).toBeGreaterThan(100);
  pass(3000);
  expect(pixels(painter).equals(seenByOthers(expected))).toBe(true);
});

test('of two equal own strokes made after a wipe each is there once when the wall comes with one of them', () => {
  const pass = holdClock();
  paintLatency.ms = 200;
  const painter = createSurface();
  painter.wipe();
  for (let i = 0; i < 2; i++) paint(painter, { ...own });
  painter.addStrokes([own, ...wall].map((stroke) => ({ ...stroke })));
  pass(3000);
  expect(pixels(painter).equals(seenByOthers([own, ...wall, own]))).toBe(true);
});

test('an own stroke looks the same in every frame while others paint beside it and its turn comes', () => {
  const pass = holdClock();
  paintLatency.ms = 200;
  const painter = createSurface();
  const pts = Array.from({ length: 12 }, (_, i) => [(i + 2) * 600, 9000, 20]).flat();
  paint(painter, line([0, 0], [0, 0], { flow: 60, n: 12, pts, tilt: Array(24).fill(127) }));
  const opacity = () => [0.15, 0.2, 0.25, 0.3].map((u) => alphaAt(painter, u, 0.55));
  const before = opacity();
  painter.addStrokes([line([0.1, 0.7], [0.4, 0.7])]);
  pass(0);
  // Time passes while something is drawn, so each frame takes one step.
  let now = performance.now() + 300;
  vi.mocked(performance.now).mockImplementation(() => now++);
  while (PaintSurface.activeCount() > 0 || !painter.own.isEmpty) {
    PaintSurface.updateActive(Number.MIN_VALUE);
    for (const [i, alpha] of opacity().entries()) expect(Math.abs(alpha - before[i])).toBeLessThan(6);
  }
});

/** Fat mist from afar: every point covers half of a wall of 2 m. */
const mist = line([0.5, 0.5], [0.5, 0.5], {
  ...{ cap: 2, size: 20, flow: 90, n: 40, tilt: Array(80).fill(127) },
  pts: Array.from({ length: 40 }, (_, i) => [i % 2 ? 4000 : 12000, 8000, 200]).flat(),
});

test('a hand that never rests is seen in every frame, and soon also what others paint under it', () => {
  let now = performance.now();
  // Every step takes the time of a frame.
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 0.5));
  const [painter, live] = [createSurface(), { ...mist, n: 0 }];
  painter.addStrokes([line([0.1, 0.1], [0.2, 0.1])]);
  settle();
  const rng = painter.createRng(strokeSeed(live));
  const isTheirsSeen = () => alphaAt(painter, 0.5, 0.8) > 200;
  let seenAt = 0;
  while (live.n < mist.n) {
    const uploads = renderer.full.length + renderer.parts.length;
    painter.drawPoint(live, live.n++, rng);
    if (live.n === 3) painter.addStrokes([line([0.48, 0.8], [0.52, 0.8])]);
    PaintSurface.updateActive(0.5);
    expect(renderer.full.length + renderer.parts.length).toBeGreaterThan(uploads);
    if (isTheirsSeen()) seenAt ||= live.n;
    now += 10;
  }
  expect(seenAt).toBeGreaterThan(3);
  expect(seenAt).toBeLessThan(20);
});

test('an own stroke stays on top when the wall is built anew while others paint under it', () => {
  const pass = holdClock();
  paintLatency.ms = 200;
  const [own, theirs] = [line([0.1, 0.5], [0.9, 0.5]), line([0.3, 0.2], [0.3, 0.8], { b: 250 })];
  const [before, after] = [createSurface(), createSurface()];
  paint(before, own);
  before.addStrokes([theirs]);
  after.adopt(before);
  before.reset();
  pass(0);
  expect(alphaAt(after, 0.6, 0.5)).toBeGreaterThan(100);
  pass(300);
  expect(pixels(after).equals(seenByOthers([theirs, own]))).toBe(true);
});

test('an own stroke on a packed wall lies over what others paint there meanwhile', async () => {
  const [older, own, theirs] = [0.3, 0.5, 0.7].map((u) =>
    line([u, 0.2], [1 - u, 0.8], { size: 40, flow: 90, g: u * 200 }),
  );
  const painter = createSurface();
  painter.addStrokes([older]);
  await rest();
  await painter.picture.pack();
  paintLatency.ms = 500;
  paint(painter, own);
  painter.addStrokes([theirs]);
  await rest();
  paintLatency.ms = 0;
  PaintSurface.updateActive();
  settle();
  expect(pixels(painter).equals(seenByOthers([older, theirs, own]))).toBe(true);
});

/** Two panels side by side. Each takes paint as it would after its object has loaded. */
function createPanels() {
  const [left, right] = [createSurface(1), createSurface(2)];
  const join = (a: PaintSurface, b: PaintSurface) => {
    a.link([{ surface: b, ox: -512, oy: 0 }]);
    b.link([{ surface: a, ox: 512, oy: 0 }]);
  };
  return { left, right, join };
}

test.each([
  ['strokes', async () => [crossing, eraser, held]],
  ['a server picture and a stroke', async () => [await pictureOf([crossing, eraser]), held]],
])('a seam looks the same whichever side loads first: %s', async (_, load) => {
  const paint = await load();
  const take = async (surface: PaintSurface) => {
    for (const part of paint) {
      if (part instanceof Uint8Array) surface.addBaseImage(part);
      else surface.addStrokes([{ ...part }]);
    }
    await rest();
  };
  const together = createPanels();
  together.join(together.left, together.right);
  await take(together.left);
  const expected = pixels(together.right);
  expect(expected.some((value) => value > 100)).toBe(true);

  const late = createPanels();
  await take(late.left);
  late.join(late.left, late.right);
  await rest();
  expect(pixels(late.right).equals(expected)).toBe(true);

  // The left one goes and comes back with the same paint, while the right one stays; after a deletion that was taken
  // back it has another number.
  let again = late.left;
  for (const id of [1, 3]) {
    late.right.link([]);
    again = createSurface(id);
    late.join(again, late.right);
    await take(again);
    expect(pixels(late.right).equals(expected)).toBe(true);
  }
  // What is new reaches over as ever.
  again.addStrokes([crossing]);
  await rest();
  expect(pixels(late.right).equals(expected)).toBe(false);
});

test.each([
  ['bare', []],
  ['painted', [line([0, 0.5], [0.5, 0.5], { size: 250, b: 200 })]],
])(
  'a wall comes back with a newer picture: a %s neighbour gets what is new, and nothing twice',
  async (_, own) => {
    const older = line([0.99, 0.1], [0.99, 0.5], { size: 20 });
    const newer = line([0.99, 0.4], [0.985, 0.9], { size: 20, g: 200 });
    const panels = async (strokes: Stroke[]) => {
      const { left, right, join } = createPanels();
      join(left, right);
      right.addStrokes(own);
      await rest();
      left.addStrokes(strokes);
      await rest();
      return { left, right, join };
    };
    const wanted = pixels((await panels([older, newer])).right);
    const { left, right, join } = await panels([older]);
    right.link([]);
    left.reset();
    for (const version of [1, 2]) {
      const again = createSurface(1);
      join(again, right);
      again.addBaseImage(await pictureOf([older, newer]), version);
      await rest();
      const seen = pixels(right);
      // Some specks fall elsewhere.
      const different = seen.filter((value, i) => {
        const [opacity, expected] = [seen[i | 3], wanted[i | 3]];
        return (
          Math.abs(i % 4 === 3 ? value - wanted[i] : (value * opacity - wanted[i] * expected) / 255) > 16
        );
      });
      expect(different.length).toBeLessThan(200);
    }
  },
);

test('paint far from the edge, or exactly on it, stays on its own panel', async () => {
  const [left, right] = [createSurface(1), createSurface(2)];
  left.link([{ surface: right, ox: -512, oy: 0 }]);
  const seam = line([1, 0.3], [1, 0.7]);
  left.addStrokes([line([0.2, 0.5], [0.5, 0.5]), seam]);
  settle();
  expect(right.texture).toBeNull();
  left.addBaseImage(await drawWallPicture({ id: 1, widthM: 2, heightM: 2 }, [encodeStrokeStandalone(seam)]));
  await rest();
  expect(right.texture ? pixels(right).some((value) => value > 0) : false).toBe(false);
});

test('mist of the neighbour stays when others paint under the stroke that is being made', () => {
  const { left, right, join } = createPanels();
  join(left, right);
  const live = line([0.1, 0.5], [0.1, 0.55]);
  right.drawPoint(live, 0, right.createRng(strokeSeed(live)));
  left.addStrokes([line([0.99, 0.3], [0.99, 0.7], { size: 20 })]);
  settle();
  const mist = alphaAt(right, 0.005, 0.5);
  right.addStrokes([line([0.1, 0.05], [0.1, 0.95])]);
  settle();
  expect(mist).toBeGreaterThan(100);
  expect(alphaAt(right, 0.005, 0.5)).toBe(mist);
});

test('a stroke that is wiped while it is being made leaves no mist on the neighbour', () => {
  const { left, right, join } = createPanels();
  join(left, right);
  const live = line([0.99, 0.5], [0.99, 0.55], { size: 20 });
  left.drawPoint(live, 0, left.createRng(strokeSeed(live)));
  const mist = alphaAt(right, 0.005, 0.5);
  left.wipe();
  settle();
  expect(mist).toBeGreaterThan(50);
  expect(alphaAt(right, 0.005, 0.5)).toBe(0);
});

test('own mist on the neighbour lies over what others painted there before', () => {
  const theirs = line([0.005, 0.2], [0.005, 0.8], { b: 250 });
  const [painter, witness] = [createPanels(), createPanels()];
  for (const { left, right, join } of [painter, witness]) join(left, right);
  const pass = holdClock();
  paintLatency.ms = 200;
  paint(painter.left, crossing);
  painter.right.addStrokes([theirs]);
  pass(300);
  witness.right.addStrokes([theirs]);
  pass(0);
  witness.left.addStrokes([crossing]);
  pass(0);
  expect(pixels(painter.right).equals(pixels(witness.right))).toBe(true);
});

type Side = 'left' | 'right';
const beside = line([0.005, 0.2], [0.005, 0.8], { b: 250 });
test.each<[string, boolean, ...[Side, Stroke[]][]]>([
  ['strokes as they are made', false, ['left', [crossing]], ['right', [beside]]],
  ['two stored walls', true, ['left', [crossing, eraser, crossing]], ['right', [beside, beside, beside]]],
  ['one of a single stroke', true, ['left', [beside, crossing, crossing]], ['right', [beside]]],
])('a seam looks the same on a slow machine: %s', (_, isStored, ...paint) => {
  // Behind the loading screen, where each look at the clock takes some time.
  const show = (stepMs: number, parts: [Side, Stroke[]][]) => {
    let now = performance.now();
    vi.spyOn(performance, 'now').mockImplementation(() => (now += stepMs));
    const panels = createPanels();
    // As in the city.
    panels.left.onUse = panels.right.onUse = () => panels.join(panels.left, panels.right);
    for (const [side, strokes] of parts) panels[side].addStrokes(strokes.map((stroke) => ({ ...stroke })));
    while (PaintSurface.activeCount() > 0) PaintSurface.updateActive(14);
    return Buffer.concat([pixels(panels.left), pixels(panels.right)]);
  };
  const expected = show(0, paint);
  expect(show(10, paint).equals(expected)).toBe(true);
  // Strokes that are made in another order do look different.
  expect(show(10, paint.toReversed()).equals(expected)).toBe(isStored);
});

test('strokes wait for the server picture of the wall beside, but not for one that never comes', async () => {
  const picture = await pictureOf([crossing]);
  const unpack = createImageBitmap;
  const load = (unpacked: Promise<unknown>) => {
    const { left, right, join } = createPanels();
    left.onUse = right.onUse = () => join(left, right);
    vi.spyOn(globalThis, 'createImageBitmap').mockImplementationOnce(async (blob: ImageBitmapSource) => {
      await unpacked;
      return unpack(blob);
    });
    left.addBaseImage(picture);
    right.addStrokes([beside, beside]);
    return right;
  };
  const soon = load(Promise.resolve());
  await rest();
  const late = load(new Promise((resolve) => setTimeout(resolve, 100)));
  await rest();
  expect(pixels(late).equals(pixels(soon))).toBe(true);

  holdClock();
  const never = load(new Promise(() => {}));
  for (let frame = 0; frame < 5; frame++) PaintSurface.updateActive(PLENTY);
  expect(alphaAt(never, 0.005, 0.5)).toBe(0);
  vi.mocked(performance.now).mockReturnValue(performance.now() + 6000);
  for (let frame = 0; frame < 5; frame++) PaintSurface.updateActive(PLENTY);
  expect(alphaAt(never, 0.005, 0.5)).toBeGreaterThan(100);
});

test('a wall that never gets the picture from beside it keeps no other waiting', async () => {
  const { left, right: middle, join } = createPanels();
  left.addBaseImage(await pictureOf([crossing]));
  await rest();
  holdClock();
  vi.spyOn(globalThis, 'createImageBitmap').mockReturnValue(new Promise(() => {}));
  join(left, middle);
  const right = createSurface(3);
  join(middle, right);
  right.addStrokes([beside, beside]);
  PaintSurface.updateActive(PLENTY);
  expect(alphaAt(right, 0.005, 0.5)).toBe(0);
  vi.mocked(performance.now).mockReturnValue(performance.now() + 6000);
  PaintSurface.updateActive(PLENTY);
  expect(alphaAt(right, 0.005, 0.5)).toBeGreaterThan(100);
});

test('own mist goes on over the edge when the wall beside is built anew', () => {
  const [painter, witness] = [createPanels(), createPanels()];
  for (const { left, right, join } of [painter, witness]) join(left, right);
  const live = { ...crossing, n: 1 };
  const { left, right, join } = painter;
  const rng = left.createRng(strokeSeed(live));
  left.drawPoint(live, 0, rng);
  const anew = createSurface(2);
  left.link([]);
  join(left, anew);
  anew.adopt(right);
  right.reset();
  left.drawPoint(live, live.n++, rng);
  left.finishStroke(live);
  left.commitStroke(live);
  settle();
  witness.left.addStrokes([crossing]);
  settle();
  expect(pixels(anew).equals(pixels(witness.right))).toBe(true);
});

test('a finished marker stroke ends its drips on the neighbour, too', () => {
  const [left, right] = [createSurface(1), createSurface(2)];
  left.link([{ surface: right, ox: -512, oy: 0 }]);
  left.addStrokes([held]);
  settle();
  expect(pixels(right).some((value) => value > 0)).toBe(true);
});

test('a new sticker on a clean wall costs no texture, but erases beyond the seam', () => {
  const { left, right, join } = createPanels();
  join(left, right);
  right.addStrokes([line([0.01, 0.4], [0.01, 0.6])]);
  settle();
  left.reset();
  expect(alphaAt(right, 0.01, 0.5)).toBeGreaterThan(100);
  left.addStrokes([line([0.99, 0.4], [0.99, 0.6], { size: 60, erase: true })]);
  settle();
  expect(left.texture).toBeNull();
  expect(alphaAt(right, 0.01, 0.5)).toBeLessThan(50);
  left.addStrokes([line([0.2, 0.5], [0.8, 0.5])]);
  settle();
  expect(alphaAt(left, 0.5, 0.5)).toBeGreaterThan(100);
});

test('the first upload is whole, then small changes are copied, each for itself', () => {
  const surface = createSurface();
  surface.addStrokes([line([0.1, 0.1], [0.2, 0.1], { tilt: null })]);
  settle();
  expect([renderer.full.length, renderer.parts.length]).toEqual([1, 0]);

  const corners: [number, number][] = [
    [0.05, 0.9],
    [0.95, 0.1],
  ];
  surface.addStrokes(corners.map((corner) => line(corner, corner)));
  settle();
  expect(renderer.full).toHaveLength(1);
  expect(renderer.parts).toHaveLength(2);
  for (const [i, [u, v]] of corners.entries()) {
    const { width, height, x, y } = renderer.parts[i];
    expect(x + width / 2).toBeCloseTo(u * 512, -1);
    expect(y + height / 2).toBeCloseTo((1 - v) * 512, -1);
    expect(Math.max(width, height)).toBeLessThan(80);
  }

  surface.addStrokes([line([0, 0], [1, 1], { tilt: null })]);
  settle();
  expect([renderer.full.length, renderer.parts.length]).toEqual([2, 2]);
});

test('a failed copy switches copying off for good', () => {
  const warning = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const surface = createSurface();
  surface.addStrokes([line([0.1, 0.1], [0.2, 0.1])]);
  settle();
  vi.spyOn(renderer, 'copyTextureToTexture').mockImplementation(() => {
    throw new Error('not here');
  });
  surface.addStrokes([line([0.1, 0.8], [0.1, 0.8], { tilt: null })]);
  settle();
  expect(renderer.full).toHaveLength(2);
  expect(warning.mock.calls[0][0]).toBe('Partial texture upload disabled, falling back to full upload:');
  expect(paintOpts.partialUpload).toBe(false);
});

test('complete uploads are spread over the frames, except while loading; hidden walls take none', () => {
  const paint = () => {
    for (let id = 1; id <= 6; id++) createSurface(id).addStrokes([line([0.1, 0.1], [0.2, 0.1])]);
  };
  // Steady frames of 10 ms, so that no frame counts as slow.
  let now = performance.now() + 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  for (let frame = 0; frame < 60; frame++, now += 10) PaintSurface.updateActive();
  for (const id of [7, 8]) {
    const hidden = createSurface(id);
    hidden.isShown = () => false;
    hidden.addStrokes([line([0.1, 0.1], [0.2, 0.1])]);
  }
  paint();
  PaintSurface.updateActive();
  // The budget test sees no time pass, so all points are drawn.
  expect([renderer.full.length, PaintSurface.activeCount()]).toEqual([1, 5]);
  PaintSurface.updateActive(14);
  expect([renderer.full.length, PaintSurface.activeCount()]).toEqual([6, 0]);
});

test('the loading screen waits for what the server owed, not for what is painted since; it is uploaded once', () => {
  let now = performance.now() + 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 1));
  const wall = createSurface();
  wall.addStrokes(sampleStrokes(5));
  PaintSurface.updateActive(14);
  PaintSurface.allCame();
  for (let frame = 0; PaintSurface.owedCount() > 0; frame++) {
    expect([frame < 500, renderer.full.length]).toEqual([true, 0]);
    wall.addStrokes(sampleStrokes(1, frame));
    PaintSurface.updateActive(14);
  }
  expect([renderer.full.length, renderer.parts.length, PaintSurface.activeCount()]).toEqual([1, 0, 1]);
});

test('a hidden surface is uploaded when it is drawn, not before', () => {
  const surface = createSurface();
  surface.isShown = () => false;
  surface.addStrokes([line([0.1, 0.1], [0.2, 0.1])]);
  settle();
  expect(renderer.full).toHaveLength(0);
  expect(surface.texture!.version).toBeGreaterThan(0);
});

test('beyond the budget resting canvases are packed, and come back unchanged to be painted on', async () => {
  const kept = { ...paintMemory };
  Object.assign(paintMemory, { canvasBytes: 3 * 2 ** 20, restMs: 50 });
  try {
    const strokes = sampleStrokes(10);
    const walls = Array.from({ length: 8 }, (_, index) => createSurface(index + 1));
    for (const wall of walls) wall.addStrokes(strokes);
    const isSmall = () => PaintSurface.activeCount() === 0 && paintBytes().canvases < 3 * 2 ** 20;
    await whileDrawing(isSmall).toBe(true);
    const packed = walls.find((wall) => wall.texture!.image.width === 1)!;
    const reference = createSurface(packed.id);
    reference.addStrokes(strokes);
    for (const surface of [packed, reference]) surface.addStrokes([line([0.1, 0.1], [0.9, 0.9])]);
    paintMemory.canvasBytes = 2 ** 30;
    await rest();
    expect(pixels(packed).equals(pixels(reference))).toBe(true);
  } finally {
    Object.assign(paintMemory, kept);
  }
});

test('an eraser over two packed walls finds both unpacked, however long one takes', async () => {
  const kept = { ...paintMemory };
  const { left, right, join } = createPanels();
  join(left, right);
  for (const panel of [left, right]) panel.addStrokes([line([0.1, 0.5], [0.9, 0.5])]);
  await rest();
  for (const panel of [left, right]) await panel.picture.pack();
  let now = performance.now();
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const unpack = createImageBitmap;
  let calls = 0;
  vi.spyOn(globalThis, 'createImageBitmap').mockImplementation(async (blob: ImageBitmapSource) => {
    const until = now + (++calls % 2 === 0 ? 3000 : 0);
    while (now < until) await new Promise((resolve) => setTimeout(resolve));
    return unpack(blob);
  });
  Object.assign(paintMemory, { canvasBytes: 0, restMs: 2000 });
  try {
    left.addStrokes([eraser]);
    for (let frame = 0; frame < 300 && left.hasWork; frame++) {
      now += 1100;
      PaintSurface.updateActive(PLENTY);
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
    expect(left.hasWork).toBe(false);
  } finally {
    Object.assign(paintMemory, kept);
  }
});

test.each([
  ['is painted on', false, true],
  ['is packed', true, false],
  ['is painted on while it is unpacked', true, true],
])('the surface that replaces one takes over its paint: it %s', async (_, isPacked, isPainted) => {
  const [before, after, expected] = [createSurface(), createSurface(), createSurface()];
  for (const surface of [before, expected]) surface.addStrokes(sampleStrokes(5));
  await rest();
  if (isPacked) await before.picture.pack();
  for (const surface of isPainted ? [before, expected] : []) {
    const stroke = line([0.1, 0.1], [0.9, 0.9]);
    const rng = surface.createRng(strokeSeed(stroke));
    for (let i = 0; i < stroke.n; i++) surface.drawPoint(stroke, i, rng);
    surface.commitStroke(stroke);
  }
  after.adopt(before);
  before.reset();
  await rest();
  const opacity = (surface: PaintSurface) => pixels(surface).filter((_, i) => i % 4 === 3);
  const wanted = opacity(expected);
  // Old paint that comes later is laid under the new, which rounds differently.
  expect(opacity(after).every((value, i) => Math.abs(value - wanted[i]) < 4)).toBe(true);
});

test('textures of walls that stay hidden are freed', () => {
  let now = performance.now() + 5000;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const surface = createSurface();
  let shown = true;
  surface.isShown = () => shown;
  surface.addStrokes([line([0.1, 0.1], [0.2, 0.1])]);
  settle();
  expect(paintBytes().textures).toBeGreaterThan(2 ** 20);
  const freed = vi.fn();
  surface.texture!.addEventListener('dispose', freed);
  shown = false;
  for (const seconds of [10, 10, 15]) {
    expect(freed).not.toHaveBeenCalled();
    now += seconds * 1000;
    PaintSurface.updateActive();
  }
  expect(freed).toHaveBeenCalledOnce();
  expect(paintBytes().textures).toBe(0);
});

test('the second canvas of a wall counts as paint memory, and goes when nobody paints', () => {
  const pass = holdClock();
  paintLatency.ms = 200;
  pass(6000);
  const painter = createSurface();
  const before = paintBytes().canvases;
  paint(painter, own);
  painter.addStrokes(wall.map((stroke) => ({ ...stroke })));
  pass(0);
  const canvas = painter.W * painter.H * 4;
  expect(paintBytes().canvases - before).toBe(2 * canvas);
  for (let second = 0; second < 8; second++) pass(1000);
  expect(paintBytes().canvases - before).toBe(canvas);
});

test('a machine that shows few frames draws as much paint in the same time', () => {
  let now = performance.now() + 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 0.5));
  const wall = createSurface();
  const [usual, slow] = [16, 100].map((frameMs) => {
    for (let frame = 0; frame < 60; frame++, now += frameMs) PaintSurface.updateActive();
    wall.addStrokes(sampleStrokes(20));
    const start = now;
    for (let next = now; wall.hasWork; now = next += frameMs) PaintSurface.updateActive();
    return now - start;
  });
  expect(slow).toBeLessThan(1.5 * usual);
});
