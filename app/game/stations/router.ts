import type { InvWindows } from '../items/invWindows';
import type { Toast } from '../ui/toast';
import type { Message, Send } from '../wire';
import type { Station, StationWindow } from './station';

export interface StationRouterEnv {
  send: Send;
  toast: Toast;
  playing(): boolean;
  /** A window or menu holds the input. */
  windows: { readonly menuOpen: boolean };
  invWindows: Pick<InvWindows, 'stations' | 'invOpen' | 'setInv' | 'holdInput'>;
}

export interface StationRouter {
  /** The station whose window closes when the player walks away from it; 0: none. */
  readonly boundId: number;
  closeBound(): void;
  /** Asks for the dialog of a station in reach. */
  npcRequest(id: number): void;
  /** An `npc` message. */
  onNpcMsg(message: Message): void;
}

interface Counter extends Station {
  window: StationWindow;
  /** Object at which the window is open; 0: closed. */
  id: number;
}

/** Opens the window that belongs to the role of the server's answer. */
export function createStationRouter(env: StationRouterEnv, stations: readonly Station[]): StationRouter {
  const { send, invWindows } = env;
  /** The station whose dialog was asked for; a window opens only for that one. */
  let npcAwait = 0;

  const counters = stations.map((station) => {
    const counter: Counter = {
      ...station,
      id: 0,
      window: station.make({
        send: (a, fields) => counter.id !== 0 && send({ ...fields, t: 'npc', a, id: counter.id }),
        closed() {
          counter.id = 0;
          invWindows.holdInput(false);
        },
      }),
    };
    invWindows.stations.push(counter.window);
    return counter;
  });
  const openCounter = () => counters.find(({ id }) => id !== 0);
  const boundCounter = () => counters.find(({ id, near }) => id !== 0 && near);

  function onDialog(dialog: Message) {
    const counter = counters.find(({ roles }) => roles.includes(String(dialog.role)));
    if (!counter) return;
    if (counter.id === 0) {
      if (dialog.id !== npcAwait || !env.playing() || env.windows.menuOpen) return;
      npcAwait = 0;
      counter.id = Number(dialog.id);
      invWindows.holdInput(true, counter.holds);
      counter.window.open(dialog);
    }
    counter.window.onDialog(dialog);
  }

  function onAnswer(a: string, message: Message) {
    const open = openCounter();
    const known = ({ window }: Counter) => window.answers !== undefined && Object.hasOwn(window.answers, a);
    const counter = open && known(open) ? open : counters.find(known);
    counter?.window.answers?.[a](message);
  }

  function tell(text: string, ok: boolean) {
    const open = openCounter();
    if (open) open.window.notice(text, ok);
    else env.toast(text);
  }

  return {
    get boundId() {
      return boundCounter()?.id ?? 0;
    },
    closeBound: () => boundCounter()?.window.close(),
    npcRequest(id) {
      if (send({ t: 'npc', a: 'open', id })) npcAwait = id;
    },
    onNpcMsg(message) {
      const a = String(message.a);
      if (a === 'dialog') onDialog(message);
      else if (a === 'err' || a === 'ok') {
        onAnswer(a, message);
        if (message.msg) tell(String(message.msg), a === 'ok');
      } else onAnswer(a, message);
    },
  };
}
