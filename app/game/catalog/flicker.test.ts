import { expect, test } from 'vitest';
import { flickeringFaces } from '../../../tools/flicker';
import { createKindModels } from '../world/kindModels';
import { CATALOG_BY_KIND } from './registry';

// `npx tsx tools/flicker.ts` tells where; `flush` says which of two materials is seen.
test('no two faces of different colours lie in one plane', () => {
  const models = createKindModels({ catalog: CATALOG_BY_KIND });
  const flickering = [...CATALOG_BY_KIND.keys()].filter(
    (kind) => flickeringFaces(models.model(kind).root).length > 0,
  );
  expect(flickering).toEqual([]);
}, 60_000);
