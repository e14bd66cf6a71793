import { Panel } from '../../ui/controls';
import { rarityClass } from '../../ui/itemTile';
import { RARITY_LABELS } from '../../ui/rarity';
import { Strip } from '../../ui/strip';
import { Maker } from './badges';
import styles from './browse.module.css';
import type { ShopActions, ShopState } from './shopState';

interface BrowseProps {
  state: ShopState;
  act: ShopActions;
}

export const CategoryBar = ({ state: { catalogue, wanted }, act }: BrowseProps) => (
  <nav class={styles.bar} aria-label="Categories">
    <Strip class={styles.cats}>
      {[null, ...catalogue.cats].map((cat) => (
        <button
          key={cat}
          type="button"
          data-on={cat === wanted.cat || undefined}
          onClick={() => act.look({ cat })}
        >
          {cat ?? 'All'}
        </button>
      ))}
    </Strip>
  </nav>
);

export function Sidebar({ state: { catalogue, wanted }, act }: BrowseProps) {
  const all = { value: null, count: catalogue.wares.length };
  return (
    <aside class={styles.sidebar}>
      {catalogue.makers.length > 0 && (
        <Panel title="Manufacturer">
          <div class={styles.choices}>
            {[all, ...catalogue.makers].map(({ value: maker, count }) => (
              <button
                key={maker}
                type="button"
                data-on={maker === wanted.maker || undefined}
                onClick={() => act.look({ maker })}
              >
                {maker && <Maker maker={maker} />}
                <span title={maker ?? undefined}>{maker ?? 'All'}</span>
                <i>{count}</i>
              </button>
            ))}
          </div>
        </Panel>
      )}
      <Panel title="Rarity">
        <div class={styles.choices}>
          {[all, ...catalogue.rarities].map(({ value: rarity, count }) => (
            <button
              key={rarity}
              type="button"
              data-on={rarity === wanted.rarity || undefined}
              onClick={() => act.look({ rarity })}
            >
              {rarity && <em class={rarityClass(rarity)} />}
              <span>{rarity ? RARITY_LABELS[rarity] : 'All'}</span>
              <i>{count}</i>
            </button>
          ))}
        </div>
      </Panel>
    </aside>
  );
}
