import '../../ui/page.css';
import type { ItemType } from '../../items/itemTypes';
import { watchFit } from '../../ui/fit';
import { createShop } from './shop';

export const page = true;

/** A window with 600 products, most of them cans in 30 colours. */
export default async function (report: (name: string, value: number, unit: string) => void) {
  watchFit();
  const list: ItemType[] = Array.from({ length: 600 }, (_, i) => ({
    code: `item_${i}`,
    name: `${['Classic', 'Matt', 'Gold'][i % 3]} Colour${Math.floor(i / 20)} ${i % 20}00`,
    cat: `Category ${i % 12}`,
    maker: ['RUZEV', 'ZORAR'][i % 2],
    rarity: ['common', 'rare', 'epic'][i % 3],
    color: `#${(i * 27_001).toString(16).padStart(6, '0').slice(0, 6)}`,
    ...(i < 400 ? { spray: 'can', canMl: 100 * (i % 20) + 100, canBar: 7 } : {}),
    buy: 1 + (i % 90),
  }));
  const shop = createShop({ isOpen: () => true, send: () => true, closed() {} }, () => null);
  const items = Array.from({ length: 96 }, (_, i) => ({ id: i + 1, code: `item_${i * 6}`, qty: 1 }));

  /** The middle of several runs, each up to the finished layout, which a frame would have to wait for. */
  function time(name: string, runs: readonly (() => void)[]) {
    const times = runs.map((run) => {
      const start = performance.now();
      run();
      document.body.getBoundingClientRect();
      return performance.now() - start;
    });
    report(name, times.sort((a, b) => a - b)[times.length >> 1], 'ms');
  }

  time('reading the catalogue', [() => shop.setTypes(list)]);
  shop.setInventory({ t: 'inv', items, money: 5 });
  // Between login and the first counter there is time.
  await new Promise((done) => requestIdleCallback(() => requestIdleCallback(done)));
  const open = () => shop.open({ t: 'npc', name: 'Trader' });
  time('opening for the first time', [open]);
  shop.close();
  time('opening again', [open]);
  const field = document.querySelector('input')!;
  const type = (text: string) => () => {
    field.value = text;
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  };
  const words = ['colour1', 'gold', '', 'matt 5', 'zorar'].flatMap((word) =>
    Array.from(word, (_, i) => word.slice(0, i + 1)).concat(''),
  );
  time('a letter in the search', words.map(type));
  type('')();
  for (const button of document.querySelectorAll<HTMLElement>('article button')) button.click();
  time(
    'money',
    [500, 900, 50, 1500, 7].map((dollars) => () => shop.setMoney(dollars)),
  );
  time(
    'an inv',
    [5, 6, 7].map((money) => () => shop.setInventory({ t: 'inv', items, money })),
  );
  report('elements of the window', document.querySelectorAll('#zqshop *').length, '');
}
