/**
 * `npm run bench [name]`: runs the measurements beside the modules, one line for each figure.
 * Those that need a page say `export const page = true` and run inside a browser.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { openModulePage } from './modulePage';
import { ROOT } from './steps';

type Report = (name: string, value: number, unit: string) => void;

const wanted = process.argv[2] ?? '';
const files = ['app', 'devserver', 'tests']
  .flatMap((folder) =>
    readdirSync(join(ROOT, folder), { recursive: true }).map((file) => join(ROOT, folder, String(file))),
  )
  .filter((file) => file.endsWith('.bench.ts') && basename(file).startsWith(wanted))
  .sort();
if (files.length === 0) throw new Error(`No measurement is called ${wanted}`);

const report: Report = (name, value, unit) => {
  console.log(`${name.padEnd(44)} ${Number(value.toPrecision(4)).toString().padStart(10)} ${unit}`);
};

for (const file of files) {
  if (/^export const page = true/m.test(readFileSync(file, 'utf8'))) await runInPage(file);
  else await (await import(pathToFileURL(file).href)).default(report);
}

async function runInPage(file: string) {
  const { page, sourceUrl, close } = await openModulePage(1280, 720);
  try {
    await page.exposeFunction('reportFigure', report);
    await page.evaluate(async (url) => {
      const loaded = await import(url);
      await loaded.default((globalThis as unknown as { reportFigure: Report }).reportFigure);
    }, sourceUrl(file));
  } finally {
    await close();
  }
}
