/*
 * Checks how cached videos are named, evicted, cleared and recorded, on the file map and stopped
 * clock of `startCache`. An earlier instance or handwritten JSON fills `files`, and a fresh
 * instance then has just that to go on. `inUse` holds hashes, not addresses, and lives in memory,
 * so the tests fill it after the start.
 */
import { beforeEach, expect, test } from 'vitest';
import { getFilePath, getHlsCacheDir, getUrlHash } from '@/progressive_video_cache/cache_paths';
import { files, startCache, text } from './start_cache.ts';

beforeEach(() => files.clear());

const MiB = 1024 * 1024;
const url = (name: string) => `https://videos.example/${name}.mp4`;
const metadataPath = 'video_cache/metadata.json';

test('videos are named by the MD5 of their address', () => {
  // The address has characters beyond ASCII, so the result also depends on their encoding. With
  // another hash, videos stored earlier would no longer be found.
  expect(getUrlHash('https://videos.example/社区.mp4')).toBe('268899cb9e155b44940cec0a22386bde');
});

test('above 200 MiB, the least recently used videos are deleted down to 160 MiB, except those in use', async () => {
  const before = await startCache();
  const names = ['playing', 'stream', 'older', 'newer', 'newest'];
  for (const name of names) {
    // A stream is a folder of segments, so its size and its removal concern a folder instead of
    // one file.
    const path = name === 'stream' ? `${getHlsCacheDir(url(name))}/segment_0.ts` : getFilePath(url(name));
    // Five times 40 MiB is exactly the limit of 200 MiB.
    files.set(path, new Uint8Array(40 * MiB));
    await before.metadata.updateProgress(url(name), 40 * MiB, 40 * MiB);
    await before.fileManager.updateAccessTime(url(name));
    await before.time.advance(60_000);
  }
  // Makes the stream the most recently used. The order is now playing, older, newer, newest,
  // stream.
  await before.fileManager.updateAccessTime(url('stream'));

  const { fileManager, time } = await startCache();
  const left = () =>
    names.filter((name) => [...files.keys()].some((path) => path.includes(getUrlHash(url(name)))));
  fileManager.inUse.add(getUrlHash(url('playing')));

  // At exactly 200 MiB nothing is deleted, but this check starts the 30 seconds in which further
  // ones are skipped.
  await fileManager.evictIfNeededThrottled();
  expect(left()).toEqual(names);

  // One byte takes the cache above the limit. The check after 29 seconds still does nothing, the
  // one after 30 does.
  files.set('video_cache/another.mp4', new Uint8Array(1));
  await time.advance(29_000);
  await fileManager.evictIfNeededThrottled();
  expect(left()).toEqual(names);
  await time.advance(1_000);
  await fileManager.evictIfNeededThrottled();
  // "playing" is the oldest but in use, so "older" goes.
  expect(left()).toEqual(['playing', 'stream', 'newer', 'newest']);
  expect(Object.keys(JSON.parse(text(metadataPath)))).toEqual(left().map(url));
});

test('residents can clear all videos but the one that plays', async () => {
  const { fileManager } = await startCache();
  for (const name of ['playing', 'seen']) files.set(getFilePath(url(name)), new Uint8Array(3 * MiB));
  fileManager.inUse.add(getUrlHash(url('playing')));
  // 6 MiB are stored, but the video in use does not count as clearable.
  expect(await fileManager.clearableSize()).toBe(3 * MiB);
  await fileManager.clearCache();
  expect(await fileManager.clearableSize()).toBe(0);
  expect([files.has(getFilePath(url('playing'))), files.has(getFilePath(url('seen')))]).toEqual([
    true,
    false,
  ]);
});

test('after a restart, a video is complete only if its whole file is there', async () => {
  const entry = (downloadedBytes: number, totalBytes: number | null, isComplete: boolean) => ({
    downloadedBytes,
    totalBytes,
    isComplete,
    lastUpdated: '2026-04-30T20:00:00.123',
  });
  // The file's size decides: "finished" has all 300 bytes although its record says 100, while 200
  // or 400 bytes don't match 300. "damaged" has a text for a number, and "behind", though correct
  // itself, follows it in the JSON and is expected to be lost with it.
  const stored = {
    [url('finished')]: entry(100, 300, false),
    [url('shortened')]: entry(300, 300, true),
    [url('overgrown')]: entry(300, 300, true),
    [url('deleted')]: entry(300, 300, true),
    [url('damaged')]: { ...entry(300, 300, true), downloadedBytes: '300' },
    [url('behind')]: entry(300, 300, true),
  };
  files.set(metadataPath, Buffer.from(JSON.stringify(stored)));
  const sizes = { finished: 300, shortened: 200, overgrown: 400, damaged: 300, behind: 300 };
  for (const [name, size] of Object.entries(sizes)) files.set(getFilePath(url(name)), new Uint8Array(size));

  const { metadata } = await startCache();
  expect(await metadata.isComplete(url('finished'))).toBe(true);
  for (const name of ['shortened', 'overgrown', 'deleted', 'damaged', 'behind'])
    expect(await metadata.isComplete(url(name)), name).toBe(false);

  // Saving writes the records anew, without the one whose file is gone.
  await metadata.updateProgress(url('another'), 100, 300);
  expect(JSON.parse(text(metadataPath))).not.toHaveProperty([url('deleted')]);

  // The phone may delete files while the app runs, too.
  files.delete(getFilePath(url('finished')));
  expect(await metadata.isComplete(url('finished'))).toBe(false);
});

test('progress is saved every five seconds, and at once when the video is complete', async () => {
  const { metadata, time } = await startCache();
  // Reads the stored JSON, not the cache's memory, so it shows what a restart would find.
  const saved = () => JSON.parse(text(metadataPath))[url('a')];
  await metadata.updateProgress(url('a'), 100, 300);
  expect(saved()).toEqual({
    downloadedBytes: 100,
    totalBytes: 300,
    isComplete: false,
    lastUpdated: '2026-05-01T08:30:00.000',
    isHls: false,
  });
  await time.advance(4_000);
  await metadata.updateProgress(url('a'), 150, 300);
  expect(saved().downloadedBytes).toBe(100);
  // Five seconds after the first save, the next progress is written. The 150 bytes reported at
  // four seconds were not.
  await time.advance(1_000);
  await metadata.updateProgress(url('a'), 200, 300);
  expect(saved().downloadedBytes).toBe(200);
  // No time has passed since the last save, so completion alone causes this one.
  await metadata.updateProgress(url('a'), 300, 300);
  expect(saved().isComplete).toBe(true);
});
