/*
 * Paints wooden floors as generators that pause after each row, so the caller can spread the work.
 * The dark ground goes down first and shows through as joints, because each piece is painted a
 * pixel short. Noise comes last, over the whole finished picture. The sizes are fixed numbers that
 * add up to 512 pixels, whatever N is.
 */
import { _flC, _flWrap, _pvNoise, type Ctx, clipped, cover, type Draw, dot, type Rgb } from './canvasTexture';
import type { FloorPainter } from './groundTextures';

// 512 pixels are 2 m. Every board takes its random numbers before it is drawn, since what crosses the
// right edge is drawn a second time at the left.

/** Boards 12.5 cm wide in tones around `base`. */
export function paintPlanks(base: Rgb, spread: number): FloorPainter {
  return function* (ctx, N, draw) {
    cover(ctx, N, [22, 15, 9]);
    for (let row = 0; row < 16; row++) {
      const part = () => Math.round(512 * (0.25 + draw() * 0.15));
      const boards = [256, 256];
      // About half of the rows have three boards: a and b are 128 to 205 pixels long and the third
      // takes the rest, 102 to 256. The lengths must add up to 512 so that the row closes where it
      // wraps.
      if (draw() >= 0.5) {
        const a = part();
        const b = part();
        boards.splice(0, 2, a, b, 512 - a - b);
      }
      let x = Math.floor(draw() * 512);
      for (const length of boards) {
        const board = plankLook(draw, length);
        // x may run past the right edge: from a start of 400, the second board of 256 begins at
        // 656, which is 144 again.
        _flWrap(N, x % N, length, (left) => paintPlank(ctx, left, row * 32, length, base, spread, board));
        x += length;
      }
      yield;
    }
    yield* _pvNoise(ctx, N, N, 9, 21);
  };
}

type PlankLook = ReturnType<typeof plankLook>;

function plankLook(draw: Draw, length: number) {
  const tone = (draw() - 0.5) * 2;
  const warmth = (draw() - 0.5) * 10;
  const grain = Array.from({ length: 9 }, () => ({
    offset: 2 + draw() * 26,
    alpha: 0.06 + draw() * 0.14,
    dark: draw() < 0.7,
    amplitude: 0.4 + draw() * 1.2,
    frequency: 0.01 + draw() * 0.02,
    phase: draw() * 6.28,
  }));
  // Even the shortest board of 102 pixels leaves a range of 42 here, and 30 pixels from either end
  // are enough for the widest ring, 1.6 * 5.5 * 2.6 = 22.9.
  const knot =
    draw() < 0.12
      ? { x: 30 + draw() * (length - 60), y: 9 + draw() * 14, radius: 3 + draw() * 2.5 }
      : undefined;
  return { tone, warmth, grain, knot };
}

function paintPlank(
  ctx: Ctx,
  left: number,
  top: number,
  length: number,
  base: Rgb,
  spread: number,
  look: PlankLook,
): void {
  const d = look.tone * spread;
  const [r, g, b] = base;
  clipped(ctx, left, top, length - 1, 31, () => {
    ctx.fillStyle = _flC(r + d + look.warmth, g + 0.85 * d, b + 0.65 * d - 0.5 * look.warmth);
    ctx.fillRect(left, top, length - 1, 31);
    ctx.lineWidth = 1;
    for (const line of look.grain) {
      ctx.strokeStyle = line.dark ? `rgba(40,22,8,${line.alpha})` : `rgba(255,230,190,${line.alpha * 0.7})`;
      ctx.beginPath();
      for (let x = 0; x <= length + 8; x += 8) {
        // The wave counts from the board's own left end, so the copy at the other edge continues
        // it without a break.
        ctx.lineTo(left + x, top + line.offset + line.amplitude * Math.sin(x * line.frequency + line.phase));
      }
      ctx.stroke();
    }
    if (look.knot) paintKnot(ctx, left + look.knot.x, top + look.knot.y, look.knot.radius);
  });
  dot(ctx, '#fff', 0.07, left, top, length - 1, 1);
  dot(ctx, '#000', 0.28, left, top + 30, length - 1, 1);
}

function paintKnot(ctx: Ctx, x: number, y: number, radius: number): void {
  ctx.fillStyle = 'rgba(48,26,10,0.6)';
  ctx.beginPath();
  ctx.ellipse(x, y, 1.6 * radius, radius, 0, 0, 2 * Math.PI);
  ctx.fill();
  ctx.strokeStyle = 'rgba(48,26,10,0.3)';
  for (const scale of [1.9, 2.6]) {
    ctx.beginPath();
    ctx.ellipse(x, y, 1.6 * radius * scale, 0.8 * radius * scale, 0, 0, 2 * Math.PI);
    ctx.stroke();
  }
}

/** Blocks of 25 cm, each of four staves. */
export const paintParquet: FloorPainter = function* (ctx, N, draw) {
  cover(ctx, N, [28, 19, 12]);
  for (let row = 0; row < 8; row++) {
    for (let column = 0; column < 8; column++) {
      const flat = (column + row) % 2 === 0;
      for (let stave = 0; stave < 4; stave++) {
        // The block in column 1, row 0 is upright, so its stave 2 starts at x = 64 + 32 = 96 and
        // is 15 wide and 63 high.
        const x = column * 64 + (flat ? 0 : stave * 16);
        const y = row * 64 + (flat ? stave * 16 : 0);
        const w = flat ? 63 : 15;
        const h = flat ? 15 : 63;
        const d = (draw() - 0.5) * 34;
        clipped(ctx, x, y, w, h, () => {
          ctx.fillStyle = _flC(158 + d, 112 + 0.8 * d, 66 + 0.6 * d);
          ctx.fillRect(x, y, w, h);
          ctx.lineWidth = 1;
          for (let i = 0; i < 3; i++) {
            // Taking random numbers while painting works here, since no stave crosses the edge to
            // be painted twice.
            ctx.strokeStyle = `rgba(60,34,14,${0.08 + draw() * 0.12})`;
            const from = 2 + draw() * 11;
            const to = from + (draw() - 0.5) * 2;
            ctx.beginPath();
            ctx.moveTo(flat ? x : x + from, flat ? y + from : y);
            ctx.lineTo(flat ? x + w : x + to, flat ? y + to : y + h);
            ctx.stroke();
          }
        });
        dot(ctx, '#fff', 0.09, x, y, w, 1);
        dot(ctx, '#000', 0.22, x, y + h - 1, w, 1);
      }
    }
    yield;
  }
  yield* _pvNoise(ctx, N, N, 7, 22);
};
