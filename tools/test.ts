/*
 * Runs the checks in order; a failing `step` ends the command, so later ones never start.
 */
import { readyBrowser } from './browser';
import { step } from './steps';

readyBrowser();
await step('Types', 'tsc', '--noEmit', '-p', '.');
await step('Lint and format', 'biome', 'check', '--error-on-warnings', '.');
await step('Unit tests', 'vitest', 'run');
await import('./build');
await step('Tests in the browser', 'vitest', 'run', '--config', 'tests/vitest.config.ts');
