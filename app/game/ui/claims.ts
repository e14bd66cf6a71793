/** Which window Escape closes first when several are open. */
export const ESCAPE_ORDER = [
  'sticker',
  'phone',
  'modelEditor',
  'soundPanel',
  'npcPanel',
  'inventory',
  'loot',
  'npc',
  'lootList',
  'modTool',
  'modPanel',
  'builder',
  'reports',
  'moderation',
  'settings',
  'menu',
] as const;

/** Every window that can hold the input. A pump stays open at Escape. */
export type WindowName = (typeof ESCAPE_ORDER)[number] | 'fuel';

/**
 * What a window keeps from the game while it is open:
 * `all`     keys and pointer;
 * `walking` the pointer and every key but the walking ones (the inventory and most stations);
 * `pointer` the pointer and the keys of features, while walking goes on (builder);
 * `mouse`   the pointer alone: every key acts as ever (fuel pump);
 * `nothing` it only wants its turn at Escape (a sticker in hand, the small phone).
 */
export type Hold = 'all' | 'walking' | 'pointer' | 'mouse' | 'nothing';

export interface Claim {
  readonly held: boolean;
  /** Takes the input, or changes what an open window holds. */
  take(hold?: Hold): void;
  /** Gives the input back; what other windows hold stays held. */
  release(): void;
}

export interface InputClaims {
  /** Registers a window once; `close` ends it from outside: for Escape, or for another window. */
  window(name: WindowName, hold: Hold, close: () => void): Claim;
  /** Closes an open window as Escape would. */
  close(name: WindowName): void;
}
