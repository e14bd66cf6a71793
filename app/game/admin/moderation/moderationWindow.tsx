import type { ComponentChildren } from 'preact';
import { ALL_ROWS, isRecord, rowsOf } from '../../reading';
import { toNumber } from '../../sim/math';
import type { InputClaims } from '../../ui/claims';
import { createNotice } from '../../ui/notice';
import { SideTabs } from '../../ui/sideTabs';
import { mountView } from '../../ui/view';
import { WindowFrame } from '../../ui/windowFrame';
import type { Message, Send } from '../../wire';
import { createOnce } from '../once';
import { MOD_LABELS, type ModTab, type Rights } from '../rights';
import { type BanForm, BansPage, type Permissions, PermsPage, PlayersPage } from './peoplePages';
import {
  type BanRow,
  type GraffitiDetail,
  type GraffitiReport,
  type PlayerReport,
  type PlayerRow,
  type RankRow,
  readBan,
  readGraffitiDetail,
  readGraffitiReport,
  readPlayer,
  readPlayerReport,
  readRankRow,
} from './reading';
import { type GraffitiFilter, GraffitiList, GraffitiPage, ReportsPage } from './reportPages';

export const NOTE_MS = 4000;
/** A list may have left the server this long before a change got there; one that is missing by then is asked for, ms. */
export const LATE_MS = 1500;
/** A change that was neither confirmed nor refused by then is taken for lost, ms. */
const PATIENCE = 8000;
/** Messages that bring no page. */
const NEWS: ReadonlySet<string> = new Set(['ok', 'err', 'badge']);

export interface ModerationWindowEnv {
  input: InputClaims;
  rights: Rights;
  send: Send;
}

export interface ModerationWindow {
  readonly open: boolean;
  setMod(open: boolean): void;
  /** The rights have changed. */
  followRights(): void;
  onMod(message: Message): void;
}

/** What the window's pages use of it. */
export interface Desk {
  /** Sends what changes something, once however often it is pressed at once. */
  wish(action: string, fields: object): void;
  may(tab: ModTab): boolean;
  isAdmin(): boolean;
  /** Opens the ban form for a player. */
  prefillBan(name: string): void;
}

/** What the server has told last; nothing is said of a list before it has come. */
interface Shown {
  reports?: readonly PlayerReport[];
  graffiti?: readonly GraffitiReport[];
  detail?: GraffitiDetail;
  players?: readonly PlayerRow[];
  assign: readonly RankRow[];
  bans?: readonly BanRow[];
  perms?: Permissions;
}

export function createModerationWindow({ input, rights, send }: ModerationWindowEnv): ModerationWindow {
  const view = mountView('moderation', 'over');
  const claim = input.window('moderation', 'all', () => setMod(false));
  const notice = createNotice(() => view.shown && draw());
  let modTab: ModTab | undefined;
  let gfxFilter: GraffitiFilter = 'open';
  /** The graffiti report shown in detail; 0: the list. */
  let gfxOpenId = 0;
  /** The open page was asked for and has not come. */
  let isLoading = false;
  let query = '';
  let ban: BanForm = { name: '', reason: '' };
  /** The form as it was sent last. */
  let banned = ban;
  const shown: Shown = { assign: [] };
  const isFirst = createOnce();
  /** No list has come since the last change was confirmed. */
  let isUntold = false;
  /** The graffiti report that is being deleted. */
  let goneId = 0;
  /** The last rank or permission that was given: whether its list has it, and until when that may still be to come. */
  let given = { list: '', until: 0, isShown: () => true };

  const desk: Desk = {
    wish: (a, fields) => void (isFirst(a + JSON.stringify(fields)) && change(a, fields)),
    may: (tab) => rights.modTabs.includes(tab),
    isAdmin: rights.isAdmin,
    prefillBan(name) {
      ban = { ...ban, name };
      showModTab('bans');
      view.root.querySelector<HTMLInputElement>('[name=reason]')?.focus();
    },
  };
  const ask = (a: string, fields?: object) => send({ t: 'mod', a, ...fields });

  function change(a: string, fields: object): boolean {
    if (a === 'gfx_delete') goneId = gfxOpenId;
    return ask(a, fields);
  }

  const note = (text: string, ok: boolean) => notice.say(text, ok, NOTE_MS);

  function setMod(open: boolean) {
    if (!open) {
      view.hide();
      claim.release();
      return;
    }
    if (rights.modTabs.length === 0) return;
    claim.take();
    view.show();
    gfxOpenId = 0;
    notice.clear();
    showAllowed();
  }

  function showAllowed() {
    showModTab(modTab && desk.may(modTab) ? modTab : rights.modTabs[0]);
  }

  function showModTab(tab: ModTab) {
    modTab = tab;
    modLoad();
    draw();
  }

  const requests: Record<ModTab, () => boolean> = {
    reports: () => ask('reports'),
    graffiti: () => (gfxOpenId ? ask('gfx_get', { id: gfxOpenId }) : ask('gfx_list', { f: gfxFilter })),
    players: () => ask('players', { q: query }),
    bans: () => ask('bans'),
    perms: () => ask('perms'),
  };

  function modLoad() {
    isLoading = modTab !== undefined && requests[modTab]();
  }

  /** What was refused is shown as the server has it; a page that was refused itself isn't asked for again. */
  function onRefusal() {
    if (!isLoading) modLoad();
    else if (modTab === 'graffiti' && gfxOpenId) openGraffiti(0);
    else isLoading = false;
  }

  function openGraffiti(id: number) {
    gfxOpenId = id;
    modLoad();
    draw();
  }

  /** A control keeps what was sent until a new list comes; a refusal asks for one. */
  function giveRank(id: number, code: string) {
    const rank = shown.assign.find((other) => other.code === code);
    if (rank && change('setrank', { id, rank: code, q: query })) {
      shown.players = shown.players?.map((player) => (player.id === id ? { ...player, rank } : player));
      keep('players', () => !shown.players?.some((player) => player.id === id && player.rank.code !== code));
    }
    draw();
  }

  function allow(rank: string, tab: string, on: boolean) {
    const { perms } = shown;
    if (perms && change('setperm', { rank, tab, on })) {
      const others = (perms.on.get(rank) ?? []).filter((other) => other !== tab);
      shown.perms = { ...perms, on: new Map(perms.on).set(rank, on ? [...others, tab] : others) };
      keep('perms', () => shown.perms?.on.get(rank)?.includes(tab) === on);
    }
    draw();
  }

  function keep(list: string, isShown: () => boolean) {
    given = { list, until: performance.now() + PATIENCE, isShown };
  }

  function doBan() {
    // The form may be empty by the second press.
    if (!isFirst('ban')) return;
    const name = ban.name.trim();
    const reason = ban.reason.trim();
    if (name && reason) {
      if (change('ban', { name, reason })) banned = ban;
    } else note('Enter a player name and a reason', false);
  }

  /** Not every change is followed by its list. */
  function askUntold() {
    if (!isUntold || !view.shown) return;
    if (gfxOpenId === goneId) gfxOpenId = 0;
    modLoad();
  }

  /** A list that left the server before the last change got there would take it back for a moment. */
  function takeList(message: Message) {
    const before = { ...shown };
    isLoading = false;
    replies[String(message.a)](message);
    if (message.a === given.list && performance.now() < given.until && !given.isShown())
      Object.assign(shown, before);
    else isUntold = false;
  }

  const replies: Record<string, (message: Message) => void> = {
    reports({ list }) {
      shown.reports = rowsOf(list, readPlayerReport, ALL_ROWS);
    },
    gfx_list({ f, list }) {
      gfxFilter = f === 'closed' ? 'closed' : 'open';
      gfxOpenId = 0;
      shown.graffiti = rowsOf(list, readGraffitiReport, ALL_ROWS);
    },
    gfx_detail(message) {
      const id = toNumber(message.id);
      // The last change of a report may be confirmed when the next one is open.
      if (gfxOpenId > 0 && gfxOpenId !== id) return;
      gfxOpenId = id;
      shown.detail = readGraffitiDetail(message);
    },
    players({ list, assign }) {
      shown.players = rowsOf(list, readPlayer, ALL_ROWS);
      shown.assign = rowsOf(assign, readRankRow);
    },
    bans({ list }) {
      shown.bans = rowsOf(list, readBan, ALL_ROWS);
    },
    perms({ tabs, ranks, on }) {
      const texts = (list: unknown) => (Array.isArray(list) ? list.map(String) : []);
      shown.perms = {
        tabs: texts(tabs),
        ranks: rowsOf(ranks, readRankRow),
        on: new Map(Object.entries(isRecord(on) ? on : {}).map(([code, list]) => [code, texts(list)])),
      };
    },
    ok({ msg, what }) {
      // What is written there by now is for the next one.
      if (what === 'ban')
        ban = {
          name: ban.name === banned.name ? '' : ban.name,
          reason: ban.reason === banned.reason ? '' : ban.reason,
        };
      note(String(msg ?? ''), true);
      isUntold = true;
      given.until = Math.min(given.until, performance.now() + LATE_MS);
      setTimeout(askUntold, LATE_MS);
    },
    err({ msg }) {
      given.until = 0;
      goneId = 0;
      note(String(msg ?? ''), false);
      onRefusal();
    },
    badge() {
      if (view.shown && (modTab === 'reports' || modTab === 'graffiti')) modLoad();
    },
  };

  const pages: Record<ModTab, () => ComponentChildren> = {
    reports: () => <ReportsPage desk={desk} list={shown.reports} />,
    graffiti: () =>
      gfxOpenId > 0 && shown.detail?.id === gfxOpenId ? (
        <GraffitiPage desk={desk} report={shown.detail} onBack={() => openGraffiti(0)} />
      ) : (
        <GraffitiList
          desk={desk}
          filter={gfxFilter}
          list={shown.graffiti}
          onFilter={(filter) => {
            gfxFilter = filter;
            shown.graffiti = undefined;
            openGraffiti(0);
          }}
          onView={openGraffiti}
        />
      ),
    players: () => (
      <PlayersPage
        desk={desk}
        query={query}
        list={shown.players}
        assign={shown.assign}
        onQuery={(text) => {
          query = text;
          draw();
        }}
        onRank={giveRank}
        onSearch={modLoad}
      />
    ),
    bans: () => (
      <BansPage
        desk={desk}
        form={ban}
        list={shown.bans}
        onForm={(change) => {
          ban = { ...ban, ...change };
        }}
        onBan={doBan}
      />
    ),
    perms: () => <PermsPage perms={shown.perms} onChange={allow} />,
  };

  function draw() {
    if (!modTab) return;
    view.draw(
      <WindowFrame title="Moderation" notice={notice} width={980} height={700} onClose={() => setMod(false)}>
        <SideTabs tabs={MOD_LABELS.filter(([tab]) => desk.may(tab))} open={modTab} onOpen={showModTab}>
          {pages[modTab]()}
        </SideTabs>
      </WindowFrame>,
    );
  }

  return {
    get open() {
      return view.shown;
    },
    setMod,
    followRights() {
      if (!view.shown) return;
      if (rights.modTabs.length === 0) setMod(false);
      else showAllowed();
    },
    onMod(message) {
      const a = String(message.a);
      if (!Object.hasOwn(replies, a)) return;
      if (NEWS.has(a)) replies[a](message);
      else takeList(message);
      if (view.shown) draw();
    },
  };
}
