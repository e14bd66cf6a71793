import type { Family, Game, Player } from '../family';

const START = { cash: 480, bank: 2500 };

/** What a movement of an account was for. */
export interface BookEntry {
  kind: 'deposit' | 'withdraw' | 'sent' | 'received' | 'trade_buy' | 'trade_sell';
  /** Who was on the other side. */
  other?: string;
  note?: string;
}

/** Movements that are remembered for each account. */
const REMEMBERED = 50;

export interface MoneyFamily extends Family {
  /** Whole dollars in the pocket, and on the account. */
  of(name: string): Readonly<{ cash: number; bank: number }>;
  /** Adds to the pocket, or takes from it; false: there is not that much, and nothing changes. */
  pay(player: Player, dollars: number): boolean;
  /** Changes an account, also of somebody who is away; false: there is not that much. */
  book(name: string, dollars: number, entry: BookEntry): boolean;
  /** The movements of an account, the newest first. */
  movements(name: string): readonly object[];
}

/** Everybody's dollars. */
export function moneyFamily(_game: Game): MoneyFamily {
  const movements = new Map<string, object[]>();
  const purses = new Map<string, { cash: number; bank: number }>();

  function purseOf(name: string) {
    const purse = purses.get(name) ?? { ...START };
    purses.set(name, purse);
    return purse;
  }

  function change(purse: { cash: number; bank: number }, pocket: 'cash' | 'bank', by: number): boolean {
    if (purse[pocket] + by < 0) return false;
    purse[pocket] += by;
    return true;
  }

  return {
    of: purseOf,
    pay(player, dollars) {
      const purse = purseOf(player.name);
      if (!change(purse, 'cash', dollars)) return false;
      player.send({ t: 'money', money: purse.cash });
      return true;
    },
    book(name, dollars, entry) {
      if (!change(purseOf(name), 'bank', dollars)) return false;
      const list = movements.get(name) ?? [];
      list.unshift({ ...entry, amt: dollars, ts: Math.floor(Date.now() / 1000) });
      movements.set(name, list.slice(0, REMEMBERED));
      return true;
    },
    movements: (name) => movements.get(name) ?? [],
  };
}
