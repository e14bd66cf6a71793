import type { ModelKinds, PartModel } from '../../models/types';
import { isRarity } from '../../ui/rarity';
import type { EditKind, ItemRow } from './data';
import { CAP_COLOR, CAP_PROTECTION, type CapValues, type Entry, HOODIE_PROTECTION } from './entries';

/** What goes to the server of an entry. */

/** Fields of a model that only some kinds have, whatever it was copied from. */
const OWN_FIELDS: readonly (readonly [field: string, kinds: readonly EditKind[]])[] = [
  ['grip', ['vehicle', 'tool']],
  ['pose', ['vehicle']],
  ['muzzle', ['tool']],
  ['carry', ['tool']],
  ['aim', ['tool']],
  ['colors', ['character']],
  ['hide', ['armor', 'helmet']],
  ['view', ['item']],
  ['col', ['prop']],
  ['cat', ['prop']],
];

function storedModel({ kind, code, name, model, lockedParts }: Entry): PartModel {
  const stored = new Map<string, unknown>(Object.entries(model));
  for (const [field, kinds] of OWN_FIELDS) if (!kinds.includes(kind)) stored.delete(field);
  if (code !== 'heli') for (const field of ['grip2', 'pose2']) stored.delete(field);
  if (kind === 'tool') stored.set('name', name.trim());
  if (lockedParts) stored.set('parts', []);
  return Object.fromEntries(stored) as unknown as PartModel;
}

/** Hands and seats belong to the thing, not to its skins. */
export function skinModel({ model }: Entry): PartModel {
  const { grip, grip2, muzzle, carry, pose, pose2, ...rest } = model as PartModel & Record<string, unknown>;
  return rest;
}

export const capValuesOf = ({ helm, name }: Entry): CapValues =>
  helm ?? { name, prot: CAP_PROTECTION, weight: 1, color: CAP_COLOR };

const whole = (value = 0) => Math.round(value) || 0;

/** The values of an item as the server stores them. */
export function itemValsOf(item: ItemRow) {
  const { name, category, glyph, color, w, h, weight, stack_max, buy_price, sell_price } = item;
  return {
    ...{ name, category, glyph, color, w, h, weight, stack_max, buy_price, sell_price },
    bound: Boolean(item.bound),
    rarity: isRarity(item.rarity) ? item.rarity : 'common',
    ammo_damage: whole(item.ammo_damage),
    hp_bonus: whole(item.hp_bonus),
    tracer: item.tracer ? 1 : 0,
    ammo_type: item.ammo_type || null,
    manufacturer: item.manufacturer ?? '',
  };
}

/** Why an entry cannot be saved. */
export function lacking(entry: Entry): string | undefined {
  if (entry.skin && entry.model.parts.length === 0) return 'Das Modell hat keine Teile';
  const isNamed = entry.kind === 'tool' || entry.kind === 'helmet' || entry.code === undefined;
  const needsName = isNamed && !entry.skin;
  return needsName && !entry.name.trim() ? 'Bitte einen Namen eingeben' : undefined;
}

/** The message that saves an entry, or makes a new one. */
export function saveRequest(entry: Entry): Record<string, unknown> {
  const { kind, code, base, skin } = entry;
  if (skin) return { a: 'saveskin', ...skin, model: skinModel(entry) };
  const model = storedModel(entry);
  const name = entry.name.trim();
  if (code !== undefined) {
    const beside =
      kind === 'helmet'
        ? { stats: capValuesOf(entry) }
        : kind === 'tool'
          ? { items: entry.toolItems ?? [] }
          : {};
    return { a: 'save', kind, code, model, ...beside };
  }
  switch (kind) {
    case 'tool':
      return { a: 'newtool', name, model, items: entry.toolItems ?? [] };
    case 'prop':
      return { a: 'newprop', name: (model as ModelKinds['prop']).name || name, model };
    case 'character':
      return { a: 'newnpc', name: (model as ModelKinds['character']).name || name, model };
    case 'item':
      return { a: 'newitem', item: itemValsOf(entry.item!), model };
    case 'helmet':
      return { a: 'newhelmet', name, base, helm: capValuesOf(entry), model };
    case 'armor':
      return { a: 'newarmor', name, base, armor: HOODIE_PROTECTION, model };
    case 'backpack':
      return { a: 'newpack', name, base, ...entry.pack, model };
    case 'vehicle':
      throw new Error('Vehicles are never new');
  }
}
