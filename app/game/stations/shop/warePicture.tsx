import { drawingOf, Picture } from '../../items/itemPicture';
import { isHexColor } from '../../models/partMath';
import { CanDrawing } from './canDrawing';
import type { Ware } from './catalogue';
import type { ShopState } from './shopState';
import styles from './warePicture.module.css';

export const colourOf = ({ color }: Ware): string => (isHexColor(color) ? color : '#888888');

/** Fills the place it is in; its rarity colour is that of the place. */
export const WarePicture = ({ ware, pictureOf }: { ware: Ware } & Pick<ShopState, 'pictureOf'>) => (
  <Picture src={pictureOf(ware.code)}>
    {ware.spray === 'can' ? (
      <CanDrawing color={colourOf(ware)} />
    ) : (
      (drawingOf(ware) ?? <span class={styles.letter}>{[...ware.name.trim()][0]?.toUpperCase() ?? '?'}</span>)
    )}
  </Picture>
);
