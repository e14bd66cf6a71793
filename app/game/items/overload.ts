import { isRecord } from '../reading';
import { clamp, toNumber } from '../sim/math';

/** What carrying too much costs. */
export interface Overload {
  /** As a share of what can be carried. */
  excess: number;
  /** Share of the speed that is lost, and of stamina that goes on top. */
  slow: number;
  drain: number;
}

/** From the `weight` record of an `inv` message; nothing while the load can be carried. */
export function overloadOf(weight: unknown): Overload | undefined {
  if (!isRecord(weight)) return undefined;
  const max = toNumber(weight.max);
  const tooMuch = toNumber(weight.cur) - max;
  if (!(tooMuch > 0)) return undefined;
  const share = clamp(tooMuch / (toNumber(weight.over) || 10), 0, 1);
  return {
    excess: tooMuch / (max || 1),
    slow: toNumber(weight.slow, 0.15) * share,
    drain: toNumber(weight.drain, 0.5) * share,
  };
}

export function overloadTexts({ excess, slow, drain }: Overload): readonly string[] {
  const percent = (share: number) => `${Math.round(share * 100)} %`;
  return [`⚖ Overloaded +${percent(excess)}`, `−${percent(slow)} speed · +${percent(drain)} stamina drain`];
}
