import type { ItemType } from '../../items/itemTypes';
import { RARITIES, type Rarity } from '../../ui/rarity';
import { type Good, readGoods } from '../goods';

/** An item type that is on sale. */
export interface Ware extends Good {
  /** What a search looks through. */
  words: string;
  line: ProductLine;
  /** What tells it from the others of its line, such as the colour. */
  label: string;
}

/** Cans, buckets or inks that differ in colour alone; everything else is a line of its own. */
export interface ProductLine {
  /** Empty where the names share no word. */
  name: string;
  wares: readonly Ware[];
  lowest: number;
  /** The prices differ. */
  mixed: boolean;
}

export interface Choice<T> {
  value: T;
  /** Wares of this kind on sale. */
  count: number;
}

export const SORTS = {
  std: 'Sort: default',
  name: 'Name A–Z',
  asc: 'Price: low to high',
  desc: 'Price: high to low',
};
export type Sort = keyof typeof SORTS;

export const PRICE_BANDS = {
  all: { label: 'Price: all', from: 0, below: Number.POSITIVE_INFINITY },
  p1: { label: 'Under $ 10', from: 0, below: 10 },
  p2: { label: '$ 10 – 49', from: 10, below: 50 },
  p3: { label: '$ 50 – 199', from: 50, below: 200 },
  p4: { label: '$ 200 and up', from: 200, below: Number.POSITIVE_INFINITY },
};
export type PriceBand = keyof typeof PRICE_BANDS;

/** What the player wants to see; null: everything. */
export interface Wanted {
  cat: string | null;
  maker: string | null;
  rarity: Rarity | null;
  /** ml */
  volume: number | null;
  band: PriceBand;
  search: string;
  sort: Sort;
}

export const EVERYTHING: Wanted = {
  cat: null,
  maker: null,
  rarity: null,
  volume: null,
  band: 'all',
  search: '',
  sort: 'std',
};

/** What stands on the shelves, read once for each catalogue of the server. */
export interface Catalogue {
  /** In the server's order. */
  wares: readonly Ware[];
  wareOf(code: string): Ware | undefined;
  cats: readonly string[];
  makers: readonly Choice<string>[];
  rarities: readonly Choice<Rarity>[];
  volumes: readonly number[];
  /** One ware for each line, the first that fits. */
  cards(wanted: Wanted): readonly Ware[];
  /** What the page of a ware offers beside it. */
  related(ware: Ware): readonly Ware[];
}

const MAKER_SHORT = new Map([['Zirir & Ovover', 'BM']]);
export const makerShort = (maker: string): string => MAKER_SHORT.get(maker) ?? maker;
export const makerFull = (maker: string): string =>
  MAKER_SHORT.has(maker) ? `${maker} (${MAKER_SHORT.get(maker)})` : maker;

const byText = new Intl.Collator('en').compare;
const byName = (a: Ware, b: Ware) => byText(a.name, b.name);

const ORDERS: Readonly<Record<Sort, (a: Ware, b: Ware) => number>> = {
  std: byPlace,
  name: byName,
  asc: (a, b) => a.buy - b.buy || byName(a, b),
  desc: (a, b) => b.buy - a.buy || byName(a, b),
};

export const lineName = ({ line, name }: Ware): string => line.name || name;

/** Paint, of which one chooses the colour. */
export const isPaint = ({ spray, roller }: ItemType): boolean =>
  spray === 'can' || roller === 'bucket' || roller === 'ink';

export function readCatalogue(rows: readonly ItemType[]): Catalogue {
  const onSale = [...readGoods(rows).values()].filter(({ buy }) => buy > 0);
  const lines = [...grouped(onSale, (row) => lineKey(row) ?? row).values()].flatMap(joinLine);
  const byCode = new Map(lines.map((ware) => [ware.code, ware]));
  const wares = onSale.map(({ code }) => byCode.get(code)!);

  const sorted = new Map<Sort, readonly Ware[]>();
  function inOrder(sort: Sort): readonly Ware[] {
    const known = sorted.get(sort) ?? wares.toSorted(ORDERS[sort]);
    sorted.set(sort, known);
    return known;
  }

  const counts = <T>(traitOf: (ware: Ware) => T): Choice<T>[] =>
    [...grouped(wares, traitOf)].map(([value, { length: count }]) => ({ value, count }));
  const volumes = new Set(wares.map(({ spray, canMl = 0 }) => (spray === 'can' ? canMl : 0)));

  return {
    wares,
    wareOf: (code) => byCode.get(code),
    cats: [...new Set(wares.map(({ cat }) => cat))].sort(byText),
    makers: counts(({ maker }) => maker)
      .filter(({ value }) => value !== '')
      .sort((a, b) => byText(a.value, b.value)),
    rarities: counts(({ rarity }) => rarity).sort(
      (a, b) => RARITIES.indexOf(a.value) - RARITIES.indexOf(b.value),
    ),
    volumes: [...volumes].filter((ml) => ml > 0).sort((a, b) => a - b),
    cards(wanted) {
      const shown = new Map<ProductLine, Ware>();
      const fits = filterOf(wanted);
      for (const ware of inOrder(wanted.sort)) {
        if (!shown.has(ware.line) && fits(ware)) shown.set(ware.line, ware);
      }
      return [...shown.values()];
    },
    related(ware) {
      if (ware.line.wares.length > 1 || isPaint(ware)) return ware.line.wares;
      const isKin = ({ roller, cat }: Ware) =>
        ware.roller === 'marker' ? roller === 'marker' : cat === ware.cat;
      return inOrder('name').filter(isKin);
    },
  };
}

/** What no longer occurs on the shelves is no longer asked for. */
export function stillWanted(wanted: Wanted, { cats, makers, rarities, volumes }: Catalogue): Wanted {
  const has = <T>(choices: readonly Choice<T>[], value: T | null) =>
    choices.some((choice) => choice.value === value);
  return {
    ...wanted,
    cat: cats.includes(wanted.cat ?? '') ? wanted.cat : null,
    maker: has(makers, wanted.maker) ? wanted.maker : null,
    rarity: has(rarities, wanted.rarity) ? wanted.rarity : null,
    volume: volumes.includes(wanted.volume ?? 0) ? wanted.volume : null,
  };
}

/** Equal for wares that only their colour tells apart. */
function lineKey(row: Good): string | undefined {
  const { code, spray, roller, maker, cat, canMl, canBar, canDensity, canFlow } = row;
  if (spray === 'can') {
    const ultra = /_(u|ultra)$/i.test(code) ? 'ultra' : '';
    return ['can', maker, cat, canMl, canBar, canDensity, canFlow, ultra].join('|');
  }
  if (roller === 'bucket' || roller === 'ink') return [roller, maker, cat, canMl, canDensity].join('|');
  return undefined;
}

/** The words that all names begin and end with name the line, those between them the colour. */
function joinLine(rows: readonly Good[]): readonly Ware[] {
  const names = rows.map(({ name }) => name.split(' '));
  const shortest = Math.min(...names.map(({ length }) => length));
  const isShared = (place: number) => names.every((words) => words.at(place) === names[0].at(place));
  let start = 0;
  while (start < shortest && isShared(start)) start++;
  let end = 0;
  while (end < shortest - start && isShared(-1 - end)) end++;

  const between = (words: string[]) => words.slice(start, words.length - end).join(' ');
  const shared = [...names[0].slice(0, start), ...names[0].slice(names[0].length - end)];
  const lowest = Math.min(...rows.map(({ buy }) => buy));
  const wares: Ware[] = [];
  const line = {
    name: shared.join(' ').trim(),
    wares,
    lowest,
    mixed: rows.some(({ buy }) => buy !== lowest),
  };
  for (const [i, row] of rows.entries()) {
    const { name, cat, code, maker } = row;
    const words = [name, cat, code, maker, makerShort(maker)].join(' ').toLowerCase();
    wares.push({ ...row, words, line, label: between(names[i]) || name });
  }
  return wares;
}

function grouped<T, Key>(items: readonly T[], keyOf: (item: T) => Key): Map<Key, T[]> {
  const groups = new Map<Key, T[]>();
  for (const item of items) {
    const group = groups.get(keyOf(item));
    if (group) group.push(item);
    else groups.set(keyOf(item), [item]);
  }
  return groups;
}

/** Fixed places first, then by category and name. */
function byPlace(a: Ware, b: Ware): number {
  const [first, second] = [placeOf(a), placeOf(b)];
  if (first && second) return first[0] - second[0] || first[1] - second[1];
  if (first || second) return first ? -1 : 1;
  return byText(a.cat, b.cat) || byName(a, b);
}

function placeOf({ shopRow: row = 0, shopCol: col = 0 }: Ware): [row: number, col: number] | undefined {
  return row > 0 && col > 0 ? [row, col] : undefined;
}

function filterOf({ cat, maker, rarity, volume, band, search }: Wanted): (ware: Ware) => boolean {
  const { from, below } = PRICE_BANDS[band];
  const text = search.trim().toLowerCase();
  return (ware) =>
    (cat === null || ware.cat === cat) &&
    (rarity === null || ware.rarity === rarity) &&
    (maker === null || ware.maker === maker) &&
    (volume === null || ware.canMl === volume) &&
    ware.buy >= from &&
    ware.buy < below &&
    ware.words.includes(text);
}
