/**
 * `npx node tools/bench_video.ts`: measures how soon cached feed videos show their first picture, compared with the
 * same videos played directly from a server on this machine, and how much is fetched twice when a feed is swiped
 * quickly. Fails when the cache takes over 200 ms longer than the server.
 */
import { readdirSync, statSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { mediaControl } from '../server/media.ts';
import { openVideoPage, show } from './video_page/open.ts';

const folder = new URL('../server/assets/videos/', import.meta.url);
const videos = readdirSync(folder).filter((name) => name.endsWith('.mp4'));
/** The number of other films that are cached already. They take 100 MB of the cache's 200. */
const others = 250;
const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1] ?? 0;
const sent = () => mediaControl.requests.reduce((sum, request) => sum + request.sent, 0);

const { page, restart, address, close } = await openVideoPage();
const keep = async (url: string) => {
  await page.evaluate(`cache.getPlayablePath('${url}')`);
  while (!(await page.evaluate(`cache.isCached('${url}')`))) await sleep(10);
};
try {
  for (let i = 0; i < others; i++) await keep(address(`pet-time.mp4?${i}`));
  for (const video of videos) await keep(address(video));

  const cached: number[] = [];
  const direct: number[] = [];
  for (const video of videos) {
    // Restarts the app for each video, and loads the decoder with another one first.
    await restart();
    await show(page, address('pet-time.mp4?0'));
    cached.push((await show(page, address(video))).ms);
    await restart();
    await show(page, address('pet-time.mp4?0'), true);
    direct.push((await show(page, address(video), true)).ms);
  }

  // Swipes through a feed that isn't cached, at 1 MB/s and 50 ms latency, and stops at the last video.
  mediaControl.reset();
  Object.assign(mediaControl, { speed: 1_000_000, delay: 50 });
  const feed = videos.map((video) => address(`${video}?new`));
  for (const url of feed) {
    await page.evaluate(`void show('${url}').catch(() => {})`);
    await sleep(400);
  }
  await page.evaluate(`cache.onScrollUpdate(${feed.length - 1}, ${JSON.stringify(feed)})`);
  mediaControl.speed = 0;
  for (const url of feed) await keep(url);
  const length = videos.reduce((sum, video) => sum + statSync(new URL(video, folder)).size, 0);
  const twice = sent() / length - 1;

  const cost = median(cached) - median(direct);
  console.log(`from the cache:  ${Math.round(median(cached))} ms until the first picture`);
  console.log(`from the server: ${Math.round(median(direct))} ms`);
  console.log(`swiped quickly:  ${(100 * twice).toFixed(1)} % of the bytes were fetched twice`);
  if (cost > 200) process.exitCode = 1;
} finally {
  await close();
}
