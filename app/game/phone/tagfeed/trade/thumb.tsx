import { useState } from 'preact/hooks';
import styles from './trade.module.css';

/** An item's picture; its first letter while there is none. */
export function Thumb({ name, code, src }: { name: string; code: string; src: string | null }) {
  const [broken, setBroken] = useState('');
  return (
    <i class={styles.thumb}>
      {src && src !== broken ? (
        <img src={src} alt="" onError={() => setBroken(src)} />
      ) : (
        ((name || code)[0] ?? '?').toUpperCase()
      )}
    </i>
  );
}
