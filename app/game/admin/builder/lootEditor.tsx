import type { ItemType } from '../../items/itemTypes';
import { toNumber } from '../../sim/math';
import type { InputClaims } from '../../ui/claims';
import { Button, Field, NoticeLine } from '../../ui/controls';
import { type DraftEnv, guardWork } from '../../ui/draft';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import { WindowFrame } from '../../ui/windowFrame';
import { keepNumbers } from '../keepNumbers';
import { LootEntries, TypedNumber } from '../lootEntries';
import {
  contentOf,
  LIST_GONE,
  LIST_SAVED,
  type LootDraft,
  type LootList,
  type LootLists,
  type LootSimResult,
  simulationText,
  summaryOf,
} from '../lootLists';
import styles from './lootEditor.module.css';

/** How often it is looked whether others have saved the list, ms. */
const LOOK_MS = 2000;
const TESTED = 'Getestet wird der gespeicherte Stand der Liste';

export interface LootEditorEnv extends Pick<DraftEnv, 'key' | 'online'> {
  windows: InputClaims;
  types(): ReadonlyMap<string, ItemType>;
  lists: Pick<LootLists, 'save' | 'isSaving' | 'simulate' | 'lbLists' | 'lbRequest'>;
  /** A list of the editor has its number: new containers get it. */
  chosen(id: number): void;
}

export type LootEditor = ReturnType<typeof createLootEditor>;

/** Writes one loot list, on a copy, and lets the server try it. */
export function createLootEditor({ windows, types, lists, chosen, key, online }: LootEditorEnv) {
  const view = mountView('lbEd');
  const claim = windows.window('lootList', 'all', lbCloseEditor);
  const notice = createNotice(draw);
  let lbEd: LootList | undefined;
  /** The list as the server has it, or as it was opened. */
  let clean = '';
  /** The list as the server had it when the work on it began. */
  let start = '';
  let result: LootSimResult | undefined;
  let looking: ReturnType<typeof setInterval> | undefined;

  function take(list: LootList): void {
    lbEd = list;
    clean = JSON.stringify(list);
    start = contentOf(list);
    result = undefined;
  }

  function lbOpenEditor(list?: Readonly<LootList>): void {
    take(
      list ? structuredClone(list) : { id: 0, name: '', respawn: 600, respawnMax: 0, max: 0, entries: [] },
    );
    notice.clear();
    claim.take();
    view.show();
    draw();
    clearInterval(looking);
    looking = setInterval(lists.lbRequest, LOOK_MS);
  }

  function lbCloseEditor(): void {
    clearInterval(looking);
    lbEd = undefined;
    view.hide();
    view.draw(null);
    claim.release();
  }

  const storedOf = (id: number) => lists.lbLists.find((list) => list.id === id);
  const isDirty = () => lbEd !== undefined && JSON.stringify(lbEd) !== clean;

  function save(list: LootList): void {
    notice.clear();
    const sent = structuredClone(list);
    lists.save(list, (id) => {
      list.id = id;
      if (list === lbEd) {
        clean = JSON.stringify({ ...sent, id });
        start = contentOf(storedOf(id) ?? list);
      }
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

  function draw(): void {
    if (!lbEd) return;
    const list = lbEd;
    const tested = result && simulationText(result, (code) => String(types().get(code)?.name ?? code));
    view.draw(
      <WindowFrame
        title={list.id ? 'LOOT-LISTE BEARBEITEN' : 'NEUE LOOT-LISTE'}
        width={620}
        closeText="Schließen"
        firm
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
              <TypedNumber
                label="von"
                value={inMinutes(list.respawn)}
                min={0.2}
                step={0.5}
                onInput={(text) => {
                  list.respawn = inSeconds(text);
                }}
              />
              bis
              <TypedNumber
                label="bis"
                value={list.respawnMax && list.respawnMax !== list.respawn ? inMinutes(list.respawnMax) : ''}
                min={0.2}
                step={0.5}
                onInput={(text) => {
                  list.respawnMax = text.trim() === '' ? 0 : inSeconds(text);
                }}
              />
            </span>
          </div>
          <p class={styles.hint}>
            Ist der Behälter leer, füllt er sich zu einem zufälligen Zeitpunkt zwischen "von" und "bis" neu.
            "bis" leer = fester Wert.
          </p>
          <div class={styles.line}>
            <span>Max. Items pro Behälter</span>
            <span class={styles.range}>
              <TypedNumber
                label="Max. Items"
                value={list.max}
                {...{ min: 0, max: 50, step: 1 }}
                onInput={(text) => {
                  list.max = Math.trunc(toNumber(text));
                  draw();
                }}
              />
              0 = unbegrenzt
            </span>
          </div>
          <LootEntries
            entries={list.entries}
            types={types()}
            onEdit={draw}
            onRemove={(entry) => reshape(() => list.entries.splice(list.entries.indexOf(entry), 1))}
          />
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

  keepNumbers(view.root);
  guardWork({ key, online, unsaved: () => isDirty() && ({ ...lbEd, start } as LootDraft) });

  return {
    lbOpenEditor,
    get isOpen() {
      return claim.held;
    },
    lbEdNote: (text: string, ok: boolean) => notice.say(text, ok, 0),
    /** There are new lists: what is written in a deleted one stays, as a new one, and in one that others have saved. */
    listsChanged(): void {
      if (!lbEd?.id) return;
      const stored = storedOf(lbEd.id);
      if (!stored) {
        lbEd.id = 0;
        notice.say(LIST_GONE, false, 0);
        return;
      }
      const now = contentOf(stored);
      if (now === start || lists.isSaving(lbEd)) return;
      if (!isDirty() || contentOf(lbEd) === now) {
        take(structuredClone(stored));
        // Its number fields keep what they showed.
        view.draw(null);
        draw();
      } else {
        start = now;
        notice.say(LIST_SAVED, false, 0);
      }
    },
    lbEdShowSim(heard: LootSimResult): void {
      // Another panel may test lists of its own.
      if (heard.id !== lbEd?.id) return;
      result = heard;
      draw();
      view.root.querySelector(`.${styles.result}`)?.scrollIntoView({ block: 'nearest' });
    },
  };
}

const inMinutes = (seconds: number) => Number((seconds / 60).toFixed(2));
const inSeconds = (minutes: string) => Math.round(toNumber(minutes) * 60);
