import { RARITIES, type Rarity } from '../../ui/rarity';
import styles from './badges.module.css';
import { makerShort } from './catalogue';

export function Stars({ rarity }: { rarity: Rarity }) {
  const lit = RARITIES.indexOf(rarity) + 1;
  return (
    <span class={styles.stars}>
      {'★'.repeat(lit)}
      <i>{'★'.repeat(RARITIES.length - lit)}</i>
    </span>
  );
}

export const Maker = ({ maker }: { maker: string }) => <b class={styles.maker}>{makerShort(maker)}</b>;

export const Rebate = ({ percent }: { percent: number }) =>
  percent > 0 ? <em class={styles.rebate}>−{percent}%</em> : null;
