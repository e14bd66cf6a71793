import { CAP_PROFILES } from '../../paint/capProfiles';
import { chiselFootprint } from '../../paint/footprints';
import { clamp } from '../../sim/math';
import type { Brush, Point } from './drawing';
import { CANVAS_PX } from './paper';

const ZMAX = 8;

export interface CanvasViewEnv {
  /** Shows a part of the canvas, which fills it at zoom 1; the ring lies in it. */
  frame: HTMLElement;
  canvas: HTMLElement;
  ring: HTMLElement;
  brush(): Brush;
  /** Edge of the design, m. */
  edge(): number;
  zoomed(): void;
}

/** How the canvas lies in its frame, and the ring that shows the brush on it. Positions are those of the page. */
export function createCanvasView({ frame, canvas, ring, brush, edge, zoomed }: CanvasViewEnv) {
  let zoom = 1;
  /** Corner of the canvas from that of the frame, px. */
  let x = 0;
  let y = 0;
  /** Measuring forces a layout, and the pen would have to wait for it. */
  let rect: DOMRect | null = null;
  let ringShape = '';

  function frameRect(): DOMRect {
    rect ??= frame.getBoundingClientRect();
    return rect;
  }

  /** The canvas always covers its frame. */
  function applyView() {
    const { width, height } = frameRect();
    x = clamp(x, width * (1 - zoom), 0);
    y = clamp(y, height * (1 - zoom), 0);
    canvas.style.transform = zoom === 1 ? '' : `translate(${x}px, ${y}px) scale(${zoom})`;
  }

  function setZoom(next: number) {
    const before = zoom;
    zoom = clamp(next, 1, ZMAX);
    if (zoom !== before) zoomed();
    return zoom / before;
  }

  function shapeRing() {
    const { tool, size } = brush();
    const pxPerM = (frameRect().width * zoom) / edge();
    const shape = `${tool.id} ${size} ${pxPerM}`;
    if (shape === ringShape) return;
    ringShape = shape;
    const profile = CAP_PROFILES[tool.cap];
    const round = 2 * Math.max(2, size * 0.001 * pxPerM);
    let [width, height, turn] = [round, round, 0];
    if (profile?.chisel) {
      const { rMaj, rMin } = chiselFootprint(size, tool.distance, profile);
      width = Math.max(3, 2 * rMaj * pxPerM);
      height = Math.max(2, 2 * rMin * pxPerM);
      turn = -profile.chisel.angle;
    }
    ring.style.width = `${width}px`;
    ring.style.height = `${height}px`;
    ring.style.margin = `${-height / 2}px ${-width / 2}px`;
    ring.style.borderRadius = profile?.chisel ? '1px' : '50%';
    ring.style.rotate = `${turn}deg`;
  }

  return {
    get zoom() {
      return zoom;
    },
    /** The canvas pixel under a position, at any zoom. */
    pointAt({ clientX, clientY }: { clientX: number; clientY: number }): Point {
      const { left, top, width } = frameRect();
      const scale = CANVAS_PX / (width * zoom);
      return { x: (clientX - left - x) * scale, y: (clientY - top - y) * scale };
    },
    /** The frame may have moved. */
    forget() {
      rect = null;
    },
    resized() {
      rect = null;
      if (frameRect().width > 0) applyView();
    },
    resetView() {
      setZoom(1);
      applyView();
    },
    pan(dx: number, dy: number) {
      x += dx;
      y += dy;
      applyView();
    },
    /** The canvas point under the position stays there. */
    zoomAt(atX: number, atY: number, newZoom: number) {
      const { left, top } = frameRect();
      const factor = setZoom(newZoom);
      x = atX - left - (atX - left - x) * factor;
      y = atY - top - (atY - top - y) * factor;
      applyView();
    },
    moveRing(atX: number, atY: number) {
      const { left, top } = frameRect();
      shapeRing();
      ring.hidden = false;
      ring.style.translate = `${atX - left}px ${atY - top}px`;
    },
    hideRing() {
      ring.hidden = true;
    },
  };
}
