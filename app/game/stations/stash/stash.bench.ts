import '../../ui/page.css';
import { SAMPLE_ITEMS } from '../../models/items.fixture';
import { watchFit } from '../../ui/fit';
import { createStash } from './stash';

export const page = true;

/** A room without a free cell beside a full backpack, without pictures: those come later. */
export default async function (report: (name: string, value: number, unit: string) => void) {
  watchFit();
  await Promise.all(
    ['600 12px Barlow', '700 12px "Barlow Condensed"'].map((font) => document.fonts.load(font)),
  );
  const sent = () => true;
  const wishes = { onOpen: sent, onPut: sent, onTake: sent, onMove: sent, onSplit: sent, onBuy: sent };
  const keys = { inventoryKey: () => ({ code: 'KeyE', label: 'E' }), codeLabel: () => 'F' };
  const stash = createStash({ ...wishes, keys, onClose() {} });
  const types = SAMPLE_ITEMS.map((type) => ({ ...type, w: 1, h: 1 }));
  const items = (count: number) =>
    Array.from({ length: count }, (_, i) => {
      const { code } = types[i % types.length];
      return { id: i + 1, code, qty: 1 + (i % 3), fuel: i * 4, col: (i % 8) + 1, row: Math.floor(i / 8) + 1 };
    });
  stash.setTypes(types);
  stash.setInventory({ t: 'inv', items: items(96), rows: 12 });
  const state = { t: 'vault', items: items(504) };

  /** The middle of several runs, each up to the finished layout, which a frame would have to wait for. */
  function time(name: string, ...runs: (() => void)[]) {
    const times = runs.map((run) => {
      const start = performance.now();
      run();
      document.body.getBoundingClientRect();
      return performance.now() - start;
    });
    report(name, times.sort((a, b) => a - b)[times.length >> 1], 'ms');
  }

  // Between coming to the shelf and the press of a key there is time.
  stash.prepare();
  await new Promise((done) => requestIdleCallback(() => requestIdleCallback(done)));
  time('opening for the first time', stash.open);
  time('the first state', () => stash.setVault(state));
  const shelf = document.querySelector('[data-side="shelf"]')!;
  const tiles = [...shelf.querySelectorAll<HTMLElement>('[data-stack]')].slice(0, 40);
  const point = (type: string, buttons: number, i: number) =>
    new PointerEvent(type, { bubbles: true, buttons, clientX: 200 + 9 * i, clientY: 200 + 5 * i });
  report('tiles of 600 stacks', document.querySelectorAll('[data-stack]').length, '');
  time(
    'another stack under the pointer',
    ...tiles.map((tile) => () => tile.dispatchEvent(new MouseEvent('mouseover', { bubbles: true }))),
  );
  time('a state while open', () => stash.setVault(state));
  tiles[0].dispatchEvent(point('pointerdown', 1, 0));
  dispatchEvent(point('pointermove', 1, 1));
  time('a step of a drag', ...tiles.map((_, i) => () => dispatchEvent(point('pointermove', 1, i + 2))));
  dispatchEvent(new PointerEvent('pointercancel'));
}
