import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

/** Tests of the whole page in a real browser, against the built game and a server of their own. */
export default defineConfig({
  test: {
    include: ['tests/**/*.test.ts'],
    globalSetup: 'tests/freshPage.ts',
    // A busy machine is slow, not wrong.
    testTimeout: 300_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 60_000 } },
    // Without a graphics card each browser draws with several cores.
    maxWorkers: Math.min(3, Math.ceil(availableParallelism() / 3)),
  },
});
