import { ROLLER_REACH } from '../../paint/itemDefs';
import { fmtCents, fmtKg, fmtShort } from '../../ui/format';
import { massOf } from '../goods';
import { isPaint, type Ware } from './catalogue';

/** "Content 0.4 L ($ 30.00 / 1 L)", or the weight of what holds no paint. */
export function contentLine(ware: Ware, price: number): string {
  const litres = (ware.canMl ?? 0) / 1000;
  if (!isPaint(ware) || litres <= 0) return `Weight ${fmtKg(massOf(ware, 1))}`;
  return `Content ${litres} L ($ ${fmtCents(price / litres)} / 1 L)`;
}

type Stat = readonly [label: string, value: string];

/** What the page of a product lists. */
export function statsOf(ware: Ware): readonly Stat[] {
  const { w, h, max = 0, ammoDmg: damage = 0 } = ware;
  const more = (label: string, value: number | undefined, text: (value: number) => string): Stat[] =>
    value && value > 0 ? [[label, text(value)]] : [];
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
    ...(max > 1 ? [['Stack', `up to ${max}`] as const] : []),
  ];
}

function gearStats(ware: Ware): readonly Stat[] {
  const { spray, roller, canMl = 0, canBar = 0, canDensity = 0, capSize = 0 } = ware;
  const { rollerMl = 0, rollerSec = 0, rollerWidth = 0, barLen = 0 } = ware;
  const paint = `${canMl} ml · ${canDensity.toFixed(1)}× opacity`;
  if (spray === 'can') return [['Can', `${canMl} ml · ${canBar} bar`]];
  if (spray === 'cap') return [['Cap', `${capSize} mm`]];
  switch (roller) {
    case 'roller':
      return [['Roller', `${rollerWidth} cm · ${rollerMl} ml · ${rollerSec} s`]];
    case 'marker': {
      const tip = fmtShort(rollerWidth * 10, 2);
      const filled = `${rollerMl} ml · ${rollerSec} s of writing`;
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
