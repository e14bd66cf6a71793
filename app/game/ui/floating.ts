import type { ComponentChild } from 'preact';
import styles from './floating.module.css';
import { mountView } from './view';

/** Pixels that a floating box keeps from the edge of the page. */
const MARGIN = 8;

/** A small box at a point of the page, above its window. */
export interface Floating {
  readonly root: HTMLElement;
  readonly shown: boolean;
  /** Shows the box with its upper left corner at the point, moved as far as needed to stay inside the page. */
  show(content: ComponentChild, x: number, y: number): void;
  hide(): void;
}

export function createFloating(id: string, className = ''): Floating {
  const view = mountView(id);
  const { root } = view;
  root.className += ` ${styles.floating} ${className}`;
  return {
    root,
    get shown() {
      return view.shown;
    },
    show(content, x, y) {
      view.draw(content);
      view.show();
      const { width, height } = root.getBoundingClientRect();
      const inside = (at: number, size: number, room: number) =>
        Math.max(MARGIN, Math.min(at, room - size - MARGIN));
      // The box is zoomed, and its position with it.
      const zoom = width / root.offsetWidth || 1;
      root.style.left = `${inside(x, width, innerWidth) / zoom}px`;
      root.style.top = `${inside(y, height, innerHeight) / zoom}px`;
    },
    hide: view.hide,
  };
}
