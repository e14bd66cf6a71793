import type { OwnedStack } from '../belongings';
import type { Family, Game, Player } from '../family';
import { ITEM_TYPES } from '../itemTypes';
import { inventoryFamily } from './inventory';

/** Applying takes this long, and longer the more it heals, s. */
const LEAST = 1.5;
const PER_HP = 0.05;

interface Applying {
  stack: OwnedStack['id'];
  heal: number;
  /** s */
  left: number;
}

const HEALING = new Map(
  ITEM_TYPES.filter(({ heal = 0 }) => heal > 0).map((type) => [type.code, type] as const),
);

/** What heals takes its time; the best of it is kept ready in the quick slot. */
export function medicineFamily(game: Game): Family {
  const inventory = game.use(inventoryFamily);
  const applying = new Map<Player, Applying>();
  const ready = new Map<string, string>();

  inventory.onUse(
    ({ code }) => HEALING.has(code),
    (player, { id }, { name, heal = 0 }) => {
      if (applying.has(player)) {
        player.send({ t: 'med', a: 'note', msg: 'One thing after the other' });
        return;
      }
      const left = LEAST + heal * PER_HP;
      applying.set(player, { stack: id, heal, left });
      player.send({ t: 'med', a: 'start', dur: left, name });
    },
  );

  function finish(player: Player, { stack, heal }: Applying): void {
    applying.delete(player);
    const own = inventory.of(player);
    const used = own.get(stack);
    if (used) {
      own.remove(used, 1);
      player.hp = Math.min(player.maxHp, player.hp + heal);
      inventory.tell(player);
    }
    player.send({ t: 'med', a: 'stop', msg: used ? 'That feels better' : 'You no longer have it' });
  }

  /** Once chosen it stays, dimmed when it has run out, until there is something else. */
  inventory.onChange((player) => {
    const counts = new Map<string, number>();
    for (const { key, qty, slot } of inventory.of(player).list())
      if (!slot && HEALING.has(key)) counts.set(key, (counts.get(key) ?? 0) + qty);
    const heal = (code: string) => HEALING.get(code)?.heal ?? 0;
    const [best] = [...counts.keys()].sort((a, b) => heal(b) - heal(a));
    if (best) ready.set(player.name, best);
    const code = ready.get(player.name);
    const { glyph, color } = HEALING.get(code ?? '') ?? {};
    player.send({ t: 'quick', code: code ?? null, qty: counts.get(code ?? '') ?? 0, glyph, color });
  });

  return {
    onTick(dt) {
      for (const [player, what] of applying) {
        what.left -= dt;
        if (what.left <= 0) finish(player, what);
      }
    },
    onLeave: (player) => void applying.delete(player),
  };
}
