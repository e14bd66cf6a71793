import {
  BoxGeometry,
  CircleGeometry,
  DoubleSide,
  EdgesGeometry,
  type Group,
  Line,
  LineBasicMaterial,
  LineLoop,
  LineSegments,
  type Material,
  MeshBasicMaterial,
  PlaneGeometry,
  RingGeometry,
} from 'three';
import { firestation } from './firestation';
import { BED_CATALOG, STICKER_CATALOG } from './hideout';
import { bas, entriesOf, entry, groundLine, QUARTER, rot } from './kitFrame';
import { oBox, oCone, oCyl, put } from './primitives';
import { stashShelf } from './stashShelf';
import type { CatalogEntry } from './types';

type Point = readonly [x: number, z: number];

const see = (color: number, opacity: number) =>
  new MeshBasicMaterial({ color, transparent: true, opacity, depthWrite: false });

function fill(color: number, opacity: number): MeshBasicMaterial {
  const material = see(color, opacity);
  material.side = DoubleSide;
  return material;
}

const solid = (color: number) => see(color, 0.55);
const line = (color: number) => new LineBasicMaterial({ color });

const MK = {
  zone: fill(0x35d0ff, 0.22),
  zoneEdge: line(0x7fe6ff),
  spawn: fill(0x3ddc84, 0.45),
  spawnFill: fill(0x3ddc84, 0.14),
  newb: fill(0xffc857, 0.5),
  newbFill: fill(0xffc857, 0.16),
  garage: fill(0xff9a2e, 0.2),
  garageEdge: line(0xffb862),
  garageEdge2: solid(0xff9a2e),
  vspawn: fill(0x2fd6c4, 0.22),
  vspawnEdge: line(0x7ff0e2),
  vspawnPhantom: solid(0x2fd6c4),
  hide: fill(0xb06bff, 0.22),
  hideEdge: line(0xc99bff),
  hideEdge2: solid(0xb06bff),
  hideX: fill(0x4de0c0, 0.22),
  hideXEdge: line(0x8ff0dc),
  hideXEdge2: solid(0x4de0c0),
  jail: fill(0x3d7bff, 0.5),
  jailFill: fill(0x3d7bff, 0.16),
};

const FUEL_FILL = fill(0xffd23a, 0.2);
const FUEL_EDGE = line(0xffe27a);

/** Half width and half depth of the fuel zones in metres at size 1; equal to the server's. */
export const FUEL_HALF = {
  fuel_zone: [3, 2.5],
  fuel_zone_heli: [5, 5],
} as const;

/** The same of the garage zone. */
export const GARAGE_HALF = [4, 3] as const;

// Flat pieces are turned as meshes: they stay rigid on slopes instead of following the terrain.

function groundRing(g: Group, ring: Material, disc: Material): void {
  rot(put(g, new RingGeometry(1.85, 2.0, 40), ring, 0, 0.04, 0), -QUARTER);
  rot(put(g, new CircleGeometry(1.85, 40), disc, 0, 0.03, 0), -QUARTER);
}

function zonePlane(g: Group, a: number, b: number, area: Material, edge: Material): void {
  rot(put(g, new PlaneGeometry(2 * a, 2 * b), area, 0, 0.05, 0), -QUARTER);
  const corners: Point[] = [
    [-a, -b],
    [a, -b],
    [a, b],
    [-a, b],
  ];
  const outline = new LineLoop(groundLine(corners), edge);
  outline.position.y = 0.08;
  g.add(outline);
}

function pad(g: Group, radius: number, area: Material, edge: Material): void {
  rot(put(g, new CircleGeometry(radius, 28), area, 0, 0.05, 0), -QUARTER);
  const points = Array.from({ length: 29 }, (_, i): Point => {
    const a = (i / 28) * 2 * Math.PI;
    return [radius * Math.cos(a), radius * Math.sin(a)];
  });
  const rim = new Line(groundLine(points), edge);
  rim.position.y = 0.08;
  g.add(rim);
}

/** Arrow towards +z; `barb` is the end of its right barb. */
function arrow(g: Group, tail: number, tip: number, [bx, bz]: Point, edge: Material): void {
  const points: Point[] = [
    [0, tail],
    [0, tip],
    [-bx, bz],
    [0, tip],
    [bx, bz],
  ];
  const shape = new Line(groundLine(points), edge);
  shape.position.y = 0.09;
  g.add(shape);
}

function scooterSpawn(g: Group): void {
  pad(g, 1.1, MK.vspawn, MK.vspawnEdge);
  arrow(g, -0.9, 0.9, [0.35, 0.4], MK.vspawnEdge);
  oBox(g, 0.26, 0.1, 0.95, MK.vspawnPhantom, 0, 0.1, 0);
  oBox(g, 0.05, 1.0, 0.05, MK.vspawnPhantom, 0, 0.6, 0.42);
  oBox(g, 0.46, 0.04, 0.04, MK.vspawnPhantom, 0, 1.1, 0.5);
}

const marker = entriesOf('Marker', { marker: true });

/** Places with a meaning to the server. Markers are drawn only while the builder is open. */
export const CATALOG_MARKER: readonly CatalogEntry[] = [
  marker('zone_wall', 'Safezone-Grenze 4 m', 2.0, (g) => {
    oBox(g, 4, 3, 0.12, MK.zone, 0, 1.5, 0);
    const edges = new LineSegments(new EdgesGeometry(new BoxGeometry(4, 3, 0.12)), MK.zoneEdge);
    edges.position.y = 1.5;
    g.add(edges);
  }),
  marker('spawn_pt', 'Spawnpunkt', 1.5, (g) => {
    groundRing(g, MK.spawn, MK.spawnFill);
    oCyl(g, 0.12, 0.12, 2.5, MK.spawn, 0, 1.25, 0);
  }),
  marker('spawn_new', 'Neulings-Spawn', 1.5, (g) => {
    groundRing(g, MK.newb, MK.newbFill);
    oCyl(g, 0.12, 0.12, 3.2, MK.newb, 0, 1.6, 0);
    oCone(g, 0.35, 0.6, MK.newb, 0, 3.5, 0);
  }),
  marker('jail_spawn', 'Polizei-Zelle (Verhaftung)', 1.5, (g) => {
    groundRing(g, MK.jail, MK.jailFill);
    for (const x of [-0.7, -0.35, 0, 0.35, 0.7]) oBox(g, 0.08, 2.2, 0.08, MK.jail, x, 1.1, 0);
    oBox(g, 1.6, 0.08, 0.08, MK.jail, 0, 2.2, 0);
  }),
  marker('fuel_zone', 'Tankzone 6x5', 4, (g) => {
    zonePlane(g, ...FUEL_HALF.fuel_zone, FUEL_FILL, FUEL_EDGE);
    arrow(g, -1.2, 1.2, [0.6, 0.5], FUEL_EDGE);
  }),
  marker('fuel_zone_heli', 'Tankzone Heli 10x10', 7, (g) => {
    zonePlane(g, ...FUEL_HALF.fuel_zone_heli, FUEL_FILL, FUEL_EDGE);
    arrow(g, -1.8, 1.8, [0.9, 0.8], FUEL_EDGE);
  }),
  marker('vspawn_scooter', 'Vehicle Spawn: E-Scooter', 1.4, scooterSpawn),
  marker('vspawn_pizza_scooter', 'Vehicle Spawn: Pizza-Scooter', 1.4, (g) => {
    scooterSpawn(g);
    oBox(g, 0.36, 0.25, 0.32, MK.vspawnPhantom, 0, 0.8, 0.62);
  }),
  marker('garage_zone', 'Garagen-Zone 8x6', 4.5, (g) => {
    zonePlane(g, ...GARAGE_HALF, MK.garage, MK.garageEdge);
    for (const x of [-4, 4]) for (const z of [-3, 3]) oBox(g, 0.12, 2.2, 0.12, MK.garageEdge2, x, 1.1, z);
    arrow(g, -1.6, 1.6, [0.8, 0.6], MK.garageEdge);
  }),
  marker('hideout_door', 'Hideout-Eingang', 1.3, (g) => {
    pad(g, 1.2, MK.hide, MK.hideEdge);
    oBox(g, 0.7, 1.6, 0.08, MK.hideEdge2, 0, 0.8, 0);
  }),
  marker('hideout_exit', 'Hideout-Ausgang', 1.3, (g) => {
    pad(g, 1.2, MK.hideX, MK.hideXEdge);
    oBox(g, 0.7, 1.6, 0.08, MK.hideXEdge2, 0, 0.8, 0);
    arrow(g, 0.2, 1.6, [0.5, 1.0], MK.hideXEdge);
  }),
  marker('pizzeria', 'Pizzeria-Tresen', 1.3, (g) => {
    pad(g, 1.2, see(0xff8a2b, 0.35), line(0xffb066));
    oBox(g, 0.8, 0.12, 0.8, bas(0xffb066), 0, 0.9, 0);
  }),
  marker('pizza_drop', 'Pizza-Abgabe', 1.3, (g) => {
    const sign = bas(0x8dffd0);
    pad(g, 1.2, see(0x38f0a4, 0.3), line(0x8dffd0));
    oBox(g, 0.12, 1.4, 0.12, sign, 0, 0.7, 0);
    oBox(g, 0.6, 0.35, 0.08, sign, 0, 1.45, 0);
  }),
  ...STICKER_CATALOG,
  ...BED_CATALOG,
  entry('bank_vault', 'Stash-Regal', 'Marker', 1.1, stashShelf, { nomap: true }),
  entry('firestation', 'Feuerstelle (Kochen)', 'Marker', 1.0, firestation, { nomap: true }),
];
