/*
 * Builds the living room furniture and lists it as catalog entries under one category. Larger
 * pieces have a function of their own, simple ones are drawn inside the list, and flatTv is called
 * while the list is built to make a builder for each screen state. Parts are stacked by
 * hand-computed middles, so changing one height means moving whatever rests on it. Paired and
 * four-legged parts go through sides and corners, which mirror one box about the middle of the
 * piece.
 */
import type { Group } from 'three';
import { corners, sides } from '../boxSets';
import { entriesOf, QUARTER, rot } from '../kitFrame';
import { oBox as bx, oCyl as cy, oIco as ic } from '../primitives';
import type { CatalogEntry } from '../types';
import { handle, N, tor } from './frame';

// Where two faces would share a plane and flicker, one stands out by a few millimetres.

/** Flat television on a foot. */
function flatTv(on: boolean) {
  // The switch is fixed when the catalog is built; the returned function is the builder that draws
  // into the group.
  return (g: Group): void => {
    bx(g, 0.5, 0.03, 0.26, N.black, 0, 0.015, 0);
    bx(g, 0.07, 0.28, 0.05, N.greyD, 0, 0.17, -0.02);
    bx(g, 1.1, 0.64, 0.05, N.black, 0, 0.64, 0);
    if (on) {
      // Six bars of 0.1733 fill the 1.04 m screen from -0.52 to 0.52, so width and start depend on
      // the number of colours in N.bars.
      for (const [i, m] of N.bars.entries()) bx(g, 0.1733, 0.46, 0.012, m, -0.4333 + 0.1733 * i, 0.7, 0.03);
      bx(g, 1.04, 0.12, 0.012, N.scrOn, 0, 0.4, 0.03);
    } else {
      bx(g, 1.04, 0.58, 0.01, N.scrOff, 0, 0.64, 0.028);
      bx(g, 0.4, 0.03, 0.012, N.greyD, -0.3, 0.8, 0.034);
    }
  };
}

function tubeTv(g: Group): void {
  bx(g, 0.6, 0.48, 0.5, N.greyD, 0, 0.24, -0.02);
  // Case, surround and tube end at 0.23, 0.255 and 0.262, each a little further forward so that it
  // shows.
  bx(g, 0.52, 0.4, 0.02, N.black, 0, 0.26, 0.245);
  bx(g, 0.4, 0.32, 0.012, N.scrOff, -0.04, 0.27, 0.256);
  // A quarter turn about x points the cylinder's axis forward, so the flat end faces the viewer.
  for (const y of [0.34, 0.2]) rot(cy(g, 0.025, 0.025, 0.02, N.chrome, 0.23, y, 0.26), QUARTER);
  // The rods lean outwards as a V; their lower ends come to about y 0.48, the top of the case.
  for (const s of [-1, 1]) rot(cy(g, 0.008, 0.008, 0.5, N.chrome, 0.14 * s, 0.7, -0.1, 4), 0, 0, -0.5 * s);
}

function armchair(g: Group): void {
  bx(g, 0.85, 0.28, 0.8, N.fab2, 0, 0.29, 0);
  bx(g, 0.85, 0.55, 0.2, N.fab2, 0, 0.7, -0.3);
  // The arms stand out 2 mm at the side (0.427 against 0.425) and 2 mm front and back.
  sides(g, 0.15, 0.3, 0.804, N.fab2D, 0.352, 0.5);
  bx(g, 0.55, 0.1, 0.5, N.fab2D, 0, 0.48, 0.05);
  // Legs 0.15 high reach exactly to the underside of the seat block.
  corners(g, 0.06, 0.15, 0.06, N.woodD, 0.38, 0.075, 0.34);
}

function sofa(g: Group): void {
  bx(g, 2.4, 0.3, 0.95, N.fab1, 0, 0.3, 0);
  bx(g, 2.4, 0.55, 0.22, N.fab1, 0, 0.72, -0.36);
  sides(g, 0.2, 0.34, 0.954, N.fabB, 1.102, 0.55);
  // One seat and one back cushion per place; 0.66 wide at a spacing of 0.72, the seats leave 6 cm
  // gaps.
  for (const x of [-0.72, 0, 0.72]) {
    bx(g, 0.66, 0.12, 0.7, N.fabB, x, 0.5, 0.07);
    bx(g, 0.5, 0.35, 0.1, N.fab1, x, 0.78, -0.22);
  }
  corners(g, 0.07, 0.1, 0.07, N.black, 1.1, 0.05, 0.4);
}

function fireplace(g: Group): void {
  bx(g, 1.6, 1.2, 0.5, N.brick, 0, 0.6, 0);
  bx(g, 0.8, 1.4, 0.4, N.brick, 0, 1.9, -0.05);
  // The opening is only a black panel on solid brick, with its face at 0.265. Logs and flames show
  // because they reach in front of it, the front log as far as 0.31.
  bx(g, 0.9, 0.7, 0.02, N.black, 0, 0.45, 0.255);
  bx(g, 1.8, 0.08, 0.6, N.woodD, 0, 1.24, 0.02);
  // A quarter turn about z lays the logs along x.
  for (const z of [0.15, 0.25]) rot(cy(g, 0.06, 0.06, 0.6, N.woodD, 0, 0.1, z, 6), 0, 0, QUARTER);
  cy(g, 0.22, 0.01, 0.45, N.fire, 0, 0.33, 0.2, 5);
  cy(g, 0.12, 0.01, 0.3, N.fire2, 0, 0.27, 0.21, 5);
}

function pottedPlant(g: Group): void {
  cy(g, 0.17, 0.12, 0.28, N.terra, 0, 0.14, 0);
  cy(g, 0.15, 0.15, 0.02, N.soil, 0, 0.27, 0);
  ic(g, 0.3, N.leaf, 0, 0.62, 0, 1, 1.2, 1);
  ic(g, 0.2, N.leaf2, 0.14, 0.88, 0.05);
  ic(g, 0.18, N.leaf, -0.12, 0.95, -0.06);
}

function palm(g: Group): void {
  cy(g, 0.28, 0.2, 0.4, N.terra, 0, 0.2, 0);
  cy(g, 0.26, 0.26, 0.02, N.soil, 0, 0.39, 0);
  cy(g, 0.04, 0.06, 1.1, N.wood, 0, 0.95, 0, 5);
  for (let i = 0; i < 7; i++) {
    // Seven fronds at equal angles. As the number is odd, the first and last are neighbours with
    // the same height and colour.
    const a = (i * 2 * Math.PI) / 7;
    const [x, y, z] = [0.4 * Math.cos(a), i % 2 ? 1.45 : 1.55, 0.4 * Math.sin(a)];
    // Turning by -a points the long axis of the frond away from the trunk, and 0.2 about z lifts
    // its outer end. With +a the fronds would no longer point outwards.
    rot(ic(g, 0.4, i % 2 ? N.leaf : N.leaf2, x, y, z, 1.5, 0.12, 0.45), 0, -a, 0.2);
  }
}

function wallMap(g: Group): void {
  bx(g, 1.3, 0.95, 0.02, N.paper, 0, 1.6, 0);
  for (const y of [2.09, 1.11]) bx(g, 1.34, 0.04, 0.03, N.woodD, 0, y, 0);
  // The coloured fields end at 0.02, in front of the paper's face at 0.01.
  bx(g, 0.5, 0.35, 0.012, N.pGrass, -0.2, 1.65, 0.014);
  bx(g, 0.3, 0.25, 0.012, N.sand, 0.3, 1.5, 0.014);
  bx(g, 0.2, 0.2, 0.012, N.pSky, 0.35, 1.85, 0.014);
  // Each pin lies within one of the three fields above, so moving a field means moving its pin.
  for (const [x, y] of [
    [-0.3, 1.7],
    [0.2, 1.55],
    [0.4, 1.9],
  ]) {
    bx(g, 0.04, 0.04, 0.03, N.red, x, y, 0.03);
  }
}

function clock(g: Group): void {
  rot(cy(g, 0.22, 0.22, 0.04, N.white, 0, 1.9, 0, 16), QUARTER);
  // The last 0 replaces the lying default of tor, so the rim stands upright around the face.
  tor(g, 0.22, 0.02, N.woodD, 0, 1.9, 0.02, 0);
  // The long hand points up and the short one right, so the clock reads three.
  bx(g, 0.015, 0.14, 0.01, N.black, 0, 1.96, 0.025);
  bx(g, 0.1, 0.015, 0.01, N.black, 0.04, 1.9, 0.025);
}

function curtains(g: Group): void {
  bx(g, 2.2, 0.03, 0.03, N.chrome, 0, 2.35, 0);
  for (const s of [-1, 1]) {
    for (let i = 0; i < 4; i++) {
      const odd = i % 2 === 1;
      // Strips 0.17 wide at a spacing of 0.17 close up without gaps. Every second one is 3 cm
      // forward in the other cloth, which gives the folds, and 0.59 m stays open in the middle.
      bx(g, 0.17, 2.25, 0.07, odd ? N.fab2 : N.fab2D, (0.38 + 0.17 * i) * s, 1.2, odd ? 0.03 : 0);
    }
  }
}

function coatRack(g: Group): void {
  cy(g, 0.025, 0.025, 1.8, N.woodD, 0, 0.9, 0, 6);
  cy(g, 0.22, 0.25, 0.05, N.woodD, 0, 0.025, 0);
  for (const [x, z] of [
    [0.1, 0],
    [0, 0.1],
    [-0.1, 0],
    [0, -0.1],
  ]) {
    bx(g, 0.2, 0.02, 0.02, N.woodD, x, 1.75, z);
  }
  bx(g, 0.35, 0.7, 0.1, N.fabG, 0.17, 1.35, 0);
  bx(g, 0.3, 0.12, 0.3, N.fabY, -0.1, 1.82, 0);
}

function shoeRack(g: Group): void {
  sides(g, 0.03, 0.6, 0.304, N.woodD, 0.4, 0.3);
  for (const y of [0.1, 0.32, 0.54]) bx(g, 0.8, 0.03, 0.3, N.wood, 0, y, 0);
  for (const y of [0.1, 0.32, 0.54]) {
    // A shoe's middle is 0.05 above the board's: half a board, 0.015, plus half a shoe, 0.035.
    // Comparing with 0.32 is exact because both loops use the same literal.
    for (const x of [-0.22, 0, 0.22]) bx(g, 0.1, 0.07, 0.24, y === 0.32 ? N.black : N.fabB, x, y + 0.05, 0);
  }
}

function aquarium(g: Group): void {
  bx(g, 1.0, 0.7, 0.4, N.woodD, 0, 0.35, 0);
  for (const x of [-0.3, 0.3]) handle(g, x, 0.5, 0.21);
  bx(g, 0.9, 0.5, 0.35, N.water, 0, 0.97, 0);
  // The sand is 1 cm smaller than the water on each side, so their upright faces do not coincide.
  bx(g, 0.88, 0.06, 0.33, N.sand, 0, 0.75, 0);
  ic(g, 0.08, N.leaf2, -0.25, 0.9, -0.05, 1, 2, 1);
  ic(g, 0.07, N.leaf, 0.2, 0.88, 0.03, 1, 2, 1);
  ic(g, 0.04, N.orange, 0, 1.0, 0.05, 1.6, 1, 0.6);
  ic(g, 0.035, N.yellow, -0.2, 1.1, 0, 1.6, 1, 0.6);
  bx(g, 0.92, 0.05, 0.37, N.black, 0, 1.24, 0);
  // The light ends 5 mm below the hood, at 1.21, and so shows from underneath.
  bx(g, 0.6, 0.01, 0.2, N.warm, 0, 1.215, 0);
}

function vitrine(g: Group): void {
  // The glass is 5 mm less deep than the wooden frame, which keeps its faces behind the frame's.
  bx(g, 0.9, 1.8, 0.395, N.glass, 0, 0.9, 0);
  sides(g, 0.04, 1.8, 0.4, N.wood, 0.45, 0.9);
  for (const y of [0.025, 1.8]) bx(g, 0.9, 0.05, 0.4, N.wood, 0, y, 0);
  bx(g, 0.9, 0.02, 0.02, N.wood, 0, 0.9, 0.2);
  bx(g, 0.9, 0.03, 0.04, N.black, 0, 0.5, -0.19);
  for (const y of [0.45, 0.9, 1.35]) bx(g, 0.82, 0.02, 0.36, N.glass, 0, y, 0);
  cy(g, 0.07, 0.05, 0.16, N.red, -0.2, 0.55, 0);
  cy(g, 0.05, 0.05, 0.2, N.blue, 0.15, 1.0, 0);
  bx(g, 0.2, 0.1, 0.2, N.brass, 0, 1.41, 0);
}

const living = entriesOf('Wohnen');
const livingProp = entriesOf('Wohnen', { nomap: true });

export const LIVING: readonly CatalogEntry[] = [
  living('in_tv', 'Fernseher (Flachbild, aus)', 0.6, flatTv(false)),
  living('in_tv_on', 'Fernseher (Flachbild, Testbild)', 0.6, flatTv(true)),
  living('in_tv_crt', 'Röhrenfernseher', 0.4, tubeTv),
  livingProp('in_tv_wall', 'Fernseher (Wandhalterung)', 0.7, (g) => {
    bx(g, 1.3, 0.75, 0.05, N.black, 0, 1.6, 0.03);
    bx(g, 1.24, 0.69, 0.01, N.scrOff, 0, 1.6, 0.058);
    // The bracket reaches back to -0.05, so the screen hangs in front of the plane it is fixed to.
    bx(g, 0.2, 0.2, 0.06, N.greyD, 0, 1.6, -0.02);
  }),
  living('in_tvboard', 'Lowboard (TV-Schrank)', 0.9, (g) => {
    bx(g, 1.6, 0.34, 0.42, N.wood, 0, 0.27, 0);
    corners(g, 0.05, 0.1, 0.05, N.woodD, 0.75, 0.05, 0.17);
    bx(g, 1.64, 0.03, 0.44, N.woodD, 0, 0.455, 0);
    for (const x of [-0.4, 0, 0.4]) bx(g, 0.015, 0.3, 0.01, N.woodD, x, 0.27, 0.215);
    // Each handle sits 6 cm right of a seam, at -0.4 and 0.4.
    for (const x of [-0.34, 0.46]) handle(g, x, 0.27, 0.225);
  }),
  living('in_armchair', 'Sessel', 0.6, armchair),
  living('in_sofa_big', 'Sofa 3-Sitzer', 1.5, sofa),
  living('in_coffee_table', 'Couchtisch', 0.7, (g) => {
    bx(g, 1.1, 0.05, 0.6, N.wood, 0, 0.42, 0);
    bx(g, 0.95, 0.03, 0.5, N.woodD, 0, 0.15, 0);
    // The legs end at 0.42, in the middle of the top's thickness, so there is neither a gap nor a
    // shared face.
    corners(g, 0.05, 0.42, 0.05, N.woodD, 0.5, 0.21, 0.25);
  }),
  living('in_sidetable', 'Beistelltisch (rund)', 0.35, (g) => {
    cy(g, 0.25, 0.25, 0.04, N.wood, 0, 0.55, 0, 10);
    cy(g, 0.04, 0.04, 0.55, N.woodD, 0, 0.27, 0, 6);
    cy(g, 0.17, 0.17, 0.03, N.woodD, 0, 0.015, 0, 10);
  }),
  living('in_fireplace', 'Kamin', 1.0, fireplace),
  livingProp('in_plant', 'Zimmerpflanze', 0.3, pottedPlant),
  livingProp('in_plant_big', 'Palme im Topf', 0.5, palm),
  livingProp('in_radiator', 'Heizkörper', 0.6, (g) => {
    for (let i = 0; i < 10; i++) bx(g, 0.07, 0.5, 0.08, N.white, -0.45 + 0.1 * i, 0.5, 0);
    // The rails are 3 mm deeper than the ribs and cover their ends at 0.25 and 0.75.
    for (const y of [0.77, 0.25]) bx(g, 1.0, 0.04, 0.083, N.white2, 0, y, 0);
    bx(g, 0.04, 0.06, 0.04, N.chrome, 0.52, 0.2, 0);
  }),
  livingProp('in_picture', 'Wandbild (Landschaft)', 0.5, (g) => {
    bx(g, 0.9, 0.65, 0.04, N.woodD, 0, 1.6, 0);
    bx(g, 0.78, 0.27, 0.012, N.pSky, 0, 1.73, 0.024);
    // Sky and meadow overlap by 5 mm at the horizon; the meadow lies 2 mm further forward and wins
    // there.
    bx(g, 0.78, 0.26, 0.012, N.pGrass, 0, 1.47, 0.026);
    rot(cy(g, 0.06, 0.06, 0.012, N.yellow, 0.2, 1.8, 0.03), QUARTER);
  }),
  livingProp('in_map_wall', 'Landkarte (Wand, Pinnnadeln)', 0.7, wallMap),
  livingProp('in_clock', 'Wanduhr', 0.3, clock),
  livingProp('in_mirror', 'Standspiegel / Wandspiegel', 0.4, (g) => {
    bx(g, 0.7, 1.4, 0.04, N.woodD, 0, 1.0, 0);
    bx(g, 0.62, 1.32, 0.01, N.mirror, 0, 1.0, 0.022);
  }),
  livingProp('in_curtain', 'Vorhang (Fenster)', 1.1, curtains),
  living('in_coatrack', 'Garderobenständer', 0.3, coatRack),
  living('in_shoerack', 'Schuhregal', 0.5, shoeRack),
  living('in_dining_table', 'Esstisch groß', 1.2, (g) => {
    bx(g, 2.0, 0.06, 0.95, N.wood, 0, 0.76, 0);
    // Legs of 0.73 meet the underside of the top, 0.76 - 0.03.
    corners(g, 0.08, 0.73, 0.08, N.woodD, 0.9, 0.365, 0.4);
    for (const z of [-0.4, 0.4]) bx(g, 1.8, 0.1, 0.05, N.woodD, 0, 0.68, z);
  }),
  living('in_bench', 'Sitzbank', 0.9, (g) => {
    bx(g, 1.6, 0.05, 0.4, N.plank, 0, 0.43, 0);
    sides(g, 0.05, 0.43, 0.35, N.woodD, 0.7, 0.215);
  }),
  livingProp('in_stool', 'Hocker', 0.25, (g) => {
    cy(g, 0.18, 0.18, 0.05, N.plank, 0, 0.45, 0);
    // At 0.1 each way the outer corners of the legs are about 0.17 from the middle, just inside
    // the seat's radius of 0.18.
    corners(g, 0.04, 0.43, 0.04, N.woodD, 0.1, 0.215, 0.1);
  }),
  livingProp('in_barstool', 'Barhocker', 0.25, (g) => {
    cy(g, 0.17, 0.17, 0.06, N.black, 0, 0.72, 0, 10);
    cy(g, 0.03, 0.03, 0.7, N.chrome, 0, 0.36, 0, 6);
    cy(g, 0.2, 0.22, 0.03, N.chrome, 0, 0.015, 0, 10);
    tor(g, 0.14, 0.012, N.chrome, 0, 0.3, 0);
  }),
  living('in_sideboard', 'Sideboard / Anrichte', 0.9, (g) => {
    bx(g, 1.6, 0.7, 0.45, N.wood, 0, 0.47, 0);
    // Legs, body and top stack without gaps: 0 to 0.12, to 0.82, to 0.86.
    corners(g, 0.05, 0.12, 0.05, N.woodD, 0.72, 0.06, 0.17);
    bx(g, 1.65, 0.04, 0.48, N.woodD, 0, 0.84, 0);
    for (const x of [-0.4, 0, 0.4]) bx(g, 0.015, 0.6, 0.01, N.woodD, x, 0.47, 0.226);
    for (const x of [-0.32, 0.48]) handle(g, x, 0.47, 0.24);
  }),
  living('in_aquarium', 'Aquarium auf Schrank', 0.6, aquarium),
  living('in_vitrine', 'Vitrine (Glasschrank)', 0.6, vitrine),
];
