import { type Group, Line, LineBasicMaterial, LineLoop, MeshBasicMaterial } from 'three';
import { entry, groundLine } from './kitFrame';
import { oCyl } from './primitives';
import type { CatalogEntry } from './types';

/** Footprint of a terrain feature in metres: the radius of a round one, or half length and half width. */
interface TerrainFootprint {
  R?: number;
  hw?: number;
  hd?: number;
}

let footprints: ReadonlyMap<string, TerrainFootprint> = new Map([
  ['ter_hill', { R: 10 }],
  ['ter_mountain', { R: 24 }],
  ['ter_pit', { R: 8 }],
  ['ter_cliff', { hw: 8, hd: 5 }],
  ['ter_ramp', { hw: 6, hd: 2.5 }],
]);

/** The world hands over its own table, which the server's definitions change at login. */
export function setTerrainFootprints(table: ReadonlyMap<string, TerrainFootprint>): void {
  footprints = table;
}

/** The previews show through the ground and through objects. */
const SEEN_THROUGH = { color: 0xffc857, depthTest: false };
const TM = {
  line: new LineBasicMaterial({ ...SEEN_THROUGH, transparent: true }),
  pole: new MeshBasicMaterial(SEEN_THROUGH),
};

const LAST = 9;

function addLine(g: Group, line: Line): void {
  line.position.y = 0.15;
  line.renderOrder = LAST;
  g.add(line);
}

/** Outline of a terrain feature on the ground with a pole that the builder stretches to its height. */
function terrOutline(g: Group, kind: string): void {
  const { R = 0, hw = 0, hd = 0 } = footprints.get(kind) ?? {};
  const square = kind === 'ter_cliff' || kind === 'ter_ramp';
  const outline = square
    ? ([
        [-hw, -hd],
        [hw, -hd],
        [hw, hd],
        [-hw, hd],
      ] as const)
    : Array.from({ length: 48 }, (_, i) => {
        const a = (i / 48) * 2 * Math.PI;
        return [1.15 * R * Math.cos(a), 0.85 * R * Math.sin(a)] as const;
      });
  addLine(g, new LineLoop(groundLine(outline), TM.line));
  const ramp = kind === 'ter_ramp';
  if (ramp) {
    const arrow = [
      [-hw, 0],
      [hw, 0],
      [hw - 1.2, 0.9],
      [hw, 0],
      [hw - 1.2, -0.9],
    ] as const;
    addLine(g, new Line(groundLine(arrow), TM.line));
  }
  const pole = oCyl(g, 0.15, 0.15, 1, TM.pole, ramp ? hw : 0, 0, 0, 6);
  pole.name = 'pole';
  pole.renderOrder = LAST;
}

const feature = (k: string, name: string, r: number) =>
  entry(k, name, 'Gelände', r, (g) => terrOutline(g, k));

/** Terrain features; placed ones shape the ground, so these models are only the builder's preview. */
export const CATALOG_TERRAIN: readonly CatalogEntry[] = [
  feature('ter_hill', 'Hügel', 10),
  feature('ter_mountain', 'Berg', 24),
  feature('ter_pit', 'Senke', 8),
  feature('ter_cliff', 'Klippe / Plateau', 8),
  feature('ter_ramp', 'Rampe', 6),
];
