import { createContextMenu } from '../ui/contextMenu';
import { Panel } from '../ui/controls';
import { createFloating } from '../ui/floating';
import { createNotice } from '../ui/notice';
import { createQuestion } from '../ui/question';
import { KeyHints, pictureDensity, Stage, StageNotice } from '../ui/stage';
import { mountView } from '../ui/view';
import { notchesOf } from '../ui/wheel';
import type { Message } from '../wire';
import type { Stack, StackId } from './backpackGrid';
import styles from './inventory.module.css';
import { createActions, type InventoryWishes } from './inventoryActions';
import { createInventoryDrag } from './inventoryDrag';
import { CAP_KEY, keyHints, listenToKeys, type NamedKeys } from './inventoryKeys';
import {
  type Category,
  equippedAll,
  FIRST_STATE,
  type InventoryState,
  patched,
  readInventory,
  readPlayer,
  readTypes,
  type StatePatch,
  stackOf,
  withLevels,
} from './inventoryModel';
import { Backpack, Header, Loadout, SprayRack } from './inventoryPanels';
import { ItemDetails, ItemTip } from './itemDetails';
import { createIconFor, type Pictures } from './itemPicture';
import type { ItemType } from './itemTypes';
import { type Rack, rackPlaceOf } from './sprayRack';

/** How long a notice stays, ms. */
const NOTICE_TIME = 2200;
/** Distance of the tooltip from the pointer, px. */
const TIP_GAP = 18;
/** A change of density that is worth new pictures. */
const DENSITY_STEP = 0.05;
/** Tiles that are made in one frame, so that no frame has to wait for a full backpack. */
const TILES_AT_ONCE = 32;

export interface InventoryOptions extends InventoryWishes, Pictures {
  keys: NamedKeys;
  /** A stack may trade places with another one. */
  allowSwap?: boolean;
  onToggle?(open: boolean): void;
}

export type Inventory = ReturnType<typeof createInventory>;

/** The window of everything the player carries. It shows what the server said last and sends wishes. */
export function createInventory(options: InventoryOptions) {
  const view = mountView('inventory');
  const { root } = view;
  const { keys } = options;
  const tip = createFloating('inventoryTip', styles.tip);
  const menu = createContextMenu('inventoryMenu');
  const notice = createNotice(draw);
  const question = createQuestion(draw);
  const iconFor = createIconFor(options);
  let state = FIRST_STATE;
  let types = readTypes([]);
  let category: Category = 'all';
  let search = '';
  let hoverId: StackId | null = null;
  let pointer = { x: 0, y: 0 };
  let drawnDensity = 0;
  let tiles = TILES_AT_ONCE;

  const actions = createActions({
    wishes: options,
    state: () => state,
    types: () => types,
    setRackState: (rack) => change({ rack }),
    ask(asked) {
      tip.hide();
      return question.ask(asked);
    },
    toast,
  });
  const drag = createInventoryDrag({
    root,
    wishes: options,
    allowSwap: options.allowSwap ?? false,
    actions,
    iconFor,
    state: () => state,
    types: () => types,
    asking: () => question.open,
    select: (sel) => change({ sel }),
    began() {
      tip.hide();
      menu.close();
    },
  });
  const selected = () => stackOf(state, state.sel);

  function change(patch: Partial<InventoryState>) {
    state = { ...state, ...patch };
    draw();
  }

  function setState(patch: StatePatch) {
    state = patched(state, patch);
    drag.follow();
    // The menu is about the selected stack.
    if (state.sel === null) menu.close();
    draw();
    hoverAgain();
  }

  function toast(text: string, kind: 'success' | 'error' = 'error') {
    notice.say(text, kind === 'success', NOTICE_TIME);
  }

  function withSelected(run: (stack: Stack) => void): boolean {
    const stack = selected();
    if (stack) run(stack);
    return stack !== undefined;
  }

  function endDrag(): boolean {
    if (!drag.active) return false;
    drag.cancel();
    return true;
  }

  function fromButton(run: (stack: Stack) => void) {
    if (!withSelected(run)) toast('Select an item first');
  }

  function draw() {
    if (view.shown) drawWindow();
  }

  function drawWindow() {
    const panel = { state, types, iconFor };
    const stack = selected();
    view.draw(
      <Stage>
        <Header player={state.player} />
        <Loadout {...panel} />
        <Backpack
          {...panel}
          category={category}
          search={search}
          tiles={tiles}
          onCategory={(chosen) => {
            category = chosen;
            draw();
          }}
          onSearch={(text) => {
            search = text;
            draw();
          }}
          onDrop={() => fromButton(actions.doDrop)}
          onDelete={() => fromButton(actions.doDelete)}
        />
        <Panel class={styles.details} title="Item">
          <ItemDetails
            stack={stack}
            type={types.typeOf(stack?.key ?? '')}
            iconFor={iconFor}
            actions={stack ? actions.actionsFor(stack, true) : []}
            rackPlace={stack ? rackPlaceOf(state.rack, stack.id) : -1}
            onRack={(place) => withSelected((can) => actions.setRack(can, place))}
          />
        </Panel>
        <SprayRack
          {...panel}
          capKey={keys.isBound(CAP_KEY) ? undefined : keys.codeLabel(CAP_KEY)}
          onCap={(capIndex) => change({ capIndex })}
        />
        <KeyHints hints={keyHints(keys)} />
        <StageNotice notice={notice} />
        {question.draw()}
      </Stage>,
    );
    moreTiles();
  }

  function open() {
    if (view.shown) return;
    publishDensity();
    options.onToggle?.(true);
    view.show();
    draw();
  }

  /** Made tiles stay, so only the first opening is spread over frames. */
  function moreTiles() {
    if (tiles >= state.items.length || !view.shown) return;
    requestAnimationFrame(() => {
      tiles += TILES_AT_ONCE;
      draw();
    });
  }

  function close() {
    if (!view.shown) return;
    drag.cancel();
    question.cancel();
    menu.close();
    hover(undefined);
    view.hide();
    globalThis.__iconK = undefined;
    options.onToggle?.(false);
  }

  /** Pictures are made as large as they are shown. */
  function publishDensity() {
    drawnDensity = pictureDensity();
    globalThis.__iconK = drawnDensity;
  }

  addEventListener('resize', () => {
    if (!view.shown || Math.abs(pictureDensity() - drawnDensity) <= DENSITY_STEP) return;
    publishDensity();
    draw();
  });

  function stackAt(target: EventTarget | null): Stack | undefined {
    const element = target instanceof Element && target.closest<HTMLElement>('[data-stack]');
    return element ? stackOf(state, element.dataset.stack ?? null) : undefined;
  }

  function hover(stack: Stack | undefined) {
    hoverId = stack?.id ?? null;
    if (stack) tip.show(<ItemTip stack={stack} types={types} />, pointer.x + TIP_GAP, pointer.y + TIP_GAP);
    else tip.hide();
  }

  function hoverOver(target: EventTarget | null) {
    if (drag.active || question.open || menu.open) tip.hide();
    else hover(stackAt(target));
  }

  /** Under a resting pointer there may lie another stack now. */
  function hoverAgain() {
    if (hoverId !== null) hoverOver(document.elementFromPoint(pointer.x, pointer.y));
  }

  root.addEventListener('pointermove', ({ target, clientX: x, clientY: y }) => {
    pointer = { x, y };
    hoverOver(target);
  });
  root.addEventListener('pointerleave', () => hover(undefined));
  root.addEventListener('scroll', hoverAgain, { capture: true });
  root.addEventListener('contextmenu', (event) => {
    if (question.open || drag.active) return;
    menu.close();
    const stack = stackAt(event.target);
    if (!stack) return;
    change({ sel: stack.id });
    tip.hide();
    menu.show(actions.actionsFor(stack, false), event.clientX, event.clientY);
  });
  root.addEventListener(
    'wheel',
    (event) => {
      const slot = event.target instanceof Element && event.target.closest('[data-slot="stickers"]');
      if (!slot || equippedAll(state, 'stickers').length < 2) return;
      event.preventDefault();
      change({ stkSel: state.stkSel + notchesOf(event) });
      hoverAgain();
    },
    { passive: false },
  );

  listenToKeys({
    hotkey: () => keys.inventoryKey().code,
    listens: () => view.shown && !question.open,
    back() {
      if (endDrag()) return;
      if (menu.open) menu.close();
      else close();
    },
    nextCap() {
      if (!drag.active && types.caps.length > 0) {
        change({ capIndex: (state.capIndex + 1) % types.caps.length });
      }
    },
    toRack(place) {
      const stack = stackOf(state, hoverId) ?? selected();
      if (!stack || stack.slot || types.typeOf(stack.key).kind !== 'can') return false;
      actions.setRack(stack, place);
      return true;
    },
    drop: () => endDrag() || withSelected(actions.doDrop),
    remove: () => endDrag() || withSelected(actions.doDelete),
  });

  return {
    get isOpen() {
      return view.shown;
    },
    /** Dollars in the pocket. */
    get cash() {
      return state.player.cash;
    },
    /** The stacks as the server sent them last. */
    get items() {
      return state.items;
    },
    open,
    close,
    /** The server's item catalogue. */
    setTypes(rows: readonly ItemType[]) {
      types = readTypes(rows);
      draw();
    },
    /** An `inv` message. */
    setInventory(message: Message) {
      setState(readInventory(message, types, state.rack));
      view.prepare(drawWindow);
    },
    setState,
    setPlayer: (data: Parameters<typeof readPlayer>[0]) => setState({ player: readPlayer(data) }),
    /** The ten places of the spray rack. */
    getRack: (): Rack => [...state.rack],
    /** Levels that the painting gear knows better than the last `inv`: by stack id, ml or seconds. */
    setCanMl(levels: ReadonlyMap<StackId, number>) {
      const items = withLevels(state.items, levels, types);
      if (items.some((stack, i) => stack !== state.items[i])) setState({ items });
    },
    /** A text of the server. */
    notice: (text: string, ok = false) => toast(text, ok ? 'success' : 'error'),
    /** Draws again, after pictures have come or changed. */
    refresh: draw,
  };
}
