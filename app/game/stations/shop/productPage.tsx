import { Fragment } from 'preact';
import { isHexColor } from '../../models/partMath';
import { isLight } from '../../ui/colors';
import { Button } from '../../ui/controls';
import { fmtCents } from '../../ui/format';
import { rarityClass } from '../../ui/itemTile';
import { LongGrid } from '../../ui/longGrid';
import { RARITY_LABELS } from '../../ui/rarity';
import { Stars } from '../stars';
import { Maker, Rebate } from './badges';
import { isPaint, lineName, makerFull, type Ware } from './catalogue';
import { linePrice, percentOf } from './prices';
import styles from './productPage.module.css';
import { pressedPieces, price, type ShopActions, type ShopState } from './shopState';
import { WarePicture } from './warePicture';
import { contentLine, statsOf } from './wareText';

interface PageProps {
  ware: Ware;
  state: ShopState;
  act: ShopActions;
}

/** Everything about one product, and the others of its kind. */
export function ProductPage({ ware, state, act }: PageProps) {
  const { line, label, maker, rarity, cat } = ware;
  const isChoice = line.wares.length > 1;
  const owned = state.owned.get(ware.code) ?? 0;
  const best = state.discounts.at(-1);
  return (
    <section class={`${styles.page} ${rarityClass(rarity)}`} data-scroll>
      <nav class={styles.crumbs}>
        {['‹ Overview', 'Shop', cat].map((text) => (
          <Fragment key={text}>
            <button type="button" onClick={act.back}>
              {text}
            </button>
            <i>›</i>
          </Fragment>
        ))}
        {ware.name}
      </nav>
      <div class={styles.top}>
        <div class={styles.picture}>
          <WarePicture ware={ware} pictureOf={state.pictureOf} />
        </div>
        <div class={styles.facts}>
          <h2>{isChoice ? lineName(ware) : ware.name}</h2>
          <div class={styles.rarity}>
            <Stars rarity={rarity} /> {RARITY_LABELS[rarity]} · {cat}
            {maker && (
              <>
                {' · '}
                <Maker maker={maker} /> {makerFull(maker)}
              </>
            )}
          </div>
          <div class={styles.price}>{price(ware.buy)}</div>
          <div class={styles.content}>
            {contentLine(ware, ware.buy)}
            {owned > 0 && ` · You own ${owned}`}
          </div>
          {isChoice && (
            <p class={styles.note}>
              Color: <b>{label}</b> · available in <b>{line.wares.length}</b> colors, pick one below to
              preview it.
            </p>
          )}
          {best && (
            <p class={styles.note}>
              Bulk discount: up to <b>−{best[1]}%</b> when you buy {best[0]}+ of the same item.
            </p>
          )}
          <Prices ware={ware} state={state} act={act} />
          <div class={styles.steps}>
            <Button aria-label="One less" onClick={() => act.change(ware, -1)}>
              −
            </Button>
            <b>{state.pieces.get(ware.code) ?? 0}</b>
            <Button aria-label="One more" onClick={() => act.change(ware, 1)}>
              +
            </Button>
            <Button onClick={() => act.change(ware, 10)}>+10</Button>
            <Button class={styles.add} onClick={() => act.change(ware, 1)}>
              Add to cart
            </Button>
          </div>
        </div>
      </div>
      <dl class={styles.stats}>
        {statsOf(ware).map(([name, value]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <h3>{isChoice ? 'Colors' : ware.roller === 'marker' ? 'More Drippers' : `More in ${cat}`}</h3>
      <LongGrid items={state.catalogue.related(ware)} columns={2} height={64} gap={8}>
        {(other) => (
          <Tile
            key={other.code}
            ware={other}
            name={isChoice ? other.label : other.name}
            isShown={other === ware}
            state={state}
            act={act}
          />
        )}
      </LongGrid>
    </section>
  );
}

/** What one piece and the whole line cost, by the quantities that bring a discount. */
function Prices({ ware, state: { discounts }, act }: PageProps) {
  return (
    <table class={styles.prices}>
      <thead>
        <tr>
          <th>Quantity</th>
          <th>Unit price</th>
          <th>Total</th>
        </tr>
      </thead>
      <tbody>
        {[1, ...discounts.map(([from]) => from)].map((qty, i) => {
          const total = linePrice(ware.buy, qty, discounts);
          const percent = percentOf(discounts, qty);
          return (
            <tr key={i} onClick={() => act.change(ware, qty)}>
              <td>from {qty}</td>
              <td>
                $ {fmtCents(total / qty)} <Rebate percent={percent} />
              </td>
              <td>{price(total)}</td>
            </tr>
          );
        })}
      </tbody>
    </table>
  );
}

/** Ground of a tile that has no colour of its own. */
const NEUTRAL = '#1a212d';

function Tile({ ware, name, isShown, state, act }: PageProps & { name: string; isShown: boolean }) {
  const ground = isPaint(ware) && isHexColor(ware.color) ? ware.color : NEUTRAL;
  const less = () => act.change(ware, -1);
  return (
    <div
      class={styles.tile}
      style={{ background: ground, color: isLight(ground) ? '#10140a' : '#ffffff' }}
      data-ware={ware.code}
      data-on={isShown || undefined}
      onClick={() => act.open(ware)}
    >
      <small>{ware.code}</small>
      <b>{isShown ? name : <button type="button">{name}</button>}</b>
      <span>{price(ware.buy)}</span>
      <div onClick={(event) => event.stopPropagation()} onContextMenu={less}>
        <button type="button" aria-label="One less" onClick={less}>
          −
        </button>
        <i>{state.pieces.get(ware.code) ?? 0}</i>
        <button
          type="button"
          aria-label="One more"
          onClick={(event) => act.change(ware, pressedPieces(event))}
        >
          +
        </button>
      </div>
    </div>
  );
}
