import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['app/**/*.test.{ts,tsx}', 'devserver/**/*.test.ts'],
    benchmark: { include: [] },
    css: false,
  },
});
