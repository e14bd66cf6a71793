import { clamp, toNumber } from '../sim/math';
import { mountView } from '../ui/view';
import styles from './minimapHud.module.css';

/** Below these the bars warn, percent. */
const LOW_HEALTH = 25;
const LOW_VEHICLE = 20;

/** The frame in the bottom right corner: how the player is, and the map below. */
export interface MinimapHud {
  /** To draw the map on. */
  readonly canvas: HTMLCanvasElement;
  /** Shares 0 .. 1. */
  setVitals(vitals: { hp: number; st: number; tired: boolean }): void;
  /** The vehicle's condition, 0 .. 1; null: on foot. */
  setVehicle(share: number | null): void;
  /** Position and shown width, m. */
  setInfo(x: number, z: number, spanM: number): void;
  /** The bars stay without the map. */
  setMapVisible(on: boolean): void;
  setVisible(on: boolean): void;
}

export function createMinimapHud({ size = 180 }: { size?: number }): MinimapHud {
  const view = mountView('mmHud', 'hud');
  view.root.classList.add(styles.frame);
  view.root.style.width = `${size + 18}px`;
  const bars = add(view.root, 'div', styles.bars);
  const health = addBar(bars, 'Health', styles.health);
  const stamina = addBar(bars, 'Stamina', styles.stamina);
  const vehicle = addBar(bars, 'Vehicle', styles.vehicle);
  vehicle.row.hidden = true;

  const map = add(view.root, 'div', styles.map);
  const canvas = add(map, 'canvas');
  add(map, 'span', styles.north).textContent = 'N';
  const place = add(map, 'span', styles.place);
  const span = add(map, 'span', styles.span);
  place.textContent = 'X 0 · Z 0';
  span.textContent = '200 m';

  let shownTired = false;
  let shownX = Number.NaN;
  let shownZ = Number.NaN;
  let shownSpan = -1;

  return {
    canvas,
    setVitals({ hp, st, tired }) {
      if (health.set(hp)) health.row.toggleAttribute('data-low', health.percent <= LOW_HEALTH);
      stamina.set(st);
      if (tired === shownTired) return;
      shownTired = tired;
      stamina.row.toggleAttribute('data-tired', tired);
    },
    setVehicle(share) {
      if (vehicle.row.hidden !== (share === null)) vehicle.row.hidden = share === null;
      if (share !== null && vehicle.set(share))
        vehicle.row.toggleAttribute('data-low', vehicle.percent <= LOW_VEHICLE);
    },
    setInfo(x, z, spanM) {
      const wholeX = Math.round(x) || 0;
      const wholeZ = Math.round(z) || 0;
      if (wholeX !== shownX || wholeZ !== shownZ) {
        shownX = wholeX;
        shownZ = wholeZ;
        place.textContent = `X ${wholeX} · Z ${wholeZ}`;
      }
      if (spanM === shownSpan) return;
      shownSpan = spanM;
      span.textContent = `${spanM} m`;
    },
    setMapVisible(on) {
      if (map.hidden === on) map.hidden = !on;
    },
    setVisible(on) {
      if (view.shown === on) return;
      if (on) view.show();
      else view.hide();
    },
  };
}

interface Bar {
  readonly row: HTMLElement;
  readonly percent: number;
  /** True when the shown percentage changed. */
  set(share: number): boolean;
}

function addBar(parent: HTMLElement, title: string, kind: string): Bar {
  const row = add(parent, 'div', `${styles.row} ${kind}`);
  row.title = title;
  const level = add(add(row, 'div', styles.track), 'div', styles.level);
  const number = add(row, 'span', styles.number);
  number.textContent = '100';
  let percent = -1;
  return {
    row,
    get percent() {
      return percent;
    },
    set(share) {
      const next = Math.round(clamp(toNumber(share), 0, 1) * 100);
      if (next === percent) return false;
      percent = next;
      level.style.width = `${next}%`;
      number.textContent = String(next);
      return true;
    },
  };
}

function add<Tag extends 'div' | 'span' | 'canvas'>(
  parent: HTMLElement,
  tag: Tag,
  className = '',
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  element.className = className;
  parent.append(element);
  return element;
}
