import type { ComponentChildren, JSX } from 'preact';
import { useState } from 'preact/hooks';
import { onPanel } from '../ui/colors';
import type { Stack } from './backpackGrid';
import { Glyph } from './itemGlyphs';
import styles from './itemPicture.module.css';
import { glyphOf, type ItemType, isStickerKey, normType, type TypeForm } from './itemTypes';
import { canFill, inkOf, percent } from './itemValues';

/** Where pictures come from. Nothing: there is none, or not yet. */
export interface Pictures {
  getIcon?(code: string, tint?: string): string | null | undefined;
  /** The motif of a finished sticker. */
  getStickerIcon?(stack: Stack): string | null | undefined;
}

/** Draws the picture of a stack, or of a type alone. */
export type IconFor = (type: TypeForm, stack?: Stack) => JSX.Element;

export function createIconFor({ getIcon, getStickerIcon }: Pictures): IconFor {
  return (type, stack) => {
    const { kind, icon, data } = type;
    const color = type.color && onPanel(type.color);
    const motif = stack && isStickerKey(stack.key) && getStickerIcon?.(stack);
    const picture = motif || getIcon?.(stack?.key ?? type.key, stack && inkOf(stack, type));
    const fill = stack ? canFill(stack, type) : 1;
    if (!picture) {
      return (
        <div class={styles.picture}>
          <Glyph icon={icon} color={color || undefined} fill={fill} size={data.size} />
        </div>
      );
    }
    return (
      <div class={styles.picture}>
        <img src={picture} alt="" draggable={false} decoding="async" />
        {kind === 'can' && stack && (
          <div class={styles.level} title="Paint">
            <b style={{ height: percent(fill), background: color }} />
          </div>
        )}
      </div>
    );
  };
}

/** As `createIconFor`, for lists of types: what has neither picture nor drawing shows the sign that the server gave it. */
export function createListIcon(pictures: Pictures): (row: ItemType) => JSX.Element {
  const iconFor = createIconFor(pictures);
  return (row) =>
    row.glyph && !glyphOf(row) && !pictures.getIcon?.(row.code) ? (
      <span style={{ color: onPanel(row.color || '#bbbbbb') }}>{row.glyph}</span>
    ) : (
      iconFor(normType(row))
    );
}

interface PictureProps {
  src: string | null | undefined;
  /** Stands in while there is none; text stands in the middle. */
  children: ComponentChildren;
}

/** The picture of an item type, whole and in the middle of the positioned place it is in. */
export function Picture({ src, children }: PictureProps) {
  const [broken, setBroken] = useState<string>();
  return (
    <div class={styles.picture}>
      {src && src !== broken ? (
        <img src={src} alt="" draggable={false} decoding="async" onError={() => setBroken(src)} />
      ) : (
        children
      )}
    </div>
  );
}

/** The built-in drawing of an item type, if one fits. */
export function drawingOf(type: ItemType): JSX.Element | undefined {
  const icon = glyphOf(type);
  return icon ? <Glyph icon={icon} color={type.color} size={type.capSize} /> : undefined;
}
