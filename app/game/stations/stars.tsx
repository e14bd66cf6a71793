import { RARITIES, type Rarity } from '../ui/rarity';
import styles from './stars.module.css';

/** How rare something is, in the text size of its place. */
export function Stars({ rarity }: { rarity: Rarity }) {
  const lit = RARITIES.indexOf(rarity) + 1;
  return (
    <span class={styles.stars}>
      {'★'.repeat(lit)}
      <i>{'★'.repeat(RARITIES.length - lit)}</i>
    </span>
  );
}
