import type { VNode } from 'preact';
import type { IconSpec, ItemLook, ModelLookup } from './types';

export interface ItemIconsEnv {
  /** The item catalogue. */
  itemType(code: string): ItemLook | undefined;
  /** The saved models. */
  modelOf: ModelLookup;
  /** The skin item that the player has applied to a vehicle kind or to a backpack, vest or helmet. */
  skinOn(target: string): string | undefined;
  /** Item codes worth drawing before a window asks: the player's own first. */
  ahead?(): Iterable<string>;
}

export interface ItemIcons {
  /**
   * The item's picture as a PNG address, or null: show the glyph. A picture not drawn yet is drawn in the
   * next idle moments; `onPictures` tells when it is there.
   * A code may end in "+bar0" to "+bar4" (a roller on its telescope bar); `tint` "#rrggbb" colours a marker.
   */
  itemIcon(code: string, tint?: string): string | null;
  /** The same, but draws at once: for callers that need the picture itself. */
  drawItemIcon(code: string, tint?: string): string | null;
  /** What an item's picture shows, with its maker's logo: for the tool in the hand and the model viewer. */
  itemIconSpec(code: string): IconSpec | null;
  /** Picture or glyph of an item type as a block element for lists. */
  iconEl(type: ItemLook | null | undefined, className?: string): VNode;
  /** Pictures have arrived or changed: redraw the tiles of these item codes (as they were asked for). */
  onPictures(listener: (codes: ReadonlySet<string>) => void): () => void;
  /** Models, skins or logos have changed: what was built from a spec is out of date. */
  onRefresh(listener: () => void): () => void;
  /** Models, skins, the catalogue or a logo have changed: draws all pictures again, old ones stay until then. */
  refreshIcons(): void;
  /** The player's items or the catalogue have changed: looks again for pictures to draw ahead. */
  drawAhead(): void;
  /** Raised by every refresh. */
  readonly iconRev: number;
}
