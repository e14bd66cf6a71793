/*
 * Takes reports about players and about walls and keeps both lists in memory, with ids from one
 * common counter. A wall's report gathers its evidence at the moment it is made, except for the
 * picture, which is added to the same object when it is ready. While a wall has an open report,
 * further ones only raise its count. Listeners run after each report that a player gets through,
 * repeated ones included, but not when a wall is merely kept.
 */
import { splitSurfaceId } from '../../app/game/paint/paintProtocol';
import { numberIn, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { type Painter, paintersOf, pictureOf, type Spot } from '../painters';
import { liveStrokes } from '../walls';
import { paintFamily } from './paint';
import { peopleFamily } from './people';

const REASON = { min: 3, max: 200 };
const MAX_NAME = 24;

export interface PlayerReport {
  readonly id: number;
  readonly target: string;
  readonly reporter: string;
  readonly reason: string;
  /** ms since the epoch */
  readonly at: number;
  /** Who has resolved it; none: it is open. */
  by?: string;
}

/** A reported wall as it was then. */
export interface GraffitiReport {
  readonly id: number;
  readonly sid: number;
  readonly reporter: string;
  readonly at: number;
  /** Where the reporter stood, m. */
  readonly pos: { x: number; y: number; z: number };
  /**
   * None if paint has no record of the wall, as may be with stickers alone.
   */
  readonly dims: { widthM: number; heightM: number } | undefined;
  readonly painters: readonly Painter[];
  /** Everything was in the wall's picture already: nobody knows the painters. */
  readonly baked: boolean;
  /**
   * Missing until it is ready, and for good if making it failed or there was no wall record.
   */
  picture?: { image: string; mime: string };
  /** How often the wall was reported until somebody looked at it. */
  count: number;
  removed: number;
  /**
   * None while the report is open. Once it is set, the next report of the same wall starts a new
   * entry.
   */
  handled?: { by: string; at: number; rejected: boolean };
}

export interface ReportsFamily extends Family {
  /** The newest first. */
  readonly players: readonly PlayerReport[];
  readonly graffiti: readonly GraffitiReport[];
  /** Keeps a wall as it is now, among the handled reports. */
  keep(player: Player, sid: number): void;
  forget(report: GraffitiReport): void;
  /** Called for every new report. */
  onReport(listener: () => void): void;
}

/** What players report, with the evidence. */
export function reportsFamily(game: Game): ReportsFamily {
  const people = game.use(peopleFamily);
  const paint = game.use(paintFamily);
  const players: PlayerReport[] = [];
  const listeners: (() => void)[] = [];
  let graffiti: GraffitiReport[] = [];
  let lastId = 0;

  function told() {
    for (const listener of listeners) listener();
  }

  /** What is wrong with a report; nothing: it was taken. */
  function reportWall(player: Player, sid: number, spot: Spot | undefined): string | undefined {
    // Either kind is enough: a wall with no strokes still counts if it has a sticker.
    const painted = paint.wall(sid)?.strokes.length || paint.stickersOn(sid).length > 0;
    if (!painted) return 'There is no graffiti on this wall.';
    // The open report keeps its first reporter and evidence.
    const open = graffiti.find((report) => report.sid === sid && !report.handled);
    if (open) {
      open.count++;
      return undefined;
    }
    record(player, sid, spot);
    return undefined;
  }

  // Returns at once, before the picture is there. `keep` gives no spot.
  function record(player: Player, sid: number, spot?: Spot): GraffitiReport {
    const wall = paint.wall(sid);
    const live = wall ? liveStrokes(wall) : [];
    const { x, y, z } = player.move;
    const report: GraffitiReport = {
      ...{ id: ++lastId, sid, reporter: player.name, at: Date.now(), count: 1, removed: 0 },
      pos: { x, y, z },
      dims: wall?.size,
      painters: wall ? paintersOf(live, wall, spot) : [],
      baked: live.length === 0 && wall?.picture !== undefined,
    };
    graffiti.unshift(report);
    // The strokes are copied, so that the list does not grow while the picture is being made. A
    // failure is only logged; the report stays without a picture.
    if (wall)
      pictureOf(wall, wall.strokes.slice(), paint.stickerStrokes(sid)).then(
        (picture) => {
          report.picture = picture;
        },
        (error) => console.error(`Evidence of wall ${sid} failed:`, error),
      );
    return report;
  }

  return {
    players,
    // A getter, because `forget` puts a new array in place of the old one; a plain property would
    // go on showing the old one.
    get graffiti() {
      return graffiti;
    },
    keep(player, sid) {
      // Handled from the start, so later reports of this wall do not count up on it.
      record(player, sid).handled = { by: player.name, at: Date.now(), rejected: false };
    },
    forget(report) {
      graffiti = graffiti.filter((other) => other !== report);
    },
    onReport: (listener) => void listeners.push(listener),

    messages: {
      report(player, message) {
        const target = people.named(textOf(message, 'name', MAX_NAME));
        // Trimmed before its length is checked: three spaces are no reason.
        const reason = textOf(message, 'reason', REASON.max).trim();
        const refuse = (msg: string) => player.send({ t: 'reportres', ok: false, msg });
        if (!target) return void refuse('This player does not exist.');
        // The target may be away; then he has no connection and cannot be the sender.
        if (target.player === player) return void refuse('You cannot report yourself.');
        if (reason.length < REASON.min) return void refuse('Please enter a reason');
        const [id, at] = [++lastId, Date.now()];
        players.unshift({ id, target: target.name, reporter: player.name, reason, at });
        told();
        player.send({ t: 'reportres', ok: true, msg: 'Report sent. Thank you!' });
      },
      gfx_report(player, message) {
        const sid = wholeIn(message, 'sid', 0, Number.MAX_SAFE_INTEGER);
        const spot =
          message.u === undefined
            ? undefined
            : { u: numberIn(message, 'u', 0, 1), v: numberIn(message, 'v', 0, 1) };
        // The object's id is part of the surface id. Unknown objects are refused before any wall
        // is looked up.
        const known = game.city.objects.some(({ id }) => id === splitSurfaceId(sid).oid);
        const refusal = known ? reportWall(player, sid, spot) : 'There is nothing to report.';
        if (!refusal) told();
        player.send({ t: 'gfxres', ok: !refusal, msg: refusal ?? 'Report sent. Thank you!' });
      },
    },
  };
}
