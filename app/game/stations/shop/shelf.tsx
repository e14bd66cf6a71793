import { Button, EmptyNote, Select } from '../../ui/controls';
import { rarityClass } from '../../ui/itemTile';
import { LongGrid } from '../../ui/longGrid';
import { Stars } from '../stars';
import {
  lineName,
  makerFull,
  makerShort,
  PRICE_BANDS,
  type PriceBand,
  SORTS,
  type Sort,
  type Ware,
} from './catalogue';
import type { LongPress } from './longPress';
import styles from './shelf.module.css';
import { pressedPieces, price, type ShopActions, type ShopState } from './shopState';
import { colourOf, WarePicture } from './warePicture';
import { contentLine } from './wareText';

interface ShelfProps {
  state: ShopState;
  act: ShopActions;
  longPress: LongPress;
}

export function Shelf({ state, act, longPress }: ShelfProps) {
  const { catalogue, wanted } = state;
  const cards = catalogue.cards(wanted);
  return (
    <section class={styles.shelf}>
      <div class={styles.crumbs}>
        ⌂ <i>›</i> Shop
        {wanted.cat && (
          <>
            <i>›</i> {wanted.cat}
          </>
        )}
      </div>
      <h2>{titleOf(state)}</h2>
      <FilterBar state={state} act={act} count={cards.length} />
      <div class={styles.scroll} data-scroll {...longPress.handlers}>
        {cards.length > 0 ? (
          <LongGrid items={cards} columns={3} height={262} gap={12}>
            {(ware) => <Card key={ware.line.wares[0].code} ware={ware} state={state} act={act} />}
          </LongGrid>
        ) : (
          <Empty state={state} />
        )}
      </div>
    </section>
  );
}

function titleOf({ wanted: { cat, maker } }: ShopState): string {
  if (!maker) return cat ?? 'All wares';
  return cat ? `${makerFull(maker)} · ${cat}` : makerFull(maker);
}

function FilterBar({ state, act, count }: Pick<ShelfProps, 'state' | 'act'> & { count: number }) {
  const { catalogue, wanted } = state;
  return (
    <div class={styles.filters}>
      {catalogue.volumes.length > 0 && (
        <Select
          label="Fill volume"
          options={[
            ['', 'Fill volume: all'],
            ...catalogue.volumes.map((ml) => [`${ml}`, `${ml} ml`] as const),
          ]}
          value={String(wanted.volume ?? '')}
          onChange={(ml) => act.look({ volume: ml ? Number(ml) : null })}
        />
      )}
      <Select
        label="Price"
        options={Object.entries(PRICE_BANDS).map(([key, { label }]) => [key as PriceBand, label])}
        value={wanted.band}
        onChange={(band) => act.look({ band })}
      />
      <span>{count > 0 && (count === 1 ? '1 item' : `${count} items`)}</span>
      <Select
        label="Sort"
        options={Object.entries(SORTS) as [Sort, string][]}
        value={wanted.sort}
        onChange={(sort) => act.look({ sort })}
      />
    </div>
  );
}

function Empty({ state: { wanted } }: Pick<ShelfProps, 'state'>) {
  const { sort, search, ...filters } = wanted;
  const isNarrowed =
    search !== '' || Object.values(filters).some((value) => value !== null && value !== 'all');
  return (
    <EmptyNote title={isNarrowed ? 'Nothing found' : 'Shelves empty'}>
      {isNarrowed ? 'Try another search or filter.' : 'The trader has nothing on offer right now.'}
    </EmptyNote>
  );
}

interface CardProps {
  ware: Ware;
  state: ShopState;
  act: ShopActions;
}

/** One product; of several colours it shows the first that was looked for. */
function Card({ ware, state, act }: CardProps) {
  const { line, maker, rarity } = ware;
  const { wares, lowest, mixed } = line;
  const sum = (counts: ReadonlyMap<string, number>) =>
    wares.reduce((before, { code }) => before + (counts.get(code) ?? 0), 0);
  const [inCart, owned] = [sum(state.pieces), sum(state.owned)];
  const isChoice = wares.length > 1;
  return (
    <article
      class={`${styles.card} ${rarityClass(rarity)}`}
      data-ware={ware.code}
      data-on={inCart > 0 || undefined}
      onClick={() => act.open(ware)}
      onContextMenu={(event) => {
        // A long press with a finger ends in this event as well.
        if ((event as Event as PointerEvent).pointerType !== 'touch') act.change(ware, -1);
      }}
    >
      <div class={styles.front}>
        <WarePicture ware={ware} pictureOf={state.pictureOf} />
        {owned > 0 && <span class={styles.owned}>Owned {owned}</span>}
        {inCart > 0 && <span class={styles.inCart}>×{inCart}</span>}
        {isChoice && <div class={styles.colours} style={{ background: bandOf(wares) }} />}
      </div>
      <div class={styles.marks}>
        <Stars rarity={rarity} />
        {maker && <b>{makerShort(maker)}</b>}
      </div>
      <h3>{isChoice ? lineName(ware) : <button type="button">{ware.name}</button>}</h3>
      <p>
        {contentLine(ware, lowest)}
        {isChoice && ` · ${wares.length} colors`}
      </p>
      <footer>
        <span class={styles.price} data-dear={lowest > state.cash || undefined}>
          {mixed && <small>from </small>}
          {price(lowest)}
        </span>
        {isChoice ? (
          <Button class={styles.add}>Choose color</Button>
        ) : (
          <Button
            class={styles.add}
            onClick={(event) => {
              event.stopPropagation();
              act.change(ware, pressedPieces(event));
            }}
          >
            + Add to cart
          </Button>
        )}
      </footer>
    </article>
  );
}

/** Most that fit along the foot of a card. */
const MOST_COLOURS = 26;

/** The colours side by side. */
function bandOf(wares: readonly Ware[]): string {
  const colours = wares.slice(0, MOST_COLOURS);
  const stops = colours.map((ware, i) => {
    const [from, to] = [i, i + 1].map((edge) => `${(100 * edge) / colours.length}%`);
    return `${colourOf(ware)} ${from} ${to}`;
  });
  return `linear-gradient(90deg, ${stops})`;
}
