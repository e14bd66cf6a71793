import { Component } from 'preact';
import { COLS } from '../../items/backpackGrid';
import type { Types } from '../../items/inventoryModel';
import { isStickerKey } from '../../items/itemTypes';
import { CellGrid, cellPlace, PITCH } from '../../ui/cellGrid';
import { ItemTile } from '../../ui/itemTile';
import styles from './sideGrid.module.css';
import { fillOf, isSame, type Side, type StackRef, type StashStack } from './stashModel';
import type { PictureOf } from './stashPicture';

/** Fewer rows are never drawn. */
const LEAST_ROWS = 11;
/** Rows in view, and how many more are made at a time while one scrolls. */
const IN_VIEW = 11;
const STEP = 3;

export interface SideGridProps {
  side: Side;
  stacks: readonly StashStack[];
  /** Only what lies in this room. */
  room?: number;
  rows: number;
  types: Types;
  pictureOf: PictureOf;
  selected: StackRef | null;
  /** The stack in the hand keeps its tile wherever the list is scrolled to. */
  held: StackRef | null;
  /** Counts the changes of pictures. */
  revision: number;
}

/** A scrolling side of the window. Its cells are one picture, and only stacks in view have tiles. */
export class SideGrid extends Component<SideGridProps, { first: number }> {
  state = { first: 0 };

  private readonly follow = ({ currentTarget: view }: { currentTarget: Element }) => {
    const first = Math.floor(view.scrollTop / PITCH / STEP) * STEP;
    if (first !== this.state.first) this.setState({ first });
  };

  /** Most drawings concern other parts of the window. */
  shouldComponentUpdate(next: SideGridProps, state: { first: number }) {
    const names = Object.keys(next) as (keyof SideGridProps)[];
    return state !== this.state || names.some((name) => next[name] !== this.props[name]);
  }

  render({ side, stacks, room, rows, types, pictureOf, selected, held }: SideGridProps) {
    const from = this.state.first - STEP;
    const to = this.state.first + IN_VIEW + 2 * STEP;
    return (
      <div class={styles.view} data-side={side} onScroll={this.follow}>
        <CellGrid
          cols={COLS}
          rows={Math.max(LEAST_ROWS, rows)}
          openRows={rows}
          lockedText={side === 'backpack' ? 'Locked – backpack needed' : undefined}
        >
          {stacks.map((stack) => {
            if (room !== undefined && stack.tab !== room) return null;
            const type = types.typeOf(stack.key);
            const ref = { side, id: stack.id };
            const isNear = stack.row + type.h > from && stack.row < to;
            if (!isNear && !isSame(ref, held)) return null;
            const fill = fillOf(stack, type);
            return (
              <ItemTile
                key={stack.id}
                class={fill ? styles.filled : ''}
                style={cellPlace(stack.col, stack.row, type.w, type.h)}
                data-stack={String(stack.id)}
                rarity={type.rarity}
                name={isStickerKey(stack.key) && stack.label ? stack.label : undefined}
                qty={stack.qty}
                selected={isSame(ref, selected)}
              >
                {pictureOf(stack, side)}
                {fill && (
                  <i class={styles.fill} style={{ color: fill.color }}>
                    {fill.text}
                    <b style={{ width: `${fill.share * 100}%` }} />
                  </i>
                )}
              </ItemTile>
            );
          })}
        </CellGrid>
      </div>
    );
  }
}
