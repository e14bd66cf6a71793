import { type ComponentChild, render } from 'preact';
import { hearDecimalCommas } from './decimalComma';
import { watchSecondClicks } from './secondClick';
import { coverMenu, keepTabInPage } from './tabRound';
import styles from './view.module.css';

/** Layers from the game upward; a later one lies above an earlier one. */
export type Layer = 'hud' | 'window' | 'menu' | 'over' | 'loading' | 'dialog';

export interface View {
  readonly root: HTMLElement;
  readonly shown: boolean;
  /** Draws the window's present state; focus, caret and scroll positions stay. */
  draw(content: ComponentChild): void;
  /**
   * Once, and ahead of need, so that the first opening does not wait for it: runs what draws the window, and later its
   * first layout, for which the browser has to read every size of its letters.
   */
  prepare(draw: () => void): void;
  show(): void;
  hide(): void;
}

/** What holds for the whole page begins with its first window. */
let hasRules = false;

/** A window's place in the page, hidden until it is shown. */
export function mountView(id: string, layer: Layer = 'window'): View {
  if (!hasRules) {
    hasRules = true;
    watchSecondClicks();
    keepTabInPage();
    hearDecimalCommas();
  }
  const root = document.createElement('div');
  root.id = id;
  root.className = `${styles.view} ${styles[layer]}`;
  root.dataset.layer = layer;
  root.hidden = true;
  document.body.append(root);
  let prepared = false;

  /** Soon, since the loading screen still hides a late frame. */
  const soon = (run: () => void) => void requestIdleCallback(() => root.hidden && run(), { timeout: 500 });

  function layOut() {
    root.hidden = false;
    root.getBoundingClientRect();
    root.hidden = true;
  }

  function setHidden(hidden: boolean) {
    root.hidden = hidden;
    if (layer === 'over') coverMenu();
  }

  return {
    root,
    get shown() {
      return !root.hidden;
    },
    draw: (content) => render(content, root),
    prepare(draw) {
      if (prepared) return;
      prepared = true;
      soon(() => {
        draw();
        soon(layOut);
      });
    },
    show: () => setHidden(false),
    hide: () => setHidden(true),
  };
}
