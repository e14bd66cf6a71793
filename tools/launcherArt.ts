/** Draws the launcher's wall and the shell's icon: npx tsx tools/launcherArt.ts */
import { writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { createCanvas, Path2D, type SKRSContext2D } from '@napi-rs/canvas';
import { mulberry32 } from '../app/game/sim/random';

/** Each letter in a box of 60 × 90. */
const LETTERS = new Map([
  ['M', 'M0 90 L4 0 L30 48 L56 0 L60 90'],
  ['U', 'M0 0 L2 62 Q6 90 30 90 Q54 90 58 62 L60 0'],
  ['R', 'M0 90 L2 0 L34 2 Q58 6 56 27 Q54 46 6 50 M28 50 L60 90'],
  ['A', 'M0 90 L28 0 L60 90 M12 58 L50 56'],
  ['L', 'M4 0 L0 88 L54 90'],
  ['Y', 'M0 0 L30 46 L60 0 M30 46 L28 90'],
  ['X', 'M0 0 L60 90 M58 0 L2 90'],
]);

/** From one letter of the piece to the next. */
const STEP = 74;

/**
 * The fixed seed makes each run draw the same wall, as long as the calls of random() keep their
 * number and order. One call more shifts all that is drawn after it.
 */
const random = mulberry32(7);
const folder = resolve(import.meta.dirname, '../app');
writeFileSync(`${folder}/launcher/wall.webp`, await drawWall(1880, 1160).encode('webp', 78));
writeFileSync(`${folder}/icon.ico`, iconFile([16, 32, 48, 256]));

function drawWall(width: number, height: number) {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  drawBricks(context, width, height);

  // Shift, tilt and scale hold for the piece alone: without restore() the light below would be
  // tilted and enlarged too.
  context.save();
  context.translate(width * 0.47, height * 0.07);
  context.rotate(-0.09);
  context.scale(3.6, 3.6);
  drawPiece(context, 'MRLX');
  context.restore();

  // The street lamp stands to the right, the rest lies in the dark.
  context.globalCompositeOperation = 'multiply';
  // Multiplying leaves the wall nearly as it is where the gradient is pale and darkens it
  // elsewhere. Beyond the outer circle, 1410 px for a width of 1880, the last colour goes on: a
  // red of 26 out of 255 keeps about a tenth.
  const lamp = context.createRadialGradient(width * 0.7, 0, 60, width * 0.7, height * 0.1, width * 0.75);
  lamp.addColorStop(0, '#fff0d8');
  lamp.addColorStop(0.45, '#9a93a8');
  lamp.addColorStop(1, '#1a1d2a');
  context.fillStyle = lamp;
  context.fillRect(0, 0, width, height);
  return canvas;
}

function drawBricks(context: SKRSContext2D, width: number, height: number) {
  context.fillStyle = '#24262e';
  context.fillRect(0, 0, width, height);
  const [brickWidth, brickHeight, joint] = [118, 42, 4];
  for (let row = 0; row * brickHeight < height; row++) {
    // Odd rows start half a brick further left, at -59, so that joints don't meet. The joints are
    // the background, left free by drawing 114 × 38 of each 118 × 42.
    for (let x = (row % 2) * (-brickWidth / 2); x < width; x += brickWidth) {
      const light = 27 + random() * 9;
      context.fillStyle = `hsl(${220 + random() * 25} ${8 + random() * 6}% ${light}%)`;
      context.fillRect(x, row * brickHeight, brickWidth - joint, brickHeight - joint);
    }
  }
  for (let i = 0; i < 26_000; i++) {
    context.fillStyle = random() < 0.5 ? '#ffffff0d' : '#0000001f';
    context.fillRect(random() * width, random() * height, 1 + random() * 4, 1 + random() * 2);
  }
}

/** A sprayed piece: cloud, dark outline, fill from warm to cold, shine, drips and overspray. */
function drawPiece(context: SKRSContext2D, word: string) {
  const letters = [...word].map((letter, i) => {
    const path = new Path2D();
    // The slant moves a point left by 0.12 of its height value, 10.8 at the foot (y = 90). The 10
    // added to e makes up for it: the first foot lands at -0.8. Every second letter hangs 9 lower.
    const place = { a: 1, b: 0, c: -0.12, d: 1, e: i * STEP + 10, f: (i % 2) * 9 };
    path.addPath(new Path2D(LETTERS.get(letter)), place);
    return path;
  });
  const end = letters.length * STEP;
  context.lineCap = 'round';
  context.lineJoin = 'round';

  const stroke = (letter: Path2D, width: number, style: string | CanvasGradient, blur = 0) => {
    context.lineWidth = width;
    context.strokeStyle = style as string;
    context.shadowBlur = blur;
    context.shadowColor = '#3dd6ff';
    context.stroke(letter);
    context.shadowBlur = 0;
  };
  // All clouds come before the first outline: each reaches 31 beyond its letter's line, over a gap
  // of 14, and would cover a neighbour that was already finished.
  for (const letter of letters) stroke(letter, 62, '#2f9fc4', 60);
  for (let i = 0; i < 9; i++)
    drip(context, random() * end, 108 + random() * 10, 3, 20 + random() * 45, '#2f9fc4');
  // Spans 0 to 100 because the lowered letters end at 99; all letters share one run of colour.
  const fill = context.createLinearGradient(0, 0, 0, 100) as unknown as CanvasGradient;
  fill.addColorStop(0, '#ffb03a');
  fill.addColorStop(0.5, '#ff5470');
  fill.addColorStop(1, '#8a4bd6');
  // Fill over outline leaves a dark rim of (39 - 27) / 2 = 6. Letter by letter, so each one
  // overlaps the one before it.
  for (const letter of letters) {
    stroke(letter, 39, '#12141c');
    stroke(letter, 27, fill);
    context.save();
    context.translate(-4, -5);
    stroke(letter, 2.4, '#ffffffb0');
    context.restore();
  }
  for (let i = 0; i < 7; i++) drip(context, random() * end, 96, 2.4, 12 + random() * 34, '#8a4bd6');
  for (let i = 0; i < 900; i++) {
    // The sum of two random numbers gathers around 1, so most specks lie near y = 50, the middle
    // of the letters, and few at -45 or 145.
    const [x, y] = [random() * (end + 60) - 30, (random() + random()) * 95 - 45];
    context.fillStyle = ['#3dd6ff40', '#ff547040', '#ffb03a40'][i % 3];
    context.beginPath();
    // An end angle of 7 is more than a full turn, which closes the circle.
    context.arc(x, y, 0.2 + random() * 0.9, 0, 7);
    context.fill();
  }
}

/**
 * Takes line cap and shadow from the context: callers set round caps and switch the glow off
 * first.
 */
function drip(context: SKRSContext2D, x: number, y: number, width: number, length: number, color: string) {
  context.lineWidth = width;
  context.strokeStyle = color;
  context.beginPath();
  context.moveTo(x, y);
  context.lineTo(x, y + length);
  context.stroke();
}

/** A spray of lime on the night: the letter M, dripping. */
function drawIcon(size: number): Buffer {
  const canvas = createCanvas(size, size);
  const context = canvas.getContext('2d');
  // From here on everything is measured in a square of 128, whatever the size.
  context.scale(size / 128, size / 128);
  context.beginPath();
  context.roundRect(2, 2, 124, 124, 26);
  context.fillStyle = '#161a22';
  context.fill();
  context.clip();
  context.translate(29, 24);
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.strokeStyle = '#c6ff3d';
  // At 16 pixels one unit is an eighth of a pixel, so small icons get a thicker line and go
  // without glow and drip.
  context.lineWidth = size < 40 ? 21 : 18;
  // Makes the letter's 60 × 90 about 70 × 74, which the shift by 29 centres across the square.
  context.scale(1.16, 0.82);
  if (size >= 48) {
    context.shadowBlur = size / 9;
    context.shadowColor = '#c6ff3d90';
  }
  context.stroke(new Path2D(LETTERS.get('M')));
  context.shadowBlur = 0;
  if (size >= 48) drip(context, 61, 90, 6, 24, '#c6ff3d');
  return canvas.toBuffer('image/png');
}

/** An icon file of PNG pictures. */
function iconFile(sizes: number[]): Buffer {
  const pictures = sizes.map(drawIcon);
  // Six bytes of header, then 16 for each picture; bytes not written below stay zero.
  const head = Buffer.alloc(6 + 16 * sizes.length);
  head.writeUInt16LE(1, 2);
  head.writeUInt16LE(sizes.length, 4);
  let offset = head.length;
  for (const [i, size] of sizes.entries()) {
    const at = 6 + 16 * i;
    // One byte holds each side, and 256 doesn't fit: 256 % 256 gives 0, which the format reads as
    // 256.
    head[at] = head[at + 1] = size % 256;
    head.writeUInt16LE(1, at + 4);
    head.writeUInt16LE(32, at + 6);
    head.writeUInt32LE(pictures[i].length, at + 8);
    // Counted from the start of the file: with four sizes the first picture lies at 6 + 16 * 4 =
    // 70. The pictures must be joined in this same order.
    head.writeUInt32LE(offset, at + 12);
    offset += pictures[i].length;
  }
  return Buffer.concat([head, ...pictures]);
}
