import { CATALOG_BY_KIND } from '../catalog/registry';
import type { ItemIcons } from '../models/itemIcons';
import { isRecord } from '../reading';
import { piecesOf } from '../sim/math';
import type { PlacedObject } from '../sim/types';
import type { InputClaims } from '../ui/claims';
import { Button } from '../ui/controls';
import { rarityClass } from '../ui/itemTile';
import { type ActionKeys, REACH_KEY } from '../ui/keys';
import type { Toast } from '../ui/toast';
import { mountView } from '../ui/view';
import { WindowFrame } from '../ui/windowFrame';
import type { Message, Send } from '../wire';
import { createAsking, PATIENCE } from './asking';
import { createListIcon } from './itemPicture';
import { type LootTypes, normType } from './itemTypes';
import styles from './lootWindow.module.css';

/** A container by the number of its object, a dropped bag by text. */
export type LootId = number | string;

export interface LootWindowEnv {
  send: Send;
  toast: Toast;
  keys: ActionKeys;
  windows: InputClaims & { readonly menuOpen: boolean };
  types: LootTypes;
  icons: Pick<ItemIcons, 'itemIcon' | 'onPictures'>;
  objectOf(id: number): PlacedObject | undefined;
}

export interface LootWindow {
  /** What is being searched; nothing: the window is closed. */
  readonly lootOpenId: LootId | undefined;
  /** What is to be searched when the answer comes. */
  readonly lootAwait: LootId | undefined;
  /** Asks for the contents; the window opens with the answer. */
  search(id: LootId): void;
  /** Closes the window, or keeps it from opening. */
  closeLoot(): void;
  /** A `loot` message. */
  onLoot(message: Message): void;
}

interface LootEntry {
  code: string;
  qty: number;
  /** By which the entry is taken. */
  n: unknown;
}

/** What lies in a container or bag, to be taken out one by one or all together. */
export function createLootWindow(env: LootWindowEnv): LootWindow {
  const { send, toast, keys, types } = env;
  const view = mountView('lootPanel');
  const claim = env.windows.window('loot', 'all', closeLoot);
  const iconFor = createListIcon({ getIcon: env.icons.itemIcon });
  const asking = createAsking<LootId>((id) => send({ t: 'loot', a: 'open', id }));
  /** Entries that were asked for and not answered yet, oldest first: a second click must not take their successors. */
  const asked = new Set<unknown>();
  let givingUp: ReturnType<typeof setTimeout> | undefined;
  let lootOpenId: LootId | undefined;
  let entries: readonly LootEntry[] = [];

  function take(fields: { a: 'take' | 'takeall'; n?: unknown }) {
    const wish = fields.n ?? fields.a;
    if (asked.has(wish) || asked.has('takeall')) return;
    if (send({ t: 'loot', id: lootOpenId, ...fields })) {
      asked.add(wish);
      clearTimeout(givingUp);
      givingUp = setTimeout(() => answered(asked.size), PATIENCE);
    } else toast('Not connected to the server');
    draw();
  }

  /** The server answers in turn, and may answer several at once. */
  function answered(count: number) {
    for (const wish of [...asked].slice(0, count)) asked.delete(wish);
    draw();
  }

  const takeAll = () => take({ a: 'takeall' });

  function titleOf(id: LootId | undefined): string {
    if (typeof id === 'string') return 'Dropped Items';
    const kind = id === undefined ? undefined : env.objectOf(id)?.k;
    return CATALOG_BY_KIND.get(kind ?? '')?.name ?? 'Container';
  }

  function draw() {
    if (lootOpenId === undefined) return;
    view.draw(
      <WindowFrame title={titleOf(lootOpenId)} width={400} onClose={closeLoot}>
        <div class={styles.list}>
          {entries.length === 0 && <b class={styles.empty}>Empty</b>}
          {entries.map((entry) => (
            <Row key={entry.n} entry={entry} />
          ))}
        </div>
        <footer class={styles.footer}>
          {entries.length > 0 && (
            <Button kind="main" disabled={asked.has('takeall')} onClick={takeAll}>
              Take all ({keys.label('lootAll')})
            </Button>
          )}
          <Button onClick={closeLoot}>Close ({keys.codeLabel(REACH_KEY)})</Button>
        </footer>
      </WindowFrame>,
    );
  }

  function Row({ entry: { code, qty, n } }: { entry: LootEntry }) {
    const row = types.lootTypesAll.get(code);
    const type = row && normType(row);
    return (
      <button
        type="button"
        class={`${styles.row} ${rarityClass(type?.rarity ?? 'common')}`}
        disabled={asked.has(n) || asked.has('takeall')}
        onClick={() => take({ a: 'take', n })}
      >
        <span class={styles.icon}>{row ? iconFor(row) : '?'}</span>
        <span class={styles.name}>
          {type?.name ?? code}
          <small>{row?.cat}</small>
        </span>
        <b>×{qty}</b>
      </button>
    );
  }

  function openLoot(id: LootId) {
    lootOpenId = id;
    entries = [];
    asked.clear();
    claim.take();
    view.show();
  }

  function closeLoot() {
    asking.forget();
    if (lootOpenId === undefined) return;
    lootOpenId = undefined;
    view.hide();
    claim.release();
  }

  function onContents({ id, items }: Message) {
    const isAwaited = id !== undefined && id === asking.awaited;
    if (isAwaited) asking.forget();
    if (isAwaited && lootOpenId === undefined && !env.windows.menuOpen) openLoot(id as LootId);
    if (id === undefined || id !== lootOpenId) return;
    const next = readEntries(items);
    // Whoever took the last piece, there is nothing left to do here.
    if (next.length === 0 && entries.length > 0) {
      closeLoot();
      return;
    }
    const gone = entries.length - next.length;
    entries = next;
    answered(Math.max(1, gone));
  }

  env.icons.onPictures(draw);
  keys.onAction(
    'lootAll',
    (event) => {
      if (lootOpenId === undefined || entries.length === 0) return;
      event.preventDefault();
      takeAll();
    },
    { inWindows: true },
  );

  return {
    get lootOpenId() {
      return lootOpenId;
    },
    get lootAwait() {
      return asking.awaited;
    },
    search: asking.ask,
    closeLoot,
    onLoot(message) {
      if (message.a === 'contents') onContents(message);
      else if (message.a === 'err') {
        asking.forget();
        answered(1);
        if (message.msg) toast(String(message.msg));
      }
    },
  };
}

function readEntries(items: unknown): LootEntry[] {
  if (!Array.isArray(items)) return [];
  return items.filter(isRecord).map(({ code, qty, n }) => ({ code: String(code), qty: piecesOf(qty), n }));
}
