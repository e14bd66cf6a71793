import '../ui/page.css';
import { SAMPLE_ITEMS } from '../models/items.fixture';
import { watchFit } from '../ui/fit';
import { createInventory } from './inventory';

export const page = true;

/** A window with 100 different items, without pictures: those come later, each in a time of its own. */
export default function (report: (name: string, value: number, unit: string) => void): void {
  watchFit();
  const inventory = createInventory({ onSplit() {} });
  const types = SAMPLE_ITEMS.map((type) => ({ ...type, w: 1, h: 1 }));
  const items = Array.from({ length: 100 }, (_, i) => {
    const place = i < 96 ? { col: (i % 8) + 1, row: Math.floor(i / 8) + 1 } : { slot: 'stickers' };
    return { id: i + 1, code: types[i % types.length].code, qty: 1 + (i % 3), ...place };
  });
  inventory.setTypes(types);

  /** Everything up to the finished layout, which a frame would have to wait for. */
  function time(run: () => void): number {
    const start = performance.now();
    run();
    document.body.getBoundingClientRect();
    return performance.now() - start;
  }

  const message = { t: 'inv', items, rows: 12 };
  report(
    'an inv while closed',
    time(() => inventory.setInventory(message)),
    'ms',
  );
  report('opening for the first time', time(inventory.open), 'ms');
  report(
    'an inv while open',
    time(() => inventory.setInventory(message)),
    'ms',
  );
  inventory.close();
  report('opening again', time(inventory.open), 'ms');
  inventory.close();
}
