import { toNumber } from '../sim/math';
import { Button } from '../ui/controls';
import type { Toast } from '../ui/toast';
import { mountView } from '../ui/view';
import { WindowFrame } from '../ui/windowFrame';
import type { Message } from '../wire';
import { type GarageButton, type GarageVehicle, readVehicle } from './garage';
import { Garage } from './garageView';
import styles from './npcWindow.module.css';
import type { StationLink, StationWindow } from './station';

/** An answer that does not come blocks the buttons no longer than this. */
const ANSWER_MS = 4000;

export interface NpcWindowEnv {
  /** Answers show over the window. */
  toast: Toast;
  /** Text of the key that closes the window. */
  closeKey(): string;
}

/** The plain window of people who have none of their own; the mechanic shows his workshop in it. */
export function createNpcWindow({ toast, closeKey }: NpcWindowEnv, link: StationLink): StationWindow {
  const view = mountView('npcPanel');
  let dialog: Message = { t: 'npc' };
  let vehicles: readonly GarageVehicle[] = [];
  let arrived = 0;
  let asked = Number.NEGATIVE_INFINITY;
  let ticking: ReturnType<typeof setInterval> | undefined;

  const isGarage = () => dialog.role === 'garage';

  function draw() {
    const now = performance.now();
    const money = Math.trunc(toNumber(dialog.money));
    view.draw(
      <WindowFrame title={String(dialog.name || 'NPC')} width={400} onClose={close}>
        <div class={styles.body}>
          {isGarage() ? (
            <Garage
              hasZone={Boolean(dialog.garage)}
              vehicles={vehicles}
              money={money}
              passed={(now - arrived) / 1000}
              busy={now < asked + ANSWER_MS}
              onWish={ask}
            />
          ) : (
            <p>Hallo!</p>
          )}
        </div>
        <footer class={styles.footer}>
          <span>Geld: {money} $</span>
          <Button onClick={close}>Schließen ({closeKey()})</Button>
        </footer>
      </WindowFrame>,
    );
  }

  function ask({ id }: GarageVehicle, { a, ...fields }: NonNullable<GarageButton['wish']>) {
    if (link.send(a, { vid: id, ...fields })) asked = performance.now();
    else toast('Not connected to the server');
    draw();
  }

  function answered() {
    asked = Number.NEGATIVE_INFINITY;
    if (view.shown) draw();
  }

  function close() {
    if (!view.shown) return;
    clearInterval(ticking);
    view.hide();
    link.closed();
  }

  return {
    get isOpen() {
      return view.shown;
    },
    open() {
      view.show();
      // Times run down, and a lost answer gives the buttons free.
      ticking = setInterval(() => isGarage() && draw(), 1000);
    },
    onDialog(next) {
      dialog = next;
      const list = Array.isArray(next.list) ? next.list : [];
      vehicles = list.filter((row) => typeof row === 'object' && row !== null).map(readVehicle);
      arrived = performance.now();
      answered();
    },
    close,
    notice: toast,
    answers: { ok: answered, err: answered },
  };
}
