import { type ComponentChild, Fragment } from 'preact';
import { PALETTE } from '../paint/paintGear';
import { onPanel } from '../ui/colors';
import { mountView } from '../ui/view';
import { type Gear, hexOf } from './gear';
import { type HandSticker, NO_NOTE, type Note } from './handSticker';
import styles from './hud.module.css';
import {
  CanCard,
  HandCard,
  type Icon,
  inkColor,
  MarkerCard,
  Rack,
  RollerCard,
  StickerCard,
} from './hudCards';

const BARE_COLOR = '#566175';
const STICKER_COLOR = '#b06bff';
const LOCKED_NOTE = 'Inventory full – free a slot to use a can from this stack';
/** The server answers only what it refuses: a stroke without an answer for this long was taken. */
const REFUSAL_MS = 1500;

export interface HudEnv {
  gear: Gear;
  hand: Pick<HandSticker, 'rotation' | 'note' | 'stickerIcon'>;
  /** The roller is held upright. */
  rollerVertical(): boolean;
  /** The text on the inventory's key. */
  inventoryKey(): string;
  /** The text on a fixed key. */
  keyLabel(code: string): string;
  touch: boolean;
}

export type IconProvider = (code: string, tint?: string) => unknown;

type Hint = [key: string, action: string] | false | undefined;

/** The card at the bottom left: what the player holds for painting. */
export function createHud({ gear, hand, rollerVertical, inventoryKey, keyLabel, touch }: HudEnv) {
  const view = mountView('graffitiHud', 'hud');
  const { root } = view;
  root.classList.add(styles.hud);
  let error = NO_NOTE;
  let errorTimer: ReturnType<typeof setTimeout> | undefined;
  let iconProvider: IconProvider | undefined;
  let isPressed = false;

  addEventListener(
    'pointerdown',
    ({ target }) => {
      isPressed = target instanceof Node && root.contains(target);
    },
    { capture: true },
  );

  const icon: Icon = (code, tint) => {
    try {
      const picture = iconProvider?.(code, tint);
      return typeof picture === 'string' && picture ? picture : undefined;
    } catch {
      return undefined;
    }
  };

  /** Colour of what is in hand; other parts of the page read it from the root element. */
  function setColor(color: string, everywhere = true) {
    root.style.setProperty('--spray', onPanel(color));
    if (everywhere) document.documentElement.style.setProperty('--spray', color);
  }

  function updateHud() {
    const { state } = gear;
    const sticker = gear.sticker();
    const marker = gear.marker();
    const roller = gear.roller();
    const can = state.holstered ? undefined : gear.can();
    const bagKey = inventoryKey();
    const [capKey, rollerKey, markerKey] = ['KeyC', 'KeyR', 'KeyM'].map(keyLabel);
    const stickerHint: Hint = state.stickers.length > 0 && ['Alt', 'Sticker'];
    const last: Hint[] = [
      ['Tab', 'Empty hand'],
      [bagKey, 'Inventory'],
    ];

    if (sticker) {
      setColor(STICKER_COLOR);
      const several = state.stickers.length > 1;
      const hints: Hint[] = touch
        ? [
            ['Pen tap / Stick button', 'Stick'],
            ['⟲ ⟳', 'Rotate'],
            several && ['Next', 'Switch sticker'],
            ['Sticker button', 'Spray can'],
          ]
        : [
            ['LMB', 'Stick'],
            ['RMB + Wheel', 'Rotate'],
            several && ['Wheel', 'Switch sticker'],
            ['Alt', 'Spray can'],
            ...last,
          ];
      const item = { id: sticker.id, paint: sticker.mid > 0 ? `stk:${sticker.mid}` : undefined };
      const picture = hand.stickerIcon(item);
      draw(hints, <StickerCard {...{ gear, icon, sticker, picture }} rotation={hand.rotation} />, hand.note);
    } else if (marker) {
      setColor(inkColor(marker));
      const hints: Hint[] = [
        ['LMB', 'Draw'],
        state.markers.length > 1 && ['Wheel', 'Switch marker'],
        state.roller && [rollerKey, 'Roller'],
        [markerKey, 'Spray can'],
        stickerHint,
        ...last,
      ];
      draw(hints, <MarkerCard {...{ gear, icon, marker }} inventoryKey={bagKey} />, error);
    } else if (roller) {
      setColor(inkColor(roller));
      const hints: Hint[] = [
        ['LMB', 'Roll'],
        state.barExt === 0 && ['RMB', rollerVertical() ? 'Horizontal' : 'Vertical'],
        state.barLen > 0 && ['Wheel', 'Telescope bar'],
        [rollerKey, 'Spray can'],
        stickerHint,
        ...last,
      ];
      draw(hints, <RollerCard {...{ gear, icon, roller }} inventoryKey={bagKey} />, error);
    } else {
      if (can) setColor(hexOf(PALETTE[can.pi]?.rgb ?? [128, 128, 128]));
      else setColor(BARE_COLOR, false);
      const keys = state.online ? '1–0' : `1–${state.cans.length}`;
      const hints: Hint[] = touch
        ? [
            ['Tap', 'Can (again = holster)'],
            [capKey, 'Caps'],
          ]
        : [
            state.cans.length > 0 && [keys, 'Can (again = holster)'],
            [capKey, 'Caps'],
            state.roller && [rollerKey, 'Roller'],
            state.markers.length > 0 && [markerKey, 'Marker'],
            stickerHint,
            ['Tab', 'Empty hand'],
            ['LMB', 'Spray'],
            [bagKey, 'Inventory'],
          ];
      const card = can ? (
        <CanCard gear={gear} icon={icon} slot={can} />
      ) : (
        <HandCard gear={gear} inventoryKey={bagKey} />
      );
      const body = (
        <>
          {card}
          <Rack gear={gear} icon={icon} />
        </>
      );
      draw(hints, body, !error.text && can?.lock ? { ...error, text: LOCKED_NOTE } : error);
    }
  }

  function setError(text: string) {
    clearTimeout(errorTimer);
    errorTimer = undefined;
    error = { text, isGood: false };
    updateHud();
  }

  function draw(hints: Hint[], body: ComponentChild, { text, isGood }: Note) {
    view.draw(
      <>
        <div class={styles.hints}>
          {hints.map(
            (hint) =>
              hint && (
                <Fragment key={hint[1]}>
                  <b>{hint[0]}</b>
                  <span>{hint[1]}</span>
                </Fragment>
              ),
          )}
        </div>
        {body}
        {text && (
          <div class={styles.note} data-good={isGood}>
            {text}
          </div>
        )}
      </>,
    );
  }

  return {
    updateHud,
    get shown() {
      return view.shown;
    },
    /** The last press of a mouse button was on the card, so it is none on the game. */
    get isPressed() {
      return isPressed;
    },
    show(on: boolean, spraying: boolean) {
      if (on !== view.shown) {
        if (on) view.show();
        else view.hide();
      }
      if (root.classList.contains(styles.spray) !== spraying) root.classList.toggle(styles.spray, spraying);
    },
    setError,
    /** A stroke is on its way: unless it is refused as well, the last error is over. */
    strokeSent() {
      if (error.text) errorTimer ??= setTimeout(setError, REFUSAL_MS, '');
    },
    setIconProvider(provider: IconProvider) {
      iconProvider = provider;
    },
  };
}
