import type { InvWindow } from '../items/invWindows';
import type { ItemType } from '../items/itemTypes';
import type { Message } from '../wire';

/** A window at a counter: shop, bank, sticker printer … While it is open it counts as an open inventory. */
export interface StationWindow extends InvWindow {
  /** Opens for the dialog that was asked for; `onDialog` follows with the same dialog. */
  open(dialog: Message): void;
  /** Every dialog of its role while it is open. */
  onDialog?(dialog: Message): void;
  /**
   * Other answers by their sub-action. The open window has the first word; an answer that comes after closing still
   * reaches the window that knows its sub-action.
   */
  readonly answers?: Readonly<Record<string, (message: Message) => void>>;
}

/** A window that shows items. It hears all news about them, open or not. */
export interface ItemWindow extends InvWindow {
  /** The server's catalogue. */
  setTypes(rows: readonly ItemType[]): void;
  /** The bulk discounts that came with it. */
  setDiscounts?(list: unknown): void;
  /** An `inv` message. */
  setInventory(message: Message): void;
  /** Cash in the pocket. */
  setMoney(dollars: unknown): void;
  /** Pictures have come or changed. */
  refresh(): void;
}

/** Address of an item's picture; nothing: there is none, or not yet. */
export type PictureOf = (code: string) => string | null | undefined;

/** What a station window has of the game. */
export interface StationLink {
  /** The window stands open at a station. */
  isOpen(): boolean;
  /** Sends a wish to the station at which the window is open; false: not sent. */
  send(a: string, fields?: Record<string, unknown>): boolean;
  /** Told by the window when it has closed: the input goes back to the game. `isWaiting`: for the answer to a wish. */
  closed(isWaiting?: boolean): void;
}

/** One row of the table of stations. */
export interface Station {
  /** Roles of the server's dialogs that open the window. */
  roles: readonly string[];
  /** `walking`: the player can walk on under the window. */
  holds: 'walking' | 'all';
  /** Belongs to one station: dialogs of others don't reach it, and it closes when the player walks away. */
  near?: boolean;
  /** Nothing of the city is seen behind the window: its picture rests, and the window has the time. */
  covers?: boolean;
  make(link: StationLink): StationWindow;
}
