import { type Camera, Vector3 } from 'three';
import { mountView } from '../ui/view';
import styles from './worldLabel.module.css';

/** Whoever stands right under the point still reads the label, below the signs at the top; share of the height. */
const TOP = 0.1;

export interface WorldLabelEnv {
  /** Name of the element in the page. */
  id: string;
  camera: Camera;
  /** No label shows while a window has the input. */
  covered(): boolean;
}

/** A text that floats over a point of the world, its lower edge on the point. */
export interface WorldLabel {
  /** Sets text and point; an empty text hides the label. */
  show(text: string, x: number, y: number, z: number): void;
  hide(): void;
  /** Once per frame, when the camera stands in place. */
  place(): void;
}

export function createWorldLabel({ id, camera, covered }: WorldLabelEnv): WorldLabel {
  const view = mountView(id, 'hud');
  const { root } = view;
  root.classList.add(styles.label);
  const target = new Vector3();
  const seen = new Vector3();
  let text = '';
  let placed = '';

  return {
    show(next, x, y, z) {
      target.set(x, y, z);
      if (next === text) return;
      text = next;
      root.textContent = next;
    },
    hide() {
      text = '';
    },
    place() {
      const wanted = text !== '' && !covered() && seen.copy(target).project(camera).z <= 1;
      if (wanted !== view.shown) {
        if (wanted) view.show();
        else view.hide();
      }
      if (!wanted) return;
      const x = Math.round((seen.x / 2 + 0.5) * innerWidth);
      const y = Math.round(Math.max(TOP, 0.5 - seen.y / 2) * innerHeight);
      const place = `translate(${x}px, ${y}px) translate(-50%, -100%)`;
      if (place === placed) return;
      placed = place;
      root.style.transform = place;
    },
  };
}
