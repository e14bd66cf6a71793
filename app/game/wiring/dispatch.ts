import { keepNotice } from '../core/login';
import { readState } from '../core/snapshots';
import { keepArrival, serverHad } from '../paint/wall/arrivals';
import { forgetNulls } from '../reading';
import { toNumber } from '../sim/math';
import type { PlacedObject, VehicleTable } from '../sim/types';
import { apart } from '../ui/format';
import type { Message } from '../wire';
import type { Game } from './game';
import { shownRank, takeInventory, takeItemTypes } from './inventoryMessages';
import { welcome } from './welcome';

/** Paint for objects that still wait in the stream queue waits behind them. */
const FOLLOWS_OBJECTS = new Set(['stk', 'paint_clear', 'paint_need']);

/** How long the menu shows what became of a graffiti report, ms. */
const GFX_ANSWER_MS = 6000;

/** Ends the login, or the play: then the text is read after the reload. */
function refuse({ session, connection }: Game, text: string): void {
  if (session.playing) keepNotice(text);
  connection.refuse(text);
}

/** Who handles which message of the server. */
function routesOf(game: Game): ReadonlyMap<string, (message: Message) => void> {
  const { admin, city, hud, loading, menu, remote, session, sim, sounds, toast } = game;
  const { day, weather } = game.atmosphere;
  const { inventory, stick } = game.belongings;
  const routes: Record<string, (message: Message) => void> = {
    error(message) {
      refuse(game, typeof message.msg === 'string' && message.msg ? message.msg : 'Login failed.');
    },
    welcome: (message) => welcome(game, message),
    state(message) {
      const state = readState(message);
      if (state) remote.applyState(state, performance.now());
    },
    board: ({ list }) => session.setBoard(list),
    rank({ rank }) {
      session.setRank(rank);
      inventory.setPlayer({ rank: shownRank(session.myRank) });
    },
    stats: (message) => session.setStats(message),
    zone({ in: inside, hide }) {
      session.setSafe(Boolean(inside));
      hud.showZone(inside ? (hide ? 'HIDEOUT' : 'SAFEZONE') : null);
    },
    load({ min, img }) {
      if (session.playing) loading.loadingStart(toNumber(min) || 1000, String(img ?? ''));
    },
    city({ msg }) {
      if (msg) toast(String(msg));
    },
    npcsay({ name, txt }) {
      if (txt) toast(`${apart(String(name))}: ${apart(String(txt))}`);
    },
    itemtypes: (message) => takeItemTypes(game, message),
    inv(message) {
      takeInventory(game, message);
      game.deviceSlot.setNvgFromInv(message.items);
    },
    money({ money }) {
      if (money === undefined) return;
      inventory.setPlayer({ money });
      for (const window of game.stations.itemWindows) window.setMoney(money);
    },
    sticker: stick.onStickerMsg,
    vault: game.stations.stash.onVaultMsg,
    npc: game.stations.onNpcMsg,
    fuel: game.fuelPump.onFuelMsg,
    quick: game.signs.onQuick,
    med: game.signs.onMed,
    bank: game.phone.vault.onMsg,
    tf(message) {
      const { tagfeed } = game.phone;
      const isRefusal = message.a === 'err' && game.iconUpload.busy && !tagfeed.isWaiting();
      if (isRefusal || message.a === 'iconhave' || message.a === 'iconok')
        game.iconUpload.iconSyncMsg(message);
      else tagfeed.onMsg(message);
    },
    loot: game.reach.loot.onLoot,
    drops: game.reach.bags.onDrops,
    objloot({ id, l }) {
      const object = city.objectOf(toNumber(id));
      if (object) object.o.l = toNumber(l);
    },
    pizza: game.stations.delivery.onPizzaMsg,
    modinfo: ({ tabs }) => admin.rights.setModInfo(tabs),
    veh({ veh }) {
      if (veh) sim.VEH = veh as VehicleTable;
    },
    // Players carry no firearms: of the list only its arrival counts.
    weapons() {
      game.icons.refreshIcons();
      game.figures.tools.forget();
    },
    ammo({ note }) {
      if (note) toast(String(note));
    },
    rl: game.bullets.playReload,
    pong({ ts, ph }) {
      game.heartbeat.onPong(ts);
      serverHad(toNumber(ts));
      day.syncPhase(ph, performance.now());
    },
    reportres: game.reports.reportResult,
    gfxres: ({ ok, msg }) => menu.say(String(msg ?? ''), Boolean(ok), GFX_ANSWER_MS),
    models: ({ models }) => game.models.applyModels(models),
    sounds: ({ sounds: stored }) => sounds.applySounds(stored),
    day: (message) => day.setDay(message.day, performance.now()),
    weather: ({ wx }) => weather.setWeather(wx, performance.now()),
    events: ({ active }) => city.setEvents(active),
    mapobjs({ from, list }) {
      loading.loadTouch();
      game.maps.index.onMapObjs({ from, list });
    },
    objs: ({ cx, cz, list }) => city.onObjs({ cx, cz, list }),
    objs_done: ({ q }) => city.onObjsDone({ q }),
    objadd: ({ o }) => city.onObjAdd(o as PlacedObject),
    objdel: ({ id }) => city.onObjDel(toNumber(id)),
    objbatch: ({ del, add }) => city.onObjBatch({ del, add }),
    terr: ({ defs, list }) => city.onTerr({ defs, list }),
  };
  return new Map(Object.entries(routes));
}

export interface Dispatcher {
  onText(text: string): void;
  onBytes(frame: Uint8Array): void;
}

export function createDispatcher(game: Game): Dispatcher {
  const { city, graffiti, loading, tellFault } = game;
  const routes = routesOf(game);

  /** What is broken in one message costs that message alone. */
  function hear(message: Message) {
    try {
      if (graffiti.onMessage(message)) return;
      routes.get(message.t)?.(message);
      game.admin.hear(message);
    } catch (error) {
      tellFault(`Message ${message.t}`, error);
    }
  }

  function onText(text: string) {
    let message: unknown;
    try {
      message = JSON.parse(text);
    } catch {
      refuse(game, 'Invalid response from the server.');
      return;
    }
    if (!isMessage(message)) return;
    const heard = message;
    forgetNulls(heard);
    if (city.streamLength > 0 && FOLLOWS_OBJECTS.has(heard.t)) city.streamFn(keepArrival(() => hear(heard)));
    else hear(heard);
  }

  return {
    onText,
    onBytes(frame) {
      loading.loadTouch(true);
      const hearFrame = () => {
        try {
          graffiti.onBinary(frame);
        } catch (error) {
          tellFault(`Frame ${frame[0]}`, error);
        }
      };
      city.streamFn(keepArrival(hearFrame));
    },
  };
}

function isMessage(value: unknown): value is Message {
  return typeof value === 'object' && value !== null && typeof (value as Message).t === 'string';
}
