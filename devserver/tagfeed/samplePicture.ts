/*
 * Turns a tag into a JPEG of a brick wall with the tag sprayed on it. Letters become straight
 * lines, and each line is encoded as two strokes, a wide one for the outline and a narrower one
 * for the fill. The strokes are rendered by drawWall, and the result is laid over the bricks.
 * Colors depend on the seed alone.
 */
import { createCanvas } from '@napi-rs/canvas';
import { encodeStrokeStandalone, quantize } from '../../app/game/paint/StrokeCodec';
import { drawWall } from '../wallPictures';

const WALL = { id: 1, widthM: 3, heightM: 3 };
const EDGE = 700;
const PAINTS = [0xc6ff3d, 0xff3d8b, 0x3dd6ff, 0xf5a524, 0xeef1f6, 0xc084fc];
const BRICKS = ['#6d4a41', '#4d5560', '#7a6f5c', '#3f4a48'];

/** Letters as lines on a square of 4 × 6; a gap lifts the can. */
const LETTERS: Readonly<Record<string, string>> = {
  A: '0026 2640 1333',
  B: '0006 0636 3603 0333 3300',
  C: '3606 0600 0030',
  E: '3606 0600 0030 0323',
  F: '0006 0636 0323',
  H: '0006 4046 0343',
  I: '2026',
  J: '4641 4120 2001',
  K: '0006 0346 0340',
  L: '0600 0030',
  M: '0006 0623 2346 4640',
  N: '0006 0640 4046',
  O: '0006 0646 4640 4000',
  P: '0006 0636 3633 3303',
  R: '0006 0636 3633 3303 0340',
  S: '4606 0603 0343 4340 4000',
  T: '0646 2620',
  U: '0600 0040 4046',
  V: '0620 2046',
  X: '0046 0640',
  Z: '0646 4600 0040',
};

/** A piece on a wall, sprayed with the game's own paint. */
export async function samplePicture(tag: string, seed: number): Promise<Buffer> {
  // Paint and outline never match, being 2 apart among 6 colors: seed 3 paints with index 3 and
  // outlines with 5.
  const paint = PAINTS[seed % PAINTS.length];
  const outline = PAINTS[(seed + 2) % PAINTS.length];
  const strokes = [...tag].flatMap((letter, i) => {
    const width = 0.8 / tag.length;
    const place = (digits: string) => {
      // One digit is x, the other y, counted up from the foot of the letter. In a tag of 4 letters
      // each gets a width of 0.2, so x 4 in the second letter lands at 0.1 + 0.2 * (1 + 0.77),
      // about 0.45.
      const [x, y] = [...digits].map(Number);
      return [0.1 + width * (i + x / 5.2), 0.32 + y / 17] as const;
    };
    // '0026' runs from 0, 0 to 2, 6. A character without an entry becomes one diagonal.
    const lines = (LETTERS[letter] ?? '0046')
      .split(' ')
      .map((line) => [line.slice(0, 2), line.slice(2)].map(place));
    // All wide strokes of a letter come before its narrow ones, so the fill follows the complete
    // outline.
    return [
      ...lines.map((line) => stroke(line, outline, 190)),
      ...lines.map((line) => stroke(line, paint, 90)),
    ];
  });
  const wall = await drawWall(WALL, strokes);
  const canvas = createCanvas(EDGE, EDGE);
  const brush = canvas.getContext('2d');
  brush.fillStyle = BRICKS[seed % BRICKS.length];
  brush.fillRect(0, 0, EDGE, EDGE);
  brush.strokeStyle = '#0003';
  for (let row = 0; row * 28 < EDGE; row++) {
    brush.strokeRect(-2, row * 28, EDGE + 4, 28);
    // Joints shift by half a brick: even rows start at 35, odd ones at 0.
    for (let x = row % 2 ? 0 : 35; x < EDGE; x += 70) brush.strokeRect(x, row * 28, 0, 28);
  }
  brush.drawImage(wall, 0, 0, EDGE, EDGE);
  return canvas.encode('jpeg', 82);
}

function stroke(line: readonly (readonly [number, number])[], color: number, size: number): Uint8Array {
  const steps = 14;
  const [[x0, y0], [x1, y1]] = line;
  // Both ends are included, which makes 15 points of three numbers each; n below has to match.
  const pts = Array.from({ length: steps + 1 }, (_, i) => i / steps).flatMap((t) => [
    quantize(x0 + (x1 - x0) * t),
    quantize(y0 + (y1 - y0) * t),
    25,
  ]);
  const [r, g, b] = [color >> 16, (color >> 8) & 255, color & 255];
  return encodeStrokeStandalone({
    cap: 5,
    r,
    g,
    b,
    size,
    flow: 230,
    dense: true,
    n: steps + 1,
    pts,
    tilt: null,
  });
}
