import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

const standIn = `http://127.0.0.1:${process.env.SERVER_PORT}`;

export default defineConfig({
  plugins: [react()],
  base: './',
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  build: { target: ['chrome107', 'safari16'], assetsInlineLimit: 2048, license: { fileName: 'licenses.md' } },
  server: {
    proxy: Object.fromEntries(
      ['/prod-api', '/im', '/files', '/media', '/map', '/pages'].map((path) => [
        path,
        { target: standIn, ws: true },
      ]),
    ),
  },
});
