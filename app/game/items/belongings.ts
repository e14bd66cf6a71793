import type { ItemIcons } from '../models/itemIcons';
import type { InputClaims } from '../ui/claims';
import type { ActionKeys } from '../ui/keys';
import type { Toast } from '../ui/toast';
import type { Send } from '../wire';
import type { Stack, StackId } from './backpackGrid';
import { createInventory, type Inventory } from './inventory';
import { stackOf } from './inventoryModel';
import { createInvWindows, type InvWindows } from './invWindows';
import type { Pictures } from './itemPicture';
import { isStickerKey } from './itemTypes';
import { loadRack, type Rack, saveRack } from './sprayRack';
import { createStickPlacing, type StickPlacing, type WallPoint } from './stickPlacing';

/** The painting gear, as far as it shares the player's items. */
export interface PaintingGear {
  setRack(rack: Rack): void;
  levels(): ReadonlyMap<StackId, number>;
  /** Place of the cap in use among the catalogue's caps; −1: none. */
  capInUse(): number;
  stickerIcon(stack: { id: number; paint: string | null }): string | undefined;
  setStickerArtHook(hook: () => void): void;
}

export interface BelongingsEnv {
  input: InputClaims & { readonly pointerTaken: boolean; readonly keysTaken: boolean };
  keys: ActionKeys;
  send: Send;
  toast: Toast;
  playing(): boolean;
  gear: PaintingGear;
  icons: Pick<ItemIcons, 'itemIcon' | 'onPictures' | 'onRefresh'>;
  pickWall(reach: number): WallPoint | undefined;
  /** Name and rank in the window's head. */
  player(): { name: string; rank: unknown };
}

export interface Belongings {
  /** Pictures of items, for other windows too. */
  pictures: Required<Pictures>;
  inventory: Inventory;
  invWindows: InvWindows;
  stick: StickPlacing;
}

/** What the player owns: the inventory, the sticker taken from it, and the rack it fills for painting. */
export function createBelongings(env: BelongingsEnv): Belongings {
  const { send, gear, icons } = env;
  const wish = (a: string, fields: Record<string, unknown>) => void send({ t: 'inv', a, ...fields });

  const pictures = { getIcon: icons.itemIcon, getStickerIcon };
  const inventory: Inventory = createInventory({
    ...pictures,
    allowSwap: true,
    onToggle(open) {
      if (open) inventory.setPlayer(env.player());
      invWindows.holdInput(open);
    },
    onMove: (id, col, row, swapWith) => wish('move', { id, col, row, swapWith }),
    onEquip: (id, slot) => wish('equip', { id, slot }),
    onUnequip: (id, col, row) => wish('unequip', { id, col, row }),
    onDrop: (id) => wish('drop', { id }),
    onDelete: (id) => wish('delete', { id }),
    onSplit: (id, qty, col, row) => wish('split', { id, qty, col, row }),
    onUse(id, target) {
      const stack = stackOf({ items: inventory.items }, id);
      if (stack && isStickerKey(stack.key)) {
        invWindows.setInv(false);
        stick.startStick(id);
      } else wish('use', { id, target });
    },
    onRackSet() {
      const rack = inventory.getRack();
      saveRack(rack);
      gear.setRack(rack);
    },
    keys: env.keys,
  });

  const invWindows = createInvWindows({
    input: env.input,
    inventory,
    playing: env.playing,
    beforeOpen() {
      inventory.setCanMl(gear.levels());
      inventory.setState({ capIndex: gear.capInUse() });
    },
  });

  const stick = createStickPlacing({
    input: env.input,
    send,
    toast: env.toast,
    pickWall: env.pickWall,
    mayStick: () => env.playing() && !env.input.pointerTaken,
  });

  function getStickerIcon({ id, paint }: Stack) {
    try {
      return gear.stickerIcon({ id: Number(id), paint });
    } catch {
      return undefined;
    }
  }

  env.keys.onKey(
    () => env.keys.inventoryKey().code,
    () => {
      if (invWindows.invOpen) invWindows.setInv(false);
      else if (!env.input.keysTaken) invWindows.setInv(true);
    },
    { inWindows: true },
  );

  let waiting = false;
  /** Pictures and motifs come one by one; the windows are drawn once for all that came before a frame. */
  function redrawSoon() {
    if (waiting) return;
    waiting = true;
    requestAnimationFrame(() => {
      waiting = false;
      for (const window of [inventory, ...invWindows.stations]) window.refresh?.();
    });
  }
  gear.setStickerArtHook(redrawSoon);
  icons.onPictures(redrawSoon);
  icons.onRefresh(redrawSoon);

  const rack = loadRack();
  inventory.setState({ rack });
  gear.setRack(rack);
  return { pictures, inventory, invWindows, stick };
}
