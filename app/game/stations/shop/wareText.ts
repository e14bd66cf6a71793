import { ROLLER_REACH } from '../../paint/itemDefs';
import { toNumber } from '../../sim/math';
import { fmtCents, fmtKg, fmtShort } from '../../ui/format';
import { massOf } from '../goods';
import { isPaint, type Ware } from './catalogue';

/** "Content 0.4 L ($ 30.00 / 1 L)", or the weight of what holds no paint. */
export function contentLine(ware: Ware, price: number): string {
  const litres = toNumber(ware.canMl) / 1000;
  if (!isPaint(ware) || litres <= 0) return `Weight ${fmtKg(massOf(ware, 1))}`;
  return `Content ${litres} L ($ ${fmtCents(price / litres)} / 1 L)`;
}

type Stat = readonly [label: string, value: string];

/** What the page of a product lists. */
export function statsOf(ware: Ware): readonly Stat[] {
  const { w, h } = ware;
  const more = (label: string, value: number | undefined, text: (value: number) => string): Stat[] =>
    toNumber(value) > 0 ? [[label, text(value!)]] : [];
  const damage = toNumber(ware.ammoDmg);
  return [
    ['Weight', fmtKg(massOf(ware, 1))],
    ...(w || h ? [['Size', `${w || 1}×${h || 1}`] as const] : []),
    ...gearStats(ware),
    ...more('Heals', ware.heal, (hp) => `${hp} HP`),
    ...more('Armor', ware.armor, (share) => `${Math.round(share * 100)} %`),
    ...more('Health', ware.hpBonus, (hp) => `+${hp} HP`),
    ...(damage ? [['Ammo', `${damage > 0 ? '+' : ''}${damage} dmg`] as const] : []),
    ...more('Carry', ware.carry, (kg) => `+${kg} kg`),
    ...more('Space', ware.slots, (cells) => `+${cells} cells`),
    ...more('Tank', ware.tank, (litres) => `${litres} l`),
    ...more('Repair', ware.repair, (share) => `${Math.round(share * 100)} %`),
    ...(toNumber(ware.max) > 1 ? [['Stack', `up to ${ware.max}`] as const] : []),
  ];
}

function gearStats({ spray, roller, canMl, canBar, canDensity, capSize, ...ware }: Ware): readonly Stat[] {
  const { rollerMl, rollerSec } = ware;
  const rollerWidth = toNumber(ware.rollerWidth);
  const barLen = toNumber(ware.barLen);
  const paint = `${canMl ?? 0} ml · ${toNumber(canDensity).toFixed(1)}× opacity`;
  if (spray === 'can') return [['Can', `${canMl ?? 0} ml · ${canBar ?? 0} bar`]];
  if (spray === 'cap') return [['Cap', `${capSize ?? 0} mm`]];
  switch (roller) {
    case 'roller':
      return [['Roller', `${rollerWidth} cm · ${rollerMl ?? 0} ml · ${rollerSec ?? 0} s`]];
    case 'marker': {
      const tip = fmtShort(rollerWidth * 10, 2);
      const filled = `${rollerMl ?? 0} ml · ${rollerSec ?? 0} s of writing`;
      return [['Marker', `${tip} mm tip · ${filled} · empty, fill it with ink`]];
    }
    case 'ink':
      return [['Ink', paint]];
    case 'bucket':
      return [['Bucket', paint]];
    case 'bar': {
      const reach = (ROLLER_REACH + barLen).toFixed(1);
      return [['Telescope bar', `+${barLen.toFixed(1)} m extra reach · ${reach} m max with roller`]];
    }
    default:
      return [];
  }
}
