import { helmetParts, packParts } from './gear';
import { r4, rounded } from './partMath';
import { block } from './shorthand';
import type { ArmorModel, CharacterColor, CharacterModel, HelmetModel, PartModel } from './types';

/** What figures look like and wear where no model is saved. All of it is shared: copy before changing one. */

/** Middle of the head, and of a backpack on the back, m. */
export const HEAD_Y = 1.46;
export const BACK = { y: 1.04, z: -0.26 };

export const CHAR_COLORS: Readonly<Record<CharacterColor, string>> = {
  uniform: '#3a3f4b',
  pants: '#2c303a',
  boot: '#15171c',
  skin: '#d9a77e',
  visor: '#0d0f13',
  glove: '#1b1d22',
  gear: '#23262d',
};

/** Upper body and head in the figure's frame; legs and arms are the figure's own. */
export const DEFAULT_CHARACTER: Required<Pick<CharacterModel, 'parts' | 'colors'>> = {
  colors: { ...CHAR_COLORS },
  parts: [
    block('Brust', 'uniform', [0, 1.0, 0, 0.52, 0.5, 0.3]),
    block('Gürtel', 'gear', [0, 0.76, 0, 0.54, 0.08, 0.32]),
    // Rounded, so that its corners stay inside a helmet.
    block('Kopf', 'skin', [0, HEAD_Y, 0, 0.26, 0.26, 0.26], { bv: 0.35, bq: 1 }),
    block('Schulter R', 'uniform', [0.36, 1.22, 0, 0.14, 0.14, 0.14]),
    block('Schulter L', 'uniform', [-0.36, 1.22, 0, 0.14, 0.14, 0.14]),
    block('Hals', 'skin', [0, 1.29, 0, 0.15, 0.12, 0.15]),
  ],
};

/** Where the model editor starts a new hoodie or vest. */
export const DEFAULT_ARMOR: ArmorModel = {
  hide: { helmet: false, vest: false },
  parts: [
    block('Brustplatte', '#5a6350', [0, 1.08, 0.2, 0.5, 0.4, 0.08]),
    block('Rückenplatte', '#5a6350', [0, 1.08, -0.2, 0.5, 0.4, 0.08]),
    block('Helmaufsatz', '#5a6350', [0, 1.64, 0, 0.36, 0.18, 0.38]),
  ],
};

/** The backpack's picture model turned round onto the figure's back. */
export const DEFAULT_PACK: PartModel = {
  parts: packParts().map((part) => ({
    ...part,
    x: r4(-part.x),
    y: r4(part.y + BACK.y),
    z: r4(BACK.z - part.z),
  })),
};

export function defaultHelmetModel(heavy = false): Required<HelmetModel> {
  const parts = helmetParts(heavy).map((part) => rounded({ ...part, y: part.y + HEAD_Y }));
  return { hide: { helmet: true }, parts };
}
