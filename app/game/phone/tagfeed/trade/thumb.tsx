import { Picture } from '../../../items/itemPicture';
import styles from './trade.module.css';

/** An item's picture; its first letter while there is none. */
export const Thumb = ({ name, code, src }: { name: string; code: string; src: string | null }) => (
  <i class={styles.thumb}>
    <Picture src={src}>{([...(name || code)][0] ?? '?').toUpperCase()}</Picture>
  </i>
);
