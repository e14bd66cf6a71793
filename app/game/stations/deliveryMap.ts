import type { MoveState, Point } from '../sim/types';
import { type MapEntry, type MapIndex, REACH } from '../world/mapIndex';
import type { PaintObjs } from '../world/mapPaint';
import { drawArrow } from '../world/miniMarkers';
import { drawSpot } from './deliveryJob';

/** Where a pizza goes, and the counter it comes from. */
export interface DeliveryTarget extends Point {
  counter: Point | null;
  label: string;
}

export interface DeliveryMapEnv {
  own: Readonly<MoveState>;
  aim: Readonly<{ angle: number }>;
  /** Half size of the square world, m. */
  worldHalf(): number;
  /** All objects of the world on a square of so many display pixels. */
  bigLayerCanvas(inner: number): OffscreenCanvas;
  index: Pick<MapIndex, 'eachIn'>;
  paintObjs: PaintObjs;
}

/** Draws the part of the city that the way leads through on w × h display pixels. */
export type DrawPizzaMap = (
  g: CanvasRenderingContext2D,
  w: number,
  h: number,
  target: DeliveryTarget,
) => void;

const ROUTE = '#ff9d3d';
/** Display pixels of the picture of the world, and how far it can be stretched before it looks soft. */
const LAYER = 1024;
const STRETCH = 1.5;

export function createDeliveryMap(env: DeliveryMapEnv): DrawPizzaMap {
  const { own, aim, worldHalf } = env;

  /** What stands within a rectangle, as sharp as the map: near a place there is not much of it. */
  function paintNear(g: CanvasRenderingContext2D, x0: number, z0: number, x1: number, z1: number, k: number) {
    const near: MapEntry[] = [];
    env.index.eachIn(x0 - REACH, z0 - REACH, x1 + REACH, z1 + REACH, (entry) => near.push(entry));
    env.paintObjs(g, near, -x0 * k, -z0 * k, k);
  }

  return (g, w, h, target) => {
    const { counter, label } = target;
    const { k, x0, z0, step } = viewOf(w, h, counter ? [target, own, counter] : [target, own]);
    const place = ({ x, z }: Point) => [(x - x0) * k, (z - z0) * k] as const;
    const half = worldHalf();
    const [left, top] = place({ x: -half, z: -half });
    const side = 2 * half * k;

    g.fillStyle = '#0b0d11';
    g.fillRect(0, 0, w, h);
    g.save();
    g.beginPath();
    g.rect(left, top, side, side);
    g.clip();
    g.fillStyle = '#2b3a2a';
    g.fillRect(0, 0, w, h);
    drawGrid(g, w, h, step, { x0, z0, k });
    if (side > STRETCH * LAYER) paintNear(g, x0, z0, x0 + w / k, z0 + h / k, k);
    else g.drawImage(env.bigLayerCanvas(LAYER), left, top, side, side);
    g.restore();
    g.lineWidth = 2;
    g.strokeStyle = '#ff6b6b';
    g.strokeRect(left, top, side, side);

    const [X, Y] = place(target);
    const [ownX, ownY] = place(own);
    if (counter) drawRoute(g, ...place(counter), X, Y);
    drawRing(g, X, Y, 14, 3, '#38f0a473');
    drawSpot(g, X, Y, 7);
    write(g, label || 'Delivery', X, Y - 20, '#b6ffe3');

    drawRing(g, ownX, ownY, 10, 2, '#3ddc8480');
    drawArrow(g, ownX, ownY, 7, own.vh?.yaw ?? aim.angle);
    // At the counter the name above would lie on the counter's.
    const isThere = counter && Math.hypot(counter.x - own.x, counter.z - own.z) * k < 40;
    write(g, 'You', ownX, isThere ? ownY + 24 : ownY - 14, '#c8ffd9');

    g.font = '12px Barlow, sans-serif';
    g.textAlign = 'right';
    g.fillStyle = '#d3d3d3bf';
    g.fillText(`N ↑   ·   grid ${step} m`, w - 10, h - 8);
  };
}

/** The view that shows all points with some room around them; x0 and z0 lie in its upper left corner. */
export function viewOf(w: number, h: number, points: readonly Point[]) {
  const xs = points.map(({ x }) => x);
  const zs = points.map(({ z }) => z);
  const [west, east] = [Math.min(...xs), Math.max(...xs)];
  const [north, south] = [Math.min(...zs), Math.max(...zs)];
  const margin = Math.max(24, 0.25 * Math.max(east - west, south - north));
  const span = Math.max(east - west + 2 * margin, 90);
  const k = Math.min(w / span, h / Math.max(south - north + 2 * margin, 40));
  return {
    /** Pixels per metre, and metres between the lines of the grid. */
    k,
    step: span <= 200 ? 10 : 50,
    x0: (west + east) / 2 - w / 2 / k,
    z0: (north + south) / 2 - h / 2 / k,
  };
}

function drawGrid(
  g: CanvasRenderingContext2D,
  w: number,
  h: number,
  step: number,
  { x0, z0, k }: { x0: number; z0: number; k: number },
) {
  g.beginPath();
  for (let x = Math.ceil(x0 / step) * step; (x - x0) * k <= w; x += step) {
    g.moveTo((x - x0) * k, 0);
    g.lineTo((x - x0) * k, h);
  }
  for (let z = Math.ceil(z0 / step) * step; (z - z0) * k <= h; z += step) {
    g.moveTo(0, (z - z0) * k);
    g.lineTo(w, (z - z0) * k);
  }
  g.lineWidth = 1;
  g.strokeStyle = '#ffffff12';
  g.stroke();
}

function drawRoute(g: CanvasRenderingContext2D, fromX: number, fromY: number, toX: number, toY: number) {
  g.save();
  g.setLineDash([8, 6]);
  g.lineWidth = 2.5;
  g.strokeStyle = ROUTE;
  g.beginPath();
  g.moveTo(fromX, fromY);
  g.lineTo(toX, toY);
  g.stroke();
  g.restore();
  g.beginPath();
  g.arc(fromX, fromY, 6, 0, 2 * Math.PI);
  g.fillStyle = ROUTE;
  g.fill();
  g.lineWidth = 2;
  g.strokeStyle = '#2a1405';
  g.stroke();
  write(g, 'Pizzeria', fromX, fromY - 10, '#ffd7a8');
}

function drawRing(
  g: CanvasRenderingContext2D,
  x: number,
  y: number,
  radius: number,
  width: number,
  colour: string,
) {
  g.beginPath();
  g.arc(x, y, radius, 0, 2 * Math.PI);
  g.lineWidth = width;
  g.strokeStyle = colour;
  g.stroke();
}

function write(g: CanvasRenderingContext2D, text: string, x: number, y: number, colour: string) {
  g.font = 'bold 13px Barlow, sans-serif';
  g.textAlign = 'center';
  g.lineJoin = 'round';
  g.lineWidth = 4;
  g.strokeStyle = '#0b0d11';
  g.strokeText(text, x, y);
  g.fillStyle = colour;
  g.fillText(text, x, y);
}
