/**
 * `npx node tools/bench_video.ts`: how soon feed videos show their first picture once they are on the phone, beside the
 * same videos played straight from a server as near as it gets, and what a feed that is swiped quickly fetches twice.
 * Fails when the cache takes 200 ms longer than the server.
 */
import { readdirSync, statSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { mediaControl } from '../server/media.ts';
import { openVideoPage, show } from './video_page/open.ts';

const folder = new URL('../server/assets/videos/', import.meta.url);
const videos = readdirSync(folder).filter((name) => name.endsWith('.mp4'));
/** Other films that are on the phone already: 100 of the 200 MB that it keeps. */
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
    // Each in an app that has just started, with nothing in memory but the decoder.
    await restart();
    await show(page, address('pet-time.mp4?0'));
    cached.push((await show(page, address(video))).ms);
    await restart();
    await show(page, address('pet-time.mp4?0'), true);
    direct.push((await show(page, address(video), true)).ms);
  }

  // A new feed over a connection of 1 MB/s, with 50 ms to the server. Once it rests, it fetches the neighbours.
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
