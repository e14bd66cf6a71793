/** The built-in logos, drawn in pixels from the top left of a square surface. */
export const LOGO_SIZE = 256;

const LIGHT = '#f4f1e8';
const DARK = '#16171a';

type Drawing = (brush: CanvasRenderingContext2D) => void;

const DRAWINGS = new Map<string, Drawing>([
  ['ruzev', drawRuzev],
  ['zirir & ovover', drawBricks],
  ['zorar', drawGhost],
]);

export function drawingOf(makerKey: string): Drawing | undefined {
  return DRAWINGS.get(makerKey);
}

/** The plate of every other maker: up to three initials. */
export function drawInitials(brush: CanvasRenderingContext2D, maker: string): void {
  const words = maker.trim().split(/\s+/).filter(Boolean);
  const initials = words.map((word) => [...word][0]).slice(0, 3);
  fill(brush, DARK, 40, 70, 176, 116);
  fill(brush, LIGHT, 50, 80, 156, 96);
  brush.font = `900 ${initials.length === 3 ? 60 : 78}px Impact, Arial, sans-serif`;
  brush.textAlign = 'center';
  brush.textBaseline = 'middle';
  brush.fillStyle = DARK;
  brush.fillText(initials.join('').toUpperCase() || '?', 128, 130);
}

function drawRuzev(brush: CanvasRenderingContext2D): void {
  outlinedText(brush, 'RUZEV', 128, 108, 66);
  fill(brush, DARK, 22, 150, 212, 44);
  fill(brush, LIGHT, 30, 158, 196, 28);
  brush.save();
  brush.beginPath();
  brush.rect(30, 158, 196, 28);
  brush.clip();
  brush.fillStyle = DARK;
  for (let x = 10; x < 250; x += 28) {
    brush.beginPath();
    brush.moveTo(x, 186);
    brush.lineTo(x + 14, 186);
    brush.lineTo(x + 28, 158);
    brush.lineTo(x + 14, 158);
    brush.fill();
  }
  brush.restore();
}

function drawBricks(brush: CanvasRenderingContext2D): void {
  fill(brush, DARK, 14, 54, 228, 148);
  for (const [row, y] of [62, 106, 150].entries()) {
    for (let column = -1; column <= 3; column++) {
      const left = 22 + (row === 1 ? -33 : 0) + column * 72;
      const [from, to] = [Math.max(22, left), Math.min(234, left + 66)];
      if (to > from) fill(brush, LIGHT, from, y, to - from, 38);
    }
  }
  outlinedText(brush, 'Z&O', 128, 128, 70);
}

function drawGhost(brush: CanvasRenderingContext2D): void {
  brush.beginPath();
  brush.moveTo(66, 150);
  brush.lineTo(66, 82);
  brush.arc(128, 82, 62, Math.PI, 0);
  brush.lineTo(190, 150);
  const wave = 124 / 3;
  for (let x = 190, i = 0; i < 3; i++, x -= wave) brush.quadraticCurveTo(x - wave / 2, 186, x - wave, 150);
  brush.closePath();
  brush.lineJoin = 'round';
  brush.lineWidth = 14;
  brush.strokeStyle = DARK;
  brush.stroke();
  brush.fillStyle = LIGHT;
  brush.fill();
  brush.fillStyle = DARK;
  for (const x of [106, 150]) {
    brush.beginPath();
    brush.ellipse(x, 84, 9, 13, 0, 0, Math.PI * 2);
    brush.fill();
  }
  outlinedText(brush, 'ZORAR', 128, 214, 50);
}

function outlinedText(
  brush: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  size: number,
): void {
  brush.font = `900 ${size}px "Arial Black", Impact, "Helvetica Neue", Arial, sans-serif`;
  brush.textAlign = 'center';
  brush.textBaseline = 'middle';
  brush.lineJoin = 'round';
  brush.lineWidth = Math.max(8, 0.2 * size);
  brush.strokeStyle = DARK;
  brush.strokeText(text, x, y);
  brush.fillStyle = LIGHT;
  brush.fillText(text, x, y);
}

function fill(
  brush: CanvasRenderingContext2D,
  color: string,
  x: number,
  y: number,
  width: number,
  height: number,
) {
  brush.fillStyle = color;
  brush.fillRect(x, y, width, height);
}
