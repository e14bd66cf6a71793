import { Box3, Group } from 'three';
import { CATALOG_BY_KIND } from '../../app/game/catalog/registry';
import { fromB64, motifEdge, NO_DRIP_D, unpackStrokes } from '../../app/game/graffiti/motif';
import type { WallSticker } from '../../app/game/graffiti/wallStickers';
import { SPRAY_REACH } from '../../app/game/paint/graffitiWorldData';
import { ROLLER_REACH } from '../../app/game/paint/itemDefs';
import {
  decodeStrokeMsg,
  encodePaintBatch,
  MAX_MI,
  MSG_STROKE,
  splitSurfaceId,
  surfaceIdOf,
} from '../../app/game/paint/paintProtocol';
import {
  decodeStrokeStandalone,
  dequantize,
  encodeStrokeStandalone,
  MARKER_CAP,
  markErase,
  quantize,
  ROLLER_CAP,
  type Stroke,
  validateStroke,
} from '../../app/game/paint/StrokeCodec';
import { toNumber } from '../../app/game/sim/math';
import type { PlacedObject } from '../../app/game/sim/types';
import { listOf, Nonsense, numberIn, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { createWalls, type Wall } from '../walls';
import { cityFamily } from './city';

/** The longest telescope bar there can be, m. */
const LONGEST_BAR = 20;
/** Steps on the way to the server and the height of a wall, m. */
const SLACK = 3;
const MAX_WALL = 500;
/** Levels are reported at most this far apart while somebody paints, ms. */
const REPORT_GAP = 1600;
const MAX_ROWS = 4096;
/** Edge on the wall of designs that were drawn on 1 m, m. */
const OLD_STICKER_M = 0.25;

export interface Motif {
  /** What its maker has called it. */
  name?: string;
  /** Packed strokes in Base64. */
  data: string;
  /** Edge of the square that it was drawn on, m. */
  srcM: number;
}

/** A sticker on a wall, and who has stuck it there. */
export interface StuckSticker {
  readonly record: WallSticker;
  readonly title: string | undefined;
  readonly author: string;
  /** s since the epoch */
  readonly ts: number;
}

/** What painting uses of the players' belongings. */
export interface PaintGear {
  /** Content of an item in ml, or seconds of a cap's life; nothing when the player does not own it. */
  level(player: Player, item: number): number | undefined;
  setLevel(player: Player, item: number, level: number): void;
  /** Motif of a finished sticker of the player, 0: he has none; a negative id names one on his shelf. */
  sticker(player: Player, item: number): number;
  takeSticker(player: Player, item: number): void;
  /** The player shows another item in his hand; 0: none. */
  hold(player: Player, item: number): void;
}

export interface PaintFamily extends Family {
  /** The belongings of the players; without them nobody has stickers, and levels are not kept. */
  gear: PaintGear | undefined;
  /** Keeps a motif for stickers and returns its id. */
  addMotif(motif: Motif): number;
  motif(art: number): Motif | undefined;
  /** Wipes a surface, or with −1 every surface of an object, for everybody. Answers how many were painted. */
  clear(oid: number, mi: number): number;
  /** Removes the stickers of a surface, or with −1 those of an object, for everybody. */
  clearStickers(oid: number, mi: number): void;
  /** An object that has taken another one's place keeps its paint and stickers, for everybody. */
  inherit(from: number, to: number): void;
  /** A surface that has been painted or measured. */
  wall(sid: number): Wall | undefined;
  /** Surfaces of an object with paint on them. */
  paintedSides(oid: number): number;
  /** Takes an account's strokes off a surface for everybody, except those in its picture; answers how many. */
  removeStrokes(sid: number, uid: number): number;
  stickersOn(sid: number): readonly StuckSticker[];
  /** What is drawn on a surface's stickers, as strokes on the surface. */
  stickerStrokes(sid: number): Uint8Array[];
  /** Takes one sticker off for everybody; false: it is gone already. */
  removeSticker(sid: number, id: number): boolean;
}

/** Strokes, sizes and stickers of every wall. */
export function paintFamily(game: Game): PaintFamily {
  const city = game.use(cityFamily);
  const walls = createWalls();
  /** Surfaces with a wall record, by object. */
  const painted = new Map<number, Set<number>>();
  const stickers = new Map<number, Map<number, StuckSticker>>();
  const motifs = new Map<number, Motif>();
  /** Who paints, and until when others see his arm raised. */
  const painting = new Map<Player, number>();
  const radii = new Map<string, number>();
  let lastSticker = 0;
  let lastMotif = 0;

  /** The object of a surface, when the player stands near enough to reach it. */
  function objectInReach(player: Player, oid: number, reach: number): PlacedObject | undefined {
    const object = city.get(oid);
    if (!object) return undefined;
    const away = Math.hypot(player.move.x - object.x, player.move.z - object.z);
    return away <= radiusOf(object) + reach + SLACK ? object : undefined;
  }

  function radiusOf({ k, s, ln }: PlacedObject): number {
    const entry = CATALOG_BY_KIND.get(k);
    // Objects of the model editor change while the server runs.
    let radius = entry?.mp ? Math.SQRT2 * entry.r : radii.get(k);
    if (radius === undefined) {
      const model = new Group();
      entry?.build(model);
      const { min, max } = new Box3().setFromObject(model);
      radius = model.children.length > 0 ? Math.hypot(Math.max(-min.x, max.x), Math.max(-min.z, max.z)) : 1;
      radii.set(k, radius);
    }
    return radius * (toNumber(s) || 1) * Math.max(1, toNumber(ln));
  }

  function addStroke(sid: number, bytes: Uint8Array, uid = 0) {
    const { oid } = splitSurfaceId(sid);
    if (!painted.has(oid)) painted.set(oid, new Set());
    painted.get(oid)?.add(sid);
    walls.add(sid, bytes, uid);
  }

  function tellOthers(painter: Player | undefined, frame: Uint8Array) {
    for (const player of game.players.values()) if (player !== painter) player.sendBytes(frame);
  }

  /** Lowers a reported level; a report never fills anything up. */
  function lower(player: Player, message: { t: string; [field: string]: unknown }) {
    const item = wholeIn(message, 'id', 1, Number.MAX_SAFE_INTEGER);
    const reported = numberIn(message, 'ml', 0, 1e6);
    const level = family.gear?.level(player, item);
    if (level === undefined || reported >= level) return;
    family.gear?.setLevel(player, item, reported);
    painting.set(player, game.now() + REPORT_GAP);
    player.look.sp = true;
  }

  function stick(player: Player, message: { t: string; [field: string]: unknown }): string | undefined {
    const item = wholeIn(message, 'id', 1, Number.MAX_SAFE_INTEGER);
    const sid = wholeIn(message, 'sid', surfaceIdOf(1, 0), 2 ** 32 - 1);
    const [u, v] = [numberIn(message, 'u', 0, 1), numberIn(message, 'v', 0, 1)];
    const [w, h] = [numberIn(message, 'w', 0.001, MAX_WALL), numberIn(message, 'h', 0.001, MAX_WALL)];
    const { oid } = splitSurfaceId(sid);
    const art = family.gear?.sticker(player, item) ?? 0;
    const motif = motifs.get(art);
    if (!motif) return 'You do not have this sticker';
    if (!objectInReach(player, oid, SPRAY_REACH + 1)) return 'Too far away';
    walls.setSize(sid, w, h);
    const size = walls.get(sid)?.size ?? { widthM: w, heightM: h };
    const rot = toNumber(message.rot);
    const record = { id: ++lastSticker, sid, art, u, v, rot, sizeM: stickM(motif), srcM: motif.srcM };
    if (!stickers.has(oid)) stickers.set(oid, new Map());
    const ts = Math.floor(Date.now() / 1000);
    stickers.get(oid)?.set(record.id, { record, title: motif.name, author: player.name, ts });
    family.gear?.takeSticker(player, item);
    game.broadcast({ t: 'stk', a: 'add', s: record });
    // Older paint under a new sticker goes.
    const erased = layOnWall(record, motif, size).map(markErase);
    for (const stroke of erased) addStroke(sid, stroke);
    for (let i = 0; i < erased.length; i += 100)
      tellOthers(undefined, encodePaintBatch(sid, erased.slice(i, i + 100)));
    return undefined;
  }

  const family: PaintFamily = {
    gear: undefined,

    addMotif(motif) {
      motifs.set(++lastMotif, motif);
      return lastMotif;
    },
    motif: (art) => motifs.get(art),

    clear(oid, mi) {
      const wiped = [...(painted.get(oid) ?? [])].filter((sid) => mi < 0 || sid === surfaceIdOf(oid, mi));
      for (const sid of wiped) {
        walls.clear(sid);
        painted.get(oid)?.delete(sid);
      }
      game.broadcast({ t: 'paint_clear', oid, mi });
      return wiped.length;
    },

    clearStickers(oid, mi) {
      const sid = mi < 0 ? -1 : surfaceIdOf(oid, mi);
      const own = stickers.get(oid);
      for (const { record } of own?.values() ?? []) if (mi < 0 || record.sid === sid) own?.delete(record.id);
      game.broadcast({ t: 'stk', a: 'clear', sid, oid });
    },

    inherit(from, to) {
      for (const sid of painted.get(from) ?? []) {
        const wall = walls.move(sid, surfaceIdOf(to, splitSurfaceId(sid).mi));
        if (!wall) continue;
        if (!painted.has(to)) painted.set(to, new Set());
        painted.get(to)?.add(wall.sid);
        for (const frame of walls.framesOf(wall)) tellOthers(undefined, frame);
      }
      painted.delete(from);
      const own = [...(stickers.get(from)?.values() ?? [])].map((stuck) => {
        const sid = surfaceIdOf(to, splitSurfaceId(stuck.record.sid).mi);
        // Clients pass over ids that they know.
        return { ...stuck, record: { ...stuck.record, id: ++lastSticker, sid } };
      });
      stickers.delete(from);
      if (own.length === 0) return;
      stickers.set(to, new Map(own.map((stuck) => [stuck.record.id, stuck])));
      game.broadcast({ t: 'stk', a: 'list', oid: to, list: own.map(({ record }) => record) });
    },

    wall: walls.get,
    paintedSides: (oid) =>
      [...(painted.get(oid) ?? [])].filter((sid) => walls.get(sid)?.strokes.length).length,
    removeStrokes(sid, uid) {
      const removed = walls.removeBy(sid, uid);
      const wall = walls.get(sid);
      if (removed === 0 || !wall) return removed;
      game.broadcast({ t: 'paint_clear', ...splitSurfaceId(sid) });
      for (const frame of walls.framesOf(wall)) tellOthers(undefined, frame);
      return removed;
    },
    stickersOn: (sid) =>
      [...(stickers.get(splitSurfaceId(sid).oid)?.values() ?? [])].filter(({ record }) => record.sid === sid),
    stickerStrokes(sid) {
      const size = walls.get(sid)?.size;
      return family.stickersOn(sid).flatMap(({ record }) => {
        const motif = motifs.get(record.art);
        return size && motif ? layOnWall(record, motif, size) : [];
      });
    },
    removeSticker(sid, id) {
      const own = stickers.get(splitSurfaceId(sid).oid);
      if (own?.get(id)?.record.sid !== sid) return false;
      own.delete(id);
      game.broadcast({ t: 'stk', a: 'del', id });
      return true;
    },

    frames: {
      [MSG_STROKE](player, frame) {
        const heard = decodeStrokeMsg(frame);
        const stroke = heard && readStroke(heard.strokeBytes);
        if (!heard || !stroke) throw new Nonsense('stroke');
        const { surfaceId, strokeBytes } = heard;
        const reach = stroke.cap === ROLLER_CAP ? ROLLER_REACH + LONGEST_BAR : SPRAY_REACH;
        const { oid, mi } = splitSurfaceId(surfaceId);
        if (!objectInReach(player, oid, reach)) {
          player.send({ t: 'graffiti_error', msg: 'Too far away' });
          return;
        }
        const bytes = strokeBytes.slice();
        addStroke(surfaceId, bytes, player.uid);
        if (!walls.get(surfaceId)?.size) player.send({ t: 'paint_need', list: [[oid, mi]] });
        tellOthers(player, encodePaintBatch(surfaceId, [bytes]));
      },
    },

    messages: {
      paint_dims(_, message) {
        for (const row of listOf(message, 'list', MAX_ROWS)) {
          if (!Array.isArray(row)) throw new Nonsense('paint_dims.list');
          const [oid, mi, w, h] = row.map(Number);
          const isWall =
            Number.isInteger(mi) && mi >= 0 && mi <= MAX_MI && w > 0 && h > 0 && w + h < MAX_WALL;
          if (isWall && city.get(oid)) walls.setSize(surfaceIdOf(oid, mi), w, h);
        }
      },
      spray: lower,
      cap: lower,
      tool(player, message) {
        family.gear?.hold(player, wholeIn(message, 'id', 0, Number.MAX_SAFE_INTEGER));
      },
      stk(player, message) {
        if (message.a !== 'art') return;
        for (const id of listOf(message, 'ids', 16)) {
          const motif = motifs.get(Number(id));
          if (motif) player.send({ t: 'stk', a: 'art', id, ...motif });
        }
      },
      sticker(player, message) {
        if (message.a === 'stick') {
          const refusal = stick(player, message);
          player.send({ t: 'sticker', a: refusal ? 'err' : 'ok', msg: refusal ?? 'Sticker placed' });
        } else if (message.a === 'art') {
          const id = wholeIn(message, 'id', Number.MIN_SAFE_INTEGER, Number.MAX_SAFE_INTEGER);
          const motif = motifs.get(family.gear?.sticker(player, id) ?? 0);
          if (motif) player.send({ t: 'sticker', a: 'art', id, ...motif, sizeM: stickM(motif) });
        }
      },
    },

    onTick() {
      for (const [player, until] of painting) {
        if (game.now() < until) continue;
        painting.delete(player);
        player.look.sp = false;
      }
    },

    onLeave(player) {
      painting.delete(player);
    },

    onObjects(player, objects) {
      for (const { id } of objects) {
        for (const sid of painted.get(id) ?? []) {
          const wall = walls.get(sid);
          for (const frame of wall ? walls.framesOf(wall) : []) player.sendBytes(frame);
        }
        const list = stickers.get(id);
        if (list)
          player.send({ t: 'stk', a: 'list', oid: id, list: [...list.values()].map(({ record }) => record) });
      }
    },
  };
  return family;
}

/** A sticker is as large on the wall as it was drawn. */
const stickM = ({ srcM }: Motif) => (srcM > 0.5 ? OLD_STICKER_M : srcM);

/** A stroke that a client may make: one that decodes, is in range and erases nothing. */
function readStroke(bytes: Uint8Array): Stroke | undefined {
  try {
    const stroke = decodeStrokeStandalone(bytes);
    return validateStroke(stroke) && !stroke.erase && stroke.n > 0 ? stroke : undefined;
  } catch {
    return undefined;
  }
}

/** A motif's own strokes where a sticker has them on its wall. */
function layOnWall(
  { u, v, rot, sizeM }: WallSticker,
  { data, srcM }: Motif,
  { widthM, heightM }: { widthM: number; heightM: number },
): Uint8Array[] {
  const scale = sizeM / motifEdge(srcM);
  const [c, s] = [Math.cos((rot * Math.PI) / 180), Math.sin((rot * Math.PI) / 180)];
  return unpackStrokes(fromB64(data)).map((bytes) => {
    const stroke = decodeStrokeStandalone(bytes);
    const pts: number[] = [];
    for (let i = 0; i < stroke.n; i++) {
      const right = (dequantize(stroke.pts[i * 3]) - 0.5) * sizeM;
      const up = (dequantize(stroke.pts[i * 3 + 1]) - 0.5) * sizeM;
      const distance = stroke.cap === MARKER_CAP ? NO_DRIP_D : Math.round(stroke.pts[i * 3 + 2] * scale);
      pts.push(
        quantize(u + (right * c - up * s) / widthM),
        quantize(v + (right * s + up * c) / heightM),
        distance,
      );
    }
    const size = Math.max(1, Math.round(stroke.size * scale));
    return encodeStrokeStandalone({ ...stroke, size, pts });
  });
}
