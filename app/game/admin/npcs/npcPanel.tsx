import type { JSX } from 'preact';
import type { ItemType } from '../../items/itemTypes';
import { isRecord } from '../../reading';
import { toNumber } from '../../sim/math';
import { Button, NoticeLine } from '../../ui/controls';
import { guardWork } from '../../ui/draft';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import type { Message, Send } from '../../wire';
import { keepNumbers } from '../keepNumbers';
import type { LootDraft } from '../lootLists';
import { createOnce } from '../once';
import type { EditorPanel } from '../panelTool';
import { textOf } from '../reading';
import { createAnimalsTab, livingIn } from './animalsTab';
import { createAnswers, LISTS } from './answers';
import { createCrowds } from './cityTab';
import type { NpcDesk, NpcLists, NpcNews } from './desk';
import { createHumanCards, livingOf } from './humansTab';
import { createLootTab } from './lootTab';
import styles from './npcPanel.module.css';
import { createPedestrians } from './pedestrians';
import { readAreas, readPeds, readRegions, readSquads, readSummaries, textsOf } from './reading';
import type { CityPed, NpcSkin } from './records';
import { createShownChoice } from './shown';
import { createSquadList } from './squadList';
import type { SquadMark, SquadViz } from './squadViz';

/** How long the message line stays, ms. */
const NOTICE_MS = 5000;
/** The lists are asked for this often while the panel is open, ms. */
const REFRESH_MS = 2000;
/** How far pedestrians without a route stroll, m. */
const STROLL = 6;

const TABS = [
  ['animals', 'Tiere'],
  ['humans', 'Menschen'],
  ['city', 'City'],
  ['loot', 'Loot-Listen'],
] as const;

type Tab = (typeof TABS)[number][0];

export interface NpcPanelEnv {
  send: Send;
  online(): boolean;
  /** Name of the storage for a loot list that a lost connection cuts off. */
  draft(): string;
  species: readonly { key: string; name: string }[];
  itemTypes(): ReadonlyMap<string, ItemType>;
  pictureOf(code: string): string | null;
  /** Calls back when pictures of items have arrived. */
  onPictures(listener: () => void): void;
  npcSkins(): readonly NpcSkin[];
  visibleCount(): number;
  requestClose(): void;
  squadViz: SquadViz;
  pedViz: SquadViz;
}

type Writable<T> = { -readonly [K in keyof T]: T[K] };

/** Where administrators populate the city: animals, squads, crowds, and what is found on them. */
export function createNpcPanel(env: NpcPanelEnv): EditorPanel {
  const { send } = env;
  const view = mountView('npcRoot', 'over');
  const notice = createNotice(redraw);
  const squadsShown = createShownChoice(env.squadViz);
  const pedsShown = createShownChoice(env.pedViz);
  let tab: Tab = 'animals';
  let ignored = false;
  let refreshing: ReturnType<typeof setInterval> | undefined;
  const isFirst = createOnce();
  const answers = createAnswers();

  const news: Writable<NpcNews> = {
    ...{ regions: [], squads: [], areas: [], peds: [], hour: undefined, lootLists: [] },
    skinCfg: { friendly: [], hostile: [], cop: [] },
    speciesLoot: new Map(),
    equipment: undefined,
  };
  const desk: NpcDesk = {
    ...env,
    news,
    redraw,
    row: (list, id) => (news as NpcLists)[list].find((row) => row.id === id),
    keep(change) {
      Object.assign(news, change);
      showRoutes();
      redraw();
    },
    edit(list, id, change) {
      desk.keep({ [list]: news[list].map((row) => (row.id === id ? { ...row, ...change } : row)) });
    },
    command(a, fields) {
      if (send({ t: 'mob', a, ...fields }) && !LISTS.has(a)) answers.commanded();
    },
    once(a, fields) {
      const isNew = isFirst(a + JSON.stringify(fields));
      if (isNew) desk.command(a, fields);
      return isNew;
    },
    note: (text, ok) => notice.say(text, ok, NOTICE_MS),
  };

  const AnimalsTab = createAnimalsTab(desk);
  const HumanCards = createHumanCards(desk);
  const SquadList = createSquadList(desk, squadsShown);
  const crowds = createCrowds(desk);
  const pedestrians = createPedestrians(desk, pedsShown);
  const loot = createLootTab(desk, send, () => view.shown);

  const panes: Record<Tab, () => JSX.Element> = {
    animals: AnimalsTab,
    humans: () => (
      <>
        <HumanCards />
        <SquadList />
      </>
    ),
    city: () => (
      <>
        <div class={styles.pair}>
          <crowds.PlaceCard />
          <pedestrians.PlaceCard />
        </div>
        <crowds.SkinsCard />
        <crowds.AreasCard />
        <pedestrians.ListCard />
      </>
    ),
    loot: loot.Tab,
  };

  /** Numbers on the tabs; a list without rows has none. */
  const counts: Record<Tab, () => number | ''> = {
    animals: () => (news.regions.length > 0 ? livingIn(news.regions) : ''),
    humans: () => (news.squads.length > 0 ? livingOf(news.squads) : ''),
    city: () => news.areas.length + news.peds.length || '',
    loot: () => loot.lists.length || '',
  };

  function askLists(): void {
    for (const a of LISTS.keys()) desk.command(a);
  }

  /** What one sees of the lists in the world. */
  function showRoutes(): void {
    squadsShown.follow(news.squads);
    pedsShown.follow(news.peds.map(pedMark));
  }

  function takeLists({ lists, speciesLoot }: Message): void {
    if (loot.lists.length === 0) news.lootLists = readSummaries(lists);
    news.speciesLoot = new Map(
      Object.entries(isRecord(speciesLoot) ? speciesLoot : {}).map(([key, value]) => [key, toNumber(value)]),
    );
  }

  function takeSkins(skinCfg: unknown): void {
    const { friendly, hostile, cop } = isRecord(skinCfg) ? skinCfg : {};
    news.skinCfg = { friendly: textsOf(friendly), hostile: textsOf(hostile), cop: textsOf(cop) };
    crowds.dropSkinChoices();
  }

  /** An answer is known by its fields. True: it has been dealt with. */
  function take(message: Message): boolean {
    const { lists, ignore, quiet, skinCfg, hour, peds, list, areas, squads, items, regions, msg } = message;
    if (lists !== undefined) takeLists(message);
    if (ignore !== undefined) {
      ignored = Boolean(ignore);
      if (quiet) return true;
    }
    if (skinCfg !== undefined) {
      takeSkins(skinCfg);
      if (list) return true;
    }
    if (hour != null) news.hour = toNumber(hour);
    if (peds !== undefined) {
      news.peds = readPeds(peds);
      if (list) return true;
    }
    if (areas !== undefined) news.areas = readAreas(areas);
    else if (squads !== undefined) news.squads = readSquads(squads);
    else if (Array.isArray(items)) news.equipment = { title: textOf(msg), lines: items.map(textOf) };
    else if (regions !== undefined) news.regions = readRegions(regions);
    else return false;
    return true;
  }

  function onMob(heard: Message): void {
    const message = { ...heard };
    // One that is named without rows is empty.
    for (const list of LISTS.values()) if (list in message) message[list] ??= [];
    const about = answers.sort(message);
    if (about === 'old') return;
    // The answer to a command may bring lists along.
    const isTaken = take(answers.isWaiting ? { ...message, peds: undefined, lists: undefined } : message);
    showRoutes();
    if (!isTaken) {
      const { msg, err } = message;
      if (msg) desk.note(String(msg), !err);
      if (about === 'done' && !err && view.shown) askLists();
    }
    redraw();
  }

  /** Every tab begins at its top. */
  function turnTo(next: Tab): void {
    tab = next;
    redraw();
    view.root.querySelector(`.${styles.panel}`)!.scrollTop = 0;
  }

  function pressTab(event: KeyboardEvent): void {
    const by = event.code === 'ArrowRight' ? 1 : event.code === 'ArrowLeft' ? -1 : 0;
    if (by === 0) return;
    event.preventDefault();
    event.stopPropagation();
    const at = TABS.findIndex(([key]) => key === tab);
    turnTo(TABS[(at + by + TABS.length) % TABS.length][0]);
    view.root.querySelector<HTMLElement>('[role=tab][aria-selected=true]')?.focus();
  }

  function redraw(): void {
    if (!view.shown) return;
    const Pane = panes[tab];
    view.draw(
      <div class={styles.panel}>
        <div class={styles.column}>
          <header class={styles.bar}>
            <h1>NPC-System</h1>
            <p>Tiere und Menschen testen, Regionen und Trupps verwalten · F6 oder Esc schließt</p>
            <Button
              aria-pressed={ignored}
              class={styles.ignore}
              title="Tiere und Menschen sehen, hören und beschießen dich nicht mehr - zum Bearbeiten von Punkten und Testen. Gilt bis du es ausschaltest oder die Verbindung neu aufbaust."
              onClick={() => desk.command('human_ignore', { on: !ignored })}
            >
              NPCs ignorieren mich: {ignored ? 'AN' : 'aus'}
            </Button>
            <Button onClick={env.requestClose}>Schließen</Button>
          </header>
          <div class={styles.sticky}>
            <div class={styles.tabs} role="tablist" onKeyDown={pressTab}>
              {TABS.map(([key, label]) => (
                <button
                  key={key}
                  type="button"
                  role="tab"
                  aria-selected={key === tab}
                  tabIndex={key === tab ? 0 : -1}
                  onClick={() => turnTo(key)}
                >
                  {label}
                  <small>{counts[key]()}</small>
                </button>
              ))}
            </div>
            <NoticeLine notice={notice} />
          </div>
          <div role="tabpanel" key={tab}>
            <Pane />
          </div>
        </div>
      </div>,
    );
  }

  keepNumbers(view.root);
  env.onPictures(redraw);
  guardWork({ key: env.draft, online: env.online, unsaved: () => loot.unsaved() });

  return {
    isOpen: () => view.shown,
    // What is being written stays for the next opening.
    isDirty: () => false,
    setOpen(open) {
      clearInterval(refreshing);
      if (!open) {
        view.hide();
        return;
      }
      view.show();
      notice.clear();
      askLists();
      desk.command('city_skins_get');
      desk.command('human_ignore');
      answers.begin();
      crowds.dropSkinChoices();
      loot.request();
      refreshing = setInterval(() => {
        const emptied = answers.emptied();
        if (emptied.length > 0) desk.keep(Object.fromEntries(emptied.map((list) => [list, []])));
        askLists();
        // Others may be writing the same list.
        if (tab === 'loot') loot.request();
        redraw();
      }, REFRESH_MS);
    },
    onMessage(message) {
      if (message.t === 'mob') onMob(message);
      else {
        loot.onLb(message);
        if (message.a === 'lists') news.lootLists = loot.lists;
        redraw();
      }
    },
    resume(work) {
      tab = 'loot';
      loot.resume(work as LootDraft);
      redraw();
    },
  };
}

/** A pedestrian as the overlay shows him; one that idles strolls around his spot. */
const pedMark = ({ id, x, z, faction, pts, mode }: CityPed): SquadMark => ({
  ...{ id, x, z, faction, pts, r: STROLL, open: mode === 'pingpong', label: `Pedestrian #${id}` },
});
