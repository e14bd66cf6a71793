import { readRank } from '../../core/session';
import { isRecord, rowsOf } from '../../reading';
import { toNumber } from '../../sim/math';
import type { Message } from '../../wire';
import { textOf } from '../reading';

/** A colour of three numbers from 0 to 255. */
export function colorOf(value: unknown): string | undefined {
  return Array.isArray(value) && value.length === 3
    ? `rgb(${value.map((part) => toNumber(part))})`
    : undefined;
}

const PICTURES = ['image/png', 'image/jpeg', 'image/webp'];

/** The address of a picture that was sent in Base64; nothing for anything but a picture. */
export function pictureOf({ mime, image }: Readonly<Record<string, unknown>>): string | undefined {
  const type = PICTURES.find((known) => known === mime);
  const isBase64 = typeof image === 'string' && /^[A-Za-z0-9+/]+={0,2}$/.test(image);
  return type && isBase64 ? `data:${type};base64,${image}` : undefined;
}

export interface PlayerReport {
  id: number;
  target: string;
  reporter: string;
  reason: string;
  /** ms since the epoch, as all times here. */
  at: number;
  open: boolean;
  by: string;
}

export const readPlayerReport = (row: Record<string, unknown>): PlayerReport => ({
  id: toNumber(row.id),
  target: textOf(row.target),
  reporter: textOf(row.reporter),
  reason: textOf(row.reason),
  at: toNumber(row.at),
  open: Boolean(row.open),
  by: textOf(row.by),
});

/** What the list and the detail of a reported wall share. */
export interface GraffitiReport {
  id: number;
  oid: number;
  mi: number;
  reporter: string;
  /** How often this wall was reported. */
  count: number;
  /** Only the picture is kept: nobody knows the painters any more. */
  baked: boolean;
  at: number;
  open: boolean;
  rejected: boolean;
  by: string;
  /** Strokes taken away since. */
  removed: number;
  authors: readonly GraffitiAuthor[];
}

export interface GraffitiAuthor {
  uid: number;
  name: string;
  color: string | undefined;
  /** Has painted close to the reported spot. */
  near: boolean;
  strokes: number;
  first: number;
  last: number;
}

export interface GraffitiDetail extends GraffitiReport {
  picture: string | undefined;
  /** m */
  dims: { widthM: number; heightM: number } | undefined;
  /** Where the reporter stood, m. */
  pos: { x: number; y: number; z: number } | undefined;
  handledAt: number;
  strokes: number;
}

const readAuthor = (row: Record<string, unknown>): GraffitiAuthor => ({
  uid: toNumber(row.uid),
  name: textOf(row.name),
  color: colorOf(row.color),
  near: Boolean(row.near),
  strokes: toNumber(row.strokes ?? row.n),
  first: toNumber(row.first),
  last: toNumber(row.last),
});

export const readGraffitiReport = (row: Record<string, unknown>): GraffitiReport => ({
  id: toNumber(row.id),
  oid: toNumber(row.oid),
  mi: toNumber(row.mi),
  reporter: textOf(isRecord(row.reporter) ? row.reporter.name : row.reporter),
  count: toNumber(row.count),
  baked: Boolean(row.baked),
  at: toNumber(row.at),
  open: Boolean(row.open),
  rejected: row.status === 2,
  by: textOf(row.by),
  removed: toNumber(row.removed),
  authors: rowsOf(row.authors, readAuthor),
});

export function readGraffitiDetail(message: Message): GraffitiDetail {
  const { dims, pos } = message;
  return {
    ...readGraffitiReport(message),
    picture: pictureOf(message),
    dims: isRecord(dims) ? { widthM: toNumber(dims.widthM), heightM: toNumber(dims.heightM) } : undefined,
    pos: isRecord(pos) ? { x: toNumber(pos.x), y: toNumber(pos.y), z: toNumber(pos.z) } : undefined,
    handledAt: toNumber(message.handledAt),
    strokes: toNumber(message.strokes),
  };
}

export interface RankRow {
  code: string;
  name: string;
  /** None for plain players. */
  color: string | undefined;
}

export function readRankRow(row: unknown): RankRow {
  const { code = '', name = '', color = null } = readRank(row) ?? {};
  return { code, name, color: code === 'user' ? undefined : (color ?? undefined) };
}

export interface PlayerRow {
  id: number;
  name: string;
  online: boolean;
  rank: RankRow;
  last: number;
  /** The moderator may act on him. */
  act: boolean;
}

export const readPlayer = (row: Record<string, unknown>): PlayerRow => ({
  id: toNumber(row.id),
  name: textOf(row.name),
  online: Boolean(row.online),
  rank: readRankRow(row.rank),
  last: toNumber(row.last),
  act: Boolean(row.act),
});

export interface BanRow {
  id: number;
  name: string;
  /** Empty: entered in the database. */
  by: string;
  at: number;
  reason: string;
}

export const readBan = (row: Record<string, unknown>): BanRow => ({
  id: toNumber(row.id),
  name: textOf(row.name),
  by: textOf(row.by),
  at: toNumber(row.at),
  reason: textOf(row.reason),
});
