import { clamp, toNumber } from '../sim/math';
import { fmtClock } from '../ui/format';

/** A vehicle as the workshop's dialog lists it; times in s, prices in dollars. */
export interface GarageVehicle {
  id: number;
  name: string;
  /** The player sits on it. */
  mounted: boolean;
  /** It stands in the workshop. */
  here: boolean;
  /** m */
  dist: number;
  hp: number;
  max: number;
  /** Of a repair. */
  cost: number;
  /** It may be stored as an item. */
  stow: boolean;
  /** How long it takes to bring or store it, and the price of doing so at once. */
  wait: number;
  fee: number;
  /** What is being done with it, and for how long still when the dialog was sent. */
  job: { mode: 'store' | 'spawn'; left: number } | null;
}

/** A button of a vehicle; without a wish it can't be pressed. */
export interface GarageButton {
  /** What it is for; its text counts down. */
  key: string;
  text: string;
  main?: boolean;
  wish?: { a: string; rush?: 1 };
}

/** What was pressed for a vehicle. */
export type GarageWish = NonNullable<GarageButton['wish']> & Pick<GarageVehicle, 'id'>;

export function readVehicle(row: Record<string, unknown>): GarageVehicle {
  const job = row.job as { mode?: unknown; left?: unknown } | null | undefined;
  return {
    id: toNumber(row.id),
    name: String(row.name ?? ''),
    mounted: Boolean(row.mounted),
    here: Boolean(row.here),
    dist: toNumber(row.dist),
    hp: toNumber(row.hp),
    max: toNumber(row.max),
    cost: toNumber(row.cost),
    stow: Boolean(row.stow),
    wait: toNumber(row.wait),
    fee: toNumber(row.fee),
    job: job ? { mode: job.mode === 'store' ? 'store' : 'spawn', left: toNumber(job.left) } : null,
  };
}

export function placeOf({ mounted, here, dist }: GarageVehicle): string {
  if (mounted) return 'du sitzt darauf';
  return here ? 'in der Garage' : `ca. ${dist} m entfernt`;
}

export function conditionOf({ hp, max, here, mounted }: GarageVehicle): {
  share: number;
  color: string;
  text: string;
} {
  const share = max > 0 ? clamp(hp / max, 0, 1) : 1;
  const color = share < 0.25 ? '#ff6b6b' : share < 0.6 ? '#ffc857' : '#3ddc84';
  const state = hp <= 0 ? 'Kaputt' : `Zustand ${Math.round(share * 100)} %`;
  const whole = here && !mounted && hp >= max;
  return { share, color, text: whole ? `${state} · keine Reparatur nötig` : state };
}

/** Whether a wish can be made in the same way still. */
export function isOffered(
  vehicles: readonly GarageVehicle[],
  { id, a, rush }: GarageWish,
  money: number,
): boolean {
  const vehicle = vehicles.find((other) => other.id === id);
  const buttons = vehicle ? buttonsOf(vehicle, money, 0) : [];
  return buttons.some(({ wish }) => wish?.a === a && wish.rush === rush);
}

/** What can be done with a vehicle, `passed` seconds after the dialog came. */
export function buttonsOf(vehicle: GarageVehicle, money: number, passed: number): GarageButton[] {
  const { mounted, here, hp, max, cost, stow, wait, fee, job } = vehicle;
  const buttons: GarageButton[] = [];
  const add = (text: string, allowed: boolean, a: string, more: { main?: boolean; rush?: 1 } = {}) => {
    const { main, ...fields } = more;
    buttons.push({ key: `${a} ${more.rush}`, text, main, wish: allowed ? { a, ...fields } : undefined });
  };
  if (here && hp < max) add(`Reparieren (${cost} $)`, money >= cost, 'repair', { main: true });
  if (mounted) return buttons;
  if (here) add('Als Item einlagern', stow, 'store');
  else if (job) {
    const label = job.mode === 'store' ? 'Item' : 'Garage';
    const left = Math.max(0, job.left - Math.floor(passed));
    const text = left > 0 ? `${label}: noch ${fmtClock(left)}` : `Abholen (${label})`;
    add(text, left === 0, 'collect', { main: true });
    add(`Sofort (${fee} $)`, left > 0 && money >= fee, job.mode, { rush: 1 });
  } else {
    add(`In Garage stellen · ${fmtClock(wait)}`, true, 'spawn', { main: hp >= max });
    add(`Als Item einlagern · ${fmtClock(wait)}`, stow, 'store');
    add(`Sofort holen (${fee} $)`, stow && money >= fee, 'store', { rush: 1 });
  }
  return buttons;
}
