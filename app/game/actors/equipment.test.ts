/*
 * Dresses one figure from player rows and checks what each layer was given. A fake crowd records
 * parts, palette, number of fills and hidden roles, while registry, palettes, builder and
 * equipment are the real ones. `beforeEach` builds them anew; a test may then apply models, calls
 * `wear` with a row and looks at the figure's layers.
 */
import { Scene } from 'three';
import { beforeEach, expect, test } from 'vitest';
import type { PlayerSnap } from '../core/snapshots';
import type { ItemLook, Part } from '../models/types';
import type { Crowd, Layer, Palette } from './crowd';
import { createEquipment, type Equipment } from './equipment';
import { createFigureBuilder, type PlayerMesh } from './figure';
import { createModelRegistry, type ModelRegistry } from './modelRegistry';
import { createPalettes } from './palettes';

/**
 * The record lives on the layer itself, so `seen` needs just a cast to read it from the figure.
 */
interface SeenLayer extends Layer {
  parts: readonly Part[];
  palette: Palette;
  fills: number;
  hidden: Set<string>;
}

/** Keeps what the layers were filled with. */
const crowd: Crowd = {
  mesh: new Scene(),
  join: () => ({
    layer(): Layer {
      const layer: SeenLayer = {
        ...{ visible: true, parts: [], palette: {}, fills: 0, hidden: new Set<string>() },
        fill(parts, palette = {}) {
          layer.parts = parts ?? [];
          layer.palette = palette;
          layer.fills++;
          // As `Layer` promises, a hidden role stays hidden only until the next fill. Equipment
          // therefore has to hide it again whenever it refills the body.
          layer.hidden.clear();
        },
        hideRole: (role, hidden) => void (hidden ? layer.hidden.add(role) : layer.hidden.delete(role)),
      };
      return layer;
    },
    remove() {},
  }),
};
const seen = (layer: Layer) => layer as SeenLayer;
const names = (layer: Layer) => seen(layer).parts.map(({ n }) => n);

/**
 * The hat's name brings out the heavy built-in helmet. The bag's colour is not a valid one, so its
 * pack has to fall back to a default.
 */
const items = new Map<string, ItemLook>([
  ['hat', { code: 'hat', name: 'Helm (Schwer)', color: '#aa0000' }],
  ['bag', { code: 'bag', color: 'none of our colours' }],
]);
const part = (n: string): Part => ({ n, s: 'box', c: 'uniform' });

let registry: ModelRegistry;
let equipment: Equipment;
let figure: PlayerMesh;

beforeEach(() => {
  registry = createModelRegistry();
  const { modelOf } = registry;
  const itemType = (code: string) => items.get(code);
  const palettes = createPalettes({ modelOf, itemType });
  const builder = createFigureBuilder({ scene: new Scene(), crowd, palettes, modelOf, ground: () => 0 });
  const ownDevice = () => ({ nvgCode: '', nvgOn: false });
  equipment = createEquipment({ modelOf, itemType, palettes, builder, ownDevice });
  // New models can change the look behind an unchanged code. Forgetting the figure makes the next
  // `wear` dress it again even if the row is the same.
  registry.onModels(() => {
    palettes.recolour();
    equipment.forget(figure);
  });
  figure = builder.makePlayerMesh(1, false);
});

/**
 * The last argument is the share of its way that night vision folds in one call. Fields left out
 * of the row mean that nothing is worn there.
 */
const wear = (row: Partial<PlayerSnap>) => equipment.wear(figure, { id: 1, x: 0, z: 0, aim: 0, ...row }, 0.2);
const colour = (layer: Layer, name: string) =>
  (seen(layer).palette[name] as unknown as { color: { getHexString(): string } }).color.getHexString();

test('unchanged rows fill nothing; a pack put on again keeps its shape', () => {
  const row = { he: 'hat', ar: 'vest', bp: 'bag', hn: 'harness', nd: 'nvg' };
  // Finds the layers that are direct fields of the figure by their `fills` counter; those of the
  // limbs sit deeper and are not counted.
  const layers = Object.values(figure).filter((value): value is SeenLayer => value?.fills !== undefined);
  const fills = () => layers.reduce((sum, layer) => sum + layer.fills, 0);
  wear(row);
  const once = fills();
  wear(row);
  // Taking the pack off merely hides its layer. Its parts stay, so putting the same pack on again
  // costs no fill.
  wear({ ...row, bp: undefined });
  expect(seen(figure.pack).visible).toBe(false);
  wear(row);
  expect(seen(figure.pack).visible).toBe(true);
  expect(fills()).toBe(once);
});

test('the heavy built-in helmet has the item colour and covers the own one', () => {
  wear({ he: 'hat', bp: 'bag' });
  expect(names(figure.helmetG)).toContain('Stirnplatte');
  expect(colour(figure.helmetG, 'acc')).toBe('aa0000');
  expect(colour(figure.pack, 'acc')).toBe('6b6a4a');
  expect(seen(figure.body).hidden).toContain('helmet');
  wear({});
  expect(names(figure.helmetG)).toEqual([]);
  expect(seen(figure.body).hidden.size).toBe(0);
});

// A helmet covers the body's own one unless its model says `helmet: false`. A vest covers only
// what its model names, and without a model nothing.
test.each<[string, object, Partial<PlayerSnap>, string[]]>([
  [
    'a helmet that hides nothing',
    { helmet: { hat: { parts: [], hide: { helmet: false } } } },
    { he: 'hat' },
    [],
  ],
  ['a helmet without a word on it', { helmet: { hat: { parts: [] } } }, { he: 'hat' }, ['helmet']],
  ['a vest with a hood', { armor: { v: { parts: [], hide: { helmet: true } } } }, { ar: 'v' }, ['helmet']],
  ['a vest over a vest', { armor: { v: { parts: [], hide: { vest: true } } } }, { ar: 'v' }, ['vest']],
  ['a vest without a model', {}, { ar: 'v' }, []],
])('body under %s', (_, models, row, hidden) => {
  registry.applyModels(models);
  wear(row);
  expect([...seen(figure.body).hidden]).toEqual(hidden);
});

test('a skin replaces the parts but not what they hide; an empty one is ignored', () => {
  registry.applyModels({
    helmet: { hat: { parts: [part('own')], hide: { helmet: false } } },
    skin: { red: { parts: [part('skin')] }, empty: { parts: [] } },
  });
  // The skin says nothing about hiding, so the hat's own `helmet: false` still holds and the body
  // keeps its helmet visible.
  wear({ he: 'hat', hs: 'red' });
  expect(names(figure.helmetG)).toEqual(['skin']);
  expect(seen(figure.body).hidden.size).toBe(0);
  wear({ he: 'hat', hs: 'empty' });
  expect(names(figure.helmetG)).toEqual(['own']);
  // A skin alone puts nothing on: without a helmet code the layer is empty.
  wear({ he: '', hs: 'red' });
  expect(names(figure.helmetG)).toEqual([]);
});

test('an NPC has its own body and colours until its look is deleted', () => {
  const npc = { name: 'Baker', colors: { pants: '#ffffff' }, parts: [part('apron')] };
  registry.applyModels({ character: { npc_baker: npc, npc_ghost: { parts: [] } } });
  wear({ sn: 'npc_baker' });
  expect(names(figure.body)).toEqual(['apron']);
  expect(colour(figure.limbs[0].layer, 'pants')).toBe('ffffff');
  // A character without parts gets the built-in body, recognised here by its `Kopf`.
  wear({ sn: 'npc_ghost' });
  expect(names(figure.body)).toContain('Kopf');
  wear({ sn: 'npc_baker' });
  registry.applyModels({});
  // The same row as before the models changed: body and trouser colour return to the built-in ones
  // only because the figure was forgotten.
  wear({ sn: 'npc_baker' });
  expect(names(figure.body)).toContain('Kopf');
  expect(colour(figure.limbs[0].layer, 'pants')).toBe('2c303a');
});

test('the players’ character may bring colours alone', () => {
  registry.applyModels({ character: { default: { parts: [], colors: { uniform: '#00ff00' } } } });
  // The empty parts list keeps the built-in body, and a colour that the character does not name,
  // such as `boot`, keeps its default.
  wear({});
  expect(names(figure.body)).toContain('Kopf');
  expect(colour(figure.body, 'uniform')).toBe('00ff00');
  expect(colour(figure.body, 'boot')).toBe('15171c');
});

test('night vision folds down when it is switched on, and is put on where it belongs', () => {
  wear({ nd: 'nvg', nv: false });
  expect(figure.nvg.position.y).toBeCloseTo(1.69);
  wear({ nd: 'nvg', nv: true });
  // Raised is 1.69 and folded down 1.48, a way of 0.21. One call at share 0.2 covers 0.042 of it
  // and ends at 1.648.
  expect(figure.nvg.position.y).toBeCloseTo(1.69 - 0.21 * 0.2);
  for (let i = 0; i < 60; i++) wear({ nd: 'nvg', nv: true });
  expect(figure.nvg.position.y).toBeCloseTo(1.48);
  expect(figure.nvg.rotation.x).toBeCloseTo(0);
  // Another device put on while switched on is down at once and does not start from the raised
  // position.
  wear({ nd: 'nvg_other', nv: true });
  expect(figure.nvg.position.y).toBeCloseTo(1.48);
});

// A lookup in a plain object would find inherited members under these names and take them for
// models. They have to act like any unknown code: a built-in helmet, and no armour parts.
test('names that every object has are ordinary codes', () => {
  for (const code of ['constructor', '__proto__', 'toString']) {
    wear({ sn: code, he: code, hs: code, ar: code, as: code, nd: code, bp: code, bs: code, hn: code });
    expect(names(figure.helmetG)).toContain('Schale');
    expect(names(figure.armorG)).toEqual([]);
  }
});
