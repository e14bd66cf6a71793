import { toNumber } from '../sim/math';
import type { Point } from '../sim/types';
import { fmtClock } from '../ui/format';
import type { Toast } from '../ui/toast';
import { mountView } from '../ui/view';
import type { Message } from '../wire';
import type { MiniView } from '../world/miniMarkers';
import styles from './deliveryJob.module.css';

/** A drop point takes the pizza when it lies this near to the address, m. */
const AT_ADDRESS = 0.75;
/** The target stays this far inside the map's edge, px. */
const EDGE = 8;

/** A pizza on the road; x and z are the address. */
interface PizzaJob extends Point {
  /** Dollars. */
  pay: number;
  /** When its time runs out, on the page's clock in ms. */
  until: number;
}

export interface DeliveryJobEnv {
  toast: Toast;
  /** An order was taken. */
  began(): void;
  /** The pizza was delivered, put back, or is cold. */
  ended(): void;
}

export interface DeliveryJob {
  /** A `pizza` message. The server alone ends a job. */
  onPizzaMsg(message: Message): void;
  /** Whether a drop point is the one that the running job goes to. */
  isTarget(drop: Readonly<Point>): boolean;
  /** The line over the minimap: every frame, with the own position. */
  showLine(own: Readonly<Point>): void;
  /** A layer of the minimap. */
  drawPizzaTarget(view: MiniView): void;
}

export function createDeliveryJob(env: DeliveryJobEnv): DeliveryJob {
  const line = mountView('pizzaHud', 'hud');
  line.root.classList.add(styles.line);
  let pizzaJob: PizzaJob | null = null;
  let shownMetres = -1;
  let shownSeconds = -1;

  function begin({ x, z, pay, left }: Message) {
    env.began();
    pizzaJob = {
      x: toNumber(x),
      z: toNumber(z),
      pay: toNumber(pay),
      until: performance.now() + toNumber(left) * 1000,
    };
    shownMetres = -1;
  }

  return {
    onPizzaMsg(message) {
      if (message.a === 'job') {
        begin(message);
        return;
      }
      if (message.a === 'end') {
        pizzaJob = null;
        line.hide();
        env.ended();
      }
      if (message.msg) env.toast(String(message.msg));
    },
    isTarget({ x, z }) {
      return pizzaJob !== null && Math.hypot(x - pizzaJob.x, z - pizzaJob.z) < AT_ADDRESS;
    },
    showLine(own) {
      if (!pizzaJob) return;
      const metres = Math.round(Math.hypot(pizzaJob.x - own.x, pizzaJob.z - own.z));
      const seconds = Math.max(0, Math.round((pizzaJob.until - performance.now()) / 1000));
      if (metres === shownMetres && seconds === shownSeconds) return;
      shownMetres = metres;
      shownSeconds = seconds;
      line.root.textContent = `Pizza  ${metres} m  ·  ${fmtClock(seconds)}  ·  $${pizzaJob.pay}`;
      line.show();
    },
    drawPizzaTarget(view) {
      if (pizzaJob) drawSpot(view.g, ...spotOf(view, pizzaJob), 5);
    },
  };
}

/** Where the minimap shows a target; one beyond what is seen lies on the edge, in its direction. */
export function spotOf(
  { px, pz, c, S, k, top, bottom }: Omit<MiniView, 'g' | 'half'>,
  { x, z }: Readonly<Point>,
): [x: number, y: number] {
  const dx = (x - px) * k;
  const dy = (z - pz) * k;
  const beyond = Math.max(Math.abs(dx) / (S / 2 - EDGE), Math.abs(dy) / ((bottom - top) / 2 - EDGE), 1);
  return [c + dx / beyond, c + dy / beyond];
}

/** The mark of an address on every map. */
export function drawSpot(g: MiniView['g'], x: number, y: number, radius: number): void {
  g.beginPath();
  g.arc(x, y, radius, 0, 2 * Math.PI);
  g.fillStyle = '#38f0a4';
  g.fill();
  g.lineWidth = 2;
  g.strokeStyle = '#06241a';
  g.stroke();
}
