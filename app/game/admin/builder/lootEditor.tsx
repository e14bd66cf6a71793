import type { ItemType } from '../../items/itemTypes';
import { toNumber } from '../../sim/math';
import type { InputClaims } from '../../ui/claims';
import { Button, Field, NoticeLine } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import { WindowFrame } from '../../ui/windowFrame';
import styles from './lootEditor.module.css';
import {
  type LootEntry,
  type LootList,
  type LootLists,
  type LootSimResult,
  simulationText,
  summaryOf,
} from './lootLists';

const TESTED = 'Getestet wird der gespeicherte Stand der Liste';

export interface LootEditorEnv {
  windows: InputClaims;
  types(): ReadonlyMap<string, ItemType>;
  lists: Pick<LootLists, 'save' | 'simulate'>;
  /** A list of the editor has its number: new containers get it. */
  chosen(id: number): void;
}

interface EntryRowProps {
  entry: LootEntry;
  groups: readonly [string, ItemType[]][];
  onRemove(): void;
}

export type LootEditor = ReturnType<typeof createLootEditor>;

/** Writes one loot list, on a copy, and lets the server try it. */
export function createLootEditor({ windows, types, lists, chosen }: LootEditorEnv) {
  const view = mountView('lbEd');
  const claim = windows.window('lootList', 'all', lbCloseEditor);
  const notice = createNotice(draw);
  let lbEd: LootList | undefined;
  let result: LootSimResult | undefined;

  function lbOpenEditor(list?: Readonly<LootList>): void {
    const copy: LootList = list
      ? { ...list, entries: list.entries.map((entry) => ({ ...entry })) }
      : { id: 0, name: '', respawn: 600, respawnMax: 0, max: 0, entries: [] };
    lbEd = copy;
    result = undefined;
    notice.clear();
    claim.take();
    view.show();
    draw();
  }

  function lbCloseEditor(): void {
    lbEd = undefined;
    view.hide();
    view.draw(null);
    claim.release();
  }

  function save(list: LootList): void {
    notice.clear();
    lists.save(list, (id) => {
      list.id = id;
      chosen(id);
      draw();
    });
  }

  /** What was said and tested is about the entries as they were. */
  function reshape(change: () => void): void {
    change();
    result = undefined;
    notice.clear();
  }

  function addEntry({ entries }: LootList): void {
    const free = [...types().keys()].find((code) => entries.every((entry) => entry.code !== code));
    if (free) reshape(() => entries.push({ code: free, chance: 10, min: 1, max: 1 }));
    else notice.say('Keine weiteren Items verfügbar', false, 0);
  }

  /** A number as it is typed; every change shows in the summary. */
  function numberField(
    label: string,
    value: number | '',
    limits: { min: number; max?: number; step: number },
    take: (text: string) => void,
  ) {
    return (
      <input
        {...limits}
        type="number"
        class={controls.field}
        aria-label={label}
        defaultValue={String(value)}
        onInput={({ currentTarget }) => {
          take(currentTarget.value);
          draw();
        }}
      />
    );
  }

  function EntryRow({ entry, groups, onRemove }: EntryRowProps) {
    const quantity = (field: 'min' | 'max', label: string) =>
      numberField(label, entry[field], { min: 1, step: 1 }, (text) => {
        entry[field] = Math.trunc(toNumber(text));
      });
    return (
      <div class={styles.entry}>
        <select
          class={`${controls.field} ${controls.select}`}
          aria-label="Item"
          value={entry.code}
          onChange={({ currentTarget }) => {
            entry.code = currentTarget.value;
          }}
        >
          {groups.map(([cat, items]) => (
            <optgroup key={cat} label={cat}>
              {items.map(({ code, name }) => (
                <option key={code} value={code}>
                  {String(name ?? code)}
                </option>
              ))}
            </optgroup>
          ))}
        </select>
        {numberField('Chance %', entry.chance, { min: 0.01, max: 100, step: 0.5 }, (text) => {
          entry.chance = toNumber(text);
        })}
        {quantity('min', 'Menge von')}
        {quantity('max', 'Menge bis')}
        <Button class={styles.remove} title="Entfernen" onClick={onRemove}>
          ✕
        </Button>
      </div>
    );
  }

  function draw(): void {
    if (!lbEd) return;
    const list = lbEd;
    const groups = itemGroups(types());
    const tested = result && simulationText(result, (code) => String(types().get(code)?.name ?? code));
    view.draw(
      <WindowFrame
        title={list.id ? 'LOOT-LISTE BEARBEITEN' : 'NEUE LOOT-LISTE'}
        width={620}
        closeText="Schließen"
        onClose={lbCloseEditor}
      >
        <div class={styles.body}>
          <p class={styles.hint}>
            Jeder Eintrag wird für sich ausgewürfelt: 30 % bedeutet, das Item liegt in etwa 3 von 10
            Behältern. Die Menge wird zufällig zwischen "von" und "bis" gewählt. Beim Speichern werden
            Behälter dieser Liste neu gewürfelt.
          </p>
          <label class={styles.line}>
            <span>Name</span>
            <Field
              maxLength={40}
              placeholder="z. B. Militärkiste Stufe 2"
              value={list.name}
              onInput={({ currentTarget }) => {
                list.name = currentTarget.value;
              }}
            />
          </label>
          <div class={styles.line}>
            <span>Neu füllen nach (Minuten)</span>
            <span class={styles.range}>
              von
              {numberField('von', inMinutes(list.respawn), { min: 0.2, step: 0.5 }, (text) => {
                list.respawn = inSeconds(text);
              })}
              bis
              {numberField(
                'bis',
                list.respawnMax > list.respawn ? inMinutes(list.respawnMax) : '',
                { min: 0.2, step: 0.5 },
                (text) => {
                  list.respawnMax = text.trim() === '' ? 0 : inSeconds(text);
                },
              )}
            </span>
          </div>
          <p class={styles.hint}>
            Ist der Behälter leer, füllt er sich zu einem zufälligen Zeitpunkt zwischen "von" und "bis" neu.
            "bis" leer = fester Wert.
          </p>
          <div class={styles.line}>
            <span>Max. Items pro Behälter</span>
            <span class={styles.range}>
              {numberField('Max. Items', list.max, { min: 0, max: 50, step: 1 }, (text) => {
                list.max = Math.trunc(toNumber(text));
              })}
              0 = unbegrenzt
            </span>
          </div>
          <div class={`${styles.entry} ${styles.heads}`}>
            <span>Item</span>
            <span>Chance %</span>
            <span>Menge von</span>
            <span>Bis</span>
          </div>
          {list.entries.map((entry) => (
            <EntryRow
              key={keyOf(entry)}
              entry={entry}
              groups={groups}
              onRemove={() => reshape(() => list.entries.splice(list.entries.indexOf(entry), 1))}
            />
          ))}
          <Button onClick={() => addEntry(list)}>+ Item hinzufügen</Button>
          <p class={styles.summary}>{summaryOf(list)}</p>
          {tested && (
            <div class={styles.result}>
              <b>{tested.head}</b>
              {tested.rows.map(({ code, name, text }) => (
                <p key={code}>
                  <span>{name}</span>
                  <span>{text}</span>
                </p>
              ))}
            </div>
          )}
        </div>
        <footer class={styles.footer}>
          <NoticeLine notice={notice} />
          <Button disabled={!list.id} onClick={() => lists.simulate(list.id) && notice.say(TESTED, true, 0)}>
            Testen (2000 Behälter würfeln)
          </Button>
          <Button kind="main" onClick={() => save(list)}>
            Speichern
          </Button>
        </footer>
      </WindowFrame>,
    );
  }

  return {
    lbOpenEditor,
    get isOpen() {
      return claim.held;
    },
    lbEdNote: (text: string, ok: boolean) => notice.say(text, ok, 0),
    lbEdShowSim(heard: LootSimResult): void {
      // Another panel may test lists of its own.
      if (heard.id !== lbEd?.id) return;
      result = heard;
      draw();
    },
  };
}

const keys = new WeakMap<LootEntry, number>();
let lastKey = 0;

/** Entries have no number of their own, and the same item may stand in two of them. */
function keyOf(entry: LootEntry): number {
  const key = keys.get(entry) ?? ++lastKey;
  keys.set(entry, key);
  return key;
}

const inMinutes = (seconds: number) => Number((seconds / 60).toFixed(2));
const inSeconds = (minutes: string) => Math.round(toNumber(minutes) * 60);

/** The catalogue by category and name. */
function itemGroups(types: ReadonlyMap<string, ItemType>): [string, ItemType[]][] {
  const groups = new Map<string, ItemType[]>();
  for (const type of types.values()) {
    const cat = String(type.cat ?? '');
    groups.set(cat, [...(groups.get(cat) ?? []), type]);
  }
  const byName = (a: ItemType, b: ItemType) => String(a.name).localeCompare(String(b.name));
  return [...groups]
    .sort(([a], [b]) => a.localeCompare(b))
    .map(([cat, items]) => [cat, items.toSorted(byName)]);
}
