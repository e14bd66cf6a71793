import type { Group } from 'three';
import { entriesOf } from '../../kitFrame';
import { OM } from '../../primitives';
import { BUILDING_PARTS, type CatalogEntry } from '../../types';
import { Z } from '../frame';
import { carportFlat, carportGable, hallCorner, hallFull, hallPillar, hallWall } from './halls';
import { K } from './materials';
import { flatRoofB, gableEnd, gableRoof, shedRoof } from './roofs';
import { pbBlock, pbCorner, pbFloor, pbSeg } from './slabBlocks';

const part = entriesOf(BUILDING_PARTS);

/** A roof of w × d metres that hides while one stands under it. */
const roof = (k: string, name: string, w: number, d: number, build: (g: Group) => void) =>
  part(k, name, Math.ceil(Math.hypot(w, d) / 2) + 1, build, {
    roofMin: -0.25,
    foot: [0, 0, w / 2, d / 2],
    nomap: true,
  });

/** Rise over a span in metres, to one decimal place. */
const riseOf = (span: number, pitch: number) => Math.round(span * pitch * 10) / 10;

const gableRoofs = [
  [8, 4],
  [8, 8],
  [12, 8],
  [12, 12],
  [16, 12],
  [20, 12],
].flatMap(([w, d]) => [
  roof(`roof_gc_${w}x${d}`, `Satteldach geschlossen ${w}x${d} (Ziegel)`, w, d, (g) =>
    gableRoof(g, w, d, riseOf(d, 0.25), OM.roof, Z.plaster),
  ),
  roof(`roof_gc_${w}x${d}_s`, `Satteldach geschlossen ${w}x${d} (Blech)`, w, d, (g) =>
    gableRoof(g, w, d, riseOf(d, 0.18), K.blechG, K.trapez),
  ),
]);

const shedRoofs = [
  [8, 4],
  [8, 8],
  [12, 8],
].map(([w, d]) =>
  roof(`roof_shed_${w}x${d}`, `Pultdach geschlossen ${w}x${d} (Blech)`, w, d, (g) =>
    shedRoof(g, w, d, riseOf(d, 0.15), K.blechG, K.trapez),
  ),
);

const flatRoofs = [
  [12, 8],
  [16, 12],
].map(([w, d]) =>
  roof(`roof_flat_${w}x${d}`, `Flachdach ${w}x${d} (Attika)`, w, d, (g) => flatRoofB(g, w, d, 0, 'fblr')),
);

const gableWall = (k: string, name: string, build: CatalogEntry['build']) =>
  part(k, name, 3.5, build, { lenBuild: true, lenBase: 4, nomap: true });

const slabFronts = [3, 5].flatMap((n) => [
  part(`pb_seg${n}_win`, `Plattenbau ${n}G: Fensterfront 4 m`, 2.5, pbSeg(n, 'win', 'win')),
  part(`pb_seg${n}_door`, `Plattenbau ${n}G: Eingang 4 m (Vordach)`, 2.5, pbSeg(n, 'win', 'door')),
  part(`pb_seg${n}_balc`, `Plattenbau ${n}G: Balkonfront 4 m`, 3.2, pbSeg(n, 'balc', 'win')),
  part(`pb_gable${n}`, `Plattenbau ${n}G: Giebelwand 4 m (blind)`, 2.5, pbSeg(n, 'solid', 'solid')),
  part(`pb_corner${n}`, `Plattenbau ${n}G: Eckpfeiler`, 0.6, pbCorner(n)),
]);

const slabRoof = { roofMin: -0.25, foot: [0, 0, 2, 6], nomap: true } as const;

/** Halls, closed roofs, carports and prefab slab blocks, to build from pieces or to place whole. */
export const CATALOG_BUILDING_KIT: readonly CatalogEntry[] = [
  part('hall_wall', 'Halle: Wand 4 m (Trapezblech, 5 m)', 2.2, hallWall('solid')),
  part('hall_wall_door', 'Halle: Wand mit Tür', 2.2, hallWall('door')),
  part('hall_wall_gate', 'Halle: Wand mit Toröffnung 4 m (für Rolltor)', 2.2, hallWall('gate')),
  part('hall_wall_win', 'Halle: Wand mit Fensterband', 2.2, hallWall('win')),
  part('hall_corner', 'Halle: Eckpfeiler (5 m)', 0.6, hallCorner),
  part('hall_pillar', 'Halle: Stahlstütze (innen, 5 m)', 0.5, hallPillar),
  part('hall_20x12', 'Halle 20x12 (komplett, Blechdach)', 13, hallFull, {
    roofMin: 4.7,
    foot: [0, 0, 10, 6],
  }),
  ...gableRoofs,
  // Their pitch is that of the roof they close.
  gableWall('gable_end_30', 'Giebelwand Putz 30 % (Länge = Spannweite)', gableEnd(0.3, Z.plaster, 'plain')),
  gableWall('gable_end_25', 'Giebelwand Putz 25 % (Ziegeldach)', gableEnd(0.25, Z.plaster, 'plain')),
  gableWall('gable_end_18', 'Giebelwand Blech 18 % (Blechdach)', gableEnd(0.18, K.trapez, 'plain')),
  gableWall('gable_end_win', 'Giebelwand Putz 30 % mit Fenster', gableEnd(0.3, Z.plaster, 'win')),
  gableWall('gable_end_wood', 'Giebelwand Holz 30 % (verschalt)', gableEnd(0.3, K.holz, 'wood')),
  ...shedRoofs,
  ...flatRoofs,
  part('carport_flat', 'Carport Stahl (1 Auto)', 3.6, carportFlat(1.7, 2.8, [-1.58, 1.58]), {
    roofMin: 2.2,
    foot: [0, 0, 1.7, 2.8],
  }),
  part('carport_flat2', 'Carport Stahl (2 Autos)', 4.6, carportFlat(3.1, 2.8, [-2.98, 0, 2.98]), {
    roofMin: 2.2,
    foot: [0, 0, 3.1, 2.8],
  }),
  part('carport_gable', 'Carport Holz (2 Autos, Satteldach geschlossen)', 5, carportGable, {
    roofMin: 2.2,
    foot: [0, 0, 3.2, 2.9],
  }),
  part('pb_floor_win', 'Plattenbau: 1 Geschoss Fensterfront 4 m', 2.3, (g) => pbFloor(g, 0, 'win')),
  part('pb_floor_solid', 'Plattenbau: 1 Geschoss Vollwand 4 m', 2.3, (g) => pbFloor(g, 0, 'solid')),
  ...slabFronts,
  part(
    'pb_roof_4x12',
    'Plattenbau: Flachdach 4x12 (Mittelstück)',
    6.5,
    (g) => flatRoofB(g, 4, 12, 0, 'fb'),
    slabRoof,
  ),
  part(
    'pb_roof_end',
    'Plattenbau: Flachdach 4x12 (Ende rechts, drehbar)',
    6.5,
    (g) => flatRoofB(g, 4, 12, 0, 'fbr'),
    slabRoof,
  ),
  // Its roof never hides: no footprint.
  part('pb_block_5', 'Plattenbau-Block 5G (komplett 20x12)', 13, pbBlock),
];
