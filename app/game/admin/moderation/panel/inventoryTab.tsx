import type { ComponentChildren } from 'preact';
import { COLS as PP_COLS, ROWS as PP_ROWS } from '../../../items/backpackGrid';
import { createIconFor } from '../../../items/itemPicture';
import { type ItemType, type LootTypes, normType } from '../../../items/itemTypes';
import type { ItemIcons } from '../../../models/itemIcons';
import { isRecord, rowsOf } from '../../../reading';
import { piecesOf, toNumber } from '../../../sim/math';
import { Button, Select } from '../../../ui/controls';
import { apart } from '../../../ui/format';
import { ItemTile } from '../../../ui/itemTile';
import { letGo } from '../../../ui/keys';
import type { Message } from '../../../wire';
import { uiConfirm } from '../../dialog';
import { itemName } from '../../npcs/gear';
import { textOf } from '../../reading';
import styles from './inventoryTab.module.css';
import panel from './modPanel.module.css';
import { NumberField } from './numberField';
import { type PanelDesk, type PanelTab, typedNumber } from './panelTab';
import { ppKg } from './texts';

const REFRESH_MS = 2500;

const PP_SLOT_NAMES = new Map([
  ['weapon1', 'Zweitwaffe'],
  ['weapon2', 'Hauptwaffe'],
  ['armor', 'Rüstung'],
  ['backpack', 'Rucksack'],
  ['helmet', 'Helm'],
  ['device', 'Gerät'],
  ['grenade', 'Marker 1'],
  ['marker2', 'Marker 2'],
  ['marker3', 'Marker 3'],
  ['knife', 'Messer'],
]);
const PP_GEAR_ORDER = [
  'weapon1',
  'armor',
  'harness',
  'backpack',
  'helmet',
  'device',
  'grenade',
  'marker2',
  'marker3',
  'knife',
];
/** As the player's own inventory draws what has no picture. */
const drawingFor = createIconFor({});
const slotName = (slot: string) => PP_SLOT_NAMES.get(slot) ?? slot;

interface Stack {
  id: number;
  code: string;
  qty: number;
  /** From 1. */
  col: number;
  row: number;
  /** Empty: it lies in the grid. */
  slot: string;
}

interface Carried {
  owner: number;
  name: string;
  items: readonly Stack[];
  rows: number;
  /** kg */
  weight: { cur: number; max: number; over: string };
}

/** A stack whose type is known. */
interface Known {
  stack: Stack;
  type: ItemType;
}

export interface InventoryTabEnv {
  types: LootTypes;
  icons: Pick<ItemIcons, 'iconEl'>;
}

/** What the chosen player carries. */
export function createInventoryTab(desk: PanelDesk, { types, icons }: InventoryTabEnv): PanelTab {
  let carried: Carried | undefined;
  /** The chosen stack; 0: none. */
  let ppInvSel = 0;
  let give = { code: '', qty: '1', force: false };
  let removeQty = '';
  /** Around the field for how many to remove. */
  let selection: HTMLElement | null = null;
  let askedAt = 0;

  function ppLoadInv() {
    askedAt = performance.now();
    if (desk.target) desk.send('inv_get', { id: desk.target });
  }

  /** The server may have no words for an item. */
  const worded = (type: ItemType) => ({ ...type, name: itemName(type), cat: type.cat ?? '–' });

  function catalogue() {
    const all = [...types.lootTypesAll.values()].map(worded);
    return all.sort((a, b) => a.cat.localeCompare(b.cat) || a.name.localeCompare(b.name));
  }

  const known = (stack: Stack): Known[] => {
    const type = types.lootTypesAll.get(stack.code);
    return type ? [{ stack, type: worded(type) }] : [];
  };

  function giveItem() {
    const { code } = give;
    const qty = Math.floor(typedNumber(give.qty) ?? 0);
    if (!code) desk.note('Bitte ein Item wählen', false);
    else if (qty < 1) desk.note('Bitte eine Menge ab 1 angeben', false);
    else desk.send('give', { id: desk.target, code, qty, force: give.force });
  }

  function removeItem(owner: number, item: number) {
    // What is no number reads as an empty field, which means the whole stack.
    if (selection?.querySelector(':invalid')) return desk.note('Bitte eine Menge ab 1 angeben', false);
    letGo();
    desk.once('inv_remove', { id: owner, item, qty: typedNumber(removeQty) });
  }

  async function clearAll() {
    if (!carried) return;
    // Whoever has left by the time of the answer must not be taken for somebody else.
    const { owner: id, name } = carried;
    const question = `Wirklich das gesamte Inventar von ${apart(name || 'diesem Spieler')} löschen (auch getragene Ausrüstung)?`;
    const answers = { title: 'Inventar leeren', okText: 'Alles löschen', danger: true };
    if (await uiConfirm(question, answers)) desk.send('inv_clear', { id });
  }

  const selected = () => carried?.items.find(({ id }) => id === ppInvSel);

  function select(id: number) {
    ppInvSel = ppInvSel === id ? 0 : id;
    removeQty = '';
    desk.redraw();
  }

  function Tile({ stack, type, children }: Known & { children?: ComponentChildren }) {
    const many = stack.qty > 1 ? ` × ${stack.qty}` : '';
    return (
      <ItemTile
        class={styles.tile}
        rarity={normType(type).rarity}
        title={`${type.name} (${type.cat})${many} · ${kgOf({ stack, type })}`}
        selected={stack.id === ppInvSel}
        onClick={() => select(stack.id)}
      >
        {icons.iconEl(type, styles.icon, drawingFor(normType(type)))}
        {children}
      </ItemTile>
    );
  }

  function Gear({ items }: Carried) {
    return PP_GEAR_ORDER.map((slot) => {
      const [worn] = items.filter((stack) => stack.slot === slot).flatMap(known);
      return (
        <div key={slot} class={styles.slot}>
          <small>{slotName(slot)}</small>
          {worn && (
            <Tile {...worn}>
              <span class={styles.name}>{worn.type.name}</span>
            </Tile>
          )}
        </div>
      );
    });
  }

  function Grid({ items, rows }: Carried) {
    return (
      <div class={styles.grid}>
        {rows < PP_ROWS && (
          <div
            class={styles.locked}
            style={{ gridArea: `${rows + 1} / 1 / ${PP_ROWS + 1} / ${PP_COLS + 1}` }}
          >
            🔒 Gesperrt – Rucksack nötig
          </div>
        )}
        {lying(items).map(({ stack, type }) => {
          const { w, h } = normType(type);
          return (
            <div
              key={stack.id}
              class={styles.cell}
              style={{ gridArea: `${stack.row} / ${stack.col} / span ${h} / span ${w}` }}
            >
              <Tile stack={stack} type={type}>
                {w * h > 1 && (
                  <span class={styles.name}>
                    <small>{type.cat}</small>
                    {type.name}
                  </span>
                )}
                {(type.max ?? 0) > 1 && <b class={styles.qty}>{stack.qty}x</b>}
                <span class={styles.kg}>{kgOf({ stack, type })}</span>
              </Tile>
            </div>
          );
        })}
      </div>
    );
  }

  const lying = (items: readonly Stack[]) => items.filter(({ slot }) => !slot).flatMap(known);

  function Selection({ owner, items }: Carried) {
    const [chosen] = items.filter(({ id }) => id === ppInvSel).flatMap(known);
    if (!chosen) {
      return (
        <p class={panel.hint}>
          {items.length > 0
            ? 'Ein Item anklicken, um es zu entfernen (Menge leer = ganzer Stapel).'
            : 'Das Inventar ist leer.'}
        </p>
      );
    }
    const { stack, type } = chosen;
    const place = stack.slot ? `getragen: ${slotName(stack.slot)}` : `Raster ${stack.col}/${stack.row}`;
    const remove = () => removeItem(owner, stack.id);
    return (
      <div
        class={panel.line}
        ref={(element) => {
          selection = element;
        }}
      >
        <div class={styles.chosen}>
          <b>{`${type.glyph ?? ''} ${type.name}${stack.qty > 1 ? ` × ${stack.qty}` : ''}`}</b>
          <small>{`${type.cat} · ${kgOf(chosen)} · ${place}`}</small>
        </div>
        <NumberField
          value={removeQty}
          min={1}
          step={1}
          placeholder="alle"
          label="Menge"
          onText={(text) => {
            removeQty = text;
          }}
          onEnter={remove}
        />
        <Button kind="danger" onClick={remove}>
          Entfernen
        </Button>
      </div>
    );
  }

  function summary({ name, items, rows, weight: { cur, max, over } }: Carried): string {
    const used = lying(items).reduce((sum, { type }) => sum + normType(type).w * normType(type).h, 0);
    const tooMuch = cur > max ? ` (überladen, bis +${over} kg möglich)` : '';
    return `${apart(name)}: ${fmt1(cur)} / ${fmt1(max)} kg${tooMuch} · Plätze ${used} / ${rows * PP_COLS}`;
  }

  return {
    ofPlayer: true,
    show() {
      if (carried?.owner !== desk.target) carried = undefined;
      ppLoadInv();
    },
    load(player) {
      if (carried?.owner !== player) carried = undefined;
      ppLoadInv();
    },
    tick(now) {
      const isTyping = selection?.querySelector('input') === document.activeElement;
      if (!isTyping && now - askedAt >= REFRESH_MS) ppLoadInv();
    },
    hears: { itemtypes: ppLoadInv },
    replies: {
      inv(message) {
        if (toNumber(message.id) !== desk.target) return;
        carried = readCarried(message);
        if (selected()) return;
        // As long as something is left, so is what was typed: an empty field would take all of it.
        ppInvSel = 0;
        removeQty = '';
      },
    },
    draw() {
      const list = catalogue();
      // Also the first choice stays when others come before it.
      if (!list.some(({ code }) => code === give.code)) give = { ...give, code: list[0]?.code ?? '' };
      return (
        <>
          <p class={panel.hint}>Inventar des oben gewählten Spielers (aktualisiert sich automatisch).</p>
          <section class={panel.group}>
            <h3>Übersicht</h3>
            <p class={panel.value}>{carried ? summary(carried) : '–'}</p>
          </section>
          <section class={panel.group}>
            <h3>Item geben</h3>
            <div class={panel.line}>
              <Select
                class={styles.types}
                label="Item"
                options={list.map(
                  ({ code, cat, name, weight = 0 }) => [code, `${cat} · ${name} (${ppKg(weight)})`] as const,
                )}
                value={give.code}
                onChange={(code) => {
                  give = { ...give, code };
                }}
              />
              <NumberField
                value={give.qty}
                min={1}
                step={1}
                label="Menge"
                onText={(qty) => {
                  give = { ...give, qty };
                }}
                onEnter={giveItem}
              />
              <Button onClick={giveItem}>Geben</Button>
            </div>
            <label class={panel.check}>
              <input
                type="checkbox"
                checked={give.force}
                onChange={(event) => {
                  give = { ...give, force: event.currentTarget.checked };
                }}
              />
              Gewichtsgrenze ignorieren (Platz im Inventar wird weiterhin geprüft)
            </label>
          </section>
          {carried && (
            <>
              <section class={`${panel.group} ${styles.selection}`}>
                <h3>Auswahl</h3>
                {Selection(carried)}
              </section>
              <section class={panel.group}>
                <h3>Ausrüstung</h3>
                <div class={styles.gear}>{Gear(carried)}</div>
              </section>
              <section class={panel.group}>
                <h3>Inventar</h3>
                {Grid(carried)}
              </section>
              <footer class={panel.buttons}>
                <Button kind="danger" onClick={clearAll}>
                  Inventar leeren
                </Button>
              </footer>
            </>
          )}
        </>
      );
    },
  };
}

const kgOf = ({ stack, type }: Known) => ppKg((type.weight ?? 0) * stack.qty);
const fmt1 = (kg: number) => kg.toFixed(1).replace('.', ',');

function readCarried(message: Message): Carried {
  const weight = isRecord(message.weight) ? message.weight : {};
  return {
    owner: toNumber(message.id),
    name: textOf(message.name),
    rows: toNumber(message.rows),
    weight: { cur: toNumber(weight.cur), max: toNumber(weight.max), over: textOf(weight.over) },
    items: rowsOf(message.items, (row) => ({
      id: toNumber(row.id),
      code: textOf(row.code),
      qty: piecesOf(row.qty),
      col: toNumber(row.col),
      row: toNumber(row.row),
      slot: textOf(row.slot),
    })),
  };
}
