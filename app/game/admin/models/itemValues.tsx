/*
 * Edits the stored values of an item and whether it stays with a player who dies. Every input goes
 * through one small setter that merges the changed fields into the current entry, so the form
 * always draws from the item and keeps no state. For an item that already has a code, the values
 * are sent with a button of their own, apart from the icon. A new item has no code yet: it gets no
 * such button, and its changes mark the entry as unsaved instead.
 */
import { isHexColor } from '../../models/partMath';
import { clamp } from '../../sim/math';
import { Button, Field } from '../../ui/controls';
import { isRarity, RARITY_LABELS, type Rarity } from '../../ui/rarity';
import type { ItemRow } from './data';
import type { Desk } from './desk';
import { type Entry, withItem } from './entries';
import { Captioned, Categories, Check, Choice, ColorField, Fold, Hint, NumberField } from './fields';
import styles from './modelEditor.module.css';
import { itemValsOf } from './requests';

interface ItemFormProps {
  desk: Desk;
  entry: Entry;
  item: ItemRow;
}

type NumberColumn =
  ('w' | 'h' | 'weight' | 'stack_max' | 'buy_price' | 'sell_price') | ('ammo_damage' | 'hp_bonus');
/**
 * One row describes a number input completely. The step does double duty: it is the step of the
 * field and also decides whether the value is rounded.
 */
type NumberRow = readonly [field: NumberColumn, label: string, min: number, max: number, step: number];

const NUMBERS: readonly NumberRow[] = [
  ['w', 'Breite (Felder)', 1, 8, 1],
  ['h', 'Höhe (Felder)', 1, 12, 1],
  ['weight', 'Gewicht (kg)', 0, 500, 0.05],
  ['stack_max', 'Stapel (max.)', 1, 9999, 1],
  ['buy_price', 'Kaufpreis ($)', 0, 10_000_000, 1],
  ['sell_price', 'Verkaufspreis ($)', 0, 10_000_000, 1],
];
/**
 * Kept out of NUMBERS because it is shown only for ammunition; BONUS likewise appears only for
 * items with a slot.
 */
const DAMAGE: NumberRow = ['ammo_damage', 'Zusatzschaden', -100, 1000, 1];
const BONUS: NumberRow = ['hp_bonus', 'Zusatzleben (HP)', 0, 1000, 1];
const RARITY_COLORS: Readonly<Record<Rarity, string>> = {
  common: '#E0E0E0',
  uncommon: '#67bd5c',
  rare: '#2f7ecb',
  epic: '#FF2A2A',
  legendary: '#8A2BE2',
};
/** Columns that only hold whole numbers. */
const isWhole = (step: number) => step === 1;

/** The values of an item, which have a saving of their own. */
export function ItemValues({ desk, entry, item }: ItemFormProps) {
  const { data, work } = desk;
  // An entry without a code has not been saved yet.
  const isNew = entry.code === undefined;
  // Unknown or missing values show as "common". The item itself keeps what it has until the user
  // picks another.
  const rarity = isRarity(item.rarity) ? item.rarity : 'common';
  // Reads the entry at the time of the call, so two changes in a row don't undo each other even if
  // the form wasn't drawn in between. Only a new item becomes unsaved by this; the values of a
  // stored one are saved apart from its model.
  const set = (fields: Partial<ItemRow>) =>
    work.set(withItem(work.entry!, { ...work.entry!.item!, ...fields }), { unsaved: isNew });
  const text = (field: 'name' | 'manufacturer' | 'glyph', label: string) => (
    <Captioned text={label}>
      <Field value={item[field] ?? ''} onInput={({ currentTarget: { value } }) => set({ [field]: value })} />
    </Captioned>
  );
  // Rounds first and clamps after, so the result always lies within the limits. A width of 2.6
  // becomes 3 and one of 0 becomes 1, while a weight of 0.35 stays, as its step isn't 1.
  const number = ([field, label, min, max, step]: NumberRow) => (
    <Captioned key={field} text={label}>
      <NumberField
        {...{ min, max, step }}
        value={item[field]}
        onInput={(typed) => set({ [field]: clamp(isWhole(step) ? Math.round(typed) : typed, min, max) })}
      />
    </Captioned>
  );
  // The empty key stands for ammunition that counts as nothing but itself. Being in the Map first,
  // it heads the list.
  const types = new Map([['', '(eigene Munitionsart)']]);
  // The item is left out of its own choices, and a type without a name shows its code.
  for (const { code, name } of data.ammoTypes) if (code !== item.code) types.set(code, name || code);
  // A stored type that the list doesn't have is added under its code, so the selector can still
  // show what the item holds.
  if (item.ammo_type && !types.has(item.ammo_type)) types.set(item.ammo_type, item.ammo_type);

  function save() {
    // A name of nothing but spaces is refused as well. The request is sent only when the name
    // passes, with the code telling which item it is for.
    if (!item.name?.trim()) desk.note('Bitte einen Namen eingeben', false);
    else desk.ask({ a: 'itemstats', code: entry.code, vals: itemValsOf(item) });
  }

  return (
    <Fold title="ITEM-WERTE" open={desk.memory.open} redraw={desk.redraw}>
      {() => (
        <>
          {text('name', 'Name')}
          <Captioned text="Kategorie">
            <Categories
              names={data.items.map(({ category = '' }) => category).sort()}
              value={item.category ?? ''}
              onInput={(category) => set({ category })}
            />
          </Captioned>
          {text('manufacturer', 'Hersteller')}
          <Captioned text="Seltenheit">
            <div class={styles.rarity} style={{ color: RARITY_COLORS[rarity] }}>
              <Choice
                label="Seltenheit"
                options={RARITY_LABELS}
                value={rarity}
                onChange={(next) => set({ rarity: next })}
              />
            </div>
          </Captioned>
          <div class={styles.pair}>
            {text('glyph', 'Symbol (Emoji)')}
            <Captioned text="Farbe">
              <ColorField
                value={isHexColor(item.color) ? item.color : '#bbbbbb'}
                onInput={(color) => set({ color })}
              />
            </Captioned>
            {NUMBERS.map(number)}
          </div>
          {item.category?.trim().toLowerCase() === 'munition' && (
            <>
              <div class={styles.pair}>
                {number(DAMAGE)}
                <Captioned text="Zählt als">
                  <Choice
                    label="Zählt als"
                    options={Object.fromEntries(types)}
                    value={item.ammo_type ?? ''}
                    onChange={(type) => set({ ammo_type: type || undefined })}
                  />
                </Captioned>
              </div>
              <Check checked={Boolean(item.tracer)} onChange={(tracer) => set({ tracer })}>
                Leuchtspur (Kugeln ziehen nachts eine leuchtende Spur)
              </Check>
              <Hint>
                „Zählt als“: Waffen, die diese Munitionsart nutzen, verbrauchen auch dieses Item
                (Sondermunition wird zuerst verschossen). Zusatzschaden gilt pro Schuss, bei Schrot pro Kugel.
              </Hint>
            </>
          )}
          {item.slot && (
            <>
              {number(BONUS)}
              <Hint>
                Maximale Lebenspunkte, die dieses Item zusätzlich gibt, solange es im Ausrüstungsslot getragen
                wird. Erscheint im Charakter-Tab (grün) und im Item-Tooltip.
              </Hint>
            </>
          )}
          <Hint>
            Preise: 0 = nicht im Handel. Stapel = wie viele davon auf ein Feld passen. Werte von Rucksäcken,
            Hoodies und Caps (Tragkraft, Gewicht) stehen in den Tabs Rucksäcke, Hoodies und Caps.
            {!isNew &&
              ' Größe ändern kann bestehende Inventar-Stapel überlappen lassen. „Werte speichern“ wirkt sofort für alle Spieler (unabhängig vom Icon-Speichern).'}
          </Hint>
          {!isNew && (
            <Button kind="main" onClick={save}>
              Werte speichern{desk.valuesChanged && ' *'}
            </Button>
          )}
        </>
      )}
    </Fold>
  );
}

/** Whether an item stays with a player who dies; for a saved item it is stored at once. */
export const BoundForm = ({ desk, entry, item }: ItemFormProps) => (
  <Fold title="BEIM TOD (gebunden)" open={desk.memory.open} redraw={desk.redraw}>
    {() => (
      <>
        <Check
          checked={Boolean(item.bound)}
          onChange={(bound) => {
            const isNew = entry.code === undefined;
            // The order matters: for a stored item the request goes first, and the entry changes
            // only if ask returns something truthy. Otherwise the redraw shows the tick as the
            // unchanged item has it. A new item skips the request, as it has no code to send, and
            // keeps the tick until it is saved.
            if (isNew || desk.ask({ a: 'itembound', code: entry.code, bound })) {
              desk.work.set({ item: { ...desk.work.entry!.item!, bound } }, { unsaved: isNew });
            } else desk.redraw();
          }}
        >
          Gebunden (bleibt beim Tod)
        </Check>
        <Hint>
          Gebundene Items bleiben beim Tod im Inventar bzw. an der Ausrüstung. Alles andere (Ausrüstung und
          Inventar) fällt als Tasche an die Todesstelle und liegt dort 10 Minuten; jeder kann sie durchsuchen.
          Wirkt sofort, der Haken wird gleich gespeichert (unabhängig von „Speichern“).
        </Hint>
      </>
    )}
  </Fold>
);
