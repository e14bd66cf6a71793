/*
 * Measures two costs: importing the bundled registry, and building each catalog entry once from
 * the source modules. The bundle goes into a temporary folder that is removed even when the build
 * or the import fails.
 */
import { mkdir, rm } from 'node:fs/promises';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { Group } from 'three';
import { build } from 'vite';
import { BUILD_CATALOG } from './registry';

/** What the catalog costs at start, bundled as it ships, and what building every kind once costs. */
export default async function (report: (name: string, value: number, unit: string) => void): Promise<void> {
  // The bundle still imports `three` by name, which is looked up in the `node_modules` above it.
  // The process id keeps parallel runs apart.
  const folder = resolve(import.meta.dirname, `../../../node_modules/.catalog-bench-${process.pid}`);
  // Stays outside the `try`: if the folder already exists this throws, and the clean-up does not
  // delete it.
  await mkdir(folder);
  try {
    await build({
      configFile: false,
      logLevel: 'error',
      build: {
        outDir: folder,
        lib: { entry: resolve(import.meta.dirname, 'registry.ts'), formats: ['es'], fileName: 'registry' },
        rollupOptions: { external: ['three'] },
      },
    });
    const started = performance.now();
    await import(pathToFileURL(resolve(folder, 'registry.js')).href);
    report('catalog: loading the kits', performance.now() - started, 'ms');
  } finally {
    await rm(folder, { recursive: true, force: true });
  }

  let total = 0;
  let slowest = { k: '', ms: 0 };
  for (const entry of BUILD_CATALOG) {
    const started = performance.now();
    entry.build(new Group());
    const ms = performance.now() - started;
    total += ms;
    if (ms > slowest.ms) slowest = { k: entry.k, ms };
  }
  report('catalog: kinds', BUILD_CATALOG.length, '');
  report('catalog: building every kind once', total, 'ms');
  report(`catalog: slowest kind (${slowest.k})`, slowest.ms, 'ms');
}
