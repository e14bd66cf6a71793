import styles from './toast.module.css';
import { mountView } from './view';

/** Shows one short text over the game; a new one takes the place of the last and starts the time again. */
export type Toast = (text: string) => void;

export interface ToastOptions {
  id: string;
  /** How long a text stays. */
  ms: number;
  place: 'low' | 'lower';
  /** The loading screen lies over it: its time begins when it can be read. */
  isCovered?(): boolean;
}

const LOOK_MS = 100;

export function createToast({ id, ms, place, isCovered }: ToastOptions): Toast {
  const view = mountView(id, 'hud');
  view.root.classList.add(styles.toast, styles[place]);
  view.root.setAttribute('role', 'status');
  let timer: ReturnType<typeof setTimeout> | undefined;

  function hideLater() {
    timer = isCovered?.() ? setTimeout(hideLater, LOOK_MS) : setTimeout(view.hide, ms);
  }

  return (text) => {
    clearTimeout(timer);
    view.root.textContent = text;
    view.show();
    hideLater();
  };
}
