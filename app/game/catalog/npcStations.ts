import type { Group } from 'three';
import { entriesOf, palette, rot } from './kitFrame';
import { oBox, om, type Surface } from './primitives';
import { traderFigure } from './trader';
import { tradeStationFigure } from './tradeStation';
import type { CatalogEntry } from './types';

export interface NpcKind {
  /** Shown in the interaction label. */
  name: string;
  /** Role of the server's dialog, by which the client chooses the window. */
  role: string;
  /** Shown after the interaction key. */
  act: string;
  /** Colour of the dot on the minimap; none: it isn't marked there. */
  dot?: string;
  /** It does at once what it is there for, and sends no dialog. */
  silent?: true;
}

const npc = (name: string, role: string, act = 'Talk', more?: Pick<NpcKind, 'dot' | 'silent'>): NpcKind => ({
  name,
  role,
  act,
  ...more,
});

/** Every kind that players talk to; equal to the server's list. */
export const NPC_KINDS: ReadonlyMap<string, NpcKind> = new Map([
  ['npc_mechanic', npc('Mechaniker', 'garage', 'Talk', { dot: '#4da3ff' })],
  ['npc_trader', npc('Trader', 'shop', 'Talk', { dot: '#ffc24a' })],
  ['npc_crafter', npc('Crafting Master', 'craft', 'Talk', { dot: '#c77dff' })],
  ['trade_station', npc('Trading Station', 'trade', 'Trade', { dot: '#4dff9a' })],
  ['firestation', npc('Feuerstelle', 'craft', 'Cook')],
  ['sticker_pc', npc('RE VIDAZA', 'sticker_pc', 'Design')],
  ['sticker_printer', npc('Sticker Printer', 'sticker_printer', 'Print')],
  ['sticker_cutter', npc('Sticker Cutter', 'sticker_cutter', 'Cut')],
  ['bed', npc('Bed', 'bed', 'Sleep', { silent: true })],
  ['hideout_door', npc('Hideout', 'hideout', 'Enter', { silent: true })],
  ['hideout_exit', npc('Exit', 'hideout_exit', 'Leave', { silent: true })],
  ['pizzeria', npc('Pizzeria', 'pizza', 'Orders', { dot: '#ffffff' })],
  ['pizza_drop', npc('Delivery', 'pizza_drop', 'Deliver', { silent: true })],
  ['npc_banker', npc('Banker', 'bank', 'Bank', { dot: '#38bdf8' })],
]);

/** Talking reach in metres, and what single kinds add to it; equal to the server's. */
export const NPC_R = 3.2;
export const NPC_R_EXTRA: ReadonlyMap<string, number> = new Map([['npc_banker', 0.5]]);

const NPM = palette(om, {
  overall: 0x2d4f7c,
  shirt: 0xc9ccd2,
  boot: 0x15171c,
  skin: 0xd9a77e,
  cap: 0xd9822b,
  tool: 0x9aa0ad,
  dark: 0x23262d,
  coat: 0x5b4330,
  coatLt: 0x7a5c40,
  gold: 0xe2b93b,
});

interface NpcLook {
  pants: Surface;
  top: Surface;
  sleeve: Surface;
  boot: Surface;
  skin: Surface;
  cap: Surface;
  tool: Surface;
  dark: Surface;
  gold?: Surface;
  /** What the right hand holds; a wrench unless given. */
  prop?: 'case' | 'hammer';
}

/** A standing person. */
function npcFigure(g: Group, m: NpcLook): void {
  for (const x of [-0.13, 0.13]) {
    oBox(g, 0.2, 0.8, 0.22, m.pants, x, 0.4, 0);
    oBox(g, 0.21, 0.12, 0.3, m.boot, x, 0.06, 0.03);
  }
  oBox(g, 0.54, 0.6, 0.3, m.top, 0, 1.1, 0);
  oBox(g, 0.56, 0.08, 0.32, m.dark, 0, 0.8, 0);
  oBox(g, 0.2, 0.14, 0.04, m.dark, 0.1, 1.2, 0.16);
  for (const s of [-1, 1]) {
    oBox(g, 0.14, 0.55, 0.15, m.sleeve, 0.36 * s, 1.08, 0);
    oBox(g, 0.12, 0.12, 0.12, m.skin, 0.36 * s, 0.76, 0);
  }
  oBox(g, 0.26, 0.26, 0.26, m.skin, 0, 1.58, 0);
  oBox(g, 0.3, 0.1, 0.3, m.cap, 0, 1.76, 0);
  oBox(g, 0.3, 0.03, 0.14, m.cap, 0, 1.72, 0.2);
  for (const x of [-0.06, 0.06]) oBox(g, 0.05, 0.05, 0.02, m.dark, x, 1.6, 0.14);
  if (m.prop === 'case') {
    oBox(g, 0.1, 0.24, 0.34, m.dark, 0.4, 0.62, 0.12);
    oBox(g, 0.11, 0.04, 0.06, m.gold ?? m.tool, 0.4, 0.66, 0.12);
  } else if (m.prop === 'hammer') {
    rot(oBox(g, 0.05, 0.05, 0.3, m.dark, 0.36, 0.8, 0.2), -0.5);
    rot(oBox(g, 0.1, 0.1, 0.16, m.tool, 0.36, 0.7, 0.36), -0.5);
  } else {
    rot(oBox(g, 0.05, 0.05, 0.34, m.tool, 0.36, 0.76, 0.2), -0.4);
    oBox(g, 0.12, 0.04, 0.06, m.tool, 0.36, 0.7, 0.36);
  }
}

const { boot, skin, tool, dark } = NPM;

function bankerFigure(g: Group): void {
  const { gold } = NPM;
  const suit = { pants: dark, top: dark, sleeve: dark, cap: dark, dark };
  npcFigure(g, { ...suit, boot, skin, tool, gold, prop: 'case' });
  oBox(g, 0.16, 0.34, 0.02, NPM.shirt, 0, 1.2, 0.16);
  oBox(g, 0.06, 0.3, 0.03, gold, 0, 1.16, 0.18);
}

const station = entriesOf('NPC', { nomap: true });

/** Figures and machines to talk to. */
export const CATALOG_NPC: readonly CatalogEntry[] = [
  station('npc_banker', 'Banker (Vault)', 0.6, bankerFigure),
  station('trade_station', 'Trading Station (Recycling)', 0.7, tradeStationFigure),
  station('npc_trader', 'Trader (Shop)', 0.6, (g) => traderFigure(g, skin)),
  station('npc_crafter', 'Crafting Master', 0.6, (g) => {
    const { coat, coatLt } = NPM;
    const clothes = { pants: dark, top: dark, sleeve: coat, cap: coatLt, dark: coat };
    npcFigure(g, { ...clothes, boot, skin, tool, prop: 'hammer' });
  }),
  station('npc_mechanic', 'Mechaniker (Garage)', 0.6, (g) => {
    const { overall, shirt, cap } = NPM;
    npcFigure(g, { pants: overall, top: overall, sleeve: shirt, cap, dark, boot, skin, tool });
  }),
];
