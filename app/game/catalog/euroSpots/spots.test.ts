import { Matrix4 } from 'three';
import { expect, test } from 'vitest';
import { CLUSTER_BASE, numberFaces, placeFace } from '../../graffiti/faces';
import { createKindModels } from '../../world/kindModels';
import { CATALOG_EURO_SPOTS } from './catalog';

const models = createKindModels({ catalog: new Map(CATALOG_EURO_SPOTS.map((entry) => [entry.k, entry])) });

// Sharing a body's material with a fitting would merge the two and cut its sides into pieces.
test.each([
  ['cty_betonmauer', 4, 2.5, 2],
  ['cty_ziegelmauer', 4, 2.2, 2],
  ['cty_hof_wand', 8, 3, 2],
  ['cty_laermschutz', 4, 3.5, 2],
  ['cty_unterf_wand', 8, 3.2, 2],
  ['cty_brandmauer', 8, 12, 2],
  ['cty_bauwand_holz', 4, 2.4, 2],
  ['cty_plakatwand', 3.6, 2.6, 2],
  ['cty_kiosk', 3.2, 2.5, 2],
  ['cty_container_stapel', 6, 2.6, 4],
  ['cty_buerocontainer', 6, 2.6, 2],
  ['cty_gueterwagen', 12, 2.7, 2],
  ['cty_sbahn', 14, 3.1, 2],
  ['cty_bus', 12, 2.7, 2],
  ['cty_lkw_koffer', 6.2, 2.7, 2],
])('%s has whole sides of %d × %d m', (kind, width, height, sides) => {
  const { root } = models.model(kind);
  root.updateWorldMatrix(true, true);
  const whole = numberFaces(root, new Matrix4())
    .faces.filter(({ mi }) => mi < CLUSTER_BASE)
    .map(({ part, shape }) => placeFace(shape, part.matrix))
    .filter((face) => Math.abs(face.widthM - width) < 0.001 && Math.abs(face.heightM - height) < 0.001);
  expect(whole.length).toBe(sides);
});
