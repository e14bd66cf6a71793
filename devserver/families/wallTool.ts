/*
 * Answers a moderator's questions about one painted surface and carries out his changes to it. A
 * message is checked for form, then for the right to the graffiti tab, and then its wish runs.
 * Except after a preview, a fresh description of the wall follows, so the client sees the result
 * of a change without asking again. The paint family holds the walls and stickers; nothing is
 * stored here.
 */
import { splitSurfaceId } from '../../app/game/paint/paintProtocol';
import { decodeStrokeStandalone } from '../../app/game/paint/StrokeCodec';
import { toNumber } from '../../app/game/sim/math';
import type { Message } from '../../app/game/wire';
import { Nonsense, numberIn, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { paintersOf, pictureOf, type Spot } from '../painters';
import { liveStrokes, type Wall } from '../walls';
import { cityFamily } from './city';
import { moderationFamily } from './moderation';
import { paintFamily } from './paint';
import { peopleFamily } from './people';
import { reportsFamily } from './reports';

/** Strokes that are listed one by one. */
const RECENT = 8;

/** Who has painted what on a wall, for the moderator in front of it. */
export function wallToolFamily(game: Game): Family {
  const city = game.use(cityFamily);
  const paint = game.use(paintFamily);
  const people = game.use(peopleFamily);
  const reports = game.use(reportsFamily);
  const moderation = game.use(moderationFamily);

  const answer = (player: Player, a: string, fields: object) => player.send({ t: 'mt', a, ...fields });
  const ok = (player: Player, msg: string) => answer(player, 'ok', { msg });
  const err = (player: Player, msg: string) => answer(player, 'err', { msg });
  const wallOf = (sid: number): Wall =>
    paint.wall(sid) ?? {
      sid,
      size: undefined,
      strokes: [],
      picture: undefined,
      version: 0,
      drawing: undefined,
    };

  // Describes the wall as it is now. The spot, if there is one, goes only to the list of painters.
  function tell(player: Player, sid: number, spot: Spot | undefined): void {
    const { oid, mi } = splitSurfaceId(sid);
    const object = city.get(oid);
    // The object may have been taken away since the client last saw it; then there is nothing to
    // describe.
    if (!object) return void answer(player, 'gone', {});
    const wall = wallOf(sid);
    const { size, picture, version, strokes } = wall;
    // The size is not known yet: the client is sent this surface as needed, and the answer below
    // goes out with dims undefined.
    if (!size) player.send({ t: 'paint_need', list: [[oid, mi]] });
    // What a sticker has cut out of the paint was painted by nobody.
    const live = liveStrokes(wall).filter(({ uid }) => uid > 0);
    // Rounds to centimetres: 1.23456 becomes 1.23, as a number and not as the text that toFixed
    // gives.
    const metres = (value: unknown) => Number(toNumber(value).toFixed(2));
    // Taken from all strokes, not just the live ones, so paint that no longer shows still counts
    // as activity. Stroke times are in seconds, hence the factor 1000 below.
    const last = strokes.at(-1)?.at;
    answer(player, 'info', {
      ...{ sid, oid, mi, strokes: live.length, truncated: false, now: Date.now() },
      dims: size && { w: metres(size.widthM), h: metres(size.heightM) },
      obj: {
        kind: object.k,
        ...{ x: metres(object.x), y: metres(object.y), z: metres(object.z) },
        painted: paint.paintedSides(oid),
      },
      snap: picture && { ver: version, kb: Math.ceil(picture.bytes.length / 1024) },
      idleMs: last === undefined ? null : Date.now() - last * 1000,
      authors: paintersOf(live, wall, spot).map((painter) => {
        const person = people.get(painter.uid);
        // Locked are the moderator himself and whoever has at least his rank: for level 2,
        // painters of level 2 and up. A painter who is not known counts as level 0.
        const locked = painter.uid === player.uid || (person?.rank.level ?? 0) >= player.rank.level;
        const online = Boolean(person?.player);
        return { ...painter, name: people.nameOf(painter.uid), online, seen: person?.seen, locked };
      }),
      stickers: paint.stickersOn(sid).map(({ record, title, author, ts }) => ({
        ...{ id: record.id, sizeM: record.sizeM, title, author, ts },
      })),
      recent: live
        .slice(-RECENT)
        .reverse()
        .map(({ bytes, uid, at }) => {
          // Each stroke carries its own colour and radius in its bytes, so it can be read without
          // the strokes before it.
          const { r, g, b, size: radius, n } = decodeStrokeStandalone(bytes);
          return { color: [r, g, b], name: people.nameOf(uid), ts: at, size: radius, points: n };
        }),
    });
  }

  // Draws the wall with the live strokes of one painter only. The picture takes time, so its
  // answer arrives after the handler has returned.
  async function preview(player: Player, sid: number, uid: number): Promise<void> {
    const wall = wallOf(sid);
    const own = liveStrokes(wall).filter((stroke) => stroke.uid === uid);
    const picture = await pictureOf(wall, own);
    if (picture) answer(player, 'preview', { uid, strokes: own.length, ...picture });
    else err(player, 'There is no picture of this wall yet.');
  }

  const uidOf = (message: Message) => wholeIn(message, 'uid', 1, Number.MAX_SAFE_INTEGER);

  const wishes: Record<string, (player: Player, sid: number, message: Message) => void> = {
    // Nothing to do: the description that follows each wish is the answer.
    get() {},
    preview(player, sid, message) {
      // Nobody waits for this promise, so a failure has to be caught here; otherwise it would be
      // an unhandled rejection and the moderator would hear nothing.
      preview(player, sid, uidOf(message)).catch((error) => {
        console.error(`Preview of wall ${sid} failed:`, error);
        err(player, 'The preview failed.');
      });
    },
    remove(player, sid, message) {
      const uid = uidOf(message);
      // removeStrokes runs while the text is being built, and its result is the number shown.
      ok(player, `${paint.removeStrokes(sid, uid)} strokes by ${people.nameOf(uid)} removed`);
    },
    stk_del(player, sid, message) {
      const removed = paint.removeSticker(sid, wholeIn(message, 'id', 1, Number.MAX_SAFE_INTEGER));
      if (removed) ok(player, 'Sticker removed');
      else err(player, 'This sticker is gone already.');
    },
    evidence(player, sid) {
      reports.keep(player, sid);
      ok(player, 'Evidence saved: see the handled graffiti reports');
    },
    wipe(player, sid) {
      // Having the graffiti tab is not enough for this one. The description of the wall still
      // follows the refusal.
      if (!player.admin) return err(player, 'Only administrators wipe walls.');
      const { oid, mi } = splitSurfaceId(sid);
      // Strokes and stickers are cleared separately; without the second call the stickers would
      // stay on the bare wall.
      paint.clear(oid, mi);
      paint.clearStickers(oid, mi);
      ok(player, 'Wall wiped');
    },
  };

  return {
    messages: {
      mt(player, message) {
        const a = textOf(message, 'a', 16);
        const sid = wholeIn(message, 'sid', 0, Number.MAX_SAFE_INTEGER);
        // u alone decides whether a spot is meant; once it is there, v is read too, and both run
        // from 0 to 1 across the surface.
        const spot =
          message.u === undefined
            ? undefined
            : { u: numberIn(message, 'u', 0, 1), v: numberIn(message, 'v', 0, 1) };
        if (!Object.hasOwn(wishes, a)) throw new Nonsense(`mt.a ${a}`);
        if (!moderation.tabsOf(player).includes('graffiti')) return err(player, 'You may not do this.');
        // When the object is gone the wish is skipped, and tell then reports that it is gone.
        if (city.get(splitSurfaceId(sid).oid)) wishes[a](player, sid, message);
        // A preview changes nothing on the wall and sends its own answer.
        if (a !== 'preview') tell(player, sid, spot);
      },
    },
  };
}
