import { createAsking } from '../items/asking';
import type { InvWindows } from '../items/invWindows';
import { toNumber } from '../sim/math';
import type { InputClaims } from '../ui/claims';
import type { Toast } from '../ui/toast';
import type { Message, Send } from '../wire';
import type { Station, StationLink, StationWindow } from './station';

export interface StationRouterEnv {
  send: Send;
  toast: Toast;
  playing(): boolean;
  windows: InputClaims & { readonly menuOpen: boolean };
  invWindows: Pick<InvWindows, 'stations' | 'holdInput' | 'onFree'>;
}

export interface StationRouter {
  /** The station whose window closes when the player walks away from it; 0: none. */
  readonly boundId: number;
  /** The station whose dialog was asked for; a window opens only for that one. 0: none. */
  readonly npcAwait: number;
  /** Closes the window of the bound station, or keeps the awaited one from opening. */
  closeBound(): void;
  /** The open window hides the whole city. */
  readonly covering: boolean;
  /** Asks for the dialog of a station in reach, once for each answer. */
  npcRequest(id: number): void;
  /** An `npc` message. */
  onNpcMsg(message: Message): void;
}

interface Counter extends Omit<Station, 'make'> {
  window: StationWindow;
  /** Object at which the window is open; 0: closed. */
  id: number;
  holdInput(open: boolean): void;
}

/**
 * Opens the window that belongs to the role of the server's answer. Roles that no station has go to the window that
 * `makeTalk` makes; it does not count as an inventory, and the player stands still.
 */
export function createStationRouter(
  env: StationRouterEnv,
  stations: readonly Station[],
  makeTalk: Station['make'],
): StationRouter {
  const { send, invWindows } = env;
  const asking = createAsking<number>((id) => send({ t: 'npc', a: 'open', id }));

  function createCounter({ make, ...station }: Station, holdInput: Counter['holdInput']): Counter {
    const link: StationLink = {
      isOpen: () => counter.id !== 0,
      send: (a, fields) => counter.id !== 0 && send({ ...fields, t: 'npc', a, id: counter.id }),
      closed() {
        counter.id = 0;
        holdInput(false);
      },
    };
    const counter: Counter = { ...station, id: 0, holdInput, window: make(link) };
    return counter;
  }

  const claim = env.windows.window('npc', 'all', () => talking.window.close());
  const talking = createCounter({ roles: [], holds: 'all', near: true, make: makeTalk }, (open) =>
    open ? claim.take() : claim.release(),
  );
  const counters = stations.map((station) =>
    createCounter(station, (open) => invWindows.holdInput(open, station.holds)),
  );
  invWindows.stations.push(...counters.map(({ window }) => window));
  // The inventory can close without a word to the station at which it was opened.
  invWindows.onFree(() => {
    for (const counter of counters) counter.id = 0;
  });

  const all = [...counters, talking];
  const openCounter = () => all.find(({ id }) => id !== 0);
  const boundCounter = () => all.find(({ id, near }) => id !== 0 && near);

  function onDialog(dialog: Message) {
    const id = toNumber(dialog.id);
    if (id === asking.awaited) asking.answered();
    const counter = counters.find(({ roles }) => roles.includes(String(dialog.role))) ?? talking;
    if (counter.id === 0) {
      if (id !== asking.awaited || !env.playing() || env.windows.menuOpen) return;
      asking.forget();
      counter.id = id;
      counter.holdInput(true);
      counter.window.open(dialog);
    } else if (counter.near && counter.id !== id) return;
    counter.window.onDialog?.(dialog);
  }

  function onAnswer(a: string, message: Message) {
    const open = openCounter();
    const knows = ({ window }: Counter) => window.answers !== undefined && Object.hasOwn(window.answers, a);
    const counter = open && knows(open) ? open : counters.find(knows);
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
    get npcAwait() {
      return asking.awaited ?? 0;
    },
    get covering() {
      return openCounter()?.covers ?? false;
    },
    closeBound() {
      asking.forget();
      boundCounter()?.window.close();
    },
    npcRequest: asking.ask,
    onNpcMsg(message) {
      const a = String(message.a);
      if (a === 'dialog') {
        onDialog(message);
        return;
      }
      onAnswer(a, message);
      if (a !== 'err' && a !== 'ok') return;
      asking.answered();
      if (message.msg) tell(String(message.msg), a === 'ok');
    },
  };
}
