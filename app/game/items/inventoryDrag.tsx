import { clamp } from '../sim/math';
import { cellAt, cellSpan, type DropLook, previewDrop } from '../ui/cellGrid';
import { createDragging, type Dragging, type Grabbed, scrollNear } from '../ui/dragging';
import { ItemTile } from '../ui/itemTile';
import { stageScale } from '../ui/stage';
import { COLS, type Place, type Plan, plan, ROWS, type Stack, type StackId, sameId } from './backpackGrid';
import type { InventoryActions, InventoryWishes } from './inventoryActions';
import { gridOf, type InventoryState, SLOTS, slotAllows, stackOf, type Types } from './inventoryModel';
import type { IconFor } from './itemPicture';

/** Second release on the same stack within this time: a double click; ms. */
const DOUBLE_CLICK = 350;

/** The dragged stack and where it was taken from: the backpack, a loadout slot or a place of the rack. */
interface Dragged {
  stack: Stack;
  rack: number | null;
}

type Target =
  | { to: 'grid'; place: Place; plan: Exclude<Plan, { kind: 'refused' }> }
  | { to: 'slot'; slot: string }
  | { to: 'rack'; place: number }
  | { to: 'rack-clear' | 'drop' | 'delete' };

export interface InventoryDragEnv {
  root: HTMLElement;
  wishes: InventoryWishes;
  allowSwap: boolean;
  actions: InventoryActions;
  iconFor: IconFor;
  state(): InventoryState;
  types(): Types;
  /** A question box keeps the window from the pointer. */
  asking(): boolean;
  select(id: StackId): void;
  /** The drag has begun: tooltip and menu go away. */
  began(): void;
}

export interface InventoryDrag {
  readonly active: boolean;
  /** Follows a new state of the server: the dragged stack may have changed, moved or gone. */
  follow(): void;
  cancel(): void;
}

export function createInventoryDrag(env: InventoryDragEnv): InventoryDrag {
  const { root, wishes, actions, state, types } = env;
  let marked: HTMLElement | null = null;
  let lastClick: { id: StackId; at: number } | null = null;

  const dragging: Dragging<Dragged> = createDragging<Dragged, Target>({
    root,
    scale: stageScale,
    grab,
    began: env.began,
    aim,
    clear() {
      delete marked?.dataset.legal;
      marked = null;
      previewDrop(root);
    },
    drop,
    click,
  });

  function grab(pressed: Element): Grabbed<Dragged> | null {
    const element = pressed.closest<HTMLElement>('[data-stack]');
    const stack = element && stackOf(state(), element.dataset.stack ?? null);
    if (!stack || env.asking()) return null;
    env.select(stack.id);
    const type = types().typeOf(stack.key);
    const rack = element.dataset.rack ? Number(element.dataset.rack) : null;
    return {
      item: { stack, rack },
      element,
      holdsPoint: rack === null && !stack.slot,
      phantom: () => ({
        content: <ItemTile rarity={type.rarity}>{env.iconFor(type, stack)}</ItemTile>,
        width: cellSpan(type.w),
        height: cellSpan(type.h),
      }),
    };
  }

  function mark(element: HTMLElement, target: Target | null): Target | null {
    marked = element;
    element.dataset.legal = String(target !== null);
    return target;
  }

  function aim(
    { stack, rack }: Dragged,
    under: Element,
    pointer: PointerEvent,
    corner: { x: number; y: number },
  ): Target | null {
    const view = root.querySelector('[data-view]');
    if (view) scrollNear(view, pointer);
    const fromRack = rack !== null;
    const element = under.closest<HTMLElement>('[data-drop], [data-slot], [data-rack], [data-view]');
    const { drop: button, slot: slotId, rack: place } = element?.dataset ?? {};
    if (element && button) {
      return mark(element, fromRack ? null : { to: button === 'delete' ? 'delete' : 'drop' });
    }
    const type = types().typeOf(stack.key);
    if (element && slotId) {
      const slot = SLOTS.find(({ id }) => id === slotId);
      const isLegal = !fromRack && slot && slot.id !== stack.slot && slotAllows(type, slot);
      return mark(element, isLegal ? { to: 'slot', slot: slot.id } : null);
    }
    if (element && place !== undefined) {
      const isLegal = type.kind === 'can' && !stack.slot;
      return mark(element, isLegal ? { to: 'rack', place: Number(place) } : null);
    }
    if (fromRack) return { to: 'rack-clear' };
    return element ? aimAtGrid(stack, corner) : null;
  }

  function aimAtGrid(stack: Stack, corner: { x: number; y: number }): Target | null {
    const cells = root.querySelector('[data-cells]');
    if (!cells) return null;
    const place = cellAt(cells, corner);
    const found = plan(gridOf(state(), types()), stack, place, env.allowSwap);
    // Out of a slot a stack can only move to free cells.
    const allowed = found.kind === 'refused' || (stack.slot && found.kind !== 'move') ? null : found;
    const look: DropLook = !allowed ? 'refused' : allowed.kind === 'swap' ? 'swap' : 'ok';
    const { w, h } = types().typeOf(stack.key);
    previewDrop(root, {
      col: clamp(place.col, 0, COLS - w),
      row: clamp(place.row, 0, ROWS - h),
      w,
      h,
      look,
    });
    return allowed && { to: 'grid', place, plan: allowed };
  }

  function drop({ stack, rack }: Dragged, target: Target) {
    switch (target.to) {
      case 'grid':
        moveTo(stack, target.place, target.plan);
        break;
      case 'slot':
        wishes.onEquip?.(stack.id, target.slot);
        break;
      case 'rack':
        if (rack === null) actions.setRack(stack, target.place);
        else actions.swapRack(rack, target.place);
        break;
      case 'rack-clear':
        if (rack !== null) actions.rackSet(rack, null);
        break;
      case 'drop':
        actions.doDrop(stack);
        break;
      case 'delete':
        actions.doDelete(stack);
    }
  }

  function moveTo(stack: Stack, place: Place, how: Exclude<Plan, { kind: 'refused' }>) {
    if (stack.slot) actions.unequip(stack, place);
    else if (how.kind === 'swap') wishes.onMove?.(stack.id, place.col + 1, place.row + 1, how.other.id);
    else if (how.kind === 'merge' || place.col !== stack.col || place.row !== stack.row)
      wishes.onMove?.(stack.id, place.col + 1, place.row + 1);
  }

  function click({ stack }: Dragged, { shiftKey }: MouseEvent) {
    const now = performance.now();
    const isDouble =
      lastClick !== null && sameId(lastClick.id, stack.id) && now - lastClick.at < DOUBLE_CLICK;
    lastClick = shiftKey || isDouble ? null : { id: stack.id, at: now };
    if (shiftKey && stack.slot) actions.quickUnequip(stack);
    else if (shiftKey || isDouble) actions.runPrimary(stack);
  }

  return {
    get active() {
      return dragging.item !== null;
    },
    follow() {
      const { item } = dragging;
      if (!item) return;
      const stack = stackOf(state(), item.stack.id);
      const isThere = stack && (item.rack === null || sameId(state().rack[item.rack], stack.id));
      if (isThere) dragging.refresh({ ...item, stack });
      else dragging.cancel();
    },
    cancel: dragging.cancel,
  };
}
