import type { InvWindows } from '../../items/invWindows';
import type { Pictures } from '../../items/itemPicture';
import type { Toast } from '../../ui/toast';
import type { Message, Send } from '../../wire';
import { createStash, type Stash, type StashOptions } from './stash';

export interface StashAccessEnv {
  send: Send;
  playing(): boolean;
  invWindows: Pick<InvWindows, 'stations' | 'invOpen' | 'setInv' | 'holdInput'>;
  toast: Toast;
  pictures: Pictures;
  keys: StashOptions['keys'];
  /** The own name. */
  player(): string;
}

export interface StashAccess {
  window: Stash;
  /** The server lets the player at his shelf, since he stands before it. */
  readonly vaultOk: boolean;
  openStash(): void;
  /** A `vault` message. */
  onVaultMsg(message: Message): void;
}

/** When the own shelf may be opened, and what is said to the server there. */
export function createStashAccess({ send, invWindows, ...env }: StashAccessEnv): StashAccess {
  let vaultOk = false;

  const tell = (a: string, fields = {}) => send({ ...fields, t: 'vault', a });
  /** Places on the wire count from 1. */
  const at = (place?: { col: number; row: number }) => place && { col: place.col + 1, row: place.row + 1 };

  const window = createStash({
    ...env.pictures,
    keys: env.keys,
    onOpen: () => tell('open'),
    onPut: (id, tab, place) => tell('put', { id, tab, ...at(place) }),
    onTake: (id, place) => tell('take', { id, ...at(place) }),
    onMove: (id, place) => tell('move', { id, ...at(place) }),
    onSplit: (id, qty, place) => tell('split', { id, qty, ...at(place) }),
    onBuy: () => tell('buytab'),
    onClose: () => invWindows.holdInput(false),
  });
  invWindows.stations.push(window);

  /** Another window may be open by now, which it is not about. */
  function refuse(text: string) {
    if (window.isOpen) window.notice(text);
    else env.toast(`Stash: ${text}`);
  }

  return {
    window,
    get vaultOk() {
      return vaultOk;
    },
    openStash() {
      if (!env.playing() || !vaultOk || window.isOpen) return;
      if (invWindows.invOpen) invWindows.setInv(false);
      invWindows.holdInput(true);
      window.setPlayer({ name: env.player() || 'Player' });
      window.open();
    },
    onVaultMsg(message) {
      if (message.a === 'access') {
        vaultOk = Boolean(message.ok);
        if (vaultOk) window.prepare();
        else window.close();
      } else if (message.a === 'state') window.setVault(message);
      else if (message.a === 'err') {
        window.refused();
        if (message.msg) refuse(String(message.msg));
      }
    },
  };
}
