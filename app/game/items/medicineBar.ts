import { toNumber } from '../sim/math';
import type { Toast } from '../ui/toast';
import { mountView } from '../ui/view';
import type { Message } from '../wire';
import styles from './hudSigns.module.css';

/** A full bar whose end was never told goes away after this, ms. */
const LATE = 600;

/** Runs while the player applies something that heals. */
export function createMedicineBar(toast: Toast) {
  const view = mountView('medicine', 'hud');
  view.root.classList.add(styles.medicine);
  const title = document.createElement('div');
  const track = document.createElement('div');
  const fill = document.createElement('b');
  track.append(fill);
  view.root.append(title, track);
  let hiding: ReturnType<typeof setTimeout> | undefined;

  function start(name: unknown, seconds: number) {
    title.textContent = String(name || 'Anwenden');
    view.show();
    const duration = seconds * 1000;
    for (const old of fill.getAnimations()) old.cancel();
    fill.animate({ transform: ['scaleX(0)', 'scaleX(1)'] }, { duration, fill: 'forwards' });
    hiding = setTimeout(view.hide, duration + LATE);
  }

  return {
    /** A `med` message. */
    onMed({ a, dur, name, msg }: Message): void {
      if (a !== 'note') clearTimeout(hiding);
      if (a === 'start') {
        start(name, toNumber(dur) || 1);
        return;
      }
      if (a !== 'note') view.hide();
      if (msg) toast(String(msg));
    },
  };
}
