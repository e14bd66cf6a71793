/*
 * Paints repeating floor pictures on a canvas, each painter being a generator that yields between
 * portions of work so that its caller can pause it. A painter lays a ground colour or whole tiles,
 * adds stones, stains and grains on top, and ends by handing over to `_pvNoise` for a last layer.
 * All variation comes from `draw`, so the order and number of its calls decide the picture: one
 * call added or removed changes everything painted after it. What could reach an edge is either
 * kept inside the picture or drawn again on the other side.
 */
import {
  _flC,
  _flWrap,
  _pvNoise,
  bevel,
  type Ctx,
  clipped,
  cover,
  type Draw,
  dot,
  everywhere,
  hairline,
  type Rgb,
  stain,
} from './canvasTexture';
import type { FloorPainter } from './groundTextures';

// 512 pixels are 2 m. Every stone and slab takes its random numbers before it is drawn, since what
// crosses the right edge is drawn a second time at the left.

/** Makes a rounded rectangle the current path. */
function _flRound(ctx: Ctx, x: number, y: number, w: number, h: number, r: number): void {
  // This only sets the path; the caller fills and strokes it. `r` must stay at or below half the
  // shorter side, or the corner arcs no longer fit. Setts keep to that: at least 27 pixels a side,
  // with corners below 9.
  ctx.beginPath();
  ctx.moveTo(x + r, y);
  ctx.arcTo(x + w, y, x + w, y + h, r);
  ctx.arcTo(x + w, y + h, x, y + h, r);
  ctx.arcTo(x, y + h, x, y, r);
  ctx.arcTo(x, y, x + w, y, r);
  ctx.closePath();
}

/** Polished slabs of 1 m. */
export const paintMarble: FloorPainter = function* (ctx, N, draw) {
  // This grey stays visible as the joint. With an inset of 1 the slabs cover 1 to 255 and 257 to
  // 511, which leaves 2 pixels between them and 1 at each edge, again 2 where the picture repeats.
  cover(ctx, N, [74, 74, 78]);
  for (const [x, y, side] of slabs(2, 1)) {
    // Stains and veins start anywhere in the slab and may run out of it. The clip cuts them at the
    // joint, which also keeps them from being broken off at the edge of the picture.
    clipped(ctx, x, y, side, side, () => {
      const d = (draw() - 0.5) * 14;
      ctx.fillStyle = _flC(232 + d, 230 + d, 226 + d);
      ctx.fillRect(x, y, side, side);
      for (let i = 0; i < 7; i++) {
        const cx = x + draw() * side;
        const cy = y + draw() * side;
        const radius = 40 + draw() * 80;
        stain(ctx, cx, cy, radius, '170,172,182', 0.1 + draw() * 0.12);
      }
      for (let i = 0; i < 6; i++) {
        let px = x + draw() * side;
        let py = y + draw() * side;
        let heading = draw() * 6.283;
        ctx.lineWidth = 0.5 + draw() * 1.5;
        ctx.strokeStyle = `rgba(86,90,104,${0.12 + draw() * 0.3})`;
        ctx.beginPath();
        ctx.moveTo(px, py);
        // A vein is a walk of 40 steps of 9 pixels. Each step turns it by at most 0.35 radians
        // from its last heading, so it bends gently instead of zigzagging.
        for (let step = 0; step < 40; step++) {
          heading += (draw() - 0.5) * 0.7;
          px += Math.cos(heading) * 9;
          py += Math.sin(heading) * 9;
          ctx.lineTo(px, py);
        }
        ctx.stroke();
      }
    });
    bevel(ctx, x, y, side, side, 0.35, 0.18);
    yield;
  }
  yield* _pvNoise(ctx, N, N, 5, 23);
};

/** Light and dark tiles of 25 cm. */
export const paintChecker: FloorPainter = function* (ctx, N, draw) {
  for (let row = 0; row < 8; row++) {
    for (let column = 0; column < 8; column++) {
      const x = column * 64;
      const y = row * 64;
      const d = (draw() - 0.5) * 8;
      // Eight tiles a side is an even number, so the pattern also alternates across the edges: in
      // row 0, column 7 is dark and meets the light column 0 of the next repeat.
      ctx.fillStyle =
        (column + row) % 2 === 0 ? _flC(236 + d, 235 + d, 229 + d) : _flC(36 + d, 36 + d, 40 + d);
      ctx.fillRect(x, y, 64, 64);
      const light = ctx.createLinearGradient(x, y, x + 64, y + 64);
      light.addColorStop(0, 'rgba(255,255,255,0.1)');
      light.addColorStop(1, 'rgba(0,0,0,0.08)');
      ctx.fillStyle = light;
      ctx.fillRect(x, y, 64, 64);
      // Each tile draws its joint only along its top and left; the neighbours, or the next repeat
      // of the picture, close the other two sides.
      dot(ctx, 'rgb(120,120,124)', 0.9, x, y, 64, 1.5);
      dot(ctx, 'rgb(120,120,124)', 0.9, x, y, 1.5, 64);
    }
    yield;
  }
  yield* _pvNoise(ctx, N, N, 7, 24);
};

/** Bricks of 25 × 12.5 cm in running bond. */
export function paintBricks(pick: (draw: Draw) => Rgb): FloorPainter {
  // `pick` is called once for each brick, before its specks are drawn at random, so a picker that
  // takes another number of draws also moves the specks.
  return function* (ctx, N, draw) {
    cover(ctx, N, [86, 82, 76]);
    for (let row = 0; row < 16; row++) {
      for (let brick = 0; brick < 8; brick++) {
        const colour = _flC(...pick(draw));
        const specks = Array.from({ length: 36 }, () => ({
          x: 2 + draw() * 58,
          y: 2 + draw() * 26,
          dark: draw() < 0.55,
        }));
        const y = row * 32 + 1;
        // Odd rows are shifted by half a brick, so their last one runs from 480 to 544 and has to
        // appear at the left as well. The 16 rows are an even number, which keeps the bond intact
        // from bottom to top. The face of 61 by 29 leaves 3 pixels of mortar in its cell of 64 by
        // 32.
        _flWrap(N, brick * 64 + (row % 2) * 32, 64, (left) => {
          const x = left + 1;
          ctx.fillStyle = colour;
          ctx.fillRect(x, y, 61, 29);
          for (const speck of specks) {
            dot(ctx, speck.dark ? '#000' : '#fff', speck.dark ? 0.14 : 0.12, x + speck.x, y + speck.y);
          }
          dot(ctx, '#fff', 0.14, x, y, 61, 1);
          dot(ctx, '#000', 0.25, x, y + 28, 61, 1);
        });
      }
      yield;
    }
    yield* _pvNoise(ctx, N, N, 9, 25);
  };
}

/**
 * Green and blue follow the red only in part, so that a darker brick stays reddish. With d = 10
 * and a burnt brick the result is 156 + 10 - 30 = 136, 72 + 5 - 15 = 62 and 52 + 4 - 12 = 44.
 */
export function pickKlinker(draw: Draw): Rgb {
  const d = (draw() - 0.5) * 40;
  const burnt = draw() < 0.15 ? -30 : 0;
  return [156 + d + burnt, 72 + 0.5 * d + 0.5 * burnt, 52 + 0.4 * d + 0.4 * burnt];
}

/**
 * All three channels move by the same amount, so a paver changes in brightness but stays grey; red
 * lies between 109 and 161.
 */
export function pickPaver(draw: Draw): Rgb {
  const d = (draw() - 0.5) * 30;
  const dark = draw() < 0.2 ? -22 : 0;
  return [146 + d + dark, 146 + d + dark, 144 + d + dark];
}

/** Slabs of 50 cm. */
export const paintGranite: FloorPainter = function* (ctx, N, draw) {
  cover(ctx, N, [50, 50, 54]);
  for (const [x, y, side] of slabs(4, 1)) {
    const d = (draw() - 0.5) * 26;
    ctx.fillStyle = _flC(128 + d, 128 + d, 132 + d);
    ctx.fillRect(x, y, side, side);
    for (let i = 0; i < 520; i++) {
      const t = draw();
      // One number picks the kind of grain: 45 % are dark, the next 35 % light and the remaining
      // 20 % reddish.
      const [colour, alpha]: [string, number] =
        t < 0.45 ? ['rgb(18,18,22)', 0.45] : t < 0.8 ? ['rgb(236,236,242)', 0.4] : ['rgb(172,122,120)', 0.35];
      const size = draw() < 0.75 ? 1 : 2;
      // Offsets below 124 plus a grain of at most 2 pixels stay within the slab side of 126, so no
      // clip is needed here.
      const gx = x + draw() * 124;
      dot(ctx, colour, alpha, gx, y + draw() * 124, size, size);
    }
    bevel(ctx, x, y, side, side, 0.12, 0.25);
    yield;
  }
  yield* _pvNoise(ctx, N, N, 8, 26);
};

/** Old cobbles in rows of 12.5 cm. */
export const paintSetts: FloorPainter = function* (ctx, N, draw) {
  cover(ctx, N, [36, 33, 30]);
  for (let row = 0; row < 16; row++) {
    let x = 0;
    const widths = settWidths(draw);
    // The row starts at a random place so that the joints of neighbouring rows seldom line up.
    // With a start of 500, a first stone 40 wide runs to 540, and its last 28 pixels belong at the
    // left.
    const start = Math.floor(draw() * 512);
    for (const width of widths) {
      // The shift of at most 1 pixel and the height below 31 are matched to the insets of the
      // outline: it stays between 0.5 and 511.5 even in the first and last row. Stones therefore
      // need wrapping only sideways; larger values would cut them at the top or bottom.
      const y = row * 32 + (draw() - 0.5) * 2;
      const height = 29 + draw() * 2;
      const tone = 112 + draw() * 44;
      const warmth = (draw() - 0.5) * 14;
      const corner = 6 + draw() * 3;
      const specks = Array.from({ length: 14 }, () => ({
        x: 3 + draw() * (width - 6),
        y: 3 + draw() * (height - 6),
        dark: draw() < 0.5,
      }));
      _flWrap(N, (start + x) % N, width, (left) => {
        const cx = left + width / 2;
        const cy = y + height / 2;
        // The bright centre sits 3 pixels above the middle, which makes the stone look domed and
        // lit from above. Warmth is added to red and taken from blue, so it shifts the tint more
        // than the brightness.
        const dome = ctx.createRadialGradient(cx, cy - 3, 2, cx, cy, 0.7 * width);
        dome.addColorStop(0, _flC(tone + 18 + warmth, tone + 16, tone + 10 - warmth));
        dome.addColorStop(1, _flC(tone - 22 + warmth, tone - 22, tone - 26 - warmth));
        _flRound(ctx, left + 1.5, y + 1.5, width - 3, height - 2, corner);
        ctx.fillStyle = dome;
        ctx.fill();
        ctx.strokeStyle = 'rgba(0,0,0,0.3)';
        ctx.lineWidth = 1;
        ctx.stroke();
        for (const speck of specks) {
          dot(ctx, speck.dark ? '#000' : '#fff', speck.dark ? 0.18 : 0.16, left + speck.x, y + speck.y);
        }
      });
      x += width;
    }
    yield;
  }
  yield* _pvNoise(ctx, N, N, 8, 27);
};

/** Stone widths that fill a row of 512 pixels; none is narrower than 30. */
export function settWidths(draw: Draw): number[] {
  const widths: number[] = [];
  for (let rest = 512; rest > 0; ) {
    let width = 30 + Math.floor(draw() * 16);
    // A remainder below 30 is not left over but joined to this stone, so the widths add up to
    // exactly 512 and the loop ends at 0. With 70 left and a drawn width of 41, 29 would remain,
    // so the stone becomes 70 wide; 74 is the most possible.
    if (rest - width < 30) width = rest;
    widths.push(width);
    rest -= width;
  }
  return widths;
}

/** Worn asphalt: blotches, patches, chips, branching cracks and oil. */
export const paintAsphaltOld: FloorPainter = function* (ctx, N, draw) {
  cover(ctx, N, [64, 67, 74]);
  for (let i = 0; i < 30; i++) {
    if (i % 10 === 0) yield;
    const x = draw() * N;
    const y = draw() * N;
    const radius = 40 + draw() * 80;
    const dark = draw() < 0.55;
    const alpha = 0.04 + draw() * 0.05;
    // Position, radius, shade and alpha are settled before this call, so each copy of a blotch
    // that reaches over an edge looks the same and the halves fit together.
    everywhere(x, y, (cx, cy) => {
      if (dark) stain(ctx, cx, cy, radius, '28,30,34', alpha, '64,67,74');
      else stain(ctx, cx, cy, radius, '130,134,142', alpha * 0.6, '64,67,74');
    });
  }
  for (let i = 0; i < 3; i++) {
    const w = 60 + draw() * 80;
    const h = 40 + draw() * 50;
    // A margin of 24 pixels on both sides keeps patches off the edges: one 100 wide starts between
    // 24 and 388 when N is 512.
    const x = 24 + draw() * (N - 48 - w);
    const y = 24 + draw() * (N - 48 - h);
    dot(ctx, 'rgb(38,40,46)', 0.4, x, y, w, h);
    ctx.strokeStyle = 'rgba(14,14,16,0.5)';
    ctx.lineWidth = 1;
    ctx.strokeRect(x, y, w, h);
  }
  for (let i = 0; i < 14000; i++) {
    // The 14000 chips are split into portions of 1500, so the caller gets control back in between.
    if (i % 1500 === 0) yield;
    const light = draw() < 0.5;
    const alpha = light ? 0.06 + draw() * 0.12 : 0.1 + draw() * 0.2;
    const x = Math.floor(draw() * N);
    dot(ctx, light ? 'rgb(170,172,180)' : 'rgb(20,22,26)', alpha, x, Math.floor(draw() * N));
  }
  for (let i = 0; i < 700; i++) {
    const alpha = 0.1 + draw() * 0.18;
    const x = draw() * N;
    dot(ctx, 'rgb(150,152,158)', alpha, x, draw() * N, 2, 2);
  }
  ctx.strokeStyle = 'rgba(12,12,14,0.78)';
  for (let i = 0; i < 5; i++) {
    const x = 40 + draw() * 432;
    const y = 40 + draw() * 432;
    const heading = draw() * 6.283;
    // The count is 26 to 37, always above the 20 that `crack` asks for, so each of these five may
    // branch.
    const steps = 26 + Math.floor(draw() * 12);
    crack(ctx, draw, x, y, heading, steps, 0.8 + draw() * 0.8);
  }
  for (let i = 0; i < 2; i++) {
    const radius = 20 + draw() * 20;
    const x = 60 + draw() * (N - 120);
    stain(ctx, x, 60 + draw() * (N - 120), radius, '14,14,18', 0.4);
  }
  yield;
  yield* _pvNoise(ctx, N, N, 10, 28);
};

/** A crack that stays off the edges, so that the picture still repeats; long ones may branch once. */
function crack(
  ctx: Ctx,
  draw: Draw,
  x0: number,
  y0: number,
  heading0: number,
  steps: number,
  width: number,
): void {
  // Points are held between 10 and 502; a crack that heads for the edge creeps along that limit
  // instead of crossing it.
  const inside = (v: number) => Math.min(502, Math.max(10, v));
  let x = x0;
  let y = y0;
  let heading = heading0;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.moveTo(x, y);
  for (let step = 1; step <= steps; step++) {
    heading += (draw() - 0.5) * 0.9;
    x = inside(x + Math.cos(heading) * (8 + draw() * 6));
    y = inside(y + Math.sin(heading) * (8 + draw() * 6));
    ctx.lineTo(x, y);
    if (steps > 20 && step === 13 && draw() < 0.5) {
      // What has been drawn so far must be stroked first, since the branch begins a path of its
      // own and would discard it. The branch gets 12 steps, too few to branch again, which ends
      // the recursion. Afterwards a new path starts at the same point, so the crack goes on
      // without a gap.
      ctx.stroke();
      crack(ctx, draw, x, y, heading + (draw() < 0.5 ? 0.8 : -0.8), 12, width * 0.7);
      ctx.beginPath();
      ctx.moveTo(x, y);
    }
  }
  ctx.stroke();
}

/** Concrete slabs of 1 m with bitumen joints. */
export const paintSlabs: FloorPainter = function* (ctx, N, draw) {
  cover(ctx, N, [44, 44, 46]);
  for (const [x, y, side] of slabs(2, 3)) {
    clipped(ctx, x, y, side, side, () => {
      const d = (draw() - 0.5) * 18;
      ctx.fillStyle = _flC(152 + d, 153 + d, 156 + d);
      ctx.fillRect(x, y, side, side);
      for (let i = 0; i < 8; i++) {
        const cx = x + draw() * side;
        const cy = y + draw() * side;
        const radius = 30 + draw() * 70;
        if (draw() < 0.6) stain(ctx, cx, cy, radius, '60,58,54', 0.06 + draw() * 0.08, '128,128,128');
        else stain(ctx, cx, cy, radius, '230,230,235', 0.05 + draw() * 0.07, '128,128,128');
      }
      for (let i = 0; i < 1600; i++) {
        const dark = draw() < 0.55;
        const alpha = dark ? 0.05 + draw() * 0.1 : 0.04 + draw() * 0.09;
        const gx = x + draw() * side;
        dot(ctx, dark ? 'rgb(30,30,34)' : 'rgb(240,240,244)', alpha, gx, y + draw() * side);
      }
      if (draw() < 0.5) {
        ctx.strokeStyle = 'rgba(25,25,28,0.55)';
        ctx.lineWidth = 1;
        const cx = x + 20 + draw() * (side - 40);
        hairline(ctx, draw, cx, y + 20 + draw() * (side - 40), 8, 40, 30);
      }
    });
    bevel(ctx, x, y, side, side, 0.14, 0);
    yield;
  }
  // The lines are centred on the slab borders. At 0 and 512 half of each falls outside the canvas,
  // and the two visible halves make one joint of 2 pixels when the picture repeats.
  for (const at of [0, 256, 512]) {
    dot(ctx, 'rgb(22,22,24)', 1, at - 1, 0, 2, N);
    dot(ctx, 'rgb(22,22,24)', 1, 0, at - 1, N, 2);
  }
  yield* _pvNoise(ctx, N, N, 7, 29);
};

/** The slabs of a picture of `count` by `count`, each inset by `inset` pixels, row by row: x, y and side. */
function* slabs(count: number, inset: number): Generator<readonly [x: number, y: number, side: number]> {
  // `count` should divide 512, or the slabs start on fractions of a pixel. For `slabs(4, 1)` the
  // cell is 128, and the third slab of the second row comes out as 257, 129 and 126.
  const cell = 512 / count;
  for (let row = 0; row < count; row++) {
    for (let column = 0; column < count; column++) {
      yield [column * cell + inset, row * cell + inset, cell - 2 * inset];
    }
  }
}
