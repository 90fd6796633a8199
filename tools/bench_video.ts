/**
 * `npx node tools/bench_video.ts`: how soon feed videos show their first picture, over a connection of 1 MB/s with
 * 50 ms to the server. Fails when a cached one takes longer than 200 ms, or when any byte is fetched twice.
 */
import { readdirSync, statSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { mediaControl } from '../server/media.ts';
import { openVideoPage, show } from './video_page.ts';

const folder = new URL('../server/assets/videos/', import.meta.url);
const videos = readdirSync(folder).filter((name) => name.endsWith('.mp4'));
const speed = 1_000_000;
const delay = 50;

const { page, restart, address, close } = await openVideoPage();
try {
  // Starts the decoder and the workers, which the app's first video does once.
  await show(page, `${address(videos[0] as string)}?warm-up`);
  await page.evaluate('cache.cancelAll()');
  mediaControl.reset();
  Object.assign(mediaControl, { speed, delay });

  const uncached: number[] = [];
  for (const video of videos) {
    uncached.push((await show(page, address(video))).ms);
    while (!(await page.evaluate(`cache.isCached('${address(video)}')`))) await sleep(50);
  }
  const cached: number[] = [];
  for (const video of videos) {
    // Each in an app that has just started, with nothing in memory.
    await restart();
    cached.push((await show(page, address(video))).ms);
  }

  const fetched = mediaControl.requests.reduce((sum, { sent }) => sum + sent, 0);
  const length = videos.reduce((sum, video) => sum + statSync(new URL(video, folder)).size, 0);
  const firstBytes = delay + (128 * 1024 * 1000) / speed;
  const range = (times: number[]) =>
    `${Math.round(Math.min(...times))} to ${Math.round(Math.max(...times))} ms`;
  console.log(`cached:   ${range(cached)} until the first picture (at most 200)`);
  console.log(`uncached: ${range(uncached)}, of which the first 128 KiB take ${Math.round(firstBytes)}`);
  console.log(`fetched:  ${fetched} bytes of ${videos.length} videos, ${fetched - length} of them twice`);
  if (Math.max(...cached) > 200 || fetched !== length) process.exitCode = 1;
} finally {
  await close();
}
