import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { hashStr } from '../hash';
import { DEFAULT_PACK } from './defaultOutfit';
import { DEFAULT_BIKE, DEFAULT_HELI } from './defaultVehicles';
import type { IconRenderer } from './iconRenderer';
import { createItemIcons } from './itemIcons';
import { SAMPLE_ITEMS } from './items.fixture';
import type { IconSpec, ItemLook, ModelMap, Part } from './types';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function setup(more: ItemLook[] = [], models: ModelMap = {}, skins: Record<string, string> = {}) {
  const types = new Map([...SAMPLE_ITEMS, ...more].map((type) => [type.code, type]));
  const pictures = new Map<string, string>();
  const specs: Record<string, IconSpec> = {};
  const drawn: string[] = [];
  const iconRenderer: IconRenderer = {
    warmUp: async () => {},
    draw: () => null,
    async get(key, spec) {
      if (!pictures.has(key)) {
        drawn.push(key);
        specs[key] = spec;
        pictures.set(key, `${key}#${drawn.length}`);
      }
      return pictures.get(key)!;
    },
    kept: (key) => pictures.get(key),
    clear: () => pictures.clear(),
  };
  const icons = createItemIcons({
    itemType: (code) => types.get(code),
    modelOf: (kind, code) => models[kind]?.[code],
    skinOn: (target) => skins[target],
    ahead: () => ['can_red', 'missing', 'junk_1'],
    renderer: iconRenderer,
  });
  return { icons, drawn, specs, types };
}

const parts: Part[] = [{ n: 'own' }];
const specOf = (code: string, ...rest: Parameters<typeof setup>) => setup(...rest).icons.itemIconSpec(code);

test('every sample item has a model, others show their glyph', () => {
  const { icons } = setup([{ code: 'odd', name: 'Odd' }]);
  for (const { code } of SAMPLE_ITEMS)
    expect(icons.itemIconSpec(code)?.parts.length, code).toBeGreaterThan(2);
  expect(icons.itemIconSpec('odd')).toBeNull();
  expect(icons.itemIconSpec('missing')).toBeNull();
});

test('built-in models of vehicles, packs and devices', () => {
  expect(specOf('heli_1')?.parts).toBe(DEFAULT_HELI.parts);
  expect(specOf('boat', [{ code: 'boat', vehicle: 'boat' }])?.parts).toBe(DEFAULT_BIKE.parts);
  expect(specOf('pack_1')).toMatchObject({ parts: DEFAULT_PACK.parts, view: { yaw: 155 } });
  expect([specOf('vest_2')?.parts.length, specOf('phone_1')?.parts.length]).toEqual([12, 7]);
});

test('saved models and views', () => {
  const view = { yaw: 7 };
  expect(specOf('junk_1', [], { item: { junk_1: { parts } } })?.parts).toBe(parts);
  const viewOnly = specOf('junk_1', [], { item: { junk_1: { parts: [], view } } });
  expect([viewOnly?.parts.length, viewOnly?.view]).toEqual([6, view]);
  const tool = specOf('m', [{ code: 'm', roller: 'marker', toolCode: 'own' }], {
    tool: { own: { parts: [{ z: 1 }] } },
  });
  expect(tool?.parts).toMatchObject([{ y: 1, rx: -90 }]);
});

test('special ammunition looks like its base, in its own colour', () => {
  const tracer = { code: 'tracer', cat: 'Munition', ammoType: 'ammo_12', color: '#00ff00' };
  expect(specOf('tracer', [tracer])).toMatchObject({ acc: '#00ff00', parts: { length: 4 } });
  expect(specOf('tracer', [tracer], { item: { ammo_12: { parts } } })).toMatchObject({
    acc: '#00ff00',
    parts,
  });
});

test('skins: on the item that carries one and on what it is applied to', () => {
  const skin = { code: 'skin_1', skin: 'pack_1, bike', color: '#111111' };
  const models: ModelMap = { skin: { skin_1: { parts } } };
  expect(specOf('skin_1', [skin], models)).toMatchObject({ parts, acc: '#3f6ea8', view: { yaw: 155 } });
  expect(specOf('bike_1', [skin], models, { bike: 'skin_1' })?.parts).toBe(parts);
  expect(specOf('pack_1', [skin], models, { pack_1: 'skin_1' })?.parts).toBe(parts);
  expect(specOf('pack_1', [skin], {}, { pack_1: 'skin_1' })?.parts).toBe(DEFAULT_PACK.parts);
});

test('the maker logo: on standard models and where an edited one asks for it', () => {
  const logos = (model?: Part[]) =>
    specOf('can_red', [], model && { item: { can_red: { parts: model } } })?.parts.flatMap(
      (part) => part.lg ?? [],
    );
  expect(logos()).toEqual(['RUZEV']);
  expect(logos(parts)).toEqual([]);
  expect(logos([{ lg: '*' }])).toEqual(['RUZEV']);
  expect(specOf('can_plain')?.parts.some((part) => part.lg)).toBe(false);
});

test('a window shows the glyph first and hears when pictures are there', async () => {
  const { icons, drawn } = setup();
  const heard: string[][] = [];
  icons.onPictures((codes) => heard.push([...codes]));
  expect(icons.itemIcon('junk_2')).toBeNull();
  expect(icons.itemIcon('junk_3')).toBeNull();
  await vi.runAllTimersAsync();
  expect(heard.flat()).toEqual(['junk_2', 'junk_3']);
  expect(icons.itemIcon('junk_2')).toBe('junk_2#1');
  expect(drawn).toEqual(['junk_2', 'junk_3']);
});

test('pictures are drawn ahead, but what a window asks for goes first', async () => {
  const { icons, drawn } = setup();
  icons.drawAhead();
  icons.itemIcon('junk_5');
  await vi.runAllTimersAsync();
  expect(drawn).toEqual(['junk_5', 'can_red', 'junk_1']);
});

test('after a refresh the old picture stays until the new one is there', async () => {
  const { icons } = setup();
  await icons.drawItemIcon('junk_2');
  const refreshed = vi.fn();
  icons.onRefresh(refreshed);
  icons.refreshIcons();
  expect([refreshed.mock.calls.length, icons.iconRev]).toEqual([1, 1]);
  expect(icons.itemIcon('junk_2')).toBe('junk_2#1');
  await vi.runAllTimersAsync();
  expect(icons.itemIcon('junk_2')).toBe('junk_2#2');
});

test('a refresh while the first picture is under way loses nothing', async () => {
  const { icons } = setup();
  const first = icons.drawItemIcon('junk_2');
  icons.refreshIcons();
  await first;
  await vi.runAllTimersAsync();
  expect(icons.itemIcon('junk_2')).toBe('junk_2#2');
});

test('an item that has lost its model goes back to its glyph', async () => {
  const { icons, types } = setup();
  await icons.drawItemIcon('junk_2');
  types.delete('junk_2');
  icons.refreshIcons();
  expect(icons.itemIcon('junk_2')).toBeNull();
});

test('ink colours a marker and nothing else; a roller takes its bar', async () => {
  const { icons, specs } = setup();
  await Promise.all([
    icons.drawItemIcon('marker_8', '#D41C5C'),
    icons.drawItemIcon('marker_8', 'red'),
    icons.drawItemIcon('can_red', '#d41c5c'),
    icons.drawItemIcon('roller_18+bar3'),
    icons.drawItemIcon('roller_18+bar5'),
  ]);
  expect(Object.keys(specs).sort()).toEqual(['can_red', 'marker_8', 'marker_8|#d41c5c', 'roller_18+bar3']);
  const inked = specs['marker_8|#d41c5c'];
  expect(inked.acc).toBe('#d41c5c');
  expect(inked.parts.filter((part) => part.c === '#d41c5c').map((part) => part.n)).toEqual([
    'Körper',
    'Schulter',
  ]);
  expect(specs['roller_18+bar3'].parts.at(-1)).toMatchObject({
    n: 'Bar Endkappe',
    y: expect.closeTo(-0.535),
  });
});

test('lists show the picture or the glyph in its colour', async () => {
  const { icons } = setup([{ code: 'odd', glyph: '<b>' }]);
  await icons.drawItemIcon('junk_2');
  expect(
    icons.iconEl(icons && SAMPLE_ITEMS.find((type) => type.code === 'junk_2')).props.children.props.src,
  ).toBe('junk_2#1');
  expect(icons.iconEl({ code: 'odd', glyph: '<b>' }).props).toMatchObject({
    children: '<b>',
    style: { color: '#bbb' },
  });
  expect(icons.iconEl(null).props.children).toBe('?');
});

test('fingerprints are those of the server', () => {
  expect(['', 'a', 'foobar'].map(hashStr)).toEqual(['811c9dc5', 'e40c292c', 'bf9cf968']);
});
