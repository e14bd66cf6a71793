import { defineConfig } from 'vite';

/** The game view and the launcher page, built into one folder the shell ships. */
export default defineConfig({
  root: 'app/game',
  base: './',
  server: { host: '127.0.0.1' },
  build: {
    outDir: '../../dist/game',
    emptyOutDir: true,
    target: 'chrome120',
    chunkSizeWarningLimit: 4000,
  },
});
