/*
 * Defines the base props directly in the list, each entry holding a key, a German label, a
 * category and a function that fills a group with shapes. The functions run only when a model is
 * built. Models stand on y 0, and a part's y is its centre, so a box of height h on the ground has
 * y h / 2. Only the two containers share a builder, and the hut, tower and tent share the pyramid
 * setting for their cones.
 */
import { entry } from './kitFrame';
import { OM, oBox, oCone, oCyl, oIco } from './primitives';
import type { CatalogEntry } from './types';

/** Four-sided roof or tent with its sides along the axes. */
const PYRAMID = [4, Math.PI / 4] as const;

/**
 * Returns the build function instead of building, so that one shape serves both colours. The ribs
 * are 2.46 deep against a body of 2.4 and stand out 0.03 on each long side.
 */
function container(body: typeof OM.red, rib: typeof OM.red): CatalogEntry['build'] {
  return (g) => {
    oBox(g, 6, 2.6, 2.4, body, 0, 1.3, 0);
    for (const x of [-2.2, -1.1, 0, 1.1, 2.2]) oBox(g, 0.08, 2.5, 2.46, rib, x, 1.3, 0);
  };
}

/** The first props: trees, rocks, cover, containers, a hut and a tower. Plants stand on their trunk: they sway about it. */
export const CATALOG_BASE: readonly CatalogEntry[] = [
  entry('tree', 'Laubbaum', 'Natur', 1.0, (g) => {
    oCyl(g, 0.2, 0.3, 2.4, OM.trunk, 0, 1.2, 0, 6);
    // The crown starts at 3.6 - 1.4 = 2.2, below the trunk's end at 2.4, and the second cone
    // starts inside the first, so no gap shows.
    oCone(g, 1.7, 2.8, OM.leaf, 0, 3.6, 0, 7);
    oCone(g, 1.2, 2.2, OM.leaf2, 0, 4.9, 0, 7);
  }),
  entry('pine', 'Tanne', 'Natur', 1.0, (g) => {
    oCyl(g, 0.18, 0.26, 1.4, OM.trunk, 0, 0.7, 0, 6);
    oCone(g, 1.6, 2.0, OM.pine, 0, 2.3, 0, 7);
    oCone(g, 1.25, 1.8, OM.pine, 0, 3.5, 0, 7);
    oCone(g, 0.85, 1.6, OM.pine, 0, 4.6, 0, 7);
  }),
  entry('bush', 'Busch', 'Natur', 0.8, (g) => {
    oIco(g, 0.8, OM.leaf2, 0, 0.55, 0, 1.1, 0.75, 1.1);
  }),
  entry('rock', 'Fels klein', 'Natur', 1.0, (g) => {
    // The last three numbers stretch the ball along the axes. Half its height is 0.9 * 0.7 = 0.63
    // but its centre is at 0.45, so the stone is sunk 0.18 into the ground.
    oIco(g, 0.9, OM.rock, 0, 0.45, 0, 1.1, 0.7, 0.95);
  }),
  entry('rock_big', 'Fels groß', 'Natur', 2.2, (g) => {
    oIco(g, 2, OM.rock, 0, 1.1, 0, 1.1, 0.75, 1);
    oIco(g, 1.1, OM.rock2, 1.8, 0.55, 0.6, 1, 0.8, 1);
  }),
  entry('crate', 'Kiste', 'Deckung', 0.8, (g) => {
    oBox(g, 1, 1, 1, OM.wood, 0, 0.5, 0);
    // The bands are 0.04 wider than the crate, so they stand out 0.02 on all four sides.
    for (const y of [0.2, 0.8]) oBox(g, 1.04, 0.12, 1.04, OM.plank, 0, y, 0);
  }),
  entry('crates', 'Kistenstapel', 'Deckung', 1.3, (g) => {
    for (const x of [-0.55, 0.55]) oBox(g, 1, 1, 1, OM.wood, x, 0.5, 0);
    oBox(g, 1, 1, 1, OM.plank, 0, 1.5, 0);
  }),
  entry('barrel', 'Fass', 'Deckung', 0.6, (g) => {
    oCyl(g, 0.4, 0.4, 1, OM.barrel, 0, 0.5, 0, 10);
    for (const y of [0.25, 0.75]) oCyl(g, 0.42, 0.42, 0.08, OM.band, 0, y, 0, 10);
  }),
  entry('sandbags', 'Sandsäcke', 'Deckung', 1.6, (g) => {
    for (const x of [-1.15, 0, 1.15]) oBox(g, 1.1, 0.4, 0.55, OM.sand, x, 0.2, 0);
    // Shifted by about half the spacing of the bags below, so each one lies across a joint.
    for (const x of [-0.58, 0.58]) oBox(g, 1.1, 0.4, 0.55, OM.sand, x, 0.6, 0);
    oBox(g, 1.1, 0.4, 0.55, OM.sand, 0, 1.0, 0);
  }),
  entry('barrier', 'Betonblock', 'Deckung', 1.3, (g) => {
    oBox(g, 0.8, 1, 2.4, OM.concrete, 0, 0.5, 0);
    oBox(g, 0.82, 0.15, 2.42, OM.red, 0, 0.8, 0);
  }),
  entry('wall', 'Mauer 4 m', 'Deckung', 2.0, (g) => {
    oBox(g, 4, 2.5, 0.4, OM.concrete, 0, 1.25, 0);
    oBox(g, 4.1, 0.15, 0.55, OM.metal, 0, 2.575, 0);
  }),
  entry('fence', 'Zaun 4 m', 'Deckung', 2.0, (g) => {
    for (const x of [-2, 0, 2]) oBox(g, 0.12, 1.4, 0.12, OM.wood, x, 0.7, 0);
    for (const y of [0.5, 1.0]) oBox(g, 4, 0.08, 0.05, OM.plank, 0, y, 0);
  }),
  entry('container', 'Container rot', 'Bauten', 3.2, container(OM.red, OM.redD)),
  entry('container_b', 'Container blau', 'Bauten', 3.2, container(OM.blue, OM.blueD)),
  entry('hut', 'Hütte', 'Bauten', 2.6, (g) => {
    oBox(g, 4, 2.4, 3.5, OM.wall, 0, 1.2, 0);
    // A cone's radius reaches to the pyramid's corners; half a side is 3.3 / √2, about 2.33. The
    // eaves therefore stand out 0.33 beyond the walls in x and 0.58 in z. The roof starts at 2.4,
    // the top of the walls.
    oCone(g, 3.3, 1.6, OM.roof, 0, 3.2, 0, ...PYRAMID);
    oBox(g, 0.9, 1.8, 0.06, OM.dark, 0, 0.9, 1.78);
    oBox(g, 0.8, 0.6, 0.06, OM.dark, 1.2, 1.5, 1.78);
  }),
  entry('tower', 'Wachturm', 'Bauten', 2.0, (g) => {
    for (const x of [-1.2, 1.2]) for (const z of [-1.2, 1.2]) oBox(g, 0.25, 6, 0.25, OM.wood, x, 3, z);
    oBox(g, 3, 0.2, 3, OM.plank, 0, 6.1, 0);
    for (const z of [-1.45, 1.45]) oBox(g, 3, 0.08, 0.08, OM.wood, 0, 6.9, z);
    for (const x of [-1.45, 1.45]) oBox(g, 0.08, 0.08, 3, OM.wood, x, 6.9, 0);
    // These posts carry the roof: they end at 7.0 + 0.9 = 7.9, where the pyramid of height 1.2
    // centred on 8.5 begins.
    for (const x of [-1.3, 1.3]) for (const z of [-1.3, 1.3]) oBox(g, 0.1, 1.8, 0.1, OM.wood, x, 7.0, z);
    oCone(g, 2.6, 1.2, OM.roof, 0, 8.5, 0, ...PYRAMID);
  }),
  entry('floor', 'Bodenplatte', 'Bauten', 2.0, (g) => {
    oBox(g, 4, 0.06, 4, OM.concrete, 0, 0.03, 0);
  }),
  entry('lamp', 'Laterne', 'Deko', 0.5, (g) => {
    oCyl(g, 0.07, 0.1, 4.2, OM.dark, 0, 2.1, 0, 6);
    oBox(g, 0.9, 0.08, 0.08, OM.dark, 0.4, 4.2, 0);
    oIco(g, 0.2, OM.lamp, 0.8, 4.1, 0);
  }),
  entry('campfire', 'Lagerfeuer', 'Deko', 0.9, (g) => {
    for (let i = 0; i < 6; i++) {
      const a = (i * Math.PI) / 3;
      oIco(g, 0.2, OM.rock2, 0.6 * Math.cos(a), 0.12, 0.6 * Math.sin(a), 1, 0.7, 1);
    }
    // The box is returned by oBox, so its turn can be set in place; opposite angles cross the two
    // logs.
    for (const turn of [0.6, -0.6]) oBox(g, 0.9, 0.12, 0.12, OM.trunk, 0, 0.12, 0).rotation.y = turn;
    oCone(g, 0.28, 0.8, OM.fire, 0, 0.5, 0, 6);
    oCone(g, 0.16, 0.5, OM.fire2, 0, 0.4, 0, 6);
  }),
  entry('tent', 'Zelt', 'Deko', 1.7, (g) => {
    // Half the cone's height is its y, so the canvas meets the ground.
    oCone(g, 1.9, 1.7, OM.canvas, 0, 0.85, 0, ...PYRAMID);
  }),
];
