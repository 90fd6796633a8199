/*
 * Runs the app's video cache against a local HTTP server and an in-memory map of files, then
 * checks which bytes were requested, what reached the map and which address the player is given.
 * Tests steer the server through the shared `mediaControl` and read its request log back from
 * there. The hooks that `mediaServer` registers clear the files and reset that state before each
 * test, so a test sets what differs before it starts the download. Calling `startCache` again
 * stands for a restart: the modules are loaded anew while `files` keeps its content.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { describe, expect, test } from 'vitest';
import { getFilePath } from '@/progressive_video_cache/cache_paths';
import { mediaControl } from '../../../server/media.ts';
import { eventually } from '../eventually.ts';
import { asset, files, mediaServer, startCache } from './start_cache.ts';

const address = mediaServer();
const video = asset('estate-walk.mp4');
/**
 * Adds up the bytes of all logged requests, so a piece that was fetched twice shows as a sum above
 * the file's length.
 */
const sent = () => mediaControl.requests.reduce((sum, request) => sum + request.sent, 0);

test('a video can play after its first 128 KiB, is fetched once, and plays without the network from then on', async () => {
  const url = address('estate-walk.mp4');
  const path = getFilePath(url);
  // The download must still be running when the path is returned, or the checks for a partial file
  // below would fail.
  mediaControl.speed = 2_000_000;
  const { cache } = await startCache();

  // The fake `address` adds `size` for a file that still grows. The cache must therefore pass on
  // the final length while just a part is stored.
  expect(await cache.getPlayablePath(url)).toBe(`${path}?size=${video.length}`);
  expect(files.get(path)?.length).toBeGreaterThanOrEqual(128 * 1024);
  expect(files.get(path)?.length).toBeLessThan(video.length);
  expect(await cache.isCached(url)).toBe(false);

  await eventually(async () => expect(await cache.isCached(url)).toBe(true));
  expect(video.equals(files.get(path) as Uint8Array)).toBe(true);

  // The new instance finds the whole file, so the path has no `size` suffix, and the request count
  // stays at 1.
  const restarted = await startCache();
  expect(await restarted.cache.getPlayablePath(url)).toBe(path);
  expect(mediaControl.requests).toHaveLength(1);
});

describe('what an earlier download left is used', () => {
  // These are bytes 0 to 299,999, so going on from here means asking for `bytes=300000-`.
  const part = video.subarray(0, 300_000);
  // `fetched` is what the server sends in total. If it ignores the range, the whole video comes
  // again and must replace the part instead of being appended. A full file without a record is
  // asked for from just behind its end, which costs 0 bytes. A file that is too long needs a
  // second request, without a range, to start afresh.
  test.each([
    { left: 'a part', before: part, ranges: ['bytes=300000-'], fetched: video.length - part.length },
    {
      left: 'a part, but the server ignores ranges',
      before: part,
      ranges: ['bytes=300000-'],
      fetched: video.length,
      ignoreRanges: true,
    },
    { left: 'all, but no record of it', before: video, ranges: [`bytes=${video.length}-`], fetched: 0 },
    {
      left: 'more than the server has',
      before: Buffer.concat([video, part]),
      ranges: [`bytes=${video.length + part.length}-`, undefined],
      fetched: video.length,
    },
  ])('$left', async ({ before, ranges, fetched, ignoreRanges = false }) => {
    const url = address('estate-walk.mp4');
    files.set(getFilePath(url), before);
    mediaControl.ignoreRanges = ignoreRanges;
    const { cache } = await startCache();
    await cache.getPlayablePath(url);
    await eventually(async () => expect(await cache.isCached(url)).toBe(true));
    expect(video.equals(files.get(getFilePath(url)) as Uint8Array)).toBe(true);
    expect(mediaControl.requests.map(({ range }) => range)).toEqual(ranges);
    expect(sent()).toBe(fetched);
  });
});

test('a download that broke off goes on after a restart', async () => {
  const url = address('estate-walk.mp4');
  mediaControl.cutOffAfter = 200_000;
  const first = await startCache();
  await first.cache.getPlayablePath(url);
  // Waits until the first instance has stored all it got. Both instances write to the same map, so
  // a late append would mix with the second download.
  await eventually(() => expect(files.get(getFilePath(url))).toHaveLength(200_000));

  mediaControl.cutOffAfter = 0;
  const { cache } = await startCache();
  expect(await cache.isCached(url)).toBe(false);
  await cache.getPlayablePath(url);
  await eventually(async () => expect(await cache.isCached(url)).toBe(true));
  expect(video.equals(files.get(getFilePath(url)) as Uint8Array)).toBe(true);
  // 200,000 bytes from the first run and the rest from the second make exactly one video: nothing
  // was fetched twice.
  expect(sent()).toBe(video.length);
});

test('parts of two versions of a video are never joined', async () => {
  const url = address('estate-walk.mp4');
  mediaControl.cutOffAfter = 200_000;
  const first = await startCache();
  await first.cache.getPlayablePath(url);
  await eventually(() => expect(files.get(getFilePath(url))).toHaveLength(200_000));

  // Somebody has replaced the film meanwhile; the server sends it piece by piece.
  Object.assign(mediaControl, { cutOffAfter: 0, version: '2', longestAnswer: 300_000, requests: [] });
  // The server's new version has the same bytes as the old one, so a wrong join would go
  // unnoticed. Zeros of the same length as the stored part make the comparison below fail if
  // anything is appended to them.
  files.set(getFilePath(url), new Uint8Array(200_000));
  const { cache } = await startCache();
  await cache.getPlayablePath(url);
  await eventually(async () => expect(await cache.isCached(url)).toBe(true));
  expect(video.equals(files.get(getFilePath(url)) as Uint8Array)).toBe(true);
});

test("a video that comes in pieces is joined, and a hotspot's login page is not taken for a video", async () => {
  const url = address('estate-walk.mp4');
  mediaControl.hotspot = true;
  const { cache } = await startCache();
  expect(await cache.getPlayablePath(url)).toBe(url);
  mediaControl.hotspot = false;
  files.set(getFilePath(url), video.subarray(0, 100_000));
  // An answer holds at most 150,000 bytes, so after the 100,000 stored ones the cache has to ask
  // again from where the last piece ended. The same instance is used as for the login page, so
  // that failure must not rule out another try.
  mediaControl.longestAnswer = 150_000;
  await cache.getPlayablePath(url);
  await eventually(async () => expect(await cache.isCached(url)).toBe(true));
  expect(video.equals(files.get(getFilePath(url)) as Uint8Array)).toBe(true);
});

test('a video that fails to download plays from its own address, and blocks no other', async () => {
  const { cache } = await startCache();
  const missing = ['a', 'b', 'c', 'd'].map((name) => address(`${name}.mp4`));
  // Four failures at once are more than the three downloads that run side by side. If they kept
  // their slots, the next video could not start.
  expect(await Promise.all(missing.map((url) => cache.getPlayablePath(url)))).toEqual(missing);
  const url = address('pet-time.mp4');
  expect(await cache.getPlayablePath(url)).toContain(getFilePath(url));
});

test('a video above the size limit of the whole cache plays from the server', async () => {
  // Announces 300 MiB but sends one short video and leaves the answer open, so the cache has to
  // decide by the announced length.
  const server = createServer((_, response) => {
    response.writeHead(200, { 'Content-Type': 'video/mp4', 'Content-Length': 300 * 1024 * 1024 });
    response.write(video);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/endless.mp4`;
  const { cache } = await startCache();
  expect(await cache.getPlayablePath(url)).toBe(url);
  // The file exists but is empty: nothing of the body was stored.
  expect(files.get(getFilePath(url))?.length).toBe(0);
  // The answer was not ended, and `close` alone would wait for its connection.
  server.closeAllConnections();
  server.close();
});

test('scrolling fetches the neighbouring videos, three at a time, and cancels distant ones', async () => {
  const names = ['estate-walk', 'evening-lights', 'fruit-arrived', 'kitchen-today', 'new-home', 'pet-time'];
  const feed = [...names.map((name) => address(`${name}.mp4`)), address('more.mp4')];
  const asked = () => mediaControl.requests.map(({ path }) => path.replace(/^\/media\/|\.mp4$/g, ''));
  mediaControl.speed = 500_000;
  const { cache } = await startCache();

  cache.onScrollUpdate(2, feed);
  // From index 2, the next two videos (3 and 4) come first, then the one before (1). Index 0 gets
  // no slot, as three are taken.
  await eventually(() => expect(asked()).toEqual(['kitchen-today', 'new-home', 'evening-lights']));

  // "evening-lights" is too far from the last video now, which frees its slot for "pet-time".
  cache.onScrollUpdate(5, feed);
  await eventually(() => expect(asked()).toContain('more'));
  // The third request is the one for "evening-lights", by the order checked above.
  const [, , farAway] = mediaControl.requests;
  mediaControl.speed = 0;
  await eventually(async () => expect(await cache.isCached(feed[3] as string)).toBe(true));
  // Fewer bytes than the file has prove that the download was cancelled, not finished.
  expect(farAway?.sent).toBeLessThan(asset('evening-lights.mp4').length);
  expect(await cache.isCached(feed[1] as string)).toBe(false);

  cache.cancelAll();
});

test('closing the feed also cancels downloads that have not started', async () => {
  const feed = [address('estate-walk.mp4'), address('live/estate.m3u8')];
  const { cache } = await startCache();
  const paths = feed.map((url) => cache.getPlayablePath(url));
  // Called before the promises are awaited. They must still resolve, to the plain addresses, or a
  // player waiting for a path would hang.
  cache.cancelAll();
  expect(await Promise.all(paths)).toEqual(feed);
  expect(mediaControl.requests).toEqual([]);
});

test('a video that had to wait is fetched when it is requested again and a slot is free', async () => {
  const names = ['estate-walk', 'evening-lights', 'fruit-arrived', 'kitchen-today', 'new-home'];
  const feed = names.map((name) => address(`${name}.mp4`));
  // The first video is the one left over: at index 2, the slots go to indexes 3, 4 and 1.
  const [waiting = ''] = feed;
  mediaControl.speed = 500_000;
  const { cache } = await startCache();
  cache.onScrollUpdate(2, feed);
  await eventually(() => expect(mediaControl.requests).toHaveLength(3));

  mediaControl.speed = 0;
  // The new feed puts the waiting video right behind the current position, which requests it
  // again.
  cache.onScrollUpdate(0, ['', waiting]);
  await eventually(async () => expect(await cache.isCached(waiting)).toBe(true));
  cache.cancelAll();
});
