import { type Material, MeshStandardMaterial } from 'three';
import { CHAR_COLORS } from '../models/defaultOutfit';
import { isHexColor } from '../models/partMath';
import type { CharacterColor, CharacterModel, ItemLook, ModelLookup } from '../models/types';
import type { Palette } from './crowd';

/** Colour names that a character model can change. */
export const PM_PAL = Object.keys(CHAR_COLORS) as readonly CharacterColor[];

const TEAM = '#3ddc84';
const NO_ITEM_COLOR = '#6b6a4a';

export interface PaletteEnv {
  modelOf: ModelLookup;
  /** The item catalogue. */
  itemType(code: string): ItemLook | undefined;
}

/** Colours of bodies, limbs and worn things. They are built into the shapes: fill again when one changes. */
export interface Palettes {
  bodyPalette(): Palette;
  /** With the item's own colour as `acc`. */
  packPalette(code: string): Palette;
  /** The colours of an NPC's look; shared by all who wear the same model. */
  npcSkinPalette(model: CharacterModel): Palette;
  /** Takes the colours of the players' character model. */
  recolour(): void;
}

export function createPalettes({ modelOf, itemType }: PaletteEnv): Palettes {
  const ofSkin = new WeakMap<CharacterModel, Palette>();
  let body = characterPalette(undefined);

  return {
    bodyPalette: () => body,
    packPalette(code) {
      const color = itemType(code)?.color;
      return { ...body, acc: plainMaterial(isHexColor(color) ? color : NO_ITEM_COLOR) };
    },
    npcSkinPalette(model) {
      let palette = ofSkin.get(model);
      if (!palette) {
        palette = characterPalette(model);
        ofSkin.set(model, palette);
      }
      return palette;
    },
    recolour() {
      body = characterPalette(modelOf('character', 'default'));
    },
  };
}

function characterPalette(model: CharacterModel | undefined): Palette {
  const materials: Record<string, Material> = { team: plainMaterial(TEAM) };
  for (const name of PM_PAL) {
    const color = model?.colors?.[name];
    materials[name] = plainMaterial(isHexColor(color) ? color : CHAR_COLORS[name]);
  }
  return materials;
}

/** Nothing but a colour, so that the builder can put it into the shape. */
export function plainMaterial(color: string): MeshStandardMaterial {
  return new MeshStandardMaterial({ color, flatShading: true });
}
