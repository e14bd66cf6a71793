import { Box3 } from 'three';
import { BUILDING_PARTS } from '../../catalog/types';
import type { KindModel } from '../../world/types';

/** Models that begin higher above their base hang on a wall or a ceiling, m. */
const LEAST_HEIGHT = 0.5;

const boxes = new WeakMap<KindModel, Box3 | null>();

/** The box around a lamp, a picture or a sign, in the model's frame; null: the kind stands on its base. */
export function hangingBox(model: KindModel): Box3 | null {
  let box = boxes.get(model);
  if (box === undefined) {
    box = measure(model);
    boxes.set(model, box);
  }
  return box;
}

/** Its height above the base, m at size 1. */
export const middleOf = ({ min, max }: Box3) => (min.y + max.y) / 2;

function measure({ entry, root }: KindModel): Box3 | null {
  const box = new Box3().setFromObject(root);
  // Ceilings and lintels are at home up there.
  if (box.isEmpty() || box.min.y < LEAST_HEIGHT || entry?.pf || entry?.cat === BUILDING_PARTS) return null;
  // Turned pieces are smaller than the boxes around them.
  return box.setFromObject(root, true);
}
