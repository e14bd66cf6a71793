import { mountView } from '../ui/view';
import styles from './crosshair.module.css';

export interface CrosshairEnv {
  playing(): boolean;
  /** A window has the mouse. */
  pointerTaken(): boolean;
  riding(): boolean;
}

export interface Crosshair {
  /** Once per frame, with the point aimed at in pixels of the page. */
  updateCrosshair(x: number, y: number): void;
}

/** The dot at which the spray tool aims; it takes the place of the mouse pointer. */
export function createCrosshair({ playing, pointerTaken, riding }: CrosshairEnv): Crosshair {
  const xhair = mountView('xhair', 'hud');
  xhair.root.classList.add(styles.target);
  let pointerHidden = false;
  let shownAt = '';

  return {
    updateCrosshair(x, y) {
      const mouseIsFree = playing() && !pointerTaken();
      if (mouseIsFree !== pointerHidden) {
        pointerHidden = mouseIsFree;
        document.documentElement.classList.toggle(styles.noPointer, mouseIsFree);
      }
      const wanted = mouseIsFree && !riding();
      if (wanted !== xhair.shown) {
        if (wanted) xhair.show();
        else xhair.hide();
      }
      if (!wanted) return;
      const place = `translate(${Math.round(x)}px, ${Math.round(y)}px)`;
      if (place === shownAt) return;
      shownAt = place;
      xhair.root.style.transform = place;
    },
  };
}
