import {
  COLS,
  canStack,
  findFree,
  findFreeType,
  type Grid,
  type Place,
  plan,
  ROWS,
  type Stack,
} from '../app/game/items/backpackGrid';
import { SLOTS, slotAllows, stackOf } from '../app/game/items/inventoryModel';
import { FALLBACK, type ItemType, normType, type TypeForm } from '../app/game/items/itemTypes';
import { paintCss, weightOf } from '../app/game/items/itemValues';
import { CAP_LIFE_S, packPaint, type Rgb } from '../app/game/paint/itemDefs';
import { clamp } from '../app/game/sim/math';
import type { Message } from '../app/game/wire';
import { itemTypeOf } from './itemTypes';

/** What one account owns, by the rules of the game; every change answers whether it was allowed. */
export type Belongings = ReturnType<typeof createBelongings>;

export type OwnedStack = Stack & { id: number };

/** Without a backpack: rows, and what can be carried in kg. */
const BARE_ROWS = 3;
const BARE_CARRY = 15;

const forms = new WeakMap<ItemType, TypeForm>();
const slotOf = (id: string | null) => SLOTS.find((slot) => slot.id === id);

function typeOf(key: string): TypeForm {
  const row = itemTypeOf(key);
  if (!row) return FALLBACK;
  const form = forms.get(row) ?? normType(row);
  forms.set(row, form);
  return form;
}

/** With `shelfRows` they lie on a shelf; else the backpack that is worn decides how many there are. */
export function createBelongings(newId: () => number, shelfRows?: number) {
  let items: OwnedStack[] = [];

  const get = (id: unknown) => stackOf({ items }, String(id)) as OwnedStack | undefined;
  const bagOf = (list: readonly Stack[]) =>
    itemTypeOf(list.find(({ slot }) => slot === 'backpack')?.key ?? '');
  const rowsOf = (list: readonly Stack[]) =>
    shelfRows ?? Math.min(ROWS, BARE_ROWS + Math.floor((bagOf(list)?.slots ?? 0) / COLS));
  const grid = (): Grid => ({ items, unlockedRows: rowsOf(items), typeOf });
  /** The stacks of a kind in the backpack. */
  const packed = (key: string) => items.filter((stack) => stack.key === key && !stack.slot);
  const isFree = (stack: Stack, place: Place) => plan(grid(), stack, place, false).kind === 'move';

  function remove(stack: Stack, count = stack.qty) {
    stack.qty -= count;
    if (stack.qty <= 0) items = items.filter((other) => other !== stack);
  }

  /** Puts new pieces onto stacks of their kind and into free places; false: no room for all, and nothing is added. */
  function add(key: string, qty: number, rest: Partial<Stack> = {}, perStack = typeOf(key).stack): boolean {
    const before = items;
    const type = typeOf(key);
    const none = { col: 0, row: 0, slot: null, paint: null, label: null, lock: 0 } as const;
    const piece = { ...none, ...rest, id: 0, key, qty: 1 };
    let left = qty;
    if (!piece.slot) {
      items = items.map((other) => {
        if (left === 0 || other.slot || !canStack(grid(), piece, other)) return other;
        const joined = clamp(perStack - other.qty, 0, left);
        left -= joined;
        return { ...other, qty: other.qty + joined };
      });
    }
    for (; left > 0; left -= perStack) {
      const place = piece.slot ? none : findFreeType(grid(), type);
      if (!place) {
        items = before;
        return false;
      }
      const { col, row } = place;
      items = [...items, { ...piece, col, row, id: newId(), qty: Math.min(left, perStack) }];
    }
    return true;
  }

  /** Takes in a stack from elsewhere: at a free place, else wherever there is room. */
  function receive({ key, qty, ml, paint, label }: Stack, place?: Place): boolean {
    const level = ml === undefined ? {} : { ml };
    const stack = { ...level, key, qty, paint, label, slot: null, lock: 0, id: newId() } as const;
    if (!place || !isFree({ ...stack, ...place }, place)) return add(key, qty, { ...level, paint, label });
    items = [...items, { ...stack, ...place }];
    return true;
  }

  /** Turns one piece of a stack into something else; false: no room for that, and nothing changes. */
  function exchange(stack: OwnedStack, ...into: Parameters<typeof add>): boolean {
    const before = items;
    remove(stack, 1);
    if (add(...into)) return true;
    items = before;
    stack.qty++;
    return false;
  }

  function move(id: unknown, place: Place, swapWith?: unknown): boolean {
    const stack = get(id);
    if (!stack || stack.slot) return false;
    const how = plan(grid(), stack, place, swapWith !== undefined);
    if (how.kind === 'refused') return false;
    if (how.kind === 'merge') {
      const moved = Math.min(stack.qty, typeOf(stack.key).stack - how.other.qty);
      how.other.qty += moved;
      remove(stack, moved);
      return true;
    }
    if (how.kind === 'swap') Object.assign(how.other, { col: stack.col, row: stack.row });
    Object.assign(stack, place);
    return true;
  }

  function split(id: unknown, qty: number, place: Place): boolean {
    const stack = get(id);
    if (!stack || stack.slot || qty < 1 || qty >= stack.qty) return false;
    const part = { ...stack, ...place, id: newId(), qty };
    if (!isFree(part, place)) return false;
    remove(stack, qty);
    items = [...items, part];
    return true;
  }

  function change(stack: OwnedStack, fields: Partial<Stack>) {
    items = items.map((other) => (other === stack ? { ...stack, ...fields, id: stack.id } : other));
  }

  function equip(id: unknown, slotId: string): boolean {
    const stack = get(id);
    const slot = slotOf(slotId);
    if (!stack || !slot || stack.slot === slotId || !slotAllows(typeOf(stack.key), slot)) return false;
    const worn = slot.multi ? undefined : items.find((other) => other.slot === slotId);
    const from = slotOf(stack.slot);
    if (worn && from && !slotAllows(typeOf(worn.key), from)) return false;
    const before = items;
    change(stack, { slot: slotId });
    if (worn) {
      // What was worn takes the other's slot, or a place in the backpack.
      const place = from ? { slot: from.id } : findFree(grid(), worn);
      if (place) change(worn, { slot: null, ...place });
      else items = before;
    }
    return keepIfRoom(before);
  }

  function unequip(id: unknown, place: Place): boolean {
    const stack = get(id);
    if (!stack?.slot || !isFree(stack, place)) return false;
    const before = items;
    change(stack, { ...place, slot: null });
    return keepIfRoom(before);
  }

  /** A smaller backpack must still hold everything. */
  function keepIfRoom(before: OwnedStack[]): boolean {
    const rows = rowsOf(items);
    if (items.every(({ slot, row, key }) => slot || row + typeOf(key).h <= rows)) return true;
    items = before;
    return false;
  }

  /** Gives a whole stack away; nothing when the others would have no room without it. */
  function discard(id: unknown): OwnedStack | undefined {
    const stack = get(id);
    const before = items;
    items = items.filter((other) => other !== stack);
    return keepIfRoom(before) ? stack : undefined;
  }

  function use(id: unknown, target: unknown): boolean {
    const stack = get(id);
    const type = stack && typeOf(stack.key);
    if (!stack || !type?.usable) return false;
    if (type.boxOf) return exchange(stack, type.boxOf, type.boxQty);
    if (type.kind === 'ink' || type.kind === 'bucket') return pour(stack, target);
    remove(stack, 1);
    return true;
  }

  /** From an ink bottle into a marker, or from a bucket into the roller. */
  function pour(source: OwnedStack, target: unknown): boolean {
    const into = typeOf(source.key).kind === 'ink' ? 'marker' : 'roller';
    const worn = items.filter(({ slot, key }) => slot && typeOf(key).kind === into);
    const tool = target === undefined ? worn[0] : worn.find((other) => other === get(target));
    const { data } = typeOf(source.key);
    if (!tool || !data.rgb) return false;
    const left = source.ml ?? data.volumeMl;
    const room = typeOf(tool.key).data.capacityMl;
    const poured = Math.min(left, room);
    // Another colour replaces what was in it.
    Object.assign(tool, { ml: poured, paint: packPaint(data.rgb as Rgb, data.density) });
    if (poured < left) source.ml = left - poured;
    else remove(source, 1);
    return true;
  }

  function level(id: number): number | undefined {
    const stack = get(id);
    if (!stack) return undefined;
    const { kind, data } = typeOf(stack.key);
    if (kind === 'can') return stack.ml ?? data.volumeMl;
    if (kind === 'cap') return stack.ml ?? CAP_LIFE_S;
    return kind === 'roller' || kind === 'marker' ? (stack.ml ?? 0) : undefined;
  }

  /** What is in use leaves its stack; the others move to a place of their own. */
  function setLevel(id: number, ml: number) {
    const stack = get(id);
    if (!stack) return;
    if (stack.qty > 1) {
      const place = findFreeType(grid(), typeOf(stack.key));
      if (!place) return;
      items = [...items, { ...stack, ...place, id: newId(), qty: stack.qty - 1 }];
      stack.qty = 1;
    }
    stack.ml = ml;
  }

  /** The fields of the `inv` message that follow from the items. */
  function told(): Omit<Message, 't'> {
    const isFull = (key: string) => !findFreeType(grid(), typeOf(key));
    const carried = items.reduce((sum, stack) => sum + weightOf(stack, typeOf(stack.key)), 0);
    return {
      items: items.map(({ id, key: code, qty, col, row, slot, ml, paint, label }) => {
        const { kind } = typeOf(code);
        const lock = qty > 1 && !slot && (kind === 'can' || kind === 'cap') && isFull(code);
        return { id, code, qty, col: col + 1, row: row + 1, slot, fuel: ml ?? null, paint, label, lock };
      }),
      weight: {
        cur: carried,
        max: BARE_CARRY + (bagOf(items)?.carry ?? 0),
        over: 10,
        slow: 0.15,
        drain: 0.5,
      },
      rows: rowsOf(items),
    };
  }

  return {
    get,
    list: (): readonly OwnedStack[] => items,
    add,
    /** All of it or nothing. */
    addAll(pieces: Iterable<readonly [key: string, qty: number]>): boolean {
      const before = items;
      for (const [key, qty] of pieces) {
        if (add(key, qty)) continue;
        items = before;
        return false;
      }
      return true;
    },
    receive,
    remove,
    discard,
    exchange,
    move,
    split,
    equip,
    unequip,
    use,
    level,
    setLevel,
    told,
    /** Model and colour of an item in the hand. */
    tool(id: number): { code: string; color: string } | undefined {
      const stack = get(id);
      const type = stack && typeOf(stack.key);
      if (!stack || !type || type.kind === 'misc') return undefined;
      const color = paintCss(stack) ?? type.color;
      return { code: itemTypeOf(stack.key)?.toolCode ?? type.kind, color };
    },
    packed,
    worn: (slotId: string) => items.find(({ slot }) => slot === slotId),
    /** Takes pieces out of the backpack; false: there are not that many. */
    take(key: string, count: number): boolean {
      const stacks = packed(key);
      if (stacks.reduce((sum, { qty }) => sum + qty, 0) < count) return false;
      let left = count;
      for (const stack of stacks) {
        const taken = Math.min(left, stack.qty);
        left -= taken;
        remove(stack, taken);
      }
      return true;
    },
  };
}
