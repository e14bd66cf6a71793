import type { Place, StackId } from '../../items/backpackGrid';
import type { Pictures } from '../../items/itemPicture';
import { toNumber } from '../../sim/math';
import { Button } from '../../ui/controls';
import { type ActionKeys, REACH_KEY } from '../../ui/keys';
import { createNotice } from '../../ui/notice';
import { createQuestion } from '../../ui/question';
import { placeAt, Stage, StageCash, StageHeader, StageNotice, StageOwner } from '../../ui/stage';
import { mountView } from '../../ui/view';
import { createWish } from '../../ui/wish';
import type { Message } from '../../wire';
import type { ItemWindow } from '../station';
import styles from './stash.module.css';
import { createStashDrag, refAt, type Target } from './stashDrag';
import {
  FIRST_STATE,
  freeSpot,
  isSame,
  readStashTypes,
  type StackRef,
  type StashState,
  stackOf,
  withInventory,
  withVault,
} from './stashModel';
import { Backpack, Help, Info, Shelf } from './stashPanels';
import { createPictureOf } from './stashPicture';

/** How long a notice stays, ms. */
const NOTICE_TIME = 2600;
/** A stack is handed over once, however often it is clicked within this time, ms. */
const HAND_OVER = 1000;
/** What was not refused within this time will not be, ms. */
const REFUSAL = 8000;

/** What the window asks for. Each answers whether the message went out. */
export interface StashWishes {
  onOpen(): boolean;
  /** Without a place the server takes the first free one. */
  onPut(id: StackId, room: number, place?: Place): boolean;
  onTake(id: StackId, place?: Place): boolean;
  onMove(id: StackId, place: Place): boolean;
  onSplit(id: StackId, qty: number, place: Place): boolean;
  onBuy(): boolean;
}

export interface StashOptions extends StashWishes, Pictures {
  keys: Pick<ActionKeys, 'inventoryKey' | 'codeLabel'>;
  onClose(): void;
}

export interface Stash extends ItemWindow {
  open(): void;
  /** Makes the window ahead of need. */
  prepare(): void;
  setPlayer(player: { name: string }): void;
  /** A `state` message of the vault. */
  setVault(message: Message): void;
  /** The server has refused a wish. */
  refused(): void;
}

/** The own shelf beside the backpack. It shows what the server said last and sends wishes. */
export function createStash(options: StashOptions): Stash {
  const view = mountView('zqstash');
  const { root } = view;
  const { keys } = options;
  const notice = createNotice(draw);
  const question = createQuestion(draw);
  const purchase = createWish((text) => say(text, false));
  const pictureOf = createPictureOf(options, () => types);
  let types = readStashTypes([]);
  let state = FIRST_STATE;
  let player = 'Writer';
  /** Counts the changes of pictures. */
  let revision = 0;
  let selected: StackRef | null = null;
  let hovered: StackRef | null = null;
  /** The stack that the question is about. */
  let splitting: StackRef | null = null;
  let handedOver: { ref: StackRef | null; at: number } = { ref: null, at: 0 };
  /** Until then a refusal may be for what was asked before the purchase, on the page's clock, ms. */
  let othersUntil = 0;

  const drag = createStashDrag({
    root,
    pictureOf,
    state: () => state,
    types: () => types,
    asking: () => question.open,
    select(ref) {
      selected = ref;
      draw();
    },
    began: draw,
    drop,
    click: (ref, { shiftKey }) => shiftKey && handOver(ref),
  });

  const say = (text: string, ok = true) => notice.say(text, ok, NOTICE_TIME);

  function wish(isSent: boolean): boolean {
    if (!isSent) say('Not connected to the server', false);
    else if (!purchase.underWay) othersUntil = performance.now() + REFUSAL;
    return isSent;
  }

  function drop(ref: StackRef, { side, place, isFree }: Target) {
    const stack = stackOf(state, ref);
    if (!stack) return;
    const wanted = isFree ? place : undefined;
    if (ref.side === 'backpack') wish(options.onPut(stack.id, state.room, wanted));
    else if (side === 'backpack') wish(options.onTake(stack.id, wanted));
    // Onto another stack the server trades places, joins or refuses.
    else if (wish(options.onMove(stack.id, place)) && isFree) {
      change({ shelf: state.shelf.map((other) => (other === stack ? { ...stack, ...place } : other)) });
    }
  }

  /** To the first free place on the other side. */
  function handOver(ref: StackRef) {
    const stack = stackOf(state, ref);
    const now = performance.now();
    const isAgain = isSame(ref, handedOver.ref) && now - handedOver.at < HAND_OVER;
    if (!stack || isAgain) return;
    handedOver = { ref, at: now };
    wish(ref.side === 'backpack' ? options.onPut(stack.id, state.room) : options.onTake(stack.id));
  }

  async function split(ref: StackRef) {
    const asked = stackOf(state, ref);
    if (!asked) return;
    if (asked.qty < 2) return say('Only stacks can be split', false);
    splitting = ref;
    const answer = await question.ask({
      title: 'Split stack',
      text: `Move how many ${types.typeOf(asked.key).name} into a new stack?`,
      number: { min: 1, max: asked.qty - 1, start: Math.floor(asked.qty / 2) },
      confirm: 'Split',
    });
    splitting = null;
    const stack = stackOf(state, ref);
    if (typeof answer !== 'number' || !stack || stack.qty < 2) return;
    const place = freeSpot(state, stack, types);
    if (place) wish(options.onSplit(stack.id, Math.min(answer, stack.qty - 1), place));
    else say('No space in this room', false);
  }

  function change(patch: Partial<StashState>) {
    state = { ...state, ...patch };
    if (drag.item && !stackOf(state, drag.item)) drag.cancel();
    if (splitting && !stackOf(state, splitting)) question.cancel();
    if (!stackOf(state, selected)) selected = null;
    if (!stackOf(state, hovered)) hovered = null;
    draw();
  }

  function showRoom(room: number) {
    selected = null;
    hovered = null;
    change({ room });
    scrollToTop('[data-side="shelf"]');
  }

  function scrollToTop(sides: string) {
    for (const side of root.querySelectorAll(sides)) side.scrollTop = 0;
  }

  function draw() {
    if (view.shown) drawWindow();
  }

  function drawWindow() {
    const ref = hovered ?? selected;
    const stack = stackOf(state, ref);
    const panel = { state, types, pictureOf, revision, selected, held: drag.item };
    view.draw(
      <Stage>
        <StageHeader title="Stash" place={placeAt(32, 8, 1436, 88)}>
          <span class={styles.badge}>Private</span>
          <div class={styles.owner}>
            <StageOwner name={player}>
              <span>Your shelf</span>
            </StageOwner>
          </div>
          <StageCash dollars={state.cash} />
          <Button onClick={close}>Close · Esc</Button>
        </StageHeader>
        <Shelf {...panel} onRoom={showRoom} onBuy={() => purchase.make(options.onBuy)} />
        <div class={styles.middle}>
          <Info {...panel} shown={ref && stack ? { side: ref.side, stack } : null} />
          <Help closeKeys={['Esc', keys.codeLabel(REACH_KEY), keys.inventoryKey().label]} />
        </div>
        <Backpack {...panel} />
        <div class={styles.over}>
          <StageNotice notice={notice} />
          {question.draw()}
        </div>
      </Stage>,
    );
  }

  function open() {
    if (view.shown) return;
    selected = null;
    hovered = null;
    view.show();
    draw();
    scrollToTop('[data-side]');
    wish(options.onOpen());
  }

  function close() {
    if (!view.shown) return;
    question.cancel();
    drag.cancel();
    notice.clear();
    view.hide();
    options.onClose();
  }

  root.addEventListener('mouseover', ({ target }) => {
    const ref = refAt(target);
    if (drag.item || question.open || isSame(ref, hovered)) return;
    hovered = ref;
    draw();
  });
  root.addEventListener('dblclick', ({ target, shiftKey }) => {
    const ref = refAt(target);
    if (ref && !shiftKey && !question.open) handOver(ref);
  });
  root.addEventListener('contextmenu', ({ target }) => {
    const ref = refAt(target);
    if (ref?.side === 'shelf' && !drag.item && !question.open) split(ref);
  });

  return {
    get isOpen() {
      return view.shown;
    },
    open,
    prepare: () => view.prepare(drawWindow),
    close,
    notice: (text, ok = false) => say(text, ok),
    setPlayer({ name }) {
      player = name || player;
      draw();
    },
    setTypes(list) {
      types = readStashTypes(list);
      draw();
    },
    setInventory: (message) => change(withInventory(state, message)),
    setMoney: (dollars) => change({ cash: Math.floor(toNumber(dollars)) }),
    setVault(message) {
      const { tabs } = state;
      change(withVault(state, message));
      othersUntil = 0;
      // Whatever else was asked for is answered in the same way: the next room would be bought unseen.
      if (state.tabs > tabs) purchase.answered();
    },
    refused() {
      if (performance.now() >= othersUntil) purchase.answered();
      othersUntil = 0;
    },
    refresh() {
      revision++;
      draw();
    },
  };
}
