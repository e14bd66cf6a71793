import { createItemIcons } from './itemIcons';
import { SAMPLE_ITEMS } from './items.fixture';

export const page = true;

/** A window with 100 items opens and nothing has been drawn yet. */
export default async function (report: (name: string, value: number, unit: string) => void): Promise<void> {
  const items = Array.from({ length: 100 }, (_, i) => {
    const sample = SAMPLE_ITEMS[i % SAMPLE_ITEMS.length];
    return { ...sample, code: `${sample.code}_${i}` };
  });
  const types = new Map(items.map((item) => [item.code, item]));
  const icons = createItemIcons({
    itemType: (code) => types.get(code),
    modelOf: () => undefined,
    skinOn: () => undefined,
  });

  const missing = new Set(types.keys());
  const gaps: number[] = [];
  const start = performance.now();
  for (const code of types.keys()) icons.itemIcon(code);
  report('opening a window with 100 new items', performance.now() - start, 'ms');
  await new Promise<void>((done) => {
    icons.onPictures((codes) => {
      for (const code of codes) missing.delete(code);
    });
    let last = performance.now();
    const frame = () => {
      const now = performance.now();
      gaps.push(now - last);
      last = now;
      if (missing.size) requestAnimationFrame(frame);
      else done();
    };
    requestAnimationFrame(frame);
  });
  report('pictures', (100 * 1000) / (performance.now() - start), 'per second');
  gaps.sort((a, b) => b - a);
  report('longest frame while they appear', gaps[0], 'ms');
  report('longest frame after the first picture', gaps[1], 'ms');
  report('frames over 33 ms', gaps.filter((gap) => gap > 33).length, `of ${gaps.length}`);
}
