import { isStickerKey } from '../../items/itemTypes';
import { weightOf } from '../../items/itemValues';
import { clamp } from '../../sim/math';
import { Bar, Panel } from '../../ui/controls';
import { apart, fmtKg, fmtMoney, fmtShort } from '../../ui/format';
import { rarityClass } from '../../ui/itemTile';
import { RARITY_LABELS } from '../../ui/rarity';
import { Strip } from '../../ui/strip';
import { Stars } from '../stars';
import { SideGrid, type SideGridProps } from './sideGrid';
import { fillOf, type Side, type StashStack, type StashState, stacksOf } from './stashModel';
import styles from './stashPanels.module.css';

/** What a side shows apart from the state. */
type PanelProps = Omit<SideGridProps, 'side' | 'stacks' | 'room' | 'rows'> & { state: StashState };

interface RoomProps {
  state: StashState;
  onRoom(room: number): void;
  /** The next room. */
  onBuy(): void;
}

export function Shelf({ state, onRoom, onBuy, ...grid }: PanelProps & RoomProps) {
  const { length } = stacksOf(state, 'shelf');
  const rooms = Array.from({ length: state.maxTabs }, (_, i) => i + 1);
  return (
    <Panel
      class={styles.shelf}
      title={<>Shelf {length > 0 && <small>{length} stacks</small>}</>}
      aside={
        <Strip class={styles.rooms}>
          {rooms.map((room) => (
            <RoomTab key={room} room={room} state={state} onRoom={onRoom} onBuy={onBuy} />
          ))}
        </Strip>
      }
    >
      {length === 0 && state.isKnown && <p class={styles.note}>Empty shelf · drag items here</p>}
      <SideGrid {...grid} side="shelf" stacks={state.shelf} room={state.room} rows={state.shelfRows} />
    </Panel>
  );
}

function RoomTab({ room, state, onRoom, onBuy }: RoomProps & { room: number }) {
  const isOwned = room <= state.tabs;
  const isNext = room === state.tabs + 1;
  return (
    <button
      type="button"
      class={styles.room}
      data-on={room === state.room || undefined}
      data-locked={isOwned ? undefined : isNext ? 'sale' : 'later'}
      // What the next room costs is not known before the server has told which one that is.
      disabled={!isOwned && !(isNext && state.isKnown)}
      onClick={() => (isOwned ? onRoom(room) : onBuy())}
    >
      {!isOwned && <i>🔒</i>} {isNext ? fmtMoney(Math.round(state.prices[room - 1] ?? 0)) : `Room ${room}`}
    </button>
  );
}

export function Backpack({ state, ...grid }: PanelProps) {
  const { weight, carry } = state;
  return (
    <Panel
      class={styles.backpack}
      title="Backpack"
      aside={
        <div class={styles.weight} data-over={(carry > 0 && weight > carry) || undefined}>
          {fmtKg(weight)} / {fmtKg(carry)}
          <Bar share={carry > 0 ? clamp(weight / carry, 0, 1) : 0} />
        </div>
      }
    >
      <SideGrid {...grid} side="backpack" stacks={state.backpack} rows={state.backpackRows} />
    </Panel>
  );
}

interface InfoProps extends Pick<SideGridProps, 'types' | 'pictureOf'> {
  shown: { side: Side; stack: StashStack } | null;
}

/** The stack under the pointer, else the selected one. */
export function Info({ shown, types, pictureOf }: InfoProps) {
  if (!shown) {
    return (
      <section class={`${styles.info} ${styles.nothing}`}>
        <b>Hover an item</b>
        to see its details
      </section>
    );
  }
  const { side, stack } = shown;
  const type = types.typeOf(stack.key);
  const motif = isStickerKey(stack.key) && stack.label;
  const fill = fillOf(stack, type);
  const rows: readonly (readonly [caption: string, text: string | null])[] = [
    ['Amount', stack.qty > 1 ? `×${stack.qty}` : '1'],
    ['Weight', fmtKg(weightOf(stack, type))],
    ['Size', `${type.w}×${type.h}`],
    ['Rarity', RARITY_LABELS[type.rarity]],
    ['Fill', stack.ml === undefined || type.kind === 'cap' ? null : levelOf(stack.ml, type.data.tank > 0)],
    ['Condition', stack.hp === null ? null : `${Math.round(stack.hp)} HP`],
  ];
  return (
    <section class={`${styles.info} ${rarityClass(type.rarity)}`}>
      <div class={styles.picture}>{pictureOf(stack, side)}</div>
      <h3>{motif ? `${type.name}: ${apart(motif)}` : type.name}</h3>
      {stack.label && !motif && <p dir="auto">{stack.label}</p>}
      <div class={styles.stars}>
        <Stars rarity={type.rarity} />
      </div>
      <dl>
        {rows.map(
          ([caption, text]) =>
            text && (
              <div key={caption}>
                <dt>{caption}</dt>
                <dd>
                  {text}
                  {caption === 'Fill' && fill && ` (${fill.text})`}
                </dd>
              </div>
            ),
        )}
      </dl>
    </section>
  );
}

const levelOf = (level: number, isTank: boolean) =>
  isTank ? `${fmtShort(level)} l` : `${Math.round(level)} ml`;

const HELP = [
  ['Drag', 'move / store'],
  ['Double-click', 'quick transfer'],
  ['Shift + click', 'quick transfer'],
  ['Right-click', 'split a shelf stack'],
] as const;

export const Help = ({ closeKeys }: { closeKeys: readonly string[] }) => (
  <section class={styles.help}>
    {[...HELP, [closeKeys.join(' / '), 'close'] as const].map(([key, text]) => (
      <div key={key}>
        <kbd>{key}</kbd>
        {text}
      </div>
    ))}
  </section>
);
