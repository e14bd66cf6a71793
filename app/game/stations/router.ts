import { NPC_KINDS } from '../catalog/npcStations';
import { createAsking } from '../items/asking';
import type { InvWindows } from '../items/invWindows';
import { toNumber } from '../sim/math';
import type { PlacedObject } from '../sim/types';
import type { InputClaims } from '../ui/claims';
import type { Toast } from '../ui/toast';
import type { Message, Send } from '../wire';
import type { Station, StationLink, StationWindow } from './station';

/** How long the answer to a wish is expected after its window has closed, ms. */
const LATE = 8000;
/** Whoever presses again this soon where no dialog comes has not seen yet what the first press does, ms. */
const UNSEEN = 1500;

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
  /** Turns to a station in reach: once for each answer. Where no dialog comes, the key is soon heard again. */
  npcRequest(station: Pick<PlacedObject, 'id' | 'k'>): void;
  /** An `npc` message. */
  onNpcMsg(message: Message): void;
}

interface Counter extends Omit<Station, 'make'> {
  window: StationWindow;
  /** Object at which the window is open; 0: closed. */
  id: number;
  /** As its last dialog had it. */
  name: string;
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
  /**
   * Counters whose window closed before the answer came. `ok` and `err` name nobody, but the server answers in turn:
   * the next one is for the first of these.
   */
  let left: { counter: Counter; until: number }[] = [];

  function createCounter({ make, ...station }: Station, holdInput: Counter['holdInput']): Counter {
    const link: StationLink = {
      isOpen: () => counter.id !== 0,
      send: (a, fields) => counter.id !== 0 && send({ ...fields, t: 'npc', a, id: counter.id }),
      closed(isWaiting) {
        if (isWaiting) left.push({ counter, until: performance.now() + LATE });
        counter.id = 0;
        holdInput(false);
      },
    };
    const counter: Counter = { ...station, id: 0, name: '', holdInput, window: make(link) };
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

  function hasAnswered(counter: Counter | undefined) {
    left = left.filter((other) => other.counter !== counter);
  }

  function onDialog(dialog: Message) {
    const id = toNumber(dialog.id);
    if (id === asking.awaited) asking.answered();
    const counter = counters.find(({ roles }) => roles.includes(String(dialog.role))) ?? talking;
    hasAnswered(counter);
    if (counter.id === 0) {
      if (id !== asking.awaited || !env.playing() || env.windows.menuOpen) return;
      asking.forget();
      counter.id = id;
      counter.name = String(dialog.name ?? '');
      counter.holdInput(true);
      counter.window.open(dialog);
    } else if (counter.near && counter.id !== id) return;
    counter.window.onDialog?.(dialog);
  }

  /** Whether a wish was granted. */
  function onVerdict(a: 'ok' | 'err', message: Message) {
    asking.answered();
    const open = openCounter();
    while (left.length > 0 && left[0].until < performance.now()) left.shift();
    const late = left.shift()?.counter;
    if (!late) open?.window.answers?.[a]?.(message);
    if (!message.msg) return;
    const text = String(message.msg);
    if (!open) env.toast(text);
    else if (late) env.toast(late.name ? `${late.name}: ${text}` : text);
    else open.window.notice(text, a === 'ok');
  }

  function onAnswer(a: string, message: Message) {
    const open = openCounter();
    const knows = ({ window }: Counter) => window.answers !== undefined && Object.hasOwn(window.answers, a);
    const counter = open && knows(open) ? open : counters.find(knows);
    hasAnswered(counter);
    counter?.window.answers?.[a](message);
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
    npcRequest({ id, k }) {
      asking.ask(id, NPC_KINDS.get(k)?.silent ? UNSEEN : undefined);
    },
    onNpcMsg(message) {
      const a = String(message.a);
      if (a === 'dialog') onDialog(message);
      else if (a === 'ok' || a === 'err') onVerdict(a, message);
      else onAnswer(a, message);
    },
  };
}
