import { COLS, type Place } from '../../items/backpackGrid';
import type { Types } from '../../items/inventoryModel';
import { clamp } from '../../sim/math';
import { cellAt, cellSpan, previewDrop } from '../../ui/cellGrid';
import { createDragging, type Dragging, scrollNear } from '../../ui/dragging';
import { ItemTile } from '../../ui/itemTile';
import { stageScale } from '../../ui/stage';
import styles from './stashDrag.module.css';
import { fits, gridOf, type Side, type StackRef, type StashState, stackOf } from './stashModel';
import type { PictureOf } from './stashPicture';

/** Where a release would lay a stack. */
export interface Target {
  side: Side;
  place: Place;
  isFree: boolean;
}

export interface StashDragEnv {
  root: HTMLElement;
  pictureOf: PictureOf;
  state(): StashState;
  types(): Types;
  /** A question keeps the window from the pointer. */
  asking(): boolean;
  select(ref: StackRef): void;
  began(): void;
  drop(ref: StackRef, target: Target): void;
  /** Pressed and released in place. */
  click(ref: StackRef, event: MouseEvent): void;
}

/** The stack whose tile is at an element of the window. */
export function refAt(target: EventTarget | null): StackRef | null {
  const tile = target instanceof Element ? target.closest<HTMLElement>('[data-stack]') : null;
  const side = tile?.closest<HTMLElement>('[data-side]')?.dataset.side as Side | undefined;
  return tile?.dataset.stack && side ? { side, id: tile.dataset.stack } : null;
}

/** A stack in the hand is known by its id alone: the server may change it or take it away at any time. */
export function createStashDrag(env: StashDragEnv): Dragging<StackRef> {
  const { root, state, types } = env;

  function aim(
    ref: StackRef,
    under: Element,
    pointer: PointerEvent,
    corner: { x: number; y: number },
  ): Target | null {
    const view = under.closest<HTMLElement>('[data-side]');
    const cells = view?.querySelector('[data-cells]');
    const stack = stackOf(state(), ref);
    if (!view || !cells || !stack) return null;
    scrollNear(view, pointer);
    const side = view.dataset.side as Side;
    if (side === 'backpack' && ref.side === 'backpack') return null;
    const { w, h } = types().typeOf(stack.key);
    const nearest = cellAt(cells, corner);
    const place = { col: clamp(nearest.col, 0, COLS - w), row: Math.max(0, nearest.row) };
    const isFree = fits(gridOf(state(), side, types()), stack, place, ref.side === side);
    previewDrop(view, { ...place, w, h, look: isFree ? 'ok' : 'refused' });
    return { side, place, isFree };
  }

  return createDragging<StackRef, Target>({
    root,
    scale: stageScale,
    grab(pressed) {
      const element = pressed.closest<HTMLElement>('[data-stack]');
      const ref = refAt(element);
      const stack = stackOf(state(), ref);
      if (!element || !ref || !stack || env.asking()) return null;
      env.select(ref);
      const { w, h, rarity } = types().typeOf(stack.key);
      return {
        item: ref,
        element,
        holdsPoint: true,
        phantom: () => ({
          content: (
            <ItemTile rarity={rarity} class={styles.phantom}>
              {env.pictureOf(stack, ref.side)}
            </ItemTile>
          ),
          width: cellSpan(w),
          height: cellSpan(h),
        }),
      };
    },
    began: env.began,
    aim,
    clear() {
      for (const view of root.querySelectorAll('[data-side]')) previewDrop(view);
    },
    drop: env.drop,
    click: env.click,
  });
}
