/*
 * Builds the workshop and garage pieces and lists them as catalog entries under one category. Each
 * builder draws into the group it is given; the closed and the open garage door both begin with
 * gateFrame, so they fit the same opening. Cylinders and rings are turned by quarter turns to lie
 * down or face forward, and leaning parts are placed by their middle, so angle and position belong
 * together. Wheels have their middle one radius above the floor.
 */
import type { Group } from 'three';
import { corners, sides } from '../boxSets';
import { drawers, N, tor } from '../interiorHome/frame';
import { entriesOf, QUARTER, rot, wheelAt } from '../kitFrame';
import { oBox as bx, oCyl as cy } from '../primitives';
import type { CatalogEntry } from '../types';

// Where two faces would share a plane and flicker, one stands out by a few millimetres.

function workbench(g: Group): void {
  bx(g, 2.0, 0.06, 0.7, N.plank, 0, 0.9, 0);
  // The legs end at 0.88, 1 cm inside the top, which begins at 0.87.
  corners(g, 0.07, 0.88, 0.07, N.steelD, 0.92, 0.44, 0.3);
  bx(g, 1.84, 0.04, 0.6, N.steel, 0, 0.3, 0);
  for (const z of [-0.32, 0.32]) bx(g, 1.9, 0.08, 0.04, N.steelD, 0, 0.8, z);
  bx(g, 0.18, 0.12, 0.14, N.blueD, 0.75, 1.0, 0.1);
  bx(g, 0.06, 0.05, 0.2, N.steelD, 0.75, 1.07, 0.22);
  bx(g, 0.5, 0.18, 0.3, N.red, -0.5, 0.4, 0);
  bx(g, 0.3, 0.1, 0.2, N.black, -0.5, 0.35, 0);
}

function toolWall(g: Group): void {
  bx(g, 1.8, 1.0, 0.03, N.steel, 0, 1.6, 0);
  for (const x of [-0.7, -0.35, 0, 0.35, 0.7]) {
    bx(g, 0.03, 0.4, 0.02, N.steelD, x, 1.65, 0.03);
    bx(g, 0.1, 0.06, 0.02, N.red, x, 1.88, 0.03);
  }
  bx(g, 0.5, 0.025, 0.03, N.woodD, -0.4, 1.3, 0.04);
  // The hammer head overlaps its handle and is 4 mm deeper, so it shows on both faces.
  bx(g, 0.12, 0.08, 0.034, N.steelD, -0.64, 1.3, 0.04);
  bx(g, 0.5, 0.03, 0.02, N.chrome, 0.35, 1.3, 0.035);
  for (const x of [0.15, 0.25, 0.35, 0.45, 0.55]) bx(g, 0.02, 0.25, 0.02, N.chrome, x, 1.18, 0.035);
}

function carLift(g: Group): void {
  // The last argument sets the columns back to z -0.55; the arms below run forward from there
  // along z.
  sides(g, 0.22, 2.7, 0.3, N.yellow, 1.5, 1.35, -0.55);
  sides(g, 0.5, 0.04, 0.5, N.greyD, 1.5, 0.02, -0.55);
  bx(g, 3.2, 0.1, 0.12, N.yellow, 0, 2.72, -0.55);
  for (const x of [-1.5, 1.5]) {
    bx(g, 0.1, 0.1, 1.5, N.steelD, x, 0.45, 0);
    bx(g, 0.1, 0.1, 1.0, N.steelD, x, 0.45, 0.8);
    for (const z of [0.6, -0.1]) cy(g, 0.07, 0.07, 0.05, N.rubber, x, 0.52, z);
  }
  // The control box is set against the right column, whose front is at -0.4, and the lamp sits on
  // the box's own front at -0.355.
  bx(g, 0.2, 0.2, 0.05, N.black, 1.5, 1.2, -0.38);
  bx(g, 0.04, 0.03, 0.012, N.led, 1.5, 1.2, -0.355);
}

function jack(g: Group): void {
  bx(g, 0.35, 0.1, 0.8, N.red, 0, 0.12, 0);
  cy(g, 0.07, 0.07, 0.12, N.steel, 0, 0.2, 0.3);
  bx(g, 0.1, 0.06, 0.4, N.redD, 0, 0.25, 0);
  bx(g, 0.04, 0.5, 0.04, N.black, 0, 0.45, -0.38);
  // The lever leans back by 0.9 about its middle, which brings its lower end to about y 0.58, z
  // -0.34, where it crosses the upright. Changing the angle alone would pull them apart.
  rot(bx(g, 0.04, 0.4, 0.04, N.black, 0, 0.7, -0.5), -0.9);
  for (const z of [-0.35, 0.35])
    for (const x of [-0.14, 0.14]) wheelAt(g, 0.05, 0.04, N.rubber, x, 0.05, z, 'x', 8);
}

function compressor(g: Group): void {
  // A quarter turn about z lays the tank along x; with a radius of 0.22 it spans 0.28 to 0.72 in
  // height.
  rot(cy(g, 0.22, 0.22, 0.9, N.red, 0, 0.5, 0, 10), 0, 0, QUARTER);
  bx(g, 0.3, 0.3, 0.3, N.black, 0, 0.9, 0);
  rot(cy(g, 0.05, 0.05, 0.02, N.white, 0.15, 1.0, 0.16), QUARTER);
  bx(g, 0.04, 0.4, 0.04, N.greyD, -0.4, 0.82, 0);
  for (const x of [-0.35, 0.35]) wheelAt(g, 0.07, 0.05, N.rubber, x, 0.07, 0.15, 'x', 8);
  // The single rear foot goes from the floor up into the tank, whose underside is at about 0.34
  // there.
  bx(g, 0.04, 0.36, 0.04, N.black, 0.35, 0.18, -0.15);
  for (const x of [-0.35, 0.35]) bx(g, 0.03, 0.3, 0.03, N.black, x, 0.21, 0.15);
}

function shelf(g: Group): void {
  // The uprights stand out 2 mm past the boards at the side, front and back.
  sides(g, 0.05, 2.0, 0.504, N.blueD, 0.902, 1.0);
  for (const y of [0.1, 0.65, 1.2, 1.75]) bx(g, 1.85, 0.04, 0.5, N.steel, 0, y, 0);
  // Each row gives board height, material, width and x; as const keeps them tuples, so each value
  // has its own type when unpacked.
  for (const [y, m, w, x] of [
    [0.1, N.card, 0.5, -0.5],
    [0.1, N.black, 0.5, 0.3],
    [0.65, N.orange, 0.6, -0.3],
    [0.65, N.card, 0.4, 0.5],
    [1.2, N.blue, 0.5, -0.5],
    [1.2, N.greyD, 0.6, 0.4],
  ] as const) {
    // Half a board, 0.02, plus half a box, 0.15, makes 0.17, so each box stands on its board.
    bx(g, w, 0.3, 0.38, m, x, y + 0.17, 0);
  }
  for (const [i, m] of [N.red, N.yellow, N.green, N.blue].entries()) {
    cy(g, 0.07, 0.07, 0.22, m, -0.7 + 0.16 * i, 1.88, 0);
  }
}

/** What both garage doors hang in: an opening of 4.0 × 2.35 m. */
function gateFrame(g: Group): void {
  // The inner faces are at 2.1 - 0.1 = 2.0 on either side, which matches the 4.0 m width of the
  // door panels.
  sides(g, 0.2, 2.6, 0.3, N.concrete, 2.1, 1.3);
  bx(g, 4.4, 0.3, 0.3, N.concrete, 0, 2.5, 0);
}

function garageDoor(g: Group): void {
  gateFrame(g);
  for (let i = 0; i < 5; i++) {
    // Panels 0.42 high repeat every 0.44; the strip over each is 1 cm prouder front and back and
    // marks the joint.
    bx(g, 4.0, 0.42, 0.08, N.white2, 0, 0.21 + 0.44 * i, 0);
    bx(g, 4.0, 0.02, 0.1, N.greyL, 0, 0.44 + 0.44 * i, 0);
  }
  // The windows lie between 1.46 and 1.64, inside the fourth panel, which runs from 1.32 to 1.74.
  for (let i = 0; i < 4; i++) bx(g, 0.5, 0.18, 0.02, N.greyD, -1.4 + 0.93 * i, 1.55, 0.05);
  bx(g, 0.1, 0.05, 0.05, N.chrome, 1.5, 0.9, 0.08);
}

function garageDoorOpen(g: Group): void {
  gateFrame(g);
  for (const z of [-0.45, -1.0]) {
    // Raised panels lie flat behind the lintel with their undersides at 2.17, which is the height
    // left free.
    bx(g, 4.0, 0.06, 0.5, N.white2, 0, 2.2, z);
    bx(g, 4.0, 0.02, 0.03, N.greyL, 0, 2.24, z + 0.26);
  }
  sides(g, 0.04, 0.04, 1.6, N.steelD, 1.95, 2.28, -0.7);
}

function engine(g: Group): void {
  bx(g, 0.5, 0.04, 0.9, N.steelD, 0, 0.04, 0);
  for (const z of [-0.4, 0.4]) bx(g, 0.04, 0.8, 0.04, N.steelD, 0, 0.45, z);
  bx(g, 0.5, 0.35, 0.6, N.greyD, 0, 0.75, 0);
  bx(g, 0.5, 0.15, 0.55, N.grey, 0, 1.0, 0);
  for (let i = 0; i < 4; i++) cy(g, 0.05, 0.05, 0.12, N.steel, -0.15 + 0.1 * i, 1.14, 0, 6);
  bx(g, 0.1, 0.1, 0.62, N.greyL, 0.3, 0.8, 0);
  bx(g, 0.12, 0.3, 0.12, N.orange, -0.25, 0.8, 0.35);
}

function bicycle(g: Group): void {
  // Turning about y instead of x stands the wheels upright in the direction of travel, so the
  // bicycle points along z.
  for (const z of [-0.5, 0.5]) tor(g, 0.33, 0.025, N.rubber, 0, 0.35, z, 0, QUARTER);
  bx(g, 0.03, 0.03, 0.7, N.red, 0, 0.72, 0.12);
  bx(g, 0.03, 0.4, 0.03, N.red, 0, 0.52, -0.23);
  rot(bx(g, 0.03, 0.03, 0.7, N.red, 0, 0.45, 0.1), 0.45);
  bx(g, 0.03, 0.5, 0.03, N.red, 0, 0.6, 0.47);
  // This bar links the rear wheel's middle, at z -0.5, with the foot of the seat tube.
  bx(g, 0.03, 0.03, 0.28, N.red, 0, 0.35, -0.36);
  bx(g, 0.1, 0.04, 0.22, N.black, 0, 0.76, -0.28);
  bx(g, 0.4, 0.03, 0.03, N.black, 0, 0.88, 0.43);
}

const garage = entriesOf('Garage');
const garageProp = entriesOf('Garage', { nomap: true });

export const GARAGE: readonly CatalogEntry[] = [
  garage('in_workbench', 'Werkbank', 1.2, workbench),
  garageProp('in_pegboard', 'Werkzeugwand (Lochwand mit Werkzeug)', 1.0, toolWall),
  garage('in_toolcart', 'Werkstattwagen (rot)', 0.5, (g) => {
    bx(g, 0.7, 0.75, 0.45, N.red, 0, 0.5, 0);
    bx(g, 0.72, 0.04, 0.48, N.greyD, 0, 0.9, 0);
    // Four fronts between 0.2 and 0.82 repeat every 0.155 and are 0.135 high.
    drawers(g, 4, 0.64, 0.2, 0.62, N.redD, 0.23);
    for (const z of [-0.18, 0.18])
      for (const x of [-0.28, 0.28]) wheelAt(g, 0.06, 0.04, N.black, x, 0.06, z, 'x', 8);
  }),
  garageProp('in_tire_stack', 'Reifenstapel', 0.5, (g) => {
    for (let i = 0; i < 4; i++) {
      // A tyre is 0.22 thick but the step is 0.2, so neighbours press 2 cm into each other and no
      // gap shows.
      tor(g, 0.27, 0.11, N.rubber, 0, 0.11 + 0.2 * i, 0);
      // The disc's radius of 0.17 is 1 cm more than the tyre's hole, 0.27 - 0.11, and so closes
      // it.
      cy(g, 0.17, 0.17, 0.04, N.steel, 0, 0.12 + 0.2 * i, 0);
    }
  }),
  garage('in_car_lift', 'Hebebühne (2 Säulen)', 2.0, carLift),
  garageProp('in_jack', 'Rangierwagenheber', 0.5, jack),
  garage('in_compressor', 'Kompressor', 0.6, compressor),
  garage('in_shelf_garage', 'Metallregal (Garage, mit Kisten)', 1.2, shelf),
  garage('in_garage_door', 'Garagentor 4 m (geschlossen)', 2.2, garageDoor),
  garage('in_garage_door_open', 'Garagentor 4 m (offen)', 2.2, garageDoorOpen),
  garage('in_engine', 'Motorblock auf Montageständer', 0.6, engine),
  garageProp('in_ladder', 'Leiter (angelehnt)', 0.5, (g) => {
    // Leaning by 0.22 brings the feet of the rails to about y 0 and their tops towards -z.
    for (const x of [-0.22, 0.22]) rot(bx(g, 0.04, 2.3, 0.06, N.steel, x, 1.12, -0.25), -0.22);
    for (let i = 0; i < 8; i++) {
      const y = 0.25 + 0.27 * i;
      // The rungs follow the lean: tan 0.22 is about 0.22, so z = -0.22 y keeps them on the rails.
      // Angle and factor change together.
      bx(g, 0.44, 0.03, 0.05, N.steelD, 0, y, -0.22 * y);
    }
  }),
  garageProp('in_fusebox', 'Sicherungskasten (Wand)', 0.3, (g) => {
    bx(g, 0.4, 0.5, 0.1, N.greyL, 0, 1.5, 0);
    bx(g, 0.34, 0.44, 0.02, N.grey, 0, 1.5, 0.06);
    // Lever, lamp and label reach past the door's face at 0.07.
    bx(g, 0.04, 0.12, 0.03, N.red, 0.1, 1.55, 0.085);
    bx(g, 0.04, 0.02, 0.012, N.ledR, -0.1, 1.68, 0.075);
    bx(g, 0.1, 0.1, 0.02, N.yellow, -0.05, 1.4, 0.075);
  }),
  garageProp('in_fire_ext', 'Feuerlöscher (Wand)', 0.2, (g) => {
    cy(g, 0.075, 0.075, 0.45, N.red, 0, 1.2, 0.05);
    cy(g, 0.03, 0.04, 0.08, N.black, 0, 1.47, 0.05, 6);
    bx(g, 0.04, 0.04, 0.12, N.black, 0, 1.52, 0.09);
    bx(g, 0.12, 0.03, 0.02, N.black, 0, 1.3, 0);
    bx(g, 0.1, 0.1, 0.01, N.white, 0, 1.2, 0.125);
  }),
  garageProp('in_bicycle', 'Fahrrad', 0.9, bicycle),
  garageProp('in_paint_cans', 'Farbeimer & Kanister', 0.4, (g) => {
    // The cans are 0.12 in radius and at least 0.25 apart, so they do not cut into each other.
    for (const [m, x, z] of [
      [N.blue, -0.15, 0],
      [N.red, 0.15, 0.05],
      [N.yellow, 0, -0.2],
    ] as const) {
      cy(g, 0.12, 0.1, 0.25, m, x, 0.125, z, 10);
      tor(g, 0.1, 0.01, N.chrome, x, 0.25, z);
    }
    bx(g, 0.2, 0.3, 0.1, N.orange, 0.3, 0.15, 0.2);
    bx(g, 0.06, 0.08, 0.06, N.black, 0.3, 0.34, 0.2);
  }),
  garageProp('in_toolbox', 'Werkzeugkasten (offen)', 0.3, (g) => {
    bx(g, 0.5, 0.2, 0.25, N.redD, 0, 0.1, 0);
    // The lid turns about its middle, so that is placed to bring the lower edge to about y 0.19, z
    // -0.125, the back top edge of the box.
    rot(bx(g, 0.5, 0.02, 0.25, N.red, 0, 0.31, -0.17), -1.94);
    // The box is solid; the tray ends 3 mm above its top at 0.2 and stands for the open inside.
    bx(g, 0.4, 0.02, 0.2, N.greyD, 0, 0.193, 0);
    bx(g, 0.18, 0.025, 0.03, N.steelD, -0.1, 0.22, 0.02);
    bx(g, 0.08, 0.04, 0.04, N.black, 0.12, 0.22, -0.02);
  }),
];
