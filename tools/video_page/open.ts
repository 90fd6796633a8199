import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from 'playwright-core';
import { createServer as createVite } from 'vite';
import { media } from '../server/media.ts';
import { chromiumPath } from './chromium.ts';

const html = `<!doctype html>
<video muted autoplay playsinline style="width: 360px; height: 640px"></video>
<script type="module">
  import { reelPrefetchController as cache } from '/src/progressive_video_cache/reel_prefetch_controller.ts';
  import { playVideo } from '/src/progressive_video_cache/play_video.ts';
  const video = document.querySelector('video');
  let stop = () => {};
  // Shows a video as the feed does; answers its path and the milliseconds until its first picture.
  const show = async (url) => {
    stop();
    const start = performance.now();
    const path = await cache.getPlayablePath(url);
    await new Promise((resolve, reject) => {
      video.onerror = () => reject(video.error?.message ?? 'no video');
      video.requestVideoFrameCallback(resolve);
      stop = playVideo(video, url, path);
    });
    return { path, ms: performance.now() - start };
  };
  Object.assign(window, { cache, video, show });
</script>`;

/** A page in Chromium with nothing but a player and the video cache, and a server with videos at another origin. */
export async function openVideoPage() {
  const server = createServer((request, response) => {
    if (!media(request, response)) response.writeHead(404).end();
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const vite = await createVite({
    appType: 'custom',
    logLevel: 'error',
    cacheDir: 'node_modules/.vite_video_page',
    server: { port: 7150, hmr: false, watch: null },
    // What is found missing later would be bundled anew and reload the page in the middle of a test.
    optimizeDeps: {
      noDiscovery: true,
      include: ['hls.js', '@noble/hashes/legacy.js', '@noble/hashes/utils.js'],
    },
  });
  vite.middlewares.use((request, response, next) => {
    if (request.url !== '/') return next();
    response.setHeader('Content-Type', 'text/html').end(html);
  });
  await vite.listen();
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  const page = await browser.newPage();
  const start = async () => {
    await page.goto(vite.resolvedUrls?.local[0] as string);
    await page.waitForFunction('window.show');
  };
  await start();
  return {
    page,
    /** Starts the page anew; its files stay. */
    restart: start,
    address: (path: string) => `http://127.0.0.1:${(server.address() as AddressInfo).port}/media/${path}`,
    async close() {
      await browser.close();
      await vite.close();
      server.closeAllConnections();
      server.close();
    },
  };
}

export const show = (page: Page, url: string) =>
  page.evaluate<{ path: string; ms: number }>(`show(${JSON.stringify(url)})`);
