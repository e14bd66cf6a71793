import type { ItemIcons } from '../models/itemIcons';
import { isHexColor } from '../models/partMath';
import { toNumber } from '../sim/math';
import type { ActionKeys } from '../ui/keys';
import { mountView } from '../ui/view';
import type { Message } from '../wire';
import styles from './hudSigns.module.css';

export interface QuickSlotEnv {
  icons: Pick<ItemIcons, 'itemIcon' | 'onPictures' | 'onRefresh'>;
  keys: Pick<ActionKeys, 'label'>;
}

/** Shows the item that the server keeps ready, and how many of it are left. */
export function createQuickSlot({ icons, keys }: QuickSlotEnv) {
  const view = mountView('quickSlot', 'hud');
  view.root.classList.add(styles.quick);
  let quick = { code: '', qty: 0, glyph: '✚', color: '' };

  function renderQuick() {
    const { code, qty, glyph, color } = quick;
    if (!code) {
      view.hide();
      return;
    }
    const picture = icons.itemIcon(code);
    view.root.dataset.empty = String(qty <= 0);
    view.draw(
      <>
        {picture ? (
          <img src={picture} alt="" />
        ) : (
          <span style={{ color: isHexColor(color) ? color : undefined }}>{glyph}</span>
        )}
        <kbd>{keys.label('quick')}</kbd>
        <b>{qty}x</b>
      </>,
    );
    view.show();
  }

  icons.onPictures(renderQuick);
  icons.onRefresh(renderQuick);

  return {
    /** A `quick` message. */
    onQuick({ code, qty, glyph, color }: Message): void {
      quick = {
        code: String(code ?? ''),
        qty: toNumber(qty),
        glyph: String(glyph || '✚'),
        color: String(color ?? ''),
      };
      renderQuick();
    },
  };
}
