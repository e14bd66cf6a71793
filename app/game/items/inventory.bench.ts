import '../ui/page.css';
import { SAMPLE_ITEMS } from '../models/items.fixture';
import { watchFit } from '../ui/fit';
import { createInventory } from './inventory';

export const page = true;

/** A window with 100 different items, without pictures: those come later, each in a time of its own. */
export default async function (report: (name: string, value: number, unit: string) => void) {
  watchFit();
  // The login has long shown text when a player opens his first window.
  const login = document.createElement('p');
  login.innerHTML = '<b style="font-family: var(--display)">Name</b> <i>1</i> · –';
  document.body.append(login);
  await Promise.all(
    ['600 12px Barlow', '700 12px "Barlow Condensed"'].map((font) => document.fonts.load(font)),
  );
  login.getBoundingClientRect();
  const keys = {
    inventoryKey: () => ({ code: 'KeyE', label: 'E' }),
    codeLabel: () => 'C',
    isBound: () => false,
  };
  const inventory = createInventory({ keys, onSplit() {} });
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
  // Between login and the first press of a key there is time.
  await new Promise((done) => requestIdleCallback(() => requestIdleCallback(done)));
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
