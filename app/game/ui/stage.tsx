import type { ComponentChildren, CSSProperties } from 'preact';
import { STAGE_HEIGHT, STAGE_WIDTH } from './fit';
import styles from './stage.module.css';

/** On larger displays the stage stops growing here. */
const SCALE_MAX = 1.5;

export function stageScale(): number {
  return Math.min(innerWidth / STAGE_WIDTH, innerHeight / STAGE_HEIGHT, SCALE_MAX);
}

/** A full-screen window: everything in it has its place on 1500 × 900 pixels, scaled as a whole. */
export function Stage({ children }: { children: ComponentChildren }) {
  return (
    <div class={styles.backdrop}>
      <div class={styles.word}>MURALYX</div>
      <div class={styles.stage}>{children}</div>
    </div>
  );
}

/** A place in stage pixels. */
export function placeAt(left: number, top: number, width: number, height: number): CSSProperties {
  return { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` };
}

/** Picture pixels for each stage pixel that pictures are drawn with while a window is open. */
export function pictureDensity(): number {
  return Math.max(1, devicePixelRatio * stageScale() * 1.1);
}
