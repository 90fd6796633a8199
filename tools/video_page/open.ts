import { createReadStream, existsSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium, type Page } from 'playwright-core';
import { build } from 'vite';
import { contentType } from '../../server/content_types.ts';
import { media } from '../../server/media.ts';
import { chromiumPath } from '../chromium.ts';

const top = (path: string) => fileURLToPath(new URL(`../../${path}`, import.meta.url));

/** Opens a page with only a player and the video cache, as a production build. Videos come from another origin. */
export async function openVideoPage() {
  const outDir = await mkdtemp(join(tmpdir(), 'video-page-'));
  await build({
    configFile: false,
    root: top('tools/video_page'),
    publicDir: top('public'),
    base: './',
    logLevel: 'error',
    resolve: { alias: { '@': top('src') } },
    build: { outDir, emptyOutDir: true },
  });
  const server = createServer((request, response) => {
    if (media(request, response)) return;
    const { pathname } = new URL(request.url ?? '/', 'http://localhost');
    const file = join(outDir, pathname === '/' ? 'index.html' : pathname);
    if (!existsSync(file)) return response.writeHead(404).end();
    response.setHeader('Content-Type', contentType(file));
    createReadStream(file).pipe(response);
  });
  await new Promise<void>((resolve) => server.listen(0, resolve));
  const { port } = server.address() as AddressInfo;
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  const page = await browser.newPage();
  const start = async () => {
    await page.goto(`http://localhost:${port}`);
    await page.waitForFunction('window.show');
  };
  await start();
  return {
    page,
    /** Reloads the page; cached files stay. */
    restart: start,
    address: (path: string) => `http://127.0.0.1:${port}/media/${path}`,
    async close() {
      await browser.close();
      server.closeAllConnections();
      server.close();
      await rm(outDir, { recursive: true });
    },
  };
}

export const show = (page: Page, url: string, isDirect = false) =>
  page.evaluate<{ path: string; ms: number }>(`show(${JSON.stringify(url)}, ${isDirect})`);
