import styles from './badges.module.css';
import { makerShort } from './catalogue';

export const Maker = ({ maker }: { maker: string }) => <b class={styles.maker}>{makerShort(maker)}</b>;

export const Rebate = ({ percent }: { percent: number }) =>
  percent > 0 ? <em class={styles.rebate}>−{percent}%</em> : null;
