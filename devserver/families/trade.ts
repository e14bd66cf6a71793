/*
 * Serves the buying and selling wishes of two counters. Both read a list of lines from one
 * message, change the backpack first and the cash after it, then send the new backpack and a
 * closing message. A purchase goes through whole or is refused, whereas a sale skips the lines it
 * cannot carry out and reports how many went through.
 */
import { capSellPrice } from '../../app/game/paint/itemDefs';
import { linePrice, MAX_LINES, MAX_QTY } from '../../app/game/stations/shop/prices';
import { fmtMoney, fmtWhole } from '../../app/game/ui/format';
import type { Message } from '../../app/game/wire';
import type { OwnedStack } from '../belongings';
import { listOf, Nonsense, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { DISCOUNTS, itemTypeOf } from '../itemTypes';
import { countersFamily, Refusal } from './counters';
import { inventoryFamily } from './inventory';
import { moneyFamily } from './money';

/** Traders sell, trading stations buy. */
export function tradeFamily(game: Game): Family {
  const counters = game.use(countersFamily);
  const inventory = game.use(inventoryFamily);
  const money = game.use(moneyFamily);

  /** All or nothing. */
  function buy(player: Player, message: Message) {
    // Keyed by code, so a code listed twice counts once, with the quantity of its last line.
    const wanted = new Map(
      linesOf(message).map((line) => [textOf(line, 'code', 64), wholeIn(line, 'qty', 1, MAX_QTY)]),
    );
    let total = 0;
    for (const [code, qty] of wanted) {
      const price = itemTypeOf(code)?.buy ?? 0;
      if (price <= 0) throw new Refusal(`${itemTypeOf(code)?.name ?? code} is not for sale`);
      total += linePrice(price, qty, DISCOUNTS);
    }
    // With a total of 120 and cash of 100, lacking is 20 and the purchase is refused before the
    // backpack is touched.
    const lacking = total - money.of(player.name).cash;
    if (lacking > 0) throw new Refusal(`You are ${fmtMoney(lacking)} short`);
    // Has to come before the payment: when the stacks do not fit, no cash has been taken yet.
    if (!inventory.of(player).addAll(wanted)) throw new Refusal('Not enough room in your backpack');
    money.pay(player, -total);
    inventory.tell(player);
    const pieces = [...wanted.values()].reduce((sum, qty) => sum + qty, 0);
    counters.ok(player, `${pieces === 1 ? '1 item' : `${pieces} items`} bought for ${fmtMoney(total)}`);
  }

  const unitPrice = ({ key, ml }: OwnedStack) => {
    // An unknown type is worth 0, which makes sell skip the stack. Only for a spray cap with a
    // price does the content in ml count.
    const { spray, sell = 0 } = itemTypeOf(key) ?? {};
    return spray === 'cap' && sell > 0 ? capSellPrice(sell, ml) : sell;
  };

  /** Line by line: what is not there any more keeps nothing else from being sold. */
  function sell(player: Player, message: Message) {
    const own = inventory.of(player);
    const lines = linesOf(message);
    let sold = 0;
    let total = 0;
    for (const line of lines) {
      const stack = own.get(wholeIn(line, 'item', 1, Number.MAX_SAFE_INTEGER));
      const qty = wholeIn(line, 'qty', 1, MAX_QTY);
      // A line that asks for more than the stack holds is skipped whole: 5 wanted of 3 sells none.
      // Stacks that sit in a slot are left alone as well.
      if (!stack || stack.slot || stack.qty < qty || unitPrice(stack) <= 0) continue;
      sold++;
      total += unitPrice(stack) * qty;
      own.remove(stack, qty);
    }
    money.pay(player, total);
    inventory.tell(player);
    if (sold === lines.length) counters.ok(player, `$${fmtWhole(total)} paid out`);
    else counters.err(player, `Only ${sold} of ${lines.length} stacks taken: $${fmtWhole(total)} paid out`);
  }

  counters.serve('shop', { dialog: () => ({}), wishes: { buybatch: buy } });
  counters.serve('trade', { dialog: () => ({}), wishes: { sellbatch: sell } });
  return {};
}

function linesOf(message: Message): Message[] {
  const lines = listOf(message, 'lines', MAX_LINES);
  if (lines.length === 0) throw new Nonsense(`${message.a}.lines`);
  return lines.map((line) => {
    if (typeof line !== 'object' || line === null) throw new Nonsense(`${message.a}.lines`);
    // Set after the spread, so this t replaces one that came with the line.
    return { ...line, t: `${message.a}.lines` };
  });
}
