import { drawingOf, Picture } from '../../items/itemPicture';
import { isHexColor } from '../../models/partMath';
import { isLight } from '../../ui/colors';
import { Button, EmptyNote, Panel, Select } from '../../ui/controls';
import { rarityClass } from '../../ui/itemTile';
import { letGo } from '../../ui/keys';
import { LongGrid } from '../../ui/longGrid';
import { RARITY_LABELS } from '../../ui/rarity';
import type { Good } from '../goods';
import type { PictureOf } from '../station';
import { type Receipt, stacks } from './receipt';
import { isForBulk, isInUse, type Offer, ORDERS, type Order, type SellList } from './sellList';
import styles from './tiles.module.css';
import { dollars, type Looked } from './tradeState';

interface TilesProps {
  looked: Looked;
  shown: readonly Offer[];
  list: SellList;
  keepRare: boolean;
  receipt: Receipt;
  pictureOf: PictureOf;
  look(next: Partial<Looked>): void;
  onLoadShown(): void;
  /** Puts pieces of a stack on the receipt; none given: all of them, or off it again. */
  onTake(offer: Offer, by?: number): void;
}

export function Tiles(props: TilesProps) {
  const { looked, shown, keepRare, look, onLoadShown } = props;
  const worth = shown
    .filter((offer) => isForBulk(offer, keepRare))
    .reduce((sum, offer) => sum + offer.worth, 0);
  return (
    <Panel
      class={styles.tiles}
      title={looked.cat ?? 'Your backpack'}
      aside={
        <>
          {shown.length > 0 && `${shown.length} ${stacks(shown.length)}`}
          <Select
            label="Sort"
            class={styles.sort}
            options={Object.entries(ORDERS) as [Order, string][]}
            value={looked.order}
            onChange={(order) => look({ order })}
          />
          <Button
            class={styles.load}
            disabled={!shown.some((offer) => isForBulk(offer, keepRare))}
            title={worth > 0 ? `Worth ${dollars(worth)}` : undefined}
            onClick={onLoadShown}
          >
            Load everything shown
          </Button>
        </>
      }
    >
      <div class={styles.scroll} data-scroll>
        {shown.length > 0 ? (
          <LongGrid items={shown} columns={4} height={190} gap={10}>
            {(offer) => <Tile key={offer.stack.id} {...props} offer={offer} />}
          </LongGrid>
        ) : (
          <Empty {...props} />
        )}
      </div>
    </Panel>
  );
}

function Tile({ offer, receipt, pictureOf, onTake }: TilesProps & { offer: Offer }) {
  const { stack, type, unit } = offer;
  const taken = receipt.qtyOf(stack.id);
  const inUse = isInUse(type, stack) ? ' · in use' : '';
  return (
    <button
      type="button"
      class={`${styles.tile} ${rarityClass(type.rarity)}`}
      title={`${type.name} · ${RARITY_LABELS[type.rarity]} · ${dollars(unit)} each`}
      data-on={taken > 0 || undefined}
      data-press
      onMouseDown={keepKeys}
      onClick={(event) => onTake(offer, event.shiftKey ? 1 : undefined)}
      onContextMenu={() => onTake(offer, -1)}
    >
      <span class={styles.picture}>
        <Picture src={pictureOf(type.code)}>{drawingOf(type) ?? <Badge type={type} />}</Picture>
      </span>
      <span class={styles.qty}>×{stack.qty}</span>
      <span class={styles.name}>
        {type.name}
        {inUse}
      </span>
      <span class={styles.unit}>
        <b>{dollars(unit)}</b> each
      </span>
      {taken > 0 && <span class={styles.taken}>{taken} on receipt</span>}
    </button>
  );
}

/** A click with the mouse leaves the keys with the window, where Enter pays out. */
function keepKeys(event: MouseEvent) {
  event.preventDefault();
  letGo();
}

/** For an item without a picture: its sign or its first letter on its colour. */
function Badge({ type: { name, color, glyph } }: { type: Good }) {
  const ground = isHexColor(color) ? color : '#5b707a';
  const sign = glyph && [...glyph].length <= 3 ? glyph : [...name][0]?.toUpperCase();
  return (
    <span class={styles.badge} style={{ background: ground, color: isLight(ground) ? '#0b1114' : '#ffffff' }}>
      {sign ?? '?'}
    </span>
  );
}

function Empty({ looked: { cat, search }, list }: TilesProps) {
  const [title, text] =
    search || cat
      ? ['Nothing matches', 'Try another category or search.']
      : [
          'Nothing to trade in',
          list.hidden > 0
            ? 'Nothing empty, broken or junk. Items you still use are hidden (switch that off on the left to see them).'
            : 'Your backpack holds nothing this station buys.',
        ];
  return <EmptyNote title={title}>{text}</EmptyNote>;
}
