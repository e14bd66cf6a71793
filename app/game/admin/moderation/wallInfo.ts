import { isRecord, rowsOf } from '../../reading';
import { toNumber } from '../../sim/math';
import type { Message } from '../../wire';
import { maybeNumber, textOf } from '../reading';
import { colorOf } from './reading';

/** What the server knows of a wall. Times of strokes and stickers are seconds since the epoch. */
export interface WallInfo {
  sid: number;
  oid: number;
  mi: number;
  /** "4.0 × 3.0 m", or nothing while the size is not known. */
  size: string;
  kind: string;
  /** As the server writes it. */
  position: readonly string[];
  /** Painted sides of the object. */
  painted: number;
  /** Strokes whose painters are known. */
  strokes: number;
  /** Only the newest strokes were counted. */
  truncated: boolean;
  /** The picture that older paint went into. */
  snap: { ver: string; kb: string } | undefined;
  /** ms since somebody painted here. */
  idleMs: number | undefined;
  /** The server's time, ms. */
  now: number;
  authors: readonly WallAuthor[];
  stickers: readonly WallStickerInfo[];
  recent: readonly WallStroke[];
}

export interface WallAuthor {
  uid: number;
  name: string;
  color: string | undefined;
  /** Has painted close to the crosshair. */
  near: boolean;
  online: boolean;
  /** ms */
  seen: number | undefined;
  first: number;
  last: number;
  /** From the crosshair, m. */
  dist: number | undefined;
  strokes: number;
  /** Nobody here may kick or ban him. */
  locked: boolean;
}

export interface WallStickerInfo {
  id: number;
  title: string;
  sizeM: number;
  author: string;
  ts: number;
}

export interface WallStroke {
  color: string | undefined;
  name: string;
  ts: number;
  /** mm */
  size: number;
  points: number;
}

export function readWallInfo(message: Message): WallInfo {
  const object = isRecord(message.obj) ? message.obj : {};
  const { dims, snap } = message;
  return {
    sid: toNumber(message.sid),
    oid: toNumber(message.oid),
    mi: toNumber(message.mi),
    size: isRecord(dims) ? `${textOf(dims.w)} × ${textOf(dims.h)} m` : '',
    kind: textOf(object.kind),
    position: [object.x, object.y, object.z].map(textOf),
    painted: toNumber(object.painted),
    strokes: toNumber(message.strokes),
    truncated: Boolean(message.truncated),
    snap: isRecord(snap) ? { ver: textOf(snap.ver), kb: textOf(snap.kb) } : undefined,
    idleMs: maybeNumber(message.idleMs),
    now: toNumber(message.now),
    authors: rowsOf(message.authors, readAuthor),
    stickers: rowsOf(message.stickers, readSticker),
    recent: rowsOf(message.recent, readStroke),
  };
}

const readAuthor = (row: Record<string, unknown>): WallAuthor => ({
  uid: toNumber(row.uid),
  name: textOf(row.name),
  color: colorOf(row.color),
  near: Boolean(row.near),
  online: Boolean(row.online),
  seen: maybeNumber(row.seen),
  first: toNumber(row.first),
  last: toNumber(row.last),
  dist: maybeNumber(row.dist),
  strokes: toNumber(row.strokes),
  locked: Boolean(row.locked),
});

const readSticker = (row: Record<string, unknown>): WallStickerInfo => ({
  id: toNumber(row.id),
  title: textOf(row.title) || 'Sticker',
  sizeM: toNumber(row.sizeM),
  author: textOf(row.author),
  ts: toNumber(row.ts),
});

const readStroke = (row: Record<string, unknown>): WallStroke => ({
  color: colorOf(row.color),
  name: textOf(row.name),
  ts: toNumber(row.ts),
  size: toNumber(row.size),
  points: toNumber(row.points),
});
