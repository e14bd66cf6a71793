import { Box3, Group, type Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createKindModels } from '../../world/kindModels';
import { CATALOG_TANKSTELLE } from '../gasStation/catalog';
import { CATALOG_BANK } from './catalog';
import { B } from './frame';
import { txt, txtSide } from './lettering';

const kits = new Map([...CATALOG_BANK, ...CATALOG_TANKSTELLE].map((entry) => [entry.k, entry]));

test.each([
  ['BANK', 42, 15],
  ['ATM', 30, 13],
  ['B', 10, 3],
])('%s is written with %i boxes, %i pixels wide and centred', (text, boxes, width) => {
  const g = new Group();
  txt(g, text, 2, 1, 0.5, 0.1, B.gold);
  const box = new Box3().setFromObject(g);
  expect(g.children.length).toBe(boxes);
  expect(
    box
      .getSize(new Vector3())
      .toArray()
      .map((side) => side.toFixed(3)),
  ).toEqual([(width * 0.1).toFixed(3), '0.500', '0.060']);
  expect(box.getCenter(new Vector3()).x).toBeCloseTo(2);
  expect(box.min.y).toBeCloseTo(1);
});

test('lettering on a flank reads from left to right for whoever stands there', () => {
  for (const dir of [1, -1] as const) {
    const g = new Group();
    txtSide(g, 'BANK', -0.9, 1.78, 1.12 * dir, 0.1, B.navy, dir);
    g.updateMatrixWorld(true);
    const letters = g.children[0].children;
    const [first, last] = [letters[0], letters[letters.length - 1]].map((box) =>
      box.getWorldPosition(new Vector3()),
    );
    // Seen from +x, left is +z.
    expect(Math.sign(first.z - last.z)).toBe(dir);
    expect(first.x).toBeCloseTo(1.12 * dir);
  }
});

test.each([
  ['bk_building', 7],
  ['bk_building_s', 2],
  // Its lettering ends exactly at the height where the roof begins.
  ['bk_atm_booth', 1],
  ['gs_canopy', 6],
])('%s has %i roof pieces', (kind, pieces) => {
  expect(createKindModels({ catalog: kits }).model(kind).roofs.length).toBe(pieces);
});

test.each([
  ['bk_deposit_wall', [B.vault, B.steelL], 42],
  ['bk_gold_pallet', [B.gold, B.goldL], 20],
])('%s', (kind, materials, count) => {
  const g = new Group();
  kits.get(kind)?.build(g);
  const found = (g.children as Mesh[]).filter(({ material }) => materials.some((one) => one === material));
  expect(found.length).toBe(count);
});
