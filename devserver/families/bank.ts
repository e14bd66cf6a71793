/*
 * Lets players move money at a banker's counter and send it to each other by phone. The counter's
 * wishes refuse by throwing `Refusal`, while the phone gets its refusal as an `err` message of
 * type `bank`. Both change balances through the money family, and in both the side that may lack
 * the money is charged first, so a refusal leaves nothing half done.
 */
import { Nonsense, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { countersFamily, Refusal } from './counters';
import { moneyFamily } from './money';

/** More than the field of the client takes. */
const MAX_AMOUNT = 1e10;

/** Bankers move money between pocket and account, the phone from account to account. */
export function bankFamily(game: Game): Family {
  const counters = game.use(countersFamily);
  const money = game.use(moneyFamily);
  /** Everybody who has ever logged in. */
  const customers = new Set<string>();
  const dollars = (amount: number) => `$${amount.toLocaleString('en-US')}`;

  counters.serve('bank', {
    dialog: (player) => ({ ...money.of(player.name) }),
    wishes: {
      bk_dep(player, message, station) {
        const amount = wholeIn(message, 'amount', 1, MAX_AMOUNT);
        // Cash goes first: with 80 in the pocket a deposit of 81 ends here, before anything is
        // booked.
        if (!money.pay(player, -amount)) throw new Refusal('You do not have that much cash');
        money.book(player.name, amount, { kind: 'deposit' });
        counters.tell(player, station);
        counters.ok(player, `${dollars(amount)} deposited`);
      },
      bk_wd(player, message, station) {
        const amount = wholeIn(message, 'amount', 1, MAX_AMOUNT);
        // The account is the side that can fall short here, so it is charged before cash is handed
        // out.
        if (!money.book(player.name, -amount, { kind: 'withdraw' }))
          throw new Refusal('Not enough Vault balance');
        money.pay(player, amount);
        counters.tell(player, station);
        counters.ok(player, `${dollars(amount)} withdrawn`);
      },
    },
  });

  function tell(player: Player): void {
    const { bank: bal, cash } = money.of(player.name);
    player.send({ t: 'bank', a: 'state', bal, cash, tx: money.movements(player.name) });
  }

  const answer = (player: Player, a: 'ok' | 'err' | 'note', msg: string) =>
    player.send({ t: 'bank', a, msg });

  // Returns the reason for a refusal, or undefined once the money has moved.
  function transfer(player: Player, to: string, amount: number, note: string): string | undefined {
    const other = [...customers].find((name) => name.toLowerCase() === to.toLowerCase());
    if (!other) return `There is no player called ${to}`;
    // Compared with the stored name, so that writing one's own name in other capitals doesn't get
    // past it.
    if (other === player.name) return 'You cannot send money to yourself';
    if (!money.book(player.name, -amount, { kind: 'sent', other, note })) return 'Not enough Vault balance';
    money.book(other, amount, { kind: 'received', other: player.name, note });
    // The money is booked whether or not the receiver is online; the loop merely brings him the
    // note and his new balance.
    for (const online of game.players.values()) {
      if (online.name !== other) continue;
      answer(online, 'note', `${player.name} sent you ${dollars(amount)}${note && `: ${note}`}`);
      tell(online);
    }
    return undefined;
  }

  return {
    // Names stay after their players leave, so money can be sent to somebody who is offline.
    onJoin: ({ name }) => void customers.add(name),
    messages: {
      bank(player, message) {
        if (message.a === 'state') return tell(player);
        if (message.a !== 'send') throw new Nonsense('bank.a');
        const to = textOf(message, 'to', 24);
        const amount = wholeIn(message, 'amount', 1, MAX_AMOUNT);
        const refusal = transfer(player, to, amount, textOf(message, 'note', 40));
        if (refusal) answer(player, 'err', refusal);
        else answer(player, 'ok', `${dollars(amount)} sent to ${to}`);
        // Sent after a refusal as well, so the phone shows the balance as it stands.
        tell(player);
      },
    },
  };
}
