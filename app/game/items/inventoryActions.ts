import type { Ask, Question } from '../ui/question';
import { findFree, findFreeType, type Place, type Stack, type StackId, sameId } from './backpackGrid';
import {
  equippedIn,
  gridOf,
  type InventoryState,
  MARKER_SLOTS,
  SLOTS,
  slotAllows,
  stackOf,
  type Types,
} from './inventoryModel';
import { isStickerKey, type TypeForm } from './itemTypes';
import { rackPlaceOf, withEntry } from './sprayRack';

/** What the window asks its host for; grid places count from 1. */
export interface InventoryWishes {
  onMove?(id: StackId, col: number, row: number, swapWith?: StackId): void;
  onEquip?(id: StackId, slot: string): void;
  onUnequip?(id: StackId, col: number, row: number): void;
  /** Always the whole stack. */
  onDrop?(id: StackId): void;
  onDelete?(id: StackId): void;
  /** `target`: the marker that ink goes into, when there are several. */
  onUse?(id: StackId, target?: StackId): void;
  onSplit?(id: StackId, qty: number, col: number, row: number): void;
  onRackSet?(change: { index: number; id: StackId | null }): void;
}

export interface ActionsEnv {
  wishes: InventoryWishes;
  state(): InventoryState;
  types(): Types;
  /** Puts another rack in place and redraws. */
  setRackState(rack: InventoryState['rack']): void;
  ask: Question['ask'];
  toast(text: string): void;
}

export interface Action {
  label: string;
  primary: boolean;
  danger?: boolean;
  run(): void;
}

export type InventoryActions = ReturnType<typeof createActions>;

/** What the player can do with a stack. Everything but the rack is a wish that the server answers. */
export function createActions({ wishes, state, types, setRackState, ask, toast }: ActionsEnv) {
  const typeOf = (stack: Stack) => types().typeOf(stack.key);
  const onRack = (stack: Stack) => rackPlaceOf(state().rack, stack.id);

  function primaryOf(stack: Stack): 'use' | 'equip' | 'unequip' | 'rack' | null {
    const { usable, slot, kind } = typeOf(stack);
    if (usable) return 'use';
    if (slot) return stack.slot ? 'unequip' : 'equip';
    return kind === 'can' ? 'rack' : null;
  }

  function actionsFor(stack: Stack, forPanel: boolean): Action[] {
    const type = typeOf(stack);
    const primary = primaryOf(stack);
    const actions = type.usable ? useActions(stack, type) : [];
    if (type.slot && stack.slot) {
      actions.push({ label: 'Unequip', primary: false, run: () => quickUnequip(stack) });
    } else if (type.slot) {
      actions.push({ label: 'Equip', primary: primary === 'equip', run: () => quickEquip(stack) });
    }
    if (type.kind === 'can' && !stack.slot) {
      const label = onRack(stack) >= 0 ? 'Remove from rack' : 'Add to rack';
      actions.push({ label, primary: primary === 'rack', run: () => toRackAuto(stack) });
    }
    if (stack.qty > 1 && !stack.slot && wishes.onSplit) {
      actions.push({ label: 'Split', primary: false, run: () => doSplit(stack) });
    }
    if (!forPanel) {
      actions.push({ label: 'Drop', primary: false, run: () => doDrop(stack) });
      actions.push({ label: 'Delete', primary: false, danger: true, run: () => doDelete(stack) });
    }
    return actions;
  }

  function useActions(stack: Stack, type: TypeForm): Action[] {
    const use = (label: string, primary = true, target?: StackId) => ({
      label,
      primary,
      run: () => wishes.onUse?.(stack.id, target),
    });
    if (type.kind === 'ink') {
      const markers = MARKER_SLOTS.flatMap((slot, i) => {
        const marker = equippedIn(state(), slot);
        return marker ? [{ marker, number: i + 1 }] : [];
      });
      if (markers.length < 2) return [use('Fill marker')];
      return markers.map(({ marker, number }, i) => use(`Fill marker ${number}`, i === 0, marker.id));
    }
    if (type.boxOf) return [use('Open')];
    if (type.kind === 'bucket') return [use('Load roller')];
    return [use(isStickerKey(stack.key) ? 'Stick on wall' : 'Use')];
  }

  function runPrimary(stack: Stack) {
    const run = {
      use: () => wishes.onUse?.(stack.id),
      equip: () => quickEquip(stack),
      unequip: () => quickUnequip(stack),
      rack: () => toRackAuto(stack),
    };
    const primary = primaryOf(stack);
    if (primary) run[primary]();
  }

  function quickEquip(stack: Stack) {
    const type = typeOf(stack);
    const slots = SLOTS.filter((slot) => slot.id !== stack.slot && slotAllows(type, slot));
    // An occupied slot is the server's to sort out.
    const slot = slots.find((free) => free.multi || !equippedIn(state(), free)) ?? slots[0];
    if (slot) wishes.onEquip?.(stack.id, slot.id);
    else toast('This item cannot be equipped');
  }

  function quickUnequip(stack: Stack) {
    const place = findFree(gridOf(state(), types()), stack);
    if (place) unequip(stack, place);
    else toast('No space in backpack');
  }

  function unequip({ id }: Stack, { col, row }: Place) {
    wishes.onUnequip?.(id, col + 1, row + 1);
  }

  async function doSplit({ id }: Stack) {
    const stack = stackOf(state(), id);
    if (!stack || stack.qty < 2) return;
    const type = typeOf(stack);
    const answer = await ask({
      title: 'Split stack',
      text: `Move how many ${type.name} into a new stack?`,
      number: { min: 1, max: stack.qty - 1, start: Math.floor(stack.qty / 2) },
      confirm: 'Split',
    });
    if (typeof answer !== 'number') return;
    const place = findFreeType(gridOf(state(), types()), type);
    if (place) wishes.onSplit?.(stack.id, answer, place.col + 1, place.row + 1);
    else toast('No space in backpack');
  }

  function doDrop({ id }: Stack) {
    wishes.onDrop?.(id);
  }

  /** The question names an item and a count: when they are no longer true, the answer does not count. */
  async function doDelete({ id }: Stack) {
    for (let asked = stackOf(state(), id); asked; ) {
      if (!(await ask(deleteQuestion(asked, typeOf(asked))))) return;
      const now = stackOf(state(), id);
      if (now?.key === asked.key && now.qty === asked.qty) {
        wishes.onDelete?.(now.id);
        return;
      }
      asked = now;
    }
  }

  function rackSet(index: number, id: StackId | null) {
    setRackState(withEntry(state().rack, index, id));
    wishes.onRackSet?.({ index, id });
  }

  /** Puts a can on a place of the rack, or takes it off when it lies there already. */
  function setRack(stack: Stack, index: number) {
    if (typeOf(stack).kind !== 'can' || stack.slot) return;
    rackSet(index, onRack(stack) === index ? null : stack.id);
  }

  function toRackAuto(stack: Stack) {
    const { rack } = state();
    const at = onRack(stack);
    const free = rack.findIndex((id) => !stackOf(state(), id));
    if (at >= 0) rackSet(at, null);
    else if (free >= 0) setRack(stack, free);
    else toast('Spray rack is full');
  }

  /** Two places of the rack trade what lies on them. */
  function swapRack(from: number, to: number) {
    const { rack } = state();
    const [moved, other] = [rack[from], rack[to]];
    if (from === to || sameId(moved, other)) return;
    rackSet(to, moved);
    rackSet(from, other);
  }

  return {
    actionsFor,
    runPrimary,
    quickEquip,
    quickUnequip,
    unequip,
    doSplit,
    doDrop,
    doDelete,
    rackSet,
    setRack,
    toRackAuto,
    swapRack,
  };
}

function deleteQuestion({ qty }: Stack, { name }: TypeForm): Ask {
  return {
    title: 'Delete item?',
    text: `${qty > 1 ? `${qty}× ` : ''}${name} will be destroyed permanently.`,
    confirm: 'Delete',
    danger: true,
  };
}
