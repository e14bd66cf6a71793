import type { JSX } from 'preact';
import { Button, Field, NoticeLine, Select } from '../../ui/controls';
import { createNotice } from '../../ui/notice';
import type { Message, Send } from '../../wire';
import { uiConfirm } from '../dialog';
import { itemGroups, LootEntries } from '../lootEntries';
import {
  contentOf,
  createLootLists,
  LIST_GONE,
  LIST_SAVED,
  type LootDraft,
  type LootList,
  type LootSimResult,
} from '../lootLists';
import { Buttons, Hint } from '../panelPieces';
import type { NpcDesk } from './desk';
import { Card, intOf, WholeLine, whole } from './fields';
import styles from './npcPanel.module.css';
import type { LootListSummary } from './records';

/** How long the editor's line stays, ms. */
const NOTICE_MS = 5000;
/** Refill time of containers for lists that have none, s. */
const RESPAWN = 60;

const newList = (): LootList => ({
  ...{ id: 0, name: '', max: 0, respawn: RESPAWN, respawnMax: 0 },
  entries: [],
});

export interface LootTab {
  Tab(): JSX.Element;
  readonly lists: readonly LootListSummary[];
  request(): void;
  onLb(message: Message): void;
  /** The list that is being written, if the server does not have it so. */
  unsaved(): LootDraft | undefined;
  resume(work: LootDraft): void;
}

/** Lists of what the dead drop and containers hold. One is edited, on a copy. */
export function createLootTab(desk: NpcDesk, send: Send, isOpen: () => boolean): LootTab {
  const notice = createNotice(desk.redraw);
  const note = (text: string, ok: boolean) => isOpen() && notice.say(text, ok, NOTICE_MS);
  const most = whole(0, 0, 50);
  let copy = newList();
  /** Counts the changes of the copy; at `clean` it was as the server has it. */
  let changes = 0;
  let clean = 0;
  /** The list as the server had it when the work on it began; undefined: that isn't known. */
  let start: string | undefined;
  /** The list that was deleted here last: what was changed in it goes with it. */
  let dropped = 0;
  /** The copy is from before a lost connection, and may have been saved in that moment. */
  let isResumed = false;
  let result: LootSimResult | undefined;

  const lists = createLootLists({
    send,
    say: note,
    changed() {
      if (isResumed && copy.id === 0) {
        const same = lists.lbLists.find((list) => contentOf({ ...list, id: 0 }) === contentOf(copy));
        if (same) load(same.id);
      }
      isResumed = false;
      const stored = storedOf(copy.id);
      if (stored) follow(stored);
      else if (copy.id > 0) leaveDeleted();
      desk.redraw();
    },
    simulated(heard) {
      // The loot builder may test lists of its own.
      if (heard.id !== copy.id) return;
      result = heard;
      desk.redraw();
    },
  });

  const storedOf = (id: number) => lists.lbLists.find((list) => list.id === id);

  function take(list: LootList, from: string | undefined): void {
    copy = list;
    start = from;
    most.text = String(copy.max);
    result = undefined;
    clean = ++changes;
  }

  function load(id: number): void {
    const saved = storedOf(id);
    if (saved) take({ ...structuredClone(saved), respawn: saved.respawn || RESPAWN }, contentOf(saved));
    else take(newList(), undefined);
  }

  /** Somebody may have saved the list: who hasn't changed it goes on with the new one, who has is told. */
  function follow(stored: LootList): void {
    const now = contentOf(stored);
    start ??= now;
    if (now === start || lists.isSaving(copy)) return;
    if (changes === clean || contentOf(copy) === now) load(copy.id);
    else if (isOpen()) {
      start = now;
      notice.say(LIST_SAVED, false, 0);
    }
  }

  /** Somebody has deleted the list; what was being written in it stays, as a new one. */
  function leaveDeleted(): void {
    if (changes === clean || copy.id === dropped) {
      load(0);
      dropped = 0;
    } else if (isOpen()) {
      copy.id = 0;
      notice.say(LIST_GONE, false, 0);
    }
  }

  function edit(change?: () => void): void {
    change?.();
    changes++;
    desk.redraw();
  }

  function addItem(): void {
    const codes = itemGroups(desk.itemTypes()).flatMap(([, types]) => types.map(({ code }) => code));
    if (codes.length === 0) {
      note('Item-Katalog ist leer (noch nicht vom Server geladen?)', false);
      return;
    }
    const code = codes.find((free) => copy.entries.every((entry) => entry.code !== free)) ?? codes[0];
    edit(() => copy.entries.push({ code, chance: 100, min: 1, max: 1 }));
  }

  function save(): void {
    const list = copy;
    list.name = list.name.trim();
    most.text = String(list.max);
    const codes = new Set(list.entries.map(({ code }) => code));
    if (!list.name) note('Bitte einen Namen eingeben', false);
    else if (codes.size < list.entries.length) note('Ein Item steht doppelt in der Liste', false);
    else {
      const sent = changes;
      lists.save(list, (id) => {
        list.id = id;
        if (list !== copy) return;
        // What was written since then is newer than what the server has.
        if (changes === sent) load(id);
        else start = undefined;
      });
    }
    desk.redraw();
  }

  function simulate(): void {
    if (copy.id > 0) lists.simulate(copy.id);
    else note('Liste zuerst speichern', false);
  }

  async function remove(): Promise<void> {
    const { id } = copy;
    if (id === 0) return;
    const name = storedOf(id)?.name ?? copy.name;
    const text = `Liste "${name}" löschen? Sie wird auch bei allen Behältern im Loot Builder entfernt.`;
    const options = { title: 'Liste löschen', okText: 'Löschen', danger: true };
    if ((await uiConfirm(text, options)) && lists.remove(id)) dropped = id;
  }

  function Result({ tested: { avg, empty, n, items } }: { tested: LootSimResult }) {
    return (
      <div class={styles.answer}>
        <b>
          Ø {avg.toFixed(2)} Items pro Tod · {Math.round(empty * 100)} % leer ({n} Würfe)
        </b>
        {items.map(({ code, pct, avgQty }) => (
          <p key={code}>
            {desk.itemTypes().get(code)?.name ?? code}: {pct.toFixed(1)} % · Ø Menge {avgQty.toFixed(1)}
          </p>
        ))}
      </div>
    );
  }

  const Tab = () => (
    <Card
      title="Loot-Listen erstellen"
      subtitle="Beute-Listen für NPCs bauen. Es sind dieselben Listen wie im Loot Builder (F3) - Änderungen gelten dort ebenfalls."
    >
      <div class={styles.pair}>
        <Select
          label="Liste"
          options={[
            ['0', '+ Neue Liste'],
            ...lists.lbLists.map(
              ({ id, name, entries }) => [String(id), `${name} (${entries.length} Items)`] as const,
            ),
          ]}
          value={String(copy.id)}
          onChange={(id) => {
            load(Number(id));
            notice.clear();
          }}
        />
        <Field
          maxLength={40}
          placeholder="Name der Liste"
          aria-label="Name der Liste"
          value={copy.name}
          onInput={({ currentTarget }) =>
            edit(() => {
              copy.name = currentTarget.value;
            })
          }
        />
      </div>
      <WholeLine
        label="Max. Items pro Tod (0 = alle, die gewürfelt werden)"
        of={most}
        onInput={() =>
          edit(() => {
            copy.max = intOf(most);
          })
        }
      />
      {copy.entries.length > 0 ? (
        <div class={styles.entries}>
          <LootEntries
            entries={copy.entries}
            types={desk.itemTypes()}
            onEdit={() => edit()}
            onRemove={(entry) => edit(() => copy.entries.splice(copy.entries.indexOf(entry), 1))}
          />
        </div>
      ) : (
        <Hint>Noch keine Items. Mit "+ Item" beginnen.</Hint>
      )}
      <Buttons>
        <Button onClick={addItem}>+ Item</Button>
        <Button kind="main" onClick={save}>
          Speichern
        </Button>
        <Button onClick={simulate}>Testen (2000 Würfe)</Button>
        <Button kind="danger" onClick={remove}>
          Liste löschen
        </Button>
      </Buttons>
      <NoticeLine notice={notice} />
      {result && <Result tested={result} />}
      <Hint>
        Jeder Eintrag wird einzeln ausgewürfelt: Chance in Prozent, Menge zufällig zwischen "von" und "bis".
        Die Liste weist du darüber einer Art oder Region zu.
      </Hint>
    </Card>
  );

  return {
    Tab,
    get lists() {
      return lists.lbLists.map(({ id, name, entries }) => ({ id, name, n: entries.length }));
    },
    request: lists.lbRequest,
    onLb: lists.onLb,
    unsaved: () => (changes === clean ? undefined : { ...copy, start }),
    resume({ start: from, ...list }) {
      take(list, from);
      changes++;
      isResumed = true;
    },
  };
}
