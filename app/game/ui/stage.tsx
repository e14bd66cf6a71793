import type { ComponentChildren, CSSProperties } from 'preact';
import { STAGE_HEIGHT, STAGE_WIDTH } from './fit';
import { fmtMoney } from './format';
import type { Notice } from './notice';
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

interface StageHeaderProps {
  title: string;
  /** Unless it stands at the very top. */
  place?: CSSProperties;
  /** What the player wants in view all the time, at the right end. */
  children?: ComponentChildren;
}

export function StageHeader({ title, place, children }: StageHeaderProps) {
  return (
    <header class={styles.header} style={place}>
      <span class={styles.brand}>MURALYX</span>
      <h1>{title}</h1>
      <div class={styles.end}>{children}</div>
    </header>
  );
}

/** Whose things the window shows. */
export const StageOwner = ({ name, children }: { name: string; children?: ComponentChildren }) => (
  <div class={styles.owner}>
    <b>
      <bdi>{name}</bdi>
    </b>
    {children}
  </div>
);

export const StageCash = ({ dollars }: { dollars: number }) => (
  <span class={styles.cash}>{fmtMoney(dollars)}</span>
);

/** What a key or a press does; "+" between two keys joins them. */
export type KeyHint = readonly [keys: readonly string[], text: string];

/** The line at the foot of the stage. */
export const KeyHints = ({ hints }: { hints: readonly KeyHint[] }) => (
  <footer class={styles.hints}>
    {hints.map(([keys, text]) => (
      <span key={text}>
        {keys.map((key) => (key === '+' ? key : <kbd key={key}>{key}</kbd>))}
        {text}
      </span>
    ))}
  </footer>
);

/** The window's notice, above everything on the stage. */
export const StageNotice = ({ notice }: { notice: Notice }) => (
  <div class={styles.notice} data-ok={notice.ok} data-shown={notice.text !== '' || undefined} role="status">
    {notice.last}
  </div>
);

/** A place in stage pixels. */
export function placeAt(left: number, top: number, width: number, height: number): CSSProperties {
  return { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` };
}

/** Picture pixels for each stage pixel that pictures are drawn with while a window is open. */
export function pictureDensity(): number {
  return Math.max(1, devicePixelRatio * stageScale() * 1.1);
}
