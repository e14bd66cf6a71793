/*
 * Draws the inventory header and three panels: the loadout, the backpack grid and the spray rack
 * with its cap strip. The components keep no state of their own. They read one InventoryState,
 * look up a stack's type through types.typeOf and its picture through iconFor, and pass clicks and
 * typed text to the callbacks in their props. Equipped and stowed stacks share state.items: a
 * stack with a slot belongs to the loadout, one without to the grid.
 */
import { Fragment } from 'preact';
import { clamp } from '../sim/math';
import { CellGrid, cellPlace } from '../ui/cellGrid';
import { Button, Field, Panel } from '../ui/controls';
import { fmtKg } from '../ui/format';
import { ItemTile } from '../ui/itemTile';
import { placeAt, StageCash, StageHeader, StageOwner } from '../ui/stage';
import { Strip } from '../ui/strip';
import { COLS, ROWS, type Stack, sameId } from './backpackGrid';
import { Figure } from './figure';
import {
  type Category,
  equippedAll,
  equippedIn,
  FILTERS,
  type InventoryState,
  matches,
  SLOTS,
  type Slot,
  shownName,
  stackOf,
  type Types,
} from './inventoryModel';
import styles from './inventoryPanels.module.css';
import { Glyph } from './itemGlyphs';
import type { IconFor } from './itemPicture';
import { canFill, capColor, capLife, capText, percent, weightOf } from './itemValues';
import { rackKey, rackPlaceOf } from './sprayRack';

/** What every panel reads. */
interface PanelProps {
  state: InventoryState;
  /**
   * The panels read what typeOf returns without a check, so it has to answer for the key of each
   * stack in state.items.
   */
  types: Types;
  /**
   * Gets the stack as well where there is one; the cap strip calls it with the type alone.
   */
  iconFor: IconFor;
}

/** Column, row and size of each loadout slot in the panel's body, and the glyph it shows while empty. */
const SLOT_PLACES = new Map<string, [icon: string, left: number, top: number, width: number, height: number]>(
  [
    ['helmet', ['hat', 18, 14, 96, 104]],
    ['armor', ['hoodie', 18, 130, 96, 150]],
    ['device', ['phone', 18, 292, 96, 104]],
    ['harness', ['harness', 306, 176, 96, 104]],
    ['backpack', ['backpack', 306, 14, 96, 150]],
    ['stickers', ['sticker', 306, 292, 96, 104]],
    ['weapon1', ['roller', 18, 412, 112, 96]],
    ['grenade', ['marker', 136, 412, 84, 96]],
    ['marker2', ['marker', 226, 412, 84, 96]],
    ['marker3', ['marker', 316, 412, 84, 96]],
  ],
);

export function Header({ player }: Pick<InventoryState, 'player'>) {
  // The avatar letter comes from spreading the name into code points, so a leading emoji is not
  // cut in the middle of a surrogate pair. An empty name has no first element and shows "?".
  const { name, role, cash } = player;
  return (
    <StageHeader title="Inventory">
      <StageOwner name={name}>{role && <span class={styles.role}>{role}</span>}</StageOwner>
      <span class={styles.avatar}>{[...name][0]?.toUpperCase() ?? '?'}</span>
      <StageCash dollars={cash} />
    </StageHeader>
  );
}

export function Loadout({ state, types, iconFor }: PanelProps) {
  const worn = state.items.filter(({ slot }) => slot).length;
  const { hp, carry } = state.stats;
  const { used, total } = cells(state, types);
  return (
    <Panel class={styles.loadout} title="Loadout" aside={`${worn} / ${SLOTS.length} equipped`}>
      <div class={styles.body}>
        <Figure />
        {SLOTS.map((slot) => (
          <LoadoutSlot key={slot.id} slot={slot} state={state} types={types} iconFor={iconFor} />
        ))}
        <div class={styles.stats}>
          <Stat caption="Health" value={String(Math.round(hp))} />
          <Stat caption="Carry" value={fmtKg(carry)} />
          <Stat caption="Slots" value={`${used} / ${total}`} />
        </div>
      </div>
    </Panel>
  );
}

const Stat = ({ caption, value }: { caption: string; value: string }) => (
  <div>
    <span>{caption}</span>
    <b>{value}</b>
  </div>
);

function LoadoutSlot({ slot, state, types, iconFor }: PanelProps & { slot: Slot }) {
  // A slot without an entry in SLOT_PLACES would throw here, so a new one in SLOTS needs its place
  // there too. The rest of the tuple is left, top, width and height, in the order placeAt receives
  // them.
  const [icon, ...place] = SLOT_PLACES.get(slot.id)!;
  const style = placeAt(...place);
  const stack = equippedIn(state, slot, state.stkSel);
  if (!stack) {
    return (
      <div class={`${styles.slot} ${styles.free}`} style={style} data-slot={slot.id}>
        <span class={styles.label}>{slot.label}</span>
        <Glyph icon={icon} />
      </div>
    );
  }
  const type = types.typeOf(stack.key);
  // A multi slot can hold several stacks while its tile shows one. The counter finds that one with
  // indexOf, so equippedIn has to return the same object that equippedAll lists: the second of
  // three reads "2/3". Other slots get an empty list and no counter.
  const all = slot.multi ? equippedAll(state, slot.id) : [];
  return (
    <ItemTile
      class={styles.slot}
      style={style}
      data-slot={slot.id}
      data-stack={String(stack.id)}
      rarity={type.rarity}
      qty={stack.qty}
      selected={sameId(stack.id, state.sel)}
    >
      <span class={styles.label}>{slot.label}</span>
      {iconFor(type, stack)}
      {all.length > 1 && (
        <span class={styles.turn}>
          {all.indexOf(stack) + 1}/{all.length}
        </span>
      )}
      <span class={styles.worn}>
        <bdi>{shownName(stack, type)}</bdi>
      </span>
    </ItemTile>
  );
}

interface BackpackProps extends PanelProps {
  /**
   * Together with search this decides which tiles turn faint. No tile is removed by it, so the
   * stacks stay where they are in the grid.
   */
  category: Category;
  search: string;
  /** How many stacks to show at most. */
  tiles: number;
  onCategory(category: Category): void;
  onSearch(text: string): void;
  /**
   * Gets no stack, and neither does onDelete: the receiver has to know which one is meant.
   */
  onDrop(): void;
  onDelete(): void;
}

/**
 * The tile limit cuts state.items before equipped stacks are skipped, so those count towards it:
 * with tiles at 10 and 3 of the first 10 stacks equipped, 7 tiles appear. Drop and Delete sit in a
 * Fragment keyed by state.sel, so a new selection mounts them afresh and they carry nothing over
 * from the previous stack.
 */
export function Backpack(props: BackpackProps) {
  const { state, types, category, search, onCategory, onSearch } = props;
  const { used, total } = cells(state, types);
  const bag = state.bagName && `${state.bagName} · `;
  return (
    <Panel class={styles.backpack} title="Backpack" aside={`${bag}${used} / ${total} slots`}>
      <div class={styles.tools}>
        <Field
          class={styles.search}
          placeholder="Search…"
          aria-label="Search"
          maxLength={24}
          value={search}
          onInput={(event) => onSearch(event.currentTarget.value)}
        />
        {FILTERS.map(([name, label]) => (
          <button
            key={name}
            type="button"
            data-on={name === category || undefined}
            onClick={() => onCategory(name)}
          >
            {label}
          </button>
        ))}
      </div>
      <div class={styles.view} data-view>
        <CellGrid cols={COLS} rows={ROWS} openRows={state.unlockedRows} lockedText="Locked – backpack needed">
          {state.items
            .slice(0, props.tiles)
            .map((stack) => !stack.slot && <BackpackTile key={stack.id} {...props} stack={stack} />)}
        </CellGrid>
      </div>
      <div class={styles.bottom}>
        <Weight state={state} types={types} />
        <Fragment key={state.sel}>
          <Button data-drop="drop" onClick={props.onDrop}>
            Drop
          </Button>
          <Button data-drop="delete" kind="danger" onClick={props.onDelete}>
            Delete
          </Button>
        </Fragment>
      </div>
    </Panel>
  );
}

function BackpackTile({ stack, state, types, iconFor, category, search }: BackpackProps & { stack: Stack }) {
  const type = types.typeOf(stack.key);
  // Negative when the stack has no place on the rack; place 0 is valid, hence the test with >= 0
  // for the badge.
  const rackPlace = rackPlaceOf(state.rack, stack.id);
  const life = capLife(stack);
  // A tile one column wide leaves out a name that merely repeats the type's own.
  const isNamed = type.w > 1 || shownName(stack, type) !== type.name;
  return (
    <ItemTile
      style={cellPlace(stack.col, stack.row, type.w, type.h)}
      data-stack={String(stack.id)}
      title={stack.label ?? undefined}
      rarity={type.rarity}
      name={isNamed ? shownName(stack, type) : undefined}
      qty={stack.qty}
      badge={rackPlace >= 0 ? rackKey(rackPlace) : undefined}
      selected={sameId(stack.id, state.sel)}
      faint={!matches(type, stack.key, category, search)}
      class={type.kind === 'cap' && life <= 0 ? styles.clogged : ''}
    >
      {iconFor(type, stack)}
      {type.kind === 'cap' && (
        <i class={styles.life}>
          <b style={{ width: `${life * 100}%`, background: capColor(life) }} />
        </i>
      )}
    </ItemTile>
  );
}

function Weight({ state, types }: Pick<PanelProps, 'state' | 'types'>) {
  const { carry, weight } = state.stats;
  // A weight in the stats wins, even 0; the sum is taken when it is null or undefined. Equipped
  // stacks weigh too, unlike in cells, where they take no room.
  const carried =
    weight ?? state.items.reduce((sum, stack) => sum + weightOf(stack, types.typeOf(stack.key)), 0);
  // With a carry limit of 20 kg, 15 is fine, 17 is high, exactly 20 is still high and 21 is over.
  const load = carried > carry ? 'over' : carried > 0.8 * carry ? 'high' : 'fine';
  // A limit of 0 would divide by zero, so the bar is drawn full instead.
  const share = carry > 0 ? clamp(carried / carry, 0, 1) : 1;
  return (
    <div class={styles.weight} data-load={load}>
      <span>Weight</span>
      <i>
        <b style={{ width: `${share * 100}%` }} />
      </i>
      <em>
        {carried.toFixed(1)} / {carry.toFixed(1)} kg
        {load === 'over' && ' · OVERWEIGHT'}
      </em>
    </div>
  );
}

interface RackProps extends PanelProps {
  /** Text of the key that goes to the next cap. */
  capKey?: string;
  /**
   * The index counts within types.caps, the same order that state.capIndex refers to.
   */
  onCap(index: number): void;
}

export function SprayRack({ state, types, iconFor, capKey, onCap }: RackProps) {
  return (
    <section class={styles.rack}>
      <div class={styles.title}>
        <b>Spray rack</b>
        <span>Keys 1–9 · 0</span>
      </div>
      {state.rack.map((id, place) => {
        // Places are keyed by their index, since empty ones have no stack to tell them apart. A
        // free place keeps its key label and data-rack.
        const stack = stackOf(state, id);
        const key = <span class={styles.key}>{rackKey(place)}</span>;
        if (!stack) {
          return (
            <div key={place} class={`${styles.place} ${styles.free}`} data-rack={place}>
              {key}
            </div>
          );
        }
        const type = types.typeOf(stack.key);
        const fill = canFill(stack, type);
        // A fill of 0.15 is low; 0.2 and above gets no level.
        const level = fill <= 0 ? 'empty' : fill < 0.2 ? 'low' : undefined;
        return (
          <ItemTile
            key={place}
            class={styles.place}
            data-rack={place}
            data-stack={String(stack.id)}
            rarity={type.rarity}
            selected={sameId(stack.id, state.sel)}
          >
            {key}
            <div class={styles.can}>{iconFor(type, stack)}</div>
            <span class={styles.fill} data-level={level}>
              {percent(fill)}
            </span>
          </ItemTile>
        );
      })}
      <div class={styles.caps}>
        <span>Caps{capKey && ` · ${capKey}`}</span>
        <Strip>
          {types.caps.map((type, index) => (
            <CapButton
              key={type.key}
              state={state}
              iconFor={iconFor}
              type={type}
              chosen={index === state.capIndex}
              onClick={() => onCap(index)}
            />
          ))}
        </Strip>
      </div>
    </section>
  );
}

interface CapButtonProps extends Pick<PanelProps, 'state' | 'iconFor'> {
  type: Types['caps'][number];
  /**
   * Follows state.capIndex alone, so a cap the player has none of can be marked as well.
   */
  chosen: boolean;
  onClick(): void;
}

function CapButton({ state, iconFor, type, chosen, onClick }: CapButtonProps) {
  // The filter makes a new array, so the sort below does not reorder state.items. A life of 0
  // counts as 2 there and goes behind the working caps: 0.9, 0 and 0.3 become 0.3, 0.9, 0, and 0.3
  // is taken. With none but clogged caps one of those is shown; with no cap at all the button is
  // marked as missing.
  const owned = state.items.filter(({ key }) => key === type.key);
  // The most worn one that still works is in use.
  const inUse = owned.sort((a, b) => (capLife(a) || 2) - (capLife(b) || 2))[0];
  return (
    <button
      type="button"
      data-on={chosen || undefined}
      data-missing={!inUse || undefined}
      onClick={onClick}
      ref={chosen ? bringIntoView : undefined}
    >
      <div class={styles.nozzle}>{iconFor(type)}</div>
      <span>
        {type.data.size} mm
        {inUse && <em style={{ color: capColor(capLife(inUse)) }}>{capText(inUse)}</em>}
      </span>
      <b>{type.name.replace(/ cap$/i, '')}</b>
    </button>
  );
}

/**
 * Used as a ref, it runs when a cap becomes chosen and again with null when it stops being so,
 * which does nothing. Being one constant function, it is not called again on each render, so the
 * strip does not jump back while the player scrolls it.
 */
function bringIntoView(button: HTMLElement | null) {
  // Measured once the frame has its layout anyway.
  requestAnimationFrame(() => button?.scrollIntoView({ block: 'nearest', inline: 'nearest' }));
}

/**
 * Counts grid cells, not items: a 2×3 stack takes 6 whatever its quantity. Rows still locked do
 * not add to the total. typeOf is taken off its object here, so it must work without "this".
 */
function cells({ items, unlockedRows }: InventoryState, { typeOf }: Types) {
  const used = items
    .filter(({ slot }) => !slot)
    .reduce((sum, { key }) => sum + typeOf(key).w * typeOf(key).h, 0);
  return { used, total: COLS * unlockedRows };
}
