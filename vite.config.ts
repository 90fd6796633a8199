import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';

const warnOfMissingServer: Plugin = {
  name: 'warn-of-missing-server',
  configResolved({ command, env, logger }) {
    if (command === 'build' && !env.VITE_PRODUCTION_SERVER)
      logger.warn(
        'VITE_PRODUCTION_SERVER is not set: the app will look for its server where it was loaded from.',
      );
  },
};

export default defineConfig({
  plugins: [react(), warnOfMissingServer],
  base: './',
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  build: {
    target: ['chrome107', 'safari16'],
    assetsInlineLimit: 2048,
    license: { fileName: 'licenses.md' },
    // The reader of iPhone pictures is that large; it is only fetched for them.
    chunkSizeWarningLimit: 3000,
  },
});
