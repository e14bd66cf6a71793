import { defineConfig } from 'vite';

export default defineConfig({
  root: import.meta.dirname,
  base: './',
  build: {
    outDir: '../../dist/launcher',
    emptyOutDir: true,
    target: 'chrome120',
    // The page may load nothing but files of its own.
    modulePreload: { polyfill: false },
  },
});
