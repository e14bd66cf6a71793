import { Field, Panel, Switch } from '../../ui/controls';
import styles from './rail.module.css';
import { stacks } from './receipt';
import { type Category, isJunk, type SellList } from './sellList';
import { dollars, type Looked } from './tradeState';

interface RailProps {
  looked: Looked;
  categories: readonly Category[];
  list: SellList;
  keepRare: boolean;
  hideInUse: boolean;
  look(next: Partial<Looked>): void;
  onLoad(cat: string | null): void;
  onKeepRare(on: boolean): void;
  onHideInUse(on: boolean): void;
}

/** What to look for, and what to leave out. */
export function Rail({ looked, categories, list, keepRare, hideInUse, look, onLoad, ...on }: RailProps) {
  return (
    <Panel class={styles.rail}>
      <Field
        class={styles.search}
        placeholder="Search your backpack"
        aria-label="Search your backpack"
        maxLength={24}
        value={looked.search}
        onInput={({ currentTarget }) => look({ search: currentTarget.value })}
      />
      <div class={styles.cats}>
        {categories.map(({ cat, pieces, worth }) => (
          <div key={cat} data-on={cat === looked.cat || undefined}>
            <button type="button" class={styles.pick} onClick={() => look({ cat })}>
              {cat && isJunk(cat) && <i class={styles.junk} />}
              <span>{cat ?? 'Everything'}</span>
              <small>{pieces}</small>
            </button>
            <button
              type="button"
              class={styles.tag}
              title={`Put everything in ${cat ?? 'Everything'} on the receipt`}
              disabled={worth === 0}
              onClick={() => onLoad(cat)}
            >
              + {dollars(worth)}
            </button>
          </div>
        ))}
      </div>
      <div class={styles.switches}>
        <Switch
          label="Keep epic and legendary"
          hint="Bulk loading skips them. Click one yourself to trade it in."
          checked={keepRare}
          onChange={on.onKeepRare}
        />
        <Switch
          label="Hide items still in use"
          hint="Full cans, good caps, rollers and gear stay off the list. Switch off to trade them in too."
          checked={hideInUse}
          onChange={on.onHideInUse}
        />
      </div>
      <p class={styles.note}>{noteOf(list)}</p>
    </Panel>
  );
}

function noteOf({ hidden, refused }: SellList): string {
  const backpack = refused === 1 ? 'stack in your backpack is' : 'stacks in your backpack are';
  return [
    hidden > 0 && `${hidden} ${stacks(hidden)} still in use hidden.`,
    refused > 0 && `${refused} ${backpack} not accepted here.`,
  ]
    .filter(Boolean)
    .join(' ');
}
