import type { ComponentChildren, CSSProperties } from 'preact';
import styles from './cellGrid.module.css';
import { placeAt, stageScale } from './stage';

/** Stage pixels: a cell, and the step from one cell to the next. */
export const CELL = 60;
export const PITCH = 64;

export const cellSpan = (cells: number): number => cells * PITCH - (PITCH - CELL);

/** Where something of w × h cells stands. */
export function cellPlace(col: number, row: number, w: number, h: number): CSSProperties {
  return placeAt(col * PITCH, row * PITCH, cellSpan(w), cellSpan(h));
}

/** The cell that the corner of something dragged is nearest to; it may lie outside. */
export function cellAt(grid: Element, corner: { x: number; y: number }): { col: number; row: number } {
  const { left, top } = grid.getBoundingClientRect();
  const step = PITCH * stageScale();
  return { col: Math.round((corner.x - left) / step), row: Math.round((corner.y - top) / step) };
}

interface CellGridProps {
  cols: number;
  rows: number;
  /** Rows from here on are closed. */
  openRows?: number;
  lockedText?: string;
  /** Tiles, each at its `cellPlace`. */
  children?: ComponentChildren;
}

/** Squares that items lie on; the last element of it is the preview of a drop. */
export function CellGrid({ cols, rows, openRows = rows, lockedText, children }: CellGridProps) {
  return (
    <div class={styles.grid} style={cellPlace(0, 0, cols, rows)} data-cells>
      {children}
      {openRows < rows && (
        <div
          class={styles.locked}
          style={placeAt(-3, openRows * PITCH - 2, cellSpan(cols) + 6, (rows - openRows) * PITCH)}
        >
          <div>
            <Padlock />
            {lockedText}
          </div>
        </div>
      )}
      <div class={styles.preview} data-preview hidden />
    </div>
  );
}

const Padlock = () => (
  <svg viewBox="0 0 24 24" width="26" fill="none" stroke="currentColor" stroke-width="2" aria-hidden="true">
    <rect x="5" y="11" width="14" height="9" rx="2" />
    <path d="M8 11V8a4 4 0 0 1 8 0v3" />
  </svg>
);

export type DropLook = 'ok' | 'swap' | 'refused';

/** Shows where a dragged item would come to lie in a grid; without a place nothing. */
export function previewDrop(
  grid: Element | null,
  place?: { col: number; row: number; w: number; h: number; look: DropLook },
): void {
  const preview = grid?.querySelector<HTMLElement>('[data-preview]');
  if (!preview) return;
  preview.hidden = !place;
  if (!place) return;
  Object.assign(preview.style, cellPlace(place.col, place.row, place.w, place.h));
  preview.dataset.preview = place.look;
}
