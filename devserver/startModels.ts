/*
 * Builds the starting looks as plain data when the module loads. Small helpers turn numbers into
 * box parts, person adds such parts to those of the default character, and START_MODELS files the
 * results under character, armor, helmet and prop. Colors are passed in as strings, so one shape
 * serves several entries: the cap sits on three people and also becomes the helmet_cap item.
 */
import { DEFAULT_CHARACTER } from '../app/game/models/defaultOutfit';
import type { CharacterColor, CharacterModel, ModelMap, Part } from '../app/game/models/types';

/**
 * Position is the middle of the box and sx, sy, sz are full sizes: the ledge block at y 0.22 with
 * height 0.44 stands on the ground and ends at 0.44.
 */
const box = (c: string, x: number, y: number, z: number, sx: number, sy: number, sz: number): Part => ({
  ...{ s: 'box', c, x, y, z, sx, sy, sz },
});

/** Somebody with a name, clothes, and what he has on his head or over his shoulders. */
function person(
  name: string,
  colors: Partial<Record<CharacterColor, string>>,
  more: readonly Part[],
): CharacterModel {
  // The default parts are copied into a new array, so the shared default keeps its own list; the
  // additions follow them.
  return { name, colors, parts: [...DEFAULT_CHARACTER.parts, ...more] };
}

/**
 * The top plate spans y 1.55 to 1.62 and the back plate 1.42 to 1.58, so they overlap without a
 * gap. Front is positive z, which puts the second plate at the back of the head.
 */
const hair = (color: string): Part[] => [
  { ...box(color, 0, 1.585, 0, 0.28, 0.07, 0.28), k: 'helmet' },
  { ...box(color, 0, 1.5, -0.12, 0.28, 0.16, 0.05), k: 'helmet' },
];
/**
 * The brim starts at z 0.12, inside the crown that ends at 0.14. Both parts carry k 'helmet'; the
 * helmet_cap entry drops that key from its copies.
 */
const cap = (color: string): Part[] => [
  { ...box(color, 0, 1.6, 0, 0.28, 0.08, 0.28), k: 'helmet' },
  { ...box(color, 0, 1.57, 0.19, 0.24, 0.02, 0.14), k: 'helmet' },
];
const STRIPE = '#e9ecef';

const CONCRETE = '#8f949c';
const COPING = '#c9ced6';

/** What administrators have built so far: the looks of the people in the streets, a hoodie, a cap, a few objects. */
export const START_MODELS: ModelMap = {
  character: {
    npc_student: person('Student', { uniform: '#7d3b52', pants: '#33415c' }, hair('#3a2418')),
    npc_clerk: person('Clerk', { uniform: '#cfd6dd', pants: '#2a2e37', skin: '#f0c8a0' }, [
      ...hair('#8a8f96'),
      box('#b3262e', 0, 1.08, 0.155, 0.06, 0.3, 0.01),
    ]),
    npc_worker: person('Worker', { uniform: '#f58214', pants: '#3b4450', skin: '#b98057' }, [
      ...cap('#f5c518'),
      box(STRIPE, 0, 0.95, 0, 0.53, 0.05, 0.31),
      box(STRIPE, 0, 1.08, 0, 0.53, 0.05, 0.31),
    ]),
    npc_tourist: person('Tourist', { uniform: '#4aa3a2', pants: '#c9b78a', boot: '#7a5a3a' }, [
      ...cap('#e8e0c8'),
      box('#1b1d22', 0.1, 1.0, 0.18, 0.12, 0.09, 0.08),
    ]),
    npc_police: person('Police officer', { uniform: '#1d3557', pants: '#14213d', gear: '#0d0f13' }, [
      ...cap('#14213d'),
      box('#e0b84a', 0.14, 1.14, 0.155, 0.06, 0.07, 0.01),
    ]),
  },
  armor: {
    vest_1: {
      hide: { vest: true },
      parts: [
        box('#1c1e23', 0, 1.0, 0, 0.56, 0.52, 0.34),
        box('#15171b', 0, 1.29, -0.1, 0.34, 0.12, 0.16),
        box('#26292f', 0, 0.86, 0.175, 0.34, 0.14, 0.02),
        box(STRIPE, -0.05, 1.16, 0.175, 0.01, 0.14, 0.01),
        box(STRIPE, 0.05, 1.16, 0.175, 0.01, 0.14, 0.01),
      ],
    },
  },
  helmet: { helmet_cap: { hide: { helmet: true }, parts: cap('acc').map(({ k, ...part }) => part) } },
  prop: {
    mp_ledge: {
      ...{ name: 'Curb-Box', cat: 'Skate' },
      parts: [box(CONCRETE, 0, 0.22, 0, 3, 0.44, 0.9), box(COPING, 0, 0.46, 0, 3.06, 0.05, 0.96)],
      col: [{ b: [0, 0, 1.53, 0.48], h: 0.48 }],
    },
    mp_funbox: {
      ...{ name: 'Funbox', cat: 'Skate' },
      parts: [
        box(CONCRETE, 0, 0.4, 0, 2.4, 0.8, 2.4),
        { ...box(CONCRETE, 0, 0.4, 2.2, 2.4, 0.8, 2), s: 'wedge' },
        { ...box(CONCRETE, 0, 0.4, -2.2, 2.4, 0.8, 2), s: 'wedge', ry: 180 },
        { ...box(COPING, 0.9, 1.1, 0, 0.06, 0.06, 2.4), s: 'cyl' },
        box(COPING, 0.9, 0.95, 1, 0.06, 0.3, 0.06),
        box(COPING, 0.9, 0.95, -1, 0.06, 0.3, 0.06),
      ],
      col: [{ b: [0, 0, 1.2, 1.2], h: 0.8 }],
    },
  },
};
