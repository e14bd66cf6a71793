import type { Group } from 'three';
import { sides } from '../boxSets';
import { entriesOf, QUARTER } from '../kitFrame';
import { OM } from '../primitives';
import type { CatalogEntry } from '../types';
import { bx, co, cy, ic, neonSign, neonText, rot, Z } from './frame';

const { cos, PI, sin } = Math;

const light = entriesOf('Deko');

const OFF_MAP = { nomap: true };

/** Three legs of radius `r` and a length, their middles `out` from the axis at height `y`. */
function tripod(g: Group, r: number, length: number, out: number, y: number): void {
  for (const a of [0, 2.1, 4.2]) {
    const leg = cy(g, r, r, length, Z.steelD, out * cos(a), y, out * sin(a), 5);
    rot(leg, -0.25 * sin(a), 0, 0.25 * cos(a));
  }
}

/**
 * Lamps, neon signs, beacons and small flames. The models only glow; what they cast on their
 * surroundings comes from the world's light table, whose points sit at these glowing parts.
 */
export const CATALOG_LIGHTS: readonly CatalogEntry[] = [
  light('lamp_park', 'Parklaterne', 0.5, (g) => {
    cy(g, 0.14, 0.17, 0.3, Z.steelD, 0, 0.15, 0);
    cy(g, 0.05, 0.07, 3.3, Z.steelD, 0, 1.9, 0, 6);
    ic(g, 0.3, Z.lamp, 0, 3.8, 0);
    co(g, 0.36, 0.25, Z.steelD, 0, 4.2, 0);
  }),
  light('lamp_garden', 'Gartenleuchte', 0.4, (g) => {
    cy(g, 0.03, 0.04, 0.9, Z.steelD, 0, 0.45, 0, 5);
    ic(g, 0.16, Z.lamp, 0, 1.0, 0);
    co(g, 0.2, 0.12, Z.steelD, 0, 1.2, 0, 6);
  }),
  light('lamp_ground', 'Bodenlaterne', 0.4, (g) => {
    bx(g, 0.3, 0.04, 0.3, Z.steelD, 0, 0.02, 0);
    bx(g, 0.22, 0.3, 0.22, Z.warm, 0, 0.19, 0);
    co(g, 0.2, 0.14, Z.steelD, 0, 0.41, 0, 4, PI / 4);
    bx(g, 0.02, 0.2, 0.02, Z.steelD, 0, 0.55, 0);
  }),
  light('lamp_hang', 'Hängelaterne', 0.5, (g) => {
    cy(g, 0.06, 0.09, 3.1, OM.wood, 0, 1.55, 0, 6);
    bx(g, 1.0, 0.07, 0.07, OM.wood, 0.4, 3.1, 0);
    cy(g, 0.01, 0.01, 0.35, Z.steelD, 0.8, 2.9, 0, 4);
    bx(g, 0.26, 0.34, 0.26, Z.warm, 0.8, 2.6, 0);
    co(g, 0.22, 0.14, Z.steelD, 0.8, 2.84, 0, 4, PI / 4);
  }),
  light('lamp_led', 'LED-Laterne (kalt)', 0.6, (g) => {
    cy(g, 0.08, 0.12, 6.5, Z.steelD, 0, 3.25, 0, 6);
    bx(g, 1.4, 0.08, 0.1, Z.steelD, 0.7, 6.5, 0);
    bx(g, 0.7, 0.12, 0.3, Z.steelD, 1.35, 6.45, 0);
    bx(g, 0.6, 0.05, 0.24, Z.cold, 1.35, 6.37, 0);
  }),
  light(
    'wall_lamp',
    'Wandlampe',
    0.4,
    (g) => {
      bx(g, 0.2, 0.3, 0.06, Z.steelD, 0, 2.4, 0);
      bx(g, 0.06, 0.06, 0.3, Z.steelD, 0, 2.4, 0.18);
      co(g, 0.2, 0.2, Z.steelD, 0, 2.5, 0.35, 6);
      ic(g, 0.1, Z.lamp, 0, 2.3, 0.35);
    },
    OFF_MAP,
  ),
  light(
    'wall_lamp_soft',
    'Wandlampe dezent',
    0.35,
    (g) => {
      bx(g, 0.14, 0.2, 0.05, Z.steelD, 0, 2.4, 0);
      bx(g, 0.05, 0.05, 0.22, Z.steelD, 0, 2.4, 0.13);
      co(g, 0.13, 0.13, Z.steelD, 0, 2.47, 0.25, 6);
      ic(g, 0.065, Z.lamp, 0, 2.3, 0.25);
    },
    OFF_MAP,
  ),
  light('window_glow', 'Fensterlicht (warm)', 0.8, (g) => {
    bx(g, 1.3, 1.5, 0.1, Z.woodD, 0, 1.5, 0);
    bx(g, 1.1, 1.3, 0.12, Z.warm, 0, 1.5, 0);
    bx(g, 0.05, 1.3, 0.14, Z.woodD, 0, 1.5, 0);
    bx(g, 1.1, 0.05, 0.14, Z.woodD, 0, 1.5, 0);
    sides(g, 0.08, 0.8, 0.08, Z.woodD, 0.5, 0.4);
  }),
  light('string_lights', 'Lichterkette', 3.2, (g) => {
    for (const x of [-3, 3]) cy(g, 0.05, 0.07, 3.2, OM.wood, x, 1.6, 0, 5);
    for (let i = 0; i < 9; i++) {
      const x = -3 + 0.75 * i;
      ic(g, 0.08, i % 2 ? Z.warm : Z.lamp, x, 3.1 - 0.5 * (1 - (x / 3) ** 2), 0);
    }
  }),
  light('neon_pink', 'Neonschild (pink)', 1.3, neonSign('nPink')),
  light('neon_blue', 'Neonschild (blau)', 1.3, neonSign('nBlue')),
  light('neon_green', 'Neonschild (grün)', 1.3, neonSign('nGreen')),
  light('neon_purple', 'Neonschild (violett)', 1.3, neonSign('nPurple')),
  light('neon_shop', 'Neon-Schriftzug SHOP', 1.5, neonText('SHOP', 'nPink', false)),
  light('neon_repair', 'Neon-Schriftzug REPAIR (orange)', 1.8, neonText('REPAIR', 'nOrange', false)),
  light('neon_crafting', 'Neon-Schriftzug CRAFTING (blau)', 2.6, neonText('CRAFTING', 'nBlue', false)),
  light('neon_open', 'Neon-Schriftzug OPEN (grün)', 1.5, neonText('OPEN', 'nGreen')),
  light('neon_open_red', 'Neon-Schriftzug OPEN (rot)', 1.5, neonText('OPEN', 'redL')),
  light('beacon_amber', 'Warnleuchte (orange)', 0.5, (g) => {
    bx(g, 0.5, 0.15, 0.5, Z.steelD, 0, 0.08, 0);
    cy(g, 0.05, 0.05, 2.4, Z.steelD, 0, 1.3, 0, 5);
    cy(g, 0.14, 0.14, 0.12, Z.steelD, 0, 2.55, 0);
    ic(g, 0.2, Z.amber, 0, 2.7, 0);
  }),
  light('beacon_red', 'Warnleuchte (rot, Mast)', 0.5, (g) => {
    cy(g, 0.06, 0.1, 4.0, Z.steelD, 0, 2.0, 0, 6);
    cy(g, 0.14, 0.14, 0.1, Z.steelD, 0, 4.0, 0);
    ic(g, 0.2, Z.redL, 0, 4.1, 0);
  }),
  light('beacon_blue', 'Blaulicht (Stativ)', 0.7, (g) => {
    tripod(g, 0.025, 1.3, 0.25, 0.6);
    cy(g, 0.04, 0.04, 0.8, Z.steelD, 0, 1.4, 0, 5);
    cy(g, 0.12, 0.12, 0.08, Z.steelD, 0, 1.78, 0);
    ic(g, 0.17, Z.blueL, 0, 1.9, 0);
  }),
  light('work_light', 'Baustrahler', 0.8, (g) => {
    tripod(g, 0.03, 1.4, 0.3, 0.65);
    cy(g, 0.05, 0.05, 1.0, Z.steelD, 0, 1.4, 0, 5);
    bx(g, 0.6, 0.45, 0.15, Z.orange, 0, 1.9, 0);
    bx(g, 0.5, 0.35, 0.04, Z.cold, 0, 1.9, 0.09);
  }),
  light(
    'glowsticks',
    'Leuchtstäbe',
    0.4,
    (g) => {
      for (let i = 0; i < 6; i++) {
        const colour = i % 3 ? Z.glowG : Z.nPink;
        const stick = cy(g, 0.015, 0.015, 0.22, colour, 0.12 * cos(1.1 * i), 0.03, 0.12 * sin(1.1 * i), 4);
        rot(stick, QUARTER, 0, -0.9 * i);
      }
    },
    OFF_MAP,
  ),
  light(
    'candles',
    'Kerzen',
    0.4,
    (g) => {
      cy(g, 0.22, 0.24, 0.03, Z.steelD, 0, 0.015, 0);
      for (const [x, z, h] of [
        [-0.08, 0.03, 0.2],
        [0.07, -0.05, 0.14],
        [0.02, 0.09, 0.1],
      ]) {
        cy(g, 0.04, 0.04, h, Z.white, x, 0.03 + h / 2, z, 6);
        co(g, 0.025, 0.07, Z.fire2, x, 0.07 + h, z, 4);
      }
    },
    OFF_MAP,
  ),
  light('bonfire', 'Großes Lagerfeuer', 1.5, (g) => {
    for (let i = 0; i < 8; i++) {
      const a = (i * PI) / 4;
      ic(g, 0.3, OM.rock2, 1.1 * cos(a), 0.18, 1.1 * sin(a), 1, 0.7, 1);
    }
    for (let i = 0; i < 4; i++) rot(cy(g, 0.12, 0.12, 1.6, OM.trunk, 0, 0.35, 0, 6), 0, (i * PI) / 4, 0.5);
    co(g, 0.7, 1.8, Z.fire, 0, 1.0, 0, 7);
    co(g, 0.4, 1.2, Z.fire2, 0, 0.8, 0, 7);
  }),
  light(
    'wall_torch',
    'Wandfackel',
    0.4,
    (g) => {
      bx(g, 0.1, 0.3, 0.06, Z.steelD, 0, 2.0, 0);
      bx(g, 0.06, 0.06, 0.25, Z.steelD, 0, 2.05, 0.12);
      cy(g, 0.08, 0.05, 0.25, Z.steelD, 0, 2.2, 0.2, 6);
      co(g, 0.1, 0.4, Z.fire, 0, 2.55, 0.2, 5);
      co(g, 0.06, 0.25, Z.fire2, 0, 2.5, 0.2, 5);
    },
    OFF_MAP,
  ),
];
