import { MeshStandardMaterial } from 'three';
import { CHAR_COLORS } from '../../../models/defaultOutfit';
import { isHexColor } from '../../../models/partMath';
import type { CharacterColor } from '../../../models/types';
import { type Entry, NO_ACCENT } from '../entries';

const TEAM = '#3ddc84';

export type CharacterColors = Partial<Readonly<Record<CharacterColor, string>>>;

/** What a part's colour looks like on a swatch and in the preview. */
export function swatchColor(color: string, entry: Entry, character: CharacterColors): string {
  if (color.startsWith('#')) return color;
  if (color === 'acc') return isHexColor(entry.accent) ? entry.accent : NO_ACCENT;
  if (color === 'team') return TEAM;
  return character[color as CharacterColor] ?? CHAR_COLORS[color as CharacterColor] ?? '#888888';
}

export interface PreviewPalette {
  readonly materials: Readonly<Record<string, MeshStandardMaterial>>;
  /** True: a colour has changed. */
  color(entry: Entry, character: CharacterColors): boolean;
}

/** Every mesh of a palette colour shares its material: a change of colour needs no new mesh. */
export function createPalette(): PreviewPalette {
  const names = [...Object.keys(CHAR_COLORS), 'team', 'acc'];
  const materials = Object.fromEntries(
    names.map((name) => [name, new MeshStandardMaterial({ flatShading: true })]),
  );
  let last = '';
  return {
    materials,
    color(entry, character) {
      const colors = names.map((name) => swatchColor(name, entry, character));
      if (colors.join() === last) return false;
      last = colors.join();
      for (const [index, name] of names.entries()) materials[name].color.set(colors[index]);
      return true;
    },
  };
}
