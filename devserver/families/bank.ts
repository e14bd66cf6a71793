import { wholeIn } from '../checks';
import type { Family, Game } from '../family';
import { countersFamily, Refusal } from './counters';
import { moneyFamily } from './money';

/** More than the field of the client takes. */
const MAX_AMOUNT = 1e10;

/** Bankers move money between pocket and account. */
export function bankFamily(game: Game): Family {
  const counters = game.use(countersFamily);
  const money = game.use(moneyFamily);
  const dollars = (amount: number) => `$${amount.toLocaleString('en-US')}`;

  counters.serve('bank', {
    dialog: (player) => ({ ...money.of(player.name) }),
    wishes: {
      bk_dep(player, message, station) {
        const amount = wholeIn(message, 'amount', 1, MAX_AMOUNT);
        if (!money.pay(player, -amount)) throw new Refusal('You do not have that much cash');
        money.book(player.name, amount);
        counters.tell(player, station);
        counters.ok(player, `${dollars(amount)} deposited`);
      },
      bk_wd(player, message, station) {
        const amount = wholeIn(message, 'amount', 1, MAX_AMOUNT);
        if (!money.book(player.name, -amount)) throw new Refusal('Not enough Vault balance');
        money.pay(player, amount);
        counters.tell(player, station);
        counters.ok(player, `${dollars(amount)} withdrawn`);
      },
    },
  });
  return {};
}
