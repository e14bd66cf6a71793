import styles from './toast.module.css';
import { mountView } from './view';

/** Shows one short text over the game; a new one takes the place of the last and starts the time again. */
export type Toast = (text: string) => void;

export interface ToastOptions {
  id: string;
  /** How long a text stays. */
  ms: number;
  place: 'low' | 'lower';
}

export function createToast({ id, ms, place }: ToastOptions): Toast {
  const view = mountView(id, 'hud');
  view.root.classList.add(styles.toast, styles[place]);
  view.root.setAttribute('role', 'status');
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (text) => {
    clearTimeout(timer);
    view.root.textContent = text;
    view.show();
    timer = setTimeout(view.hide, ms);
  };
}
