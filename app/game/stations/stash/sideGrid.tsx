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
/** Rows in view, and how many are ready above and below them. */
const IN_VIEW = 12;
const SPARE = 4;

export interface SideGridProps {
  side: Side;
  stacks: readonly StashStack[];
  rows: number;
  types: Types;
  pictureOf: PictureOf;
  selected: StackRef | null;
  /** The stack in the hand keeps its tile wherever the list is scrolled to. */
  held: StackRef | null;
}

/** A scrolling side of the window. Its cells are one picture, and only stacks in view have tiles. */
export class SideGrid extends Component<SideGridProps, { first: number }> {
  state = { first: 0 };

  private readonly follow = ({ currentTarget: view }: { currentTarget: Element }) => {
    const first = Math.floor(view.scrollTop / PITCH / SPARE) * SPARE;
    if (first !== this.state.first) this.setState({ first });
  };

  render({ side, stacks, rows, types, pictureOf, selected, held }: SideGridProps) {
    const from = this.state.first - SPARE;
    const to = this.state.first + IN_VIEW + 2 * SPARE;
    return (
      <div class={styles.view} data-side={side} onScroll={this.follow}>
        <CellGrid cols={COLS} rows={Math.max(LEAST_ROWS, rows)}>
          {stacks.map((stack) => {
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
