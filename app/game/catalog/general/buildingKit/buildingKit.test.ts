import { Box3, Group, type Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createKindModels } from '../../../world/kindModels';
import { CATALOG_BY_KIND } from '../../registry';
import { Z } from '../frame';

const models = createKindModels({ catalog: CATALOG_BY_KIND });

test.each([
  ['plates, ridge cap, edge profiles and corner caps, but not the gables', 'hall_20x12', 2 + 1 + 16 + 4],
  ['plates and ridge cap', 'roof_gc_8x4', 3],
  ['the plate', 'roof_shed_8x4', 1],
  ['slab, felt and parapets', 'roof_flat_12x8', 6],
  ['beams and roof', 'carport_flat', 3],
  ['beams, purlins, plates and ridge cap', 'carport_gable', 3 + 2 + 3],
  ['the tarpaulin', 'tent_big', 2],
  ['the slab', 'barracks', 1],
  ['net and lumps', 'camo_net', 7],
  ['nothing of a block without a footprint', 'pb_block_5', 0],
])('who stands under a roof sees through %s (%s)', (_, kind, pieces) => {
  expect(models.model(kind).roofs.length).toBe(pieces);
});

/** Panes of one material in a freshly built model, from the lowest up. */
function panes(kind: string, glass: unknown, ln?: number): Box3[] {
  const model = new Group();
  CATALOG_BY_KIND.get(kind)?.build(model, ln);
  return (model.children as Mesh[])
    .filter((piece) => piece.material === glass)
    .map((piece) => new Box3().setFromObject(piece))
    .sort((a, b) => a.min.y - b.min.y);
}

test('a gable wall has a window from a span of 3.5 m', () => {
  expect(panes('gable_end_win', Z.glass, 13 / 16)).toEqual([]);
  const [pane] = panes('gable_end_win', Z.glass, 1.5);
  const size = pane.getSize(new Vector3());
  expect([size.x, size.y, pane.getCenter(new Vector3()).y].map((metres) => metres.toFixed(3))).toEqual([
    '0.432',
    '0.540',
    '0.684',
  ]);
});

test('above an entrance lies the stairwell, which lights up as a whole', () => {
  expect(panes('pb_seg5_door', Z.glass)).toEqual([]);
  const storeys = panes('pb_seg5_door', Z.glassS).map((pane) => Math.floor(pane.min.y / 2.8));
  expect(storeys).toEqual([1, 1, 2, 2, 3, 3, 4, 4]);
});
