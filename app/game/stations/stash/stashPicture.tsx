import type { JSX } from 'preact';
import type { Types } from '../../items/inventoryModel';
import { Glyph } from '../../items/itemGlyphs';
import { Picture, type Pictures } from '../../items/itemPicture';
import { isStickerKey } from '../../items/itemTypes';
import { inkOf } from '../../items/itemValues';
import { isHexColor } from '../../models/partMath';
import type { Side, StashStack } from './stashModel';
import styles from './stashPicture.module.css';

/** Draws the picture of a stack; what has none is drawn by its kind, or named by its first letter. */
export type PictureOf = (stack: StashStack, side: Side) => JSX.Element;

export function createPictureOf({ getIcon, getStickerIcon }: Pictures, types: () => Types): PictureOf {
  /** The motif of a finished sticker. The server knows stacks of the shelf by their negative ids. */
  function motifOf(stack: StashStack, side: Side) {
    if (!isStickerKey(stack.key) || !/^stk:\d+$/.test(stack.paint ?? '')) return undefined;
    return getStickerIcon?.(side === 'shelf' ? { ...stack, id: -Number(stack.id) } : stack);
  }

  return (stack, side) => {
    const type = types().typeOf(stack.key);
    const color = isHexColor(type.color) ? type.color : '#8b97aa';
    return (
      <Picture src={motifOf(stack, side) || getIcon?.(stack.key, inkOf(stack, type))}>
        {type.icon === 'box' ? (
          <span class={styles.letter} style={{ color }}>
            {[...type.name.trim()][0]?.toUpperCase() ?? '?'}
          </span>
        ) : (
          <Glyph icon={type.icon} color={color} size={type.data.size} />
        )}
      </Picture>
    );
  };
}
