/*
 * Shows a stack in two sizes: the full details of the selected one, with bars, rack keys and
 * action buttons, and a short tip for the one under the pointer. Both first turn the stack and its
 * type into a list of rows, those special to the kind first and the shared ones such as weight
 * after them, and then draw that list. Nothing is stored or changed here: clicks leave through
 * onRack and the run function of an action.
 */
import { CAP_WORN, ROLLER_REACH } from '../paint/itemDefs';
import { clamp } from '../sim/math';
import { Bar, Button } from '../ui/controls';
import { apart, fmtKg, fmtShort } from '../ui/format';
import { rarityClass } from '../ui/itemTile';
import { RARITY_LABELS } from '../ui/rarity';
import type { Stack } from './backpackGrid';
import type { Action } from './inventoryActions';
import type { Types } from './inventoryModel';
import styles from './itemDetails.module.css';
import { Glyph } from './itemGlyphs';
import type { IconFor } from './itemPicture';
import { isStickerKey, type TypeForm } from './itemTypes';
import { canFill, capColor, capLife, capText, paintCss, percent, rollerFill, weightOf } from './itemValues';
import { RACK_PLACES, rackKey } from './sprayRack';

/**
 * Kinds without an entry, such as bar, are tagged "Gear" if their type has a slot and "Item"
 * otherwise.
 */
const KIND_TAGS = new Map([
  ['can', 'Spray can'],
  ['cap', 'Cap'],
  ['bucket', 'Paint bucket'],
  ['roller', 'Paint roller'],
  ['marker', 'Marker'],
  ['ink', 'Marker ink'],
]);

/** A value with its bar, a value alone, or a note over the whole line. */
interface ValueRow {
  /**
   * Also the key of the drawn row, so two rows of one stack must not share a caption.
   */
  caption: string;
  text: string;
  /** Fraction of the bar, 0 to 1. */
  share?: number;
  color?: string;
  /**
   * CSS background of the small patch before the text; null or an empty string leaves the patch
   * out.
   */
  swatch?: string | null;
}
/**
 * The drawing code tells the two apart by the presence of "note", so a ValueRow must not gain a
 * field of that name.
 */
type Row = ValueRow | { note: string; color: string };

interface DetailsProps {
  stack: Stack | undefined;
  type: TypeForm;
  iconFor: IconFor;
  /**
   * Labels serve as keys and have to differ within the list. An action marked both danger and
   * primary is drawn as danger.
   */
  actions: readonly Action[];
  /** Place of the stack on the rack; −1: none. */
  rackPlace: number;
  onRack(place: number): void;
}

/** The selected stack in full. */
export function ItemDetails({ stack, type, iconFor, actions, rackPlace, onRack }: DetailsProps) {
  // The type is not read on this path, although the props ask for one even without a stack.
  if (!stack) {
    return (
      <div class={styles.empty}>
        <Glyph icon="box" />
        <b>Select an item</b>
        <span>Click an item to see its details</span>
      </div>
    );
  }
  // A sticker's label becomes part of the heading, after the type's name; for other items it
  // stands below, behind the description.
  const isSticker = isStickerKey(stack.key);
  const tag = KIND_TAGS.get(type.kind) ?? (type.slot ? 'Gear' : 'Item');
  return (
    <div class={`${styles.details} ${rarityClass(type.rarity)}`}>
      <div class={styles.hero}>
        <span class={styles.rarity}>{RARITY_LABELS[type.rarity]}</span>
        <span class={styles.tag}>
          {tag}
          {stack.qty > 1 && ` · ×${stack.qty}`}
        </span>
        <div class={styles.picture}>{iconFor(type, stack)}</div>
      </div>
      <h3>{isSticker && stack.label ? `${type.name}: ${apart(stack.label)}` : type.name}</h3>
      <p>
        {type.desc}
        {stack.label && !isSticker && (
          <b>
            <bdi>{stack.label}</bdi>
          </b>
        )}
      </p>
      <div>
        {valueRows(stack, type).map((row) =>
          'note' in row ? (
            <div key={row.note} class={styles.note} style={{ color: row.color }}>
              {row.note}
            </div>
          ) : (
            <div key={row.caption} class={styles.row}>
              <span>{row.caption}</span>
              {row.share === undefined ? <i /> : <Bar share={clamp(row.share, 0, 1)} />}
              <b style={{ color: row.color }}>
                {row.swatch && <em style={{ background: row.swatch }} />}
                {row.text}
              </b>
            </div>
          ),
        )}
      </div>
      {type.kind === 'can' && !stack.slot && (
        <div class={styles.rack}>
          <span>Spray rack slot</span>
          <div>
            {Array.from({ length: RACK_PLACES }, (_, place) => (
              <button
                key={place}
                type="button"
                data-on={place === rackPlace || undefined}
                onClick={() => onRack(place)}
              >
                {rackKey(place)}
              </button>
            ))}
          </div>
        </div>
      )}
      <div class={styles.actions}>
        {actions.map(({ label, primary, danger, run }) => (
          <Button key={label} kind={danger ? 'danger' : primary ? 'main' : undefined} onClick={run}>
            {label}
          </Button>
        ))}
      </div>
    </div>
  );
}

/** The same values in short, for the stack under the pointer. */
export function ItemTip({ stack, types }: { stack: Stack; types: Types }) {
  // A row with text colours the text and leaves its caption plain. A row without text is a
  // message, so there the caption takes the colour.
  const type = types.typeOf(stack.key);
  return (
    <div class={`${styles.tip} ${rarityClass(type.rarity)}`}>
      <span class={styles.rarity}>{RARITY_LABELS[type.rarity]}</span>
      <h4>{type.name}</h4>
      {tipRows(stack, type, types).map(([caption, text, color]) => (
        <div key={caption}>
          <span style={{ color: text ? undefined : color }}>{caption}</span>
          {text && <b style={{ color }}>{text}</b>}
        </div>
      ))}
    </div>
  );
}

const tenth = (value: number) => value.toFixed(1);
/**
 * The width is kept in centimetres: 0.5 gives 5 mm.
 */
const tipSize = ({ data }: TypeForm) => `${fmtShort(data.widthCm * 10)} mm`;

function valueRows(stack: Stack, type: TypeForm): Row[] {
  // Has to stand before the call of kindRows, which is declared further down but reads this
  // variable.
  const { data } = type;
  const rows: Row[] = kindRows(stack, type);
  if (stack.lock) {
    rows.push({ note: 'Inventory full – free a slot to use one from this stack', color: '#e5484d' });
  }
  // The weight bar is full at 3 kg, so 1.5 kg fills half. Heavier stacks give a share above 1,
  // which is clamped when the bar is drawn.
  const kg = weightOf(stack, type);
  // Reads "2×3 · stack 10" for a type that stacks to 10, and just "2×3" for one that does not
  // stack.
  const size = `${type.w}×${type.h}${type.stack > 1 ? ` · stack ${type.stack}` : ''}`;
  rows.push({ caption: 'Weight', share: kg / 3, text: fmtKg(kg) }, { caption: 'Size', text: size });
  return rows;

  // The values above the switch are worked out for whatever kind comes in, so data.density has to
  // be a number even where no row shows it; toFixed would throw on undefined.
  function kindRows({ ml }: Stack, { kind, color }: TypeForm): Row[] {
    // A can, ink or bucket without ml counts as full: a volume of 400 reads "400 / 400 ml". An ml
    // of 0 stays 0. Rollers and markers below do the opposite and take a missing ml as 0.
    const level = `${Math.round(ml ?? data.volumeMl)} / ${data.volumeMl} ml`;
    const paint = { share: canFill(stack, type), text: level, swatch: color };
    const opacity = { caption: 'Opacity', share: data.density / 2, text: `${tenth(data.density)}×` };
    const load = { share: rollerFill(stack, type), swatch: paintCss(stack) };
    switch (kind) {
      // The divisors in these cases are the values at which a bar is full: 6 of 12 bar fills half.
      case 'can':
        return [
          { caption: 'Paint', ...paint },
          { caption: 'Pressure', share: data.pressureBar / 12, text: `${data.pressureBar} bar` },
          { caption: 'Density', share: data.density / 2, text: `${tenth(data.density)}×` },
          { caption: 'Flow', share: data.flowMlPerS / 3, text: `${data.flowMlPerS} ml/s` },
        ];
      // The cap rows come first, which keeps a note about wear right under the condition it
      // explains.
      case 'cap':
        return [
          ...capRows(stack),
          { caption: 'Cap size', share: data.size / 24, text: `${data.size} mm` },
          { caption: 'Paint use', share: data.flowMult / 3, text: `${data.flowMult}×` },
        ];
      case 'roller':
        return [
          { caption: 'Loaded', ...load, text: `${Math.round(ml ?? 0)} / ${data.capacityMl} ml` },
          { caption: 'Rolling time', share: data.seconds / 240, text: `${data.seconds} s` },
          { caption: 'Width', share: data.widthCm / 40, text: `${data.widthCm} cm` },
        ];
      // The second row has no share and so no bar, just the sum of ROLLER_REACH and the length.
      case 'bar':
        return [
          { caption: 'Extra reach', share: data.lengthM / 6, text: `+${tenth(data.lengthM)} m` },
          { caption: 'Max reach', text: `${tenth(ROLLER_REACH + data.lengthM)} m with roller` },
        ];
      case 'marker':
        return [
          { caption: 'Ink', ...load, text: `${fmtShort(ml ?? 0)} / ${data.capacityMl} ml` },
          { caption: 'Writing time', share: data.seconds / 400, text: `${data.seconds} s` },
          { caption: 'Tip', share: data.widthCm / 2, text: tipSize(type) },
        ];
      case 'ink':
        return [{ caption: 'Ink', ...paint }, opacity];
      case 'bucket':
        return [{ caption: 'Paint', ...paint }, opacity];
      default:
        return [];
    }
  }
}

/**
 * Above CAP_WORN the condition stands alone. A life at or below it, but above 0, adds the worn-out
 * note, and at 0 the clogged one.
 */
function capRows(stack: Stack): Row[] {
  const life = capLife(stack);
  const condition = { caption: 'Condition', share: life, text: capText(stack), color: capColor(life) };
  if (life > CAP_WORN) return [condition];
  const note =
    life > 0 ? 'Worn out – sprays messy like the stock cap' : 'Clogged – it can only be sold at the trader';
  return [condition, { note, color: capColor(life) }];
}

/**
 * Without text the caption is a message over the line.
 */
type TipRow = [caption: string, text?: string, color?: string];

function tipRows(stack: Stack, type: TypeForm, types: Types): TipRow[] {
  const { data } = type;
  const rows = kindTips();
  if (type.boxOf) rows.push(['Contents', `${type.boxQty}× ${contentName(type.boxOf, types)}`]);
  rows.push(['Weight', fmtKg(weightOf(stack, type))]);
  if (stack.qty > 1) rows.push(['Amount', `×${stack.qty}`]);
  // The undefined holds the place of the text so that the colour lands in the third position.
  if (stack.lock) rows.push(["Inventory full – can't use from this stack", undefined, '#ff8a9c']);
  return rows;

  function kindTips(): TipRow[] {
    const life = capLife(stack);
    const fill = percent(canFill(stack, type));
    const load = percent(rollerFill(stack, type));
    const opacity: TipRow = ['Opacity', `${tenth(data.density)}×`];
    switch (type.kind) {
      case 'can':
        return [
          ['Paint', fill],
          ['Pressure', `${data.pressureBar} bar`],
        ];
      // The braces give this case its own rows. The outer rows is still being initialised while
      // kindTips runs and could not be read here.
      case 'cap': {
        const rows: TipRow[] = [
          ['Size', `${data.size} mm`],
          ['Condition', capText(stack), capColor(life)],
        ];
        // Shorter than in capRows: a cap that is worn but still sprays gets no message.
        return life > 0 ? rows : [...rows, ['Sell it at the trader', undefined, '#ff8a9c']];
      }
      case 'roller':
        return [
          ['Loaded', load],
          ['Width', `${data.widthCm} cm`],
        ];
      case 'bar':
        return [
          ['Extra reach', `+${tenth(data.lengthM)} m`],
          ['Max reach', `${tenth(ROLLER_REACH + data.lengthM)} m`],
        ];
      case 'marker':
        return [
          ['Ink', load],
          ['Tip', tipSize(type)],
        ];
      case 'ink':
        return [['Ink', fill], opacity];
      case 'bucket':
        return [['Paint', fill], opacity];
      default:
        return [];
    }
  }
}

/**
 * When typeOf answers with a type of another key, that type's name would not fit the content, so
 * the code itself is shown.
 */
function contentName(code: string, { typeOf }: Types): string {
  const { key, name } = typeOf(code);
  return key === code ? name : code;
}
