import type { LootTypes } from '../../../items/itemTypes';
import type { ItemIcons } from '../../../models/itemIcons';
import { ALL_ROWS, rowsOf } from '../../../reading';
import { toNumber } from '../../../sim/math';
import { Button, Select } from '../../../ui/controls';
import { letGo } from '../../../ui/keys';
import { createNotice } from '../../../ui/notice';
import { SideTabs } from '../../../ui/sideTabs';
import { mountView } from '../../../ui/view';
import { WindowFrame } from '../../../ui/windowFrame';
import type { Message, Send } from '../../../wire';
import type { DayNight } from '../../../world/daylight';
import type { Weather } from '../../../world/weather';
import { keepNumbers } from '../../keepNumbers';
import { createOnce } from '../../once';
import type { EditorPanel, PanelHost } from '../../panelTool';
import { textOf } from '../../reading';
import type { Rights } from '../../rights';
import { NOTE_MS } from '../moderationWindow';
import { createDayTab } from './dayTab';
import { createEventsTab } from './eventsTab';
import { createInventoryTab } from './inventoryTab';
import styles from './modPanel.module.css';
import { type PanelDesk, type PanelPlayer, type PanelTab, playerOptions } from './panelTab';
import { createStatsTab } from './statsTab';
import { createTeleportTab } from './teleportTab';
import { createWeatherTab } from './weatherTab';

/** How often what runs by itself is brought up to date, ms. */
const TICK_MS = 250;
/** How often the players are asked for at most when questions are refused, ms. */
const RELIST_MS = 5000;

const PP_TABS = [
  ['stats', 'Werte'],
  ['inv', 'Inventar'],
  ['tp', 'Teleport'],
  ['day', 'Tag/Nacht'],
  ['weather', 'Wetter'],
  ['events', 'Events'],
  ['cctv', 'CCTV'],
] as const;

/** Actions that change nothing. */
const QUESTIONS: ReadonlySet<string> = new Set(['list', 'get', 'inv_get', 'weather_get', 'events_get']);

type TabKey = (typeof PP_TABS)[number][0];

export interface ModPanelEnv extends Pick<PanelHost, 'requestClose'> {
  send: Send;
  rights: Rights;
  ownId(): number;
  types: LootTypes;
  icons: Pick<ItemIcons, 'iconEl' | 'onPictures'>;
  day: DayNight;
  weather: Weather;
  /** Makes the page of the city's cameras. */
  cctv(desk: PanelDesk): PanelTab;
}

/** The administrators' window for players and the state of the world. */
export function createModPanel(env: ModPanelEnv): EditorPanel {
  const view = mountView('modPanel');
  const notice = createNotice(redraw);
  const isFirst = createOnce();
  let ppTab: TabKey = 'stats';
  let ppTarget = 0;
  let ppPlayers: readonly PanelPlayer[] = [];
  let timer: ReturnType<typeof setInterval> | undefined;
  /** Something was to be changed since the last refusal. */
  let hasWished = false;
  /** Something was refused, and the players were not asked for since. */
  let isUnsure = false;
  /** When they were last asked for after a refusal, ms. */
  let relistedAt = Number.NEGATIVE_INFINITY;
  /** The list to come was asked for after a refusal. */
  let wasRefused = false;

  const desk: PanelDesk = {
    send(a, fields) {
      hasWished ||= !QUESTIONS.has(a);
      return env.send({ t: 'pp', a, ...fields });
    },
    once: (a, fields) => isFirst(a + JSON.stringify(fields)) && desk.send(a, fields),
    note: (text, ok = true, ms = NOTE_MS) => notice.say(text, ok, ms),
    redraw,
    get target() {
      return ppTarget;
    },
    get ownId() {
      return env.ownId();
    },
    get players() {
      return ppPlayers;
    },
  };
  const tabs: Record<TabKey, PanelTab> = {
    stats: createStatsTab(desk),
    inv: createInventoryTab(desk, env),
    tp: createTeleportTab(desk),
    day: createDayTab(desk, env.day),
    weather: createWeatherTab(desk, env.weather),
    events: createEventsTab(desk),
    cctv: env.cctv(desk),
  };

  function setPP(open: boolean) {
    if (open === view.shown) return;
    clearInterval(timer);
    if (!open) {
      tabs[ppTab].hide?.();
      view.hide();
      return;
    }
    view.show();
    notice.clear();
    tabs[ppTab].show?.();
    timer = setInterval(() => tick(performance.now()), TICK_MS);
    desk.send('list');
  }

  function tick(now: number) {
    if (isUnsure && now - relistedAt >= RELIST_MS) relist(now);
    tabs[ppTab].tick?.(now);
  }

  /** What was refused is shown as the server has it; a player who was asked about may have left. */
  function relist(now = performance.now()) {
    isUnsure = false;
    relistedAt = now;
    if (env.rights.isAdmin()) wasRefused = desk.send('list');
  }

  function showPPTab(tab: TabKey) {
    letGo();
    if (tab === ppTab) return;
    tabs[ppTab].hide?.();
    ppTab = tab;
    tabs[tab].show?.();
    redraw();
  }

  function loadPlayer() {
    if (!ppTarget) return;
    desk.send('get', { id: ppTarget });
    tabs.stats.load?.(ppTarget, wasRefused);
    tabs.tp.load?.(ppTarget, wasRefused);
    if (ppTab === 'inv') tabs.inv.load?.(ppTarget, wasRefused);
    wasRefused = false;
  }

  function takePlayers({ list }: Message) {
    const own = env.ownId();
    const players = rowsOf(list, ({ id, name }) => ({ id: toNumber(id), name: textOf(name) }), ALL_ROWS);
    ppPlayers = players.sort((a, b) => Number(b.id === own) - Number(a.id === own));
    if (!players.some(({ id }) => id === ppTarget)) ppTarget = own;
    loadPlayer();
  }

  function onPP(message: Message) {
    const a = String(message.a);
    if (a === 'list') takePlayers(message);
    else if (a === 'ok') {
      desk.note(String(message.msg ?? ''));
      if (view.shown) tabs[ppTab].granted?.();
    } else if (a === 'err') {
      desk.note(String(message.msg ?? ''), false);
      for (const { refused } of Object.values(tabs)) refused?.();
      isUnsure = true;
      // A question may be refused each time that it is asked, and the new list asks it again.
      if (hasWished || performance.now() - relistedAt >= RELIST_MS) relist();
      hasWished = false;
    } else
      for (const { replies } of Object.values(tabs))
        if (replies && Object.hasOwn(replies, a)) replies[a](message);
    redraw();
  }

  const playerBar = () => (
    <div class={styles.players}>
      <span>Spieler</span>
      <Select
        label="Spieler"
        options={playerOptions(desk)}
        value={String(ppTarget)}
        onChange={(id) => {
          ppTarget = Number(id);
          loadPlayer();
          redraw();
        }}
      />
      <Button onClick={() => desk.send('list')}>Aktualisieren</Button>
    </div>
  );

  function redraw() {
    if (!view.shown) return;
    view.draw(
      <WindowFrame title="Mod Panel" notice={notice} width={1000} height={720} onClose={env.requestClose}>
        <SideTabs tabs={PP_TABS} open={ppTab} onOpen={showPPTab} head={tabs[ppTab].ofPlayer && playerBar()}>
          {tabs[ppTab].draw()}
        </SideTabs>
      </WindowFrame>,
    );
  }

  keepNumbers(view.root);
  env.icons.onPictures(() => ppTab === 'inv' && redraw());
  env.rights.onChange(() => {
    if (view.shown && !env.rights.isAdmin()) env.requestClose();
  });

  return {
    isOpen: () => view.shown,
    isDirty: () => false,
    setOpen: setPP,
    onMessage(message) {
      if (message.t === 'pp') onPP(message);
      else if (view.shown) tabs[ppTab].hears?.[message.t]?.(message);
    },
    resume() {},
  };
}
