import { expect, test, vi } from 'vitest';
import { uiConfirm } from '../dialog';
import { createTileTools } from './tiles';

vi.mock('../dialog', () => ({ uiConfirm: vi.fn(async () => true) }));

test.each([
  ['  alter   block ', 1, true],
  ['Neuer Block', 0, false],
])(
  'whether "%s" takes the place of a tile is known although the server tidies names',
  async (name, asked, overwrite) => {
    vi.mocked(uiConfirm).mockClear();
    const ask = vi.fn(() => true);
    const tile = { code: 't1', name: 'Alter Block', w: 8, d: 8, n: 1, prev: [] };
    const tools = createTileTools({
      ...{ changes: { ask }, tiles: () => [tile], hasGround: () => true, mapHalf: () => 320 },
      ...{ bNote() {}, done() {} },
    });
    tools.forms.recipe.name = name;
    await tools.generate();
    expect(uiConfirm).toHaveBeenCalledTimes(asked);
    expect(ask).toHaveBeenCalledWith('pf_gen', expect.objectContaining({ overwrite }));
  },
);
