import { rowsOf } from '../reading';
import { toNumber } from '../sim/math';
import { Button } from '../ui/controls';
import type { Toast } from '../ui/toast';
import { mountView } from '../ui/view';
import { WindowFrame } from '../ui/windowFrame';
import { createWish } from '../ui/wish';
import type { Message } from '../wire';
import { type GarageVehicle, type GarageWish, isOffered, readVehicle } from './garage';
import { Garage } from './garageView';
import styles from './npcWindow.module.css';
import type { StationLink, StationWindow } from './station';

export interface NpcWindowEnv {
  /** Answers show over the window. */
  toast: Toast;
  /** Text of the key that closes the window. */
  closeKey(): string;
}

/** The plain window of people who have none of their own; the mechanic shows his workshop in it. */
export function createNpcWindow({ toast, closeKey }: NpcWindowEnv, link: StationLink): StationWindow {
  const view = mountView('npcPanel');
  const wish = createWish(toast);
  let dialog: Message = { t: 'npc' };
  let vehicles: readonly GarageVehicle[] = [];
  let wished: GarageWish | undefined;
  let arrived = 0;
  let ticking: ReturnType<typeof setInterval> | undefined;

  const isGarage = () => dialog.role === 'garage';

  function draw() {
    const money = Math.trunc(toNumber(dialog.money));
    view.root.toggleAttribute('data-busy', wish.underWay);
    view.draw(
      <WindowFrame title={String(dialog.name || 'NPC')} width={400} onClose={close}>
        <div class={styles.body}>
          {isGarage() ? (
            <Garage
              hasZone={Boolean(dialog.garage)}
              vehicles={vehicles}
              money={money}
              passed={(performance.now() - arrived) / 1000}
              onWish={({ id }, { a, ...fields }) => {
                wish.make(() => {
                  wished = { id, a, ...fields };
                  return link.send(a, { vid: id, ...fields });
                });
                draw();
              }}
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

  function answered() {
    wish.answered();
    draw();
  }

  function close() {
    if (!view.shown) return;
    clearInterval(ticking);
    view.hide();
    link.closed(wish.underWay);
    wish.answered();
  }

  return {
    get isOpen() {
      return view.shown;
    },
    open() {
      view.show();
      ticking = setInterval(() => isGarage() && draw(), 1000);
    },
    onDialog(next) {
      dialog = next;
      vehicles = rowsOf(next.list, readVehicle);
      arrived = performance.now();
      // What is still on offer was not done yet: the dialog answers an earlier question.
      if (!wished || !isOffered(vehicles, wished, toNumber(next.money))) wish.answered();
      draw();
    },
    close,
    notice: toast,
    answers: { ok: answered, err: answered },
  };
}
