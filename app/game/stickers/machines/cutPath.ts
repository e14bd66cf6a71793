export interface Point {
  x: number;
  y: number;
}

/** The way of the blade clockwise round a square, from its upper left corner; `share` of it is cut. */
export function cutPath(x: number, y: number, edge: number, share: number): Point[] {
  const corners = [
    { x, y },
    { x: x + edge, y },
    { x: x + edge, y: y + edge },
    { x, y: y + edge },
    { x, y },
  ];
  const sides = Math.min(4, share * 4);
  const whole = Math.floor(sides);
  const path = corners.slice(0, whole + 1);
  const [from, to] = [corners[whole], corners[whole + 1]];
  const rest = sides - whole;
  if (rest > 0) path.push({ x: from.x + (to.x - from.x) * rest, y: from.y + (to.y - from.y) * rest });
  return path;
}
