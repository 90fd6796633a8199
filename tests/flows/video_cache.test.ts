import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { mediaControl } from '../../server/media.ts';
import { openVideoPage, show } from '../../tools/video_page/open.ts';

let phone: Awaited<ReturnType<typeof openVideoPage>>;
beforeAll(async () => {
  phone = await openVideoPage();
});
beforeEach(() => mediaControl.reset());
afterAll(() => phone.close());

const reaches = (seconds: number) =>
  phone.page.waitForFunction(`video.currentTime >= ${seconds}`, undefined, { timeout: 30_000 });

test('a video plays while it is being downloaded, also after a jump ahead, and is fetched once', async () => {
  const url = phone.address('evening-lights.mp4');
  mediaControl.trickleAfter = 200_000;
  await show(phone.page, url);
  expect(mediaControl.requests[0]?.sent).toBeLessThan(698_067);
  await phone.page.evaluate('video.currentTime = 5');
  mediaControl.trickleAfter = 0;
  await reaches(6);
  expect(mediaControl.requests.map(({ sent }) => sent)).toEqual([698_067]);

  await phone.restart();
  const { path } = await show(phone.page, url);
  expect(path).toMatch(/^stored\/video_cache\/\w{32}\.mp4$/);
  await reaches(1);
  expect(mediaControl.requests).toHaveLength(1);
});

test('a video whose download was given up plays on from the server', async () => {
  mediaControl.speed = 200_000;
  await show(phone.page, phone.address('estate-walk.mp4'));
  await phone.page.evaluate('cache.cancelAll()');
  mediaControl.speed = 0;
  await reaches(3);
});

test('a video whose download was given up also plays on if the server only sends whole files', async () => {
  Object.assign(mediaControl, { ignoreRanges: true, speed: 200_000 });
  await show(phone.page, phone.address('morning-run.mp4'));
  await phone.page.evaluate('cache.cancelAll()');
  mediaControl.speed = 0;
  await reaches(3);
});

test('a stream is copied as it plays, every segment once, and then plays without the server', async () => {
  const url = phone.address('hls/estate-day/master.m3u8');
  mediaControl.speed = 300_000;
  await show(phone.page, url);
  await vi.waitFor(
    async () => expect(await phone.page.evaluate(`cache.isCached('${url}')`)).toBe(true),
    30_000,
  );
  // Leaves out late requests of the previous test's video.
  expect(mediaControl.requests.filter(({ path }) => path.includes('/hls/'))).toHaveLength(2 + 7);
  await phone.restart();
  mediaControl.reset();
  await show(phone.page, url);
  await reaches(3);
  expect(mediaControl.requests).toEqual([]);
});

test('a live stream plays on through the cache', async () => {
  mediaControl.liveSequence = 3;
  await show(phone.page, phone.address('live/estate.m3u8'));
  mediaControl.liveSequence = 6;
  // The first playlist held ten seconds.
  await reaches(11);
  await phone.page.evaluate('cache.cancelAll()');
});
