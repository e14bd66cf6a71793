import type { MoveTable } from '../../app/game/sim/types';
import type { Family, Game, Player } from '../family';
import { MAX_HP, MOVE } from '../gameRules';

/** Values of a player that an administrator may change: default, least and greatest. */
const SPEC = new Map<string, readonly [start: number, min: number, max: number]>([
  ['maxHp', [MAX_HP, 1, 1000]],
  ['speed', [MOVE.speed, 0.5, 20]],
  ['sprintMult', [MOVE.sprintMult, 1, 5]],
  ['crouchMult', [MOVE.crouchMult ?? 1, 0.1, 1]],
  ['backMult', [MOVE.backMult ?? 1, 0.1, 1]],
  ['staminaMax', [MOVE.staminaMax, 1, 1000]],
  ['sprintDrain', [MOVE.sprintDrain, 0, 100]],
  ['staminaRegen', [MOVE.staminaRegen, 0, 200]],
  ['sprintResume', [MOVE.sprintResume, 0, 100]],
  ['jumpVel', [MOVE.jumpVel, 0, 20]],
  ['gravity', [MOVE.gravity, 1, 50]],
  ['jumpCost', [MOVE.jumpCost, 0, 100]],
  ['climbCost', [MOVE.climbCost, 0, 100]],
]);

export interface ValuesFamily extends Family {
  readonly spec: Readonly<Record<string, readonly [number, number, number]>>;
  /** What holds for a player now, by key. */
  of(player: Player): Readonly<Record<string, number>>;
  /** Changes some of them, by key; answers what is wrong with it. */
  set(player: Player, changes: Readonly<Record<string, unknown>>): string | undefined;
  reset(player: Player): void;
  /** How he moves before his load slows him down. */
  movesOf(player: Player): MoveTable;
  /** Lets him move like this from now on, and tells his client. */
  apply(player: Player, moves: MoveTable): void;
}

/** How fast and strong each player is. */
export function valuesFamily(game: Game): ValuesFamily {
  const changed = new Map<string, Readonly<Record<string, number>>>();
  const starts = Object.fromEntries([...SPEC].map(([key, [start]]) => [key, start]));
  const told = new WeakMap<Player, string>();

  const of = ({ name }: Player) => ({ ...starts, ...changed.get(name) });

  function take(player: Player, values: Readonly<Record<string, number>>): void {
    changed.set(player.name, values);
    player.maxHp = of(player).maxHp;
    player.hp = Math.min(player.hp, player.maxHp);
  }

  return {
    spec: Object.fromEntries(SPEC),
    of,
    set(player, changes) {
      const next = { ...changed.get(player.name) };
      for (const [key, value] of Object.entries(changes)) {
        const limits = SPEC.get(key);
        if (!limits || typeof value !== 'number') return `„${key}“ gibt es nicht`;
        const [, min, max] = limits;
        if (!(value >= min && value <= max)) return `${key}: erlaubt sind ${min} bis ${max}`;
        next[key] = value;
      }
      take(player, next);
      return undefined;
    },
    reset: (player) => take(player, {}),
    movesOf(player) {
      const { maxHp: _, ...moves } = changed.get(player.name) ?? {};
      return Object.keys(moves).length > 0 ? { ...game.world.MV, ...moves } : game.world.MV;
    },
    apply(player, moves) {
      player.world.MV = moves;
      const message = { t: 'stats', move: moves, maxHp: player.maxHp, speed: moves.speed };
      const text = JSON.stringify(message);
      if (told.get(player) === text) return;
      told.set(player, text);
      player.send(message);
    },
    onJoin(player) {
      player.maxHp = of(player).maxHp;
      player.hp = player.maxHp;
    },
  };
}
