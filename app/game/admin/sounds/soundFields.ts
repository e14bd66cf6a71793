import { type SoundDef, type SoundEntry, soundFiles } from '../../audio/catalog';

/** Volume groups: key, name and colour in the list. */
export const GROUPS = [
  ['sfx', 'Effekte', '#f5b84b'],
  ['ui', 'Oberfläche', '#7aa2ff'],
  ['ambient', 'Umgebung', '#56d88c'],
  ['music', 'Musik', '#c792ea'],
] as const;

export type Group = (typeof GROUPS)[number];

/** Any other group is shown as effects. */
export function groupOf(group: string | undefined): Group {
  return GROUPS.find(([key]) => key === group) ?? GROUPS[0];
}

/** Sounds that the game starts right behind another one. */
export const CHAINED: ReadonlyMap<string, string> = new Map([['bike_idle', 'bike_start']]);

export type NumberField = {
  [Name in keyof SoundDef]: SoundDef[Name] extends number ? Name : never;
}[keyof SoundDef];

/** One row of a card: what its slider and its number field show. */
export interface FieldRow<Name extends string = NumberField> {
  key: Name;
  label: string;
  /** In shown units. */
  min: number;
  max: number;
  step: number;
  unit: string;
  /** Shown value for a stored 1. */
  factor?: number;
  /** The number field takes more than the slider. */
  fieldMax?: number;
  /** Means something only for sounds with a place. */
  spatial?: boolean;
}

export const VOLUME_ROWS: readonly FieldRow[] = [
  { key: 'volume', label: 'Lautstärke', min: 0, max: 100, step: 1, unit: '%', factor: 100 },
  {
    key: 'pitchVar',
    label: 'Tonhöhe, zufällige Abweichung',
    min: 0,
    max: 50,
    step: 0.5,
    unit: '%',
    factor: 100,
  },
  {
    key: 'volVar',
    label: 'Lautstärke, zufällige Abweichung',
    min: 0,
    max: 90,
    step: 1,
    unit: '%',
    factor: 100,
  },
  { key: 'maxVoices', label: 'Gleichzeitig max.', min: 1, max: 32, step: 1, unit: 'x' },
  { key: 'cooldown', label: 'Pause zwischen Starts', min: 0, max: 2000, step: 10, unit: 'ms' },
];

export const SECTION_ROWS: readonly FieldRow[] = [
  { key: 'start', label: 'Start im Clip', min: 0, max: 10, step: 0.01, unit: 's', fieldMax: 600 },
  { key: 'dur', label: 'Länge (0 = bis zum Ende)', min: 0, max: 10, step: 0.01, unit: 's', fieldMax: 600 },
  { key: 'fadeIn', label: 'Einblenden', min: 0, max: 5, step: 0.01, unit: 's' },
  { key: 'fadeOut', label: 'Ausblenden', min: 0, max: 5, step: 0.01, unit: 's' },
];

export const LOOP_ROWS: readonly FieldRow[] = [
  { key: 'loopFade', label: 'Überblendung an der Naht', min: 0, max: 5, step: 0.01, unit: 's' },
];

export const JOIN_ROWS: readonly FieldRow[] = [
  {
    key: 'joinOffset',
    label: 'Einsatz relativ zum Ende des Vorgängers',
    min: -3,
    max: 3,
    step: 0.01,
    unit: 's',
  },
  { key: 'joinFade', label: 'Einblenden beim Übergang', min: 0, max: 3, step: 0.01, unit: 's' },
];

export const SPACE_ROWS: readonly FieldRow[] = [
  { key: 'refDist', label: 'Voll laut bis', min: 0.5, max: 100, step: 0.5, unit: 'm', spatial: true },
  { key: 'maxDist', label: 'Unhörbar ab', min: 1, max: 400, step: 1, unit: 'm', spatial: true },
  { key: 'panNear', label: 'Seitlich ab', min: 0.5, max: 50, step: 0.5, unit: 'm', spatial: true },
];

/** An id from what somebody types. */
export function slug(name: string): string {
  const plain = name
    .toLowerCase()
    .replace(/ä/g, 'ae')
    .replace(/ö/g, 'oe')
    .replace(/ü/g, 'ue')
    .replace(/ß/g, 'ss');
  return plain
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_+|_+$/g, '')
    .slice(0, 32);
}

/** A typed path as layers store it; the folder of the sounds is added. */
export function normFile(typed: string): string {
  const path = typed
    .trim()
    .replace(/\\/g, '/')
    .replace(/^\.?\/+/, '');
  return path === '' || path.startsWith('sounds/') ? path : `sounds/${path}`;
}

/** The files of the text field, one a line. */
export function fileField(text: string): string | string[] {
  const lines = text
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '');
  return lines.length > 1 ? lines : (lines[0] ?? '');
}

export interface SoundRow {
  id: string;
  def: SoundEntry;
}

/** The rows of the list that fit the search text and the chosen group. */
export function shownRows(rows: readonly SoundRow[], search: string, group: string): SoundRow[] {
  const query = search.trim().toLowerCase();
  return rows.filter(({ id, def }) => {
    const fits = id.includes(query) || soundFiles(def).join(' ').toLowerCase().includes(query);
    return fits && (group === '' || groupOf(def.group)[0] === group);
  });
}

/** Two decimals with a point, as the panel writes seconds. */
export const seconds = (value: number): string => value.toFixed(2);
