import { Component } from 'preact';
import { useMemo } from 'preact/hooks';
import type { ItemType } from '../items/itemTypes';
import { toNumber } from '../sim/math';
import { Button } from '../ui/controls';
import controls from '../ui/controls.module.css';
import { rowKey } from '../ui/rowKey';
import styles from './lootEntries.module.css';
import type { LootEntry } from './lootLists';
import { itemName } from './npcs/gear';

interface TypedNumberProps {
  label: string;
  value: number | '';
  min: number;
  max?: number;
  step: number;
  onInput(text: string): void;
}

/** A number field that leaves alone what is typed in it, half a number too, and steps from there. */
export function TypedNumber({ label, value, min, max, step, onInput }: TypedNumberProps) {
  return (
    <input
      {...{ max, step, min: firstStep(toNumber(value), min, step) }}
      type="number"
      class={controls.field}
      aria-label={label}
      defaultValue={String(value)}
      onInput={({ currentTarget }) => {
        currentTarget.min = String(firstStep(toNumber(currentTarget.value), min, step));
        onInput(currentTarget.value);
      }}
    />
  );
}

/** The least number that is whole steps away from a value: browsers count the steps of a field from its minimum. */
export function firstStep(value: number, min: number, step: number): number {
  const steps = Math.floor((value - min) / step + 1e-6);
  return steps > 0 ? Number((value - steps * step).toFixed(6)) : min;
}

type ItemGroups = readonly (readonly [cat: string, types: readonly ItemType[]])[];

/** The whole catalogue, which every line offers: only a new one is drawn. */
class ItemChoices extends Component<{ groups: ItemGroups }> {
  override shouldComponentUpdate({ groups }: { groups: ItemGroups }): boolean {
    return groups !== this.props.groups;
  }

  override render({ groups }: { groups: ItemGroups }) {
    return groups.map(([cat, items]) => (
      <optgroup key={cat} label={cat || 'Sonstiges'}>
        {items.map(({ code, name }) => (
          <option key={code} value={code}>
            {name || code}
          </option>
        ))}
      </optgroup>
    ));
  }
}

interface LootEntriesProps {
  /** Changed in place. */
  entries: LootEntry[];
  types: ReadonlyMap<string, ItemType>;
  /** A value of an entry is another one. */
  onEdit(): void;
  onRemove(entry: LootEntry): void;
}

/** What a loot list rolls: item, chance and quantity, a line for each. */
export function LootEntries({ entries, types, onEdit, onRemove }: LootEntriesProps) {
  const groups = useMemo(() => itemGroups(types), [types]);
  return (
    <>
      <div class={`${styles.entry} ${styles.heads}`}>
        <span>Item</span>
        <span>Chance %</span>
        <span>Menge von</span>
        <span>Bis</span>
      </div>
      {entries.map((entry) => {
        const take = (field: 'min' | 'max') => (text: string) => {
          entry[field] = Math.trunc(toNumber(text));
          onEdit();
        };
        return (
          <div key={rowKey(entry)} class={styles.entry}>
            <select
              class={`${controls.field} ${controls.select}`}
              aria-label="Item"
              value={entry.code}
              onChange={({ currentTarget }) => {
                entry.code = currentTarget.value;
                onEdit();
              }}
            >
              {!types.has(entry.code) && <option value={entry.code}>{entry.code} (unbekannt)</option>}
              <ItemChoices groups={groups} />
            </select>
            <TypedNumber
              label="Chance %"
              value={entry.chance}
              {...{ min: 0.01, max: 100, step: 0.5 }}
              onInput={(text) => {
                entry.chance = toNumber(text);
                onEdit();
              }}
            />
            <TypedNumber label="Menge von" value={entry.min} min={1} step={1} onInput={take('min')} />
            <TypedNumber label="Menge bis" value={entry.max} min={1} step={1} onInput={take('max')} />
            <Button class={styles.remove} title="Entfernen" onClick={() => onRemove(entry)}>
              ✕
            </Button>
          </div>
        );
      })}
    </>
  );
}

/** The catalogue by category and name. */
export function itemGroups(types: ReadonlyMap<string, ItemType>): ItemGroups {
  const groups = new Map<string, ItemType[]>();
  for (const type of types.values()) {
    const { cat = '' } = type;
    groups.set(cat, [...(groups.get(cat) ?? []), type]);
  }
  const byName = (a: ItemType, b: ItemType) => itemName(a).localeCompare(itemName(b));
  return [...groups]
    .sort(([a], [b]) => a.localeCompare(b))
    .map(([cat, items]) => [cat, items.toSorted(byName)]);
}
