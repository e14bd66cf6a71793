import { createAsking } from '../items/asking';
import type { LootTypes } from '../items/itemTypes';
import type { ItemIcons } from '../models/itemIcons';
import type { MoveState, PlacedObject, Point, SimWorld } from '../sim/types';
import { entryOf } from '../sim/world';
import type { InputClaims } from '../ui/claims';
import { type ActionKeys, REACH_KEY } from '../ui/keys';
import type { Toast } from '../ui/toast';
import type { Message, Send } from '../wire';
import { createFuelPanel } from './fuelPanel';
import { type Can, type FuelReading, isFull, readFuel } from './fuelReading';

/** Faster than this one drives off, m/s. */
const ROLLING = 1.5;
/** How long the answer to a start is waited for, ms. */
const ANSWER_MS = 8000;

export interface FuelPumpEnv {
  send: Send;
  toast: Toast;
  keys: Pick<ActionKeys, 'codeLabel'>;
  windows: InputClaims & { readonly menuOpen: boolean };
  own: Readonly<MoveState>;
  sim: Pick<SimWorld, 'VEH'>;
  types: LootTypes;
  icons: Pick<ItemIcons, 'itemIcon'>;
  playing(): boolean;
  /** The pump that serves whoever stands at a point. */
  findFuel(p: Readonly<Point>): PlacedObject | null;
}

export interface FuelPump {
  /** While it is open the pointer is free; walking and driving go on. */
  readonly fuelWin: boolean;
  /** What the key does at the pump. */
  readonly act: string;
  /** Looks for the pump in reach; whoever leaves it, leaves an idle window. */
  updateFuel(): PlacedObject | null;
  /** Offers a press of the key; `free`: it has nothing else to act on. True: the pump has taken it. */
  takeKey(free: boolean): boolean;
  /** A `fuel` message. */
  onFuelMsg(message: Message): void;
}

/** The pump: the server meters, charges and ends; here it is asked to start and stop. */
export function createFuelPump(env: FuelPumpEnv): FuelPump {
  const { toast, own, sim } = env;
  const claim = env.windows.window('fuel', 'mouse', closeFuel);
  const panel = createFuelPanel({
    types: env.types,
    icons: env.icons,
    key: () => env.keys.codeLabel(REACH_KEY),
    covered: () => env.windows.menuOpen,
    onCan: toggleCan,
    onMain: pressMain,
    onClose: closeFuel,
  });
  /** Cans to be filled, in the order in which they were chosen; full ones stay. */
  const fuelSel = new Map<string, Can['id']>();
  let fuelNear: PlacedObject | null = null;
  let reading: FuelReading | undefined;
  let status = '';
  let fuelOn = false;
  /** The key was pressed to start, and is to stop when it is let go. */
  let fuelHeld = false;
  /** On the page's clock, ms: until then a start that has not been answered yet counts as running. */
  let startUntil = 0;

  const runs = () => fuelOn || performance.now() < startUntil;
  const fuelSend = (a: string, fields = {}) => env.send({ t: 'fuel', a, ...fields });
  const asking = createAsking<PlacedObject['id']>(() => fuelSend('open'));

  function start(): boolean {
    const sent = fuelSend('start', { ids: [...fuelSel.values()] });
    if (sent) startUntil = performance.now() + ANSWER_MS;
    return sent;
  }

  function stop() {
    if (fuelSend('stop')) startUntil = 0;
  }

  function letGo() {
    if (!fuelHeld) return;
    fuelHeld = false;
    if (runs()) stop();
  }

  function closeFuel() {
    if (runs()) stop();
    fuelOn = false;
    fuelHeld = false;
    panel.hide();
    claim.release();
  }

  function say(next: string) {
    status = next;
    draw();
  }

  function draw() {
    if (reading) panel.draw({ reading, selected: fuelSel, status, fuelOn });
  }

  function toggleCan(can: Can) {
    if (fuelOn || isFull(can)) return;
    const id = String(can.id);
    if (!fuelSel.delete(id)) fuelSel.set(id, can.id);
    if (reading?.foot) say(footStatus());
    else say(fuelSel.size > 0 ? 'Bereit · füllt den Kanister' : 'Bereit · füllt das Fahrzeug');
  }

  const footStatus = () => (fuelSel.size > 0 ? 'Bereit' : 'Kanister wählen');

  const lacksCan = () => Boolean(reading?.foot) && fuelSel.size === 0;

  function pressMain() {
    if (fuelOn) stop();
    else if (lacksCan()) toast('Wähle einen Kanister');
    else if (!runs()) start();
  }

  /** The key at an open pump, or before a closed one. */
  function pressKey() {
    if (!claim.held) {
      if (fuelNear) asking.ask(fuelNear.id);
    } else if (runs()) stop();
    else if (lacksCan()) toast('Wähle einen Kanister');
    else fuelHeld = start();
  }

  function hasTank(): boolean {
    const { vh } = own;
    if (!vh) return true;
    const entry = entryOf(sim.VEH, vh.kind) ?? entryOf(sim.VEH, 'bike');
    return (entry?.tank ?? 0) > 0 && typeof vh.fuel === 'number';
  }

  function hasLeft(): boolean {
    if (!fuelNear || Boolean(reading?.foot) === Boolean(own.vh)) return true;
    return Math.abs(own.vh?.v ?? 0) > ROLLING;
  }

  function take(message: Message) {
    reading = readFuel(message);
    const there = new Set(reading.cans.map(({ id }) => String(id)));
    for (const id of fuelSel.keys()) if (!there.has(id)) fuelSel.delete(id);
  }

  function onInfo(message: Message) {
    const isAwaited = asking.awaited !== undefined;
    asking.forget();
    if (!claim.held && (!isAwaited || env.windows.menuOpen)) return;
    fuelOn = false;
    if (Array.isArray(message.cans)) fuelSel.clear();
    take(message);
    const { foot, cans } = reading!;
    const open = cans.filter((can) => !isFull(can));
    if (foot && open.length === 1) fuelSel.set(String(open[0].id), open[0].id);
    if (!claim.held) {
      claim.take();
      panel.show();
    }
    if (foot) say(footStatus());
    else say(cans.length > 0 ? 'Bereit · Kanister wählbar' : 'Bereit');
  }

  const answers = new Map<string, (message: Message) => void>([
    ['info', onInfo],
    [
      'st',
      (message) => {
        if (!claim.held) {
          // The window was closed before the nozzle ran.
          stop();
          return;
        }
        fuelOn = true;
        startUntil = 0;
        take(message);
        say('Zapfhahn läuft');
      },
    ],
    [
      'end',
      (message) => {
        fuelOn = false;
        startUntil = 0;
        if (!claim.held) return;
        take(message);
        say(String(message.why || 'Fertig'));
      },
    ],
    [
      'err',
      ({ msg }) => {
        asking.forget();
        startUntil = 0;
        if (msg) toast(String(msg));
      },
    ],
  ]);

  addEventListener('keyup', ({ code }) => code === REACH_KEY && letGo());
  addEventListener('blur', letGo);

  return {
    get fuelWin() {
      return claim.held;
    },
    get act() {
      if (!claim.held) return 'Open';
      return fuelOn ? 'Fueling…' : 'Hold to fuel';
    },
    updateFuel() {
      fuelNear = env.playing() && hasTank() ? env.findFuel(own) : null;
      if (!fuelNear) asking.forget();
      panel.rest();
      if (claim.held && !runs() && hasLeft()) closeFuel();
      return fuelNear;
    },
    takeKey(free) {
      const mine = own.vh || (fuelNear && (claim.held ? reading?.foot : free));
      if (mine) pressKey();
      return Boolean(mine);
    },
    onFuelMsg: (message) => answers.get(String(message.a))?.(message),
  };
}
