import type { CatalogEntry } from '../../catalog/types';
import { type TileDef, tileKind } from './tiles';

export interface KindButton {
  kind: string;
  label: string;
  hint?: string;
  /** What the search looks through. */
  text: string;
  /** Stands above it where a new category begins. */
  heading?: string;
}

export interface KindGroup {
  title: string;
  buttons: readonly KindButton[];
  /** Shown in place of buttons. */
  empty?: string;
}

/** The form in which texts are compared: small letters without their marks. */
function wbNorm(text: string): string {
  return text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '');
}

/** One group for each category, in the catalog's order. What is added while the game runs has its own. */
export function catalogGroups(entries: readonly CatalogEntry[]): KindGroup[] {
  const groups = new Map<string, KindButton[]>();
  for (const { k, name, cat, mp, pf } of entries) {
    if (mp || pf) continue;
    const button = { kind: k, label: name, text: wbNorm(`${name} ${k} ${cat}`) };
    const group = groups.get(cat);
    if (group) group.push(button);
    else groups.set(cat, [button]);
  }
  return [...groups].map(([cat, buttons]) => ({ title: cat.toUpperCase(), buttons }));
}

export function tileGroup(tiles: readonly TileDef[]): KindGroup {
  const buttons = tiles.map((tile) => ({
    kind: tileKind(tile),
    label: `${tile.name} (${Math.round(tile.w)}×${Math.round(tile.d)} m)`,
    hint: `${tile.n} Teile`,
    text: wbNorm(`${tile.name} ${tileKind(tile)} tiles`),
  }));
  return { title: 'TILES', buttons, empty: 'Noch keine Tiles - unten aufnehmen oder erzeugen' };
}

export function propGroup(entries: readonly CatalogEntry[]): KindGroup {
  let last: string | undefined;
  const buttons = entries
    .filter(({ mp }) => mp)
    .map(({ k, name, cat }) => {
      const heading = cat === last ? undefined : cat;
      last = cat;
      return { kind: k, label: name, hint: k, heading, text: wbNorm(`${name} ${k} ${cat} eigene objekte`) };
    });
  const empty = 'Noch keine eigenen Objekte - im Modell-Editor (F4) im Tab "Objekte" bauen';
  return { title: 'EIGENE OBJEKTE', buttons, empty };
}

/** The groups with what fits every word of a search. Without words, all of them. */
export function wbFilter(groups: readonly KindGroup[], search: string): readonly KindGroup[] {
  const words = wbNorm(search).split(/\s+/).filter(Boolean);
  if (words.length === 0) return groups;
  return groups
    .map((group) => ({
      ...group,
      buttons: group.buttons.filter(({ text }) => words.every((word) => text.includes(word))),
    }))
    .filter(({ buttons }) => buttons.length > 0);
}
