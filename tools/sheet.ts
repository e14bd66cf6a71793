/**
 * Runs a module in a real page and takes a picture of what it draws:
 *   npx tsx tools/sheet.ts <module.ts> <out.png> [width height] [argument]
 * The module's default export is `async (argument: string) => void`; it draws into document.body.
 */
import { openModulePage } from './modulePage';

const [module, out, width = '1600', height = '1000', argument = ''] = process.argv.slice(2);
if (!module || !out)
  throw new Error('Usage: npx tsx tools/sheet.ts <module.ts> <out.png> [width height] [argument]');

const { page, sourceUrl, close } = await openModulePage(Number(width), Number(height));
try {
  await page.evaluate(
    async (url, text) => {
      const loaded = await import(url);
      await loaded.default(text);
    },
    sourceUrl(module),
    argument,
  );
  await page.screenshot({ path: out as `${string}.png`, fullPage: true });
  console.log(`written ${out}`);
} finally {
  await close();
}
