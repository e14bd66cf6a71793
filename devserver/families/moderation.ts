/*
 * Serves the moderators' window through `mod` messages. The mod handler finds the tab that an
 * action belongs to, checks that the player's rank has this tab, and runs the function from
 * wishes, which changes state in the people, paint or reports family and then sends a fresh list
 * or detail before its ok. Which rank has which tabs is the state kept here; it is read anew for
 * each message, so a change counts at once. A Refusal becomes an err answer, and other errors go
 * on to the caller.
 */
import { MOD_ORDER, type ModTab } from '../../app/game/admin/rights';
import { splitSurfaceId } from '../../app/game/paint/paintProtocol';
import type { Message } from '../../app/game/wire';
import { Nonsense, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { RANKS } from '../gameRules';
import { paintFamily } from './paint';
import { type Person, peopleFamily } from './people';
import { type GraffitiReport, reportsFamily } from './reports';

const MAX_NAME = 24;
const MAX_REASON = 200;
/** A longer text is no slip of a moderator. */
const MAX_TEXT = 10_000;
/** Rows in one answer to a search. */
const MAX_FOUND = 50;
/** Ranks whose tabs an administrator sets. */
const STAFF = [RANKS.supporter, RANKS.moderator];

/** Its text is the answer in the moderator's window. */
class Refusal extends Error {}

export interface ModerationFamily extends Family {
  /** What a player may do for the city. */
  tabsOf(player: Player): readonly ModTab[];
}

/** Reports, ranks, kicks and bans. */
export function moderationFamily(game: Game): ModerationFamily {
  const people = game.use(peopleFamily);
  const paint = game.use(paintFamily);
  const reports = game.use(reportsFamily);
  // Keyed by rank code; a rank without an entry, such as a plain user, has no tabs. Just the sets
  // of STAFF are replaced later, by setperm, so the admin set stays complete.
  const rights = new Map<string, ReadonlySet<ModTab>>([
    [RANKS.supporter.code, new Set(['reports', 'graffiti'])],
    [RANKS.moderator.code, new Set(['reports', 'graffiti', 'players', 'bans'])],
    [RANKS.admin.code, new Set(MOD_ORDER)],
  ]);

  // Filtering MOD_ORDER, rather than listing the set, keeps the tabs in one order however they
  // were granted.
  const tabsOf = ({ rank }: Player) => MOD_ORDER.filter((tab) => rights.get(rank.code)?.has(tab));
  const answer = (player: Player, a: string, fields: object) => player.send({ t: 'mod', a, ...fields });
  const ok = (player: Player, msg: string, what?: string) => answer(player, 'ok', { msg, what });

  reports.onReport(() => {
    for (const player of game.players.values()) {
      const tabs = tabsOf(player);
      if (tabs.includes('reports') || tabs.includes('graffiti')) answer(player, 'badge', {});
    }
  });

  /** Moderators act on those below them. */
  function subject(player: Player, person: Person | undefined): Person {
    // Equal levels are refused as well, so a moderator cannot ban another moderator, nor an
    // administrator demote another one. Kick, ban and setrank pass through here before they change
    // anything.
    if (!person) throw new Refusal('This player does not exist.');
    if (person.uid === player.uid || person.rank.level >= player.rank.level)
      throw new Refusal(`You cannot do this to ${person.name}.`);
    return person;
  }

  const idOf = (message: Message) => wholeIn(message, 'id', 1, Number.MAX_SAFE_INTEGER);

  function reportOf(message: Message): GraffitiReport {
    const report = reports.graffiti.find(({ id }) => id === idOf(message));
    if (!report) throw new Refusal('This report is gone.');
    return report;
  }

  // The first decision stands: a second moderator is told who was faster instead of overwriting
  // it.
  function openReport(message: Message): GraffitiReport {
    const report = reportOf(message);
    if (report.handled) throw new Refusal(`${report.handled.by} has handled this report already.`);
    return report;
  }

  function tellReports(player: Player): void {
    const list = reports.players.map((report) => ({ ...report, open: report.by === undefined }));
    answer(player, 'reports', { list });
  }

  function tellGraffiti(player: Player, f: 'open' | 'closed'): void {
    const list = reports.graffiti
      .filter(({ handled }) => Boolean(handled) === (f === 'closed'))
      .map((report) => ({
        ...factsOf(report),
        reporter: report.reporter,
        authors: report.painters.map(({ uid, strokes, near }) => ({
          ...{ name: people.nameOf(uid), n: strokes, near },
        })),
      }));
    answer(player, 'gfx_list', { f, list });
  }

  // Names are looked up by uid when the detail is sent. The times first and last are multiplied by
  // 1000, while handledAt is already in milliseconds from Date.now() and is undefined for an open
  // report.
  function tellDetail(player: Player, report: GraffitiReport): void {
    const { painters, picture, dims, pos, handled } = report;
    answer(player, 'gfx_detail', {
      ...{ ...factsOf(report), ...picture, dims, pos, handledAt: handled?.at },
      reporter: { name: report.reporter },
      strokes: painters.reduce((sum, { strokes }) => sum + strokes, 0),
      authors: painters.map(({ uid, color, near, strokes, first, last }) => ({
        ...{ uid, name: people.nameOf(uid), color, near, strokes },
        ...{ first: first * 1000, last: last * 1000 },
      })),
    });
  }

  function tellPlayers(player: Player, query: string): void {
    const wanted = query.trim().toLowerCase();
    const found = people.list().filter(({ name }) => name.toLowerCase().includes(wanted));
    // People who are online come first, then whoever was seen last. With b online and a not, the
    // difference is 1 and b moves ahead; when both are alike it is 0 and seen decides. Sorting
    // before the cut to MAX_FOUND means the dropped rows are the ones at the end of this order. An
    // empty query matches everybody.
    found.sort((a, b) => Number(Boolean(b.player)) - Number(Boolean(a.player)) || b.seen - a.seen);
    const list = found.slice(0, MAX_FOUND).map(({ uid, name, rank, seen, player: online }) => ({
      ...{ id: uid, name, online: Boolean(online), rank, last: seen },
      act: uid !== player.uid && rank.level < player.rank.level,
    }));
    answer(player, 'players', { list, assign: player.admin ? [RANKS.user, ...STAFF] : [] });
  }

  const tellBans = (player: Player) => answer(player, 'bans', { list: people.bans });

  // The perms tab is left out of the choices because setperm refuses it.
  function tellPerms(player: Player): void {
    const on = Object.fromEntries(STAFF.map(({ code }) => [code, [...(rights.get(code) ?? [])]]));
    answer(player, 'perms', { tabs: MOD_ORDER.filter((tab) => tab !== 'perms'), ranks: STAFF, on });
  }

  // Goes to the player whose rights have changed, not to the administrator who changed them.
  function tellRights(player: Player): void {
    player.send({ t: 'rank', rank: player.rank });
    player.send({ t: 'modinfo', tabs: tabsOf(player) });
  }

  // Any status other than "rejected" counts as resolved. This records the decision and leaves the
  // strokes alone; gfx_remove takes those away.
  function handle(player: Player, message: Message): void {
    const report = openReport(message);
    const rejected = message.status === 'rejected';
    report.handled = { by: player.name, at: Date.now(), rejected };
    tellDetail(player, report);
    ok(player, rejected ? 'Report rejected' : 'Report resolved');
  }

  /** What each tab lets its moderators wish for. */
  const wishes: Record<ModTab, Record<string, (player: Player, message: Message) => void>> = {
    reports: {
      reports: tellReports,
      report_done(player, message) {
        const report = reports.players.find(({ id }) => id === idOf(message));
        if (!report) throw new Refusal('This report is gone.');
        // Keeps the name of whoever was first. Unlike with graffiti, resolving a report twice is
        // not refused.
        report.by ??= player.name;
        tellReports(player);
        ok(player, 'Report resolved');
      },
    },
    graffiti: {
      gfx_list: (player, { f }) => tellGraffiti(player, f === 'closed' ? 'closed' : 'open'),
      gfx_get: (player, message) => tellDetail(player, reportOf(message)),
      // Takes away the strokes of one painter on the reported surface. It uses reportOf, so a
      // handled report is accepted too. The count adds up: removing 3 and later 2 leaves removed 5
      // higher.
      gfx_remove(player, message) {
        const report = reportOf(message);
        const uid = wholeIn(message, 'uid', 1, Number.MAX_SAFE_INTEGER);
        const removed = paint.removeStrokes(report.sid, uid);
        report.removed += removed;
        tellDetail(player, report);
        ok(player, `${removed} strokes by ${people.nameOf(uid)} removed`);
      },
      gfx_done: handle,
    },
    players: {
      players: (player, message) => tellPlayers(player, textOf(message, 'q', MAX_NAME)),
      kick(player, message) {
        const person = subject(player, people.get(idOf(message)));
        if (!person.player) throw new Refusal(`${person.name} is not online.`);
        person.player.kick(`You were kicked by ${player.name}.`);
        if (typeof message.q === 'string') tellPlayers(player, message.q);
        ok(player, `${person.name} was kicked`);
      },
    },
    bans: {
      bans: tellBans,
      ban(player, message) {
        // Two limits apply: textOf gets the wide MAX_TEXT, so a reason of 300 characters still
        // arrives here and gets a readable refusal from the MAX_REASON check below. Trimming comes
        // first, so blanks alone count as no reason.
        const reason = textOf(message, 'reason', MAX_TEXT).trim();
        const person = subject(player, people.named(textOf(message, 'name', MAX_NAME).trim()));
        if (!reason) throw new Refusal('Enter a player name and a reason');
        if (reason.length > MAX_REASON) throw new Refusal(`A reason has at most ${MAX_REASON} characters`);
        people.ban(person, player.name, reason);
        tellBans(player);
        ok(player, `${person.name} was banned`, 'ban');
      },
      unban(player, message) {
        // When there was no such ban, the moderator gets the current list but no ok.
        const ban = people.unban(idOf(message));
        tellBans(player);
        if (ban) ok(player, `${ban.name} may play again`);
      },
    },
    perms: {
      perms: tellPerms,
      setperm(player, message) {
        const rank = STAFF.find(({ code }) => code === message.rank);
        const tab = MOD_ORDER.find((other) => other === message.tab);
        // Neither the admin rank nor the perms tab can be changed, so administrators cannot lock
        // themselves out of this page.
        if (!rank || !tab || tab === 'perms') throw new Refusal('This cannot be changed.');
        // Changes a copy and then puts it in place of the old set, which the map holds as
        // read-only.
        const tabs = new Set(rights.get(rank.code));
        if (message.on === true) tabs.add(tab);
        else tabs.delete(tab);
        rights.set(rank.code, tabs);
        // Compares rank objects, not codes; this works because setrank hands out the same RANKS
        // objects.
        for (const other of game.players.values()) if (other.rank === rank) tellRights(other);
        tellPerms(player);
        ok(player, `Permissions of ${rank.name} saved`);
      },
      setrank(player, message) {
        const person = subject(player, people.get(idOf(message)));
        const rank = [RANKS.user, ...STAFF].find(({ code }) => code === message.rank);
        if (!rank) throw new Refusal('This rank cannot be given.');
        // The rank is held twice, by the person and by the player who is online. Both must change,
        // since tabsOf reads the player's and subject compares the person's. The admin rank is not
        // among the choices.
        person.rank = rank;
        if (person.player) {
          person.player.rank = rank;
          tellRights(person.player);
        }
        tellPlayers(player, textOf(message, 'q', MAX_NAME));
        ok(player, `${person.name} is now ${rank.name}`);
      },
      // Sits under perms, a tab that setperm does not grant, so moderators cannot delete reports.
      // An open report has to be decided first.
      gfx_delete(player, message) {
        const report = reportOf(message);
        if (!report.handled) throw new Refusal('Handle the report first.');
        reports.forget(report);
        tellGraffiti(player, 'closed');
        ok(player, 'Report deleted');
      },
    },
  };

  return {
    tabsOf,
    welcome: (player) => ({ mod: tabsOf(player) }),
    messages: {
      mod(player, message) {
        const a = textOf(message, 'a', 16);
        // The action alone decides the tab, so its name must be unique across tabs; otherwise the
        // first tab in MOD_ORDER would win. hasOwn shuts out inherited names such as toString.
        const tab = MOD_ORDER.find((name) => Object.hasOwn(wishes[name], a));
        if (!tab) throw new Nonsense(`mod.a ${a}`);
        try {
          // A right may have gone while the wish was on its way.
          if (!tabsOf(player).includes(tab)) throw new Refusal('You may not do this.');
          wishes[tab][a](player, message);
        } catch (error) {
          if (!(error instanceof Refusal)) throw error;
          answer(player, 'err', { msg: error.message });
        }
      },
    },
  };
}

/** What the list and the detail of a report share. */
function factsOf({ id, sid, count, at, baked, removed, handled }: GraffitiReport) {
  // An open report also gets status 1, so status means something only when open is false.
  const status = handled?.rejected ? 2 : 1;
  return { id, ...splitSurfaceId(sid), count, at, baked, removed, open: !handled, status, by: handled?.by };
}
