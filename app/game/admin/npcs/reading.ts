import { isRecord, readFlag, rowsOf } from '../../reading';
import { toNumber } from '../../sim/math';
import type { Point } from '../../sim/types';
import { maybeNumber, textOf } from '../reading';
import type { CityPed, CrowdArea, LootListSummary, NpcRegion, NpcSquad, SquadMember } from './records';

type Row = Record<string, unknown>;

/** The rows of a list by their number. */
const byId = <T extends { id: number }>(list: unknown, read: (row: Row) => T): T[] =>
  rowsOf(list, read).sort((a, b) => a.id - b.id);

const pointOf = ({ x, z }: Row): Point => ({ x: toNumber(x), z: toNumber(z) });
const placeOf = (row: Row) => ({ id: toNumber(row.id), ...pointOf(row) });

export const textsOf = (list: unknown): string[] => (Array.isArray(list) ? list.map(textOf) : []);

/** Codes by slot; a slot without one has no entry. */
const codesOf = (codes: unknown): Record<string, string> =>
  Object.fromEntries(
    Object.entries(isRecord(codes) ? codes : {}).flatMap(([slot, code]) =>
      textOf(code) ? [[slot, textOf(code)]] : [],
    ),
  );

export const readRegions = (list: unknown): NpcRegion[] =>
  byId(list, (row) => ({
    ...placeOf(row),
    species: textOf(row.species),
    r: toNumber(row.r),
    count: toNumber(row.count),
    alive: toNumber(row.alive),
    loot: toNumber(row.loot),
    active: Boolean(row.active),
  }));

function readMember(value: unknown): SquadMember {
  const { beh, wp, post, gear, skins, name } = isRecord(value) ? value : {};
  return {
    beh: textOf(beh),
    wp: Array.isArray(wp) ? wp.map((at) => toNumber(at)) : [],
    post: isRecord(post) ? pointOf(post) : null,
    gear: codesOf(gear),
    skins: codesOf(skins),
    name: textOf(name),
  };
}

export const readSquads = (list: unknown): NpcSquad[] =>
  byId(list, (row) => ({
    ...placeOf(row),
    faction: textOf(row.faction) || 'hostile',
    tier: textOf(row.tier),
    behavior: textOf(row.behavior) || 'patrol',
    r: toNumber(row.r),
    yaw: toNumber(row.yaw),
    count: toNumber(row.count),
    alive: toNumber(row.alive),
    wps: toNumber(row.wps),
    active: Boolean(row.active),
    pts: rowsOf(row.pts, pointOf),
    // A member is known by his place: one without a record keeps it.
    members: Array.isArray(row.members) ? row.members.map(readMember) : [],
  }));

/** What crowds and pedestrians have in common. */
const streetOf = (row: Row) => ({
  ...placeOf(row),
  from: maybeNumber(row.from),
  to: maybeNumber(row.to),
  active: Boolean(row.active),
  on: readFlag(row.on) ?? true,
});

export const readAreas = (list: unknown): CrowdArea[] =>
  byId(list, (row) => ({
    ...streetOf(row),
    r: toNumber(row.r),
    count: toNumber(row.count),
    hostile: toNumber(row.hostile),
    skins: textsOf(row.skins),
  }));

export const readPeds = (list: unknown): CityPed[] =>
  byId(list, (row) => ({
    ...streetOf(row),
    faction: textOf(row.faction) || 'friendly',
    mode: textOf(row.mode) || 'loop',
    pts: rowsOf(row.pts, pointOf),
    skin: textOf(row.skin),
  }));

export const readSummaries = (list: unknown): LootListSummary[] =>
  rowsOf(list, ({ id, name, n }) => ({ id: toNumber(id), name: textOf(name), n: toNumber(n) }));
