import type { Page } from 'puppeteer-core';

export type Point = [x: number, y: number];

/** A window's grid of cells, which count from 0. */
export function cellsOf(page: Page, grid: string) {
  /** The centre of a cell on the page. */
  async function cell(col: number, row: number): Promise<Point> {
    const box = await (await page.$(grid))!.boundingBox();
    const step = box!.width / (8 * 64 - 4);
    return [box!.x + (col * 64 + 30) * step, box!.y + (row * 64 + 30) * step];
  }

  return {
    cell,
    /** The id of the stack that is drawn over a cell. */
    async stackAt(col: number, row: number): Promise<string | undefined> {
      const [x, y] = await cell(col, row);
      return page.evaluate(
        (left, top) =>
          document.elementFromPoint(left, top)?.closest<HTMLElement>('[data-stack]')?.dataset.stack,
        x,
        y,
      );
    },
  };
}

export async function drag(page: Page, from: Point, to: Point): Promise<void> {
  await page.mouse.move(...from);
  await page.mouse.down();
  await page.mouse.move(...to, { steps: 4 });
  await page.mouse.up();
}

/** Waits until something shows, such as the server's answer. */
export async function until(holds: () => Promise<boolean> | boolean): Promise<void> {
  for (const end = Date.now() + 30_000; Date.now() < end; ) {
    if (await holds()) return;
    await new Promise((done) => setTimeout(done, 50));
  }
  throw new Error(`Waited in vain for ${holds}`);
}
