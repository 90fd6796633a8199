import { afterEach, describe, expect, test } from 'vitest';
import { getHlsCacheDir } from '@/progressive_video_cache/cache_paths';
import { parse } from '@/progressive_video_cache/hls_parser';
import { mediaControl } from '../../../server/media.ts';
import { eventually } from '../eventually.ts';
import { asset, files, mediaServer, startCache, text } from './start_cache.ts';

const address = mediaServer();
const asked = (ending: string) => mediaControl.requests.filter(({ path }) => path.endsWith(ending)).length;
const segmentsOf = (url: string) =>
  [...files.keys()]
    .flatMap((path) => path.match(`${getHlsCacheDir(url)}/segment_(\\d+)`)?.[1] ?? [])
    .map(Number);

test('reads the variants and segments of playlists', () => {
  const master = `#EXTM3U
#EXT-X-STREAM-INF:CODECS="avc1.4d401e,mp4a.40.2",BANDWIDTH=800000
small/index.m3u8
#EXT-X-STREAM-INF:BANDWIDTH=2000000
#EXT-X-COMMENT
//cdn.example/good.m3u8?a=/b`;
  expect(parse(master, 'https://v.example:8443/a/master.m3u8?x=/y')).toMatchObject({
    variants: [
      { url: 'https://cdn.example/good.m3u8?a=/b', bandwidth: 2000000 },
      { url: 'https://v.example:8443/a/small/index.m3u8', bandwidth: 800000 },
    ],
  });
  const live =
    '#EXTM3U\r\n#EXT-X-TARGETDURATION:10\r\n#EXT-X-MEDIA-SEQUENCE:100\r\n#EXTINF:9.009,Title\r\n/1.ts\r\n#EXTINF:,\r\n../2.ts';
  expect(parse(live, 'https://v.example:8443/a/b/live.m3u8')).toEqual({
    url: 'https://v.example:8443/a/b/live.m3u8',
    isPlain: true,
    isLive: true,
    targetDuration: 10,
    mediaSequence: 100,
    segments: [
      { url: 'https://v.example:8443/1.ts', duration: 9.009, sequence: 100 },
      { url: 'https://v.example:8443/a/2.ts', duration: 0, sequence: 101 },
    ],
  });
  expect(() => parse('<html>', 'https://v.example/')).toThrow('missing #EXTM3U header');
});

test('a stream is copied in its best quality and then plays without the network', async () => {
  const url = address('hls/estate-day/master.m3u8');
  const playlist = `${getHlsCacheDir(url)}/playlist.m3u8`;
  const { cache } = await startCache();
  expect(await cache.getPlayablePath(url)).toBe(playlist);
  await eventually(async () => expect(await cache.isCached(url)).toBe(true));
  expect(
    asset('hls/estate-day/good-3.m2ts').equals(
      files.get(playlist.replace('playlist.m3u8', 'segment_3.ts')) as Uint8Array,
    ),
  ).toBe(true);
  expect(text(playlist)).toMatch(
    /^#EXTM3U\n#EXT-X-VERSION:3\n#EXT-X-TARGETDURATION:2\n#EXT-X-MEDIA-SEQUENCE:0\n#EXTINF:2.0,\nsegment_0.ts\n/,
  );
  expect(text(playlist)).toMatch(/segment_6.ts\n#EXT-X-ENDLIST\n$/);

  const requests = mediaControl.requests.length;
  const restarted = await startCache();
  expect(await restarted.cache.getPlayablePath(url)).toBe(playlist);
  expect(mediaControl.requests).toHaveLength(requests);

  // The phone may delete any file by itself.
  files.delete(playlist);
  await restarted.cache.getPlayablePath(url);
  expect(files.has(playlist)).toBe(true);
});

test('a stream is complete only with every segment; the next view copies the missing one', async () => {
  const url = address('hls/estate-day/good.m3u8');
  const playlist = `${getHlsCacheDir(url)}/playlist.m3u8`;
  mediaControl.failing = 'good-2.m2ts';
  const { cache } = await startCache();
  await cache.getPlayablePath(url);
  await eventually(() => expect(segmentsOf(url)).toEqual([0, 1, 3, 4, 5, 6]));
  expect(text(playlist)).toContain(address('hls/estate-day/good-2.m2ts'));
  expect(await cache.isCached(url)).toBe(false);

  mediaControl.failing = '';
  const restarted = await startCache();
  expect(await restarted.cache.getPlayablePath(url)).toBe(playlist);
  await eventually(async () => expect(await restarted.cache.isCached(url)).toBe(true));
  expect(asked('good-1.m2ts')).toBe(1);
});

test('scrolling away stops a stream, and others go on', async () => {
  const [left, kept] = [address('hls/estate-day/good.m3u8'), address('hls/estate-day/small.m3u8')];
  mediaControl.delay = 20;
  const { cache } = await startCache();
  await Promise.all([cache.getPlayablePath(left), cache.getPlayablePath(kept)]);
  cache.onScrollUpdate(0, [kept]);
  await eventually(async () => expect(await cache.isCached(kept)).toBe(true));
  expect(segmentsOf(left).length).toBeLessThan(2);
});

describe('live', () => {
  const url = () => address('live/estate.m3u8');
  let stop = () => {};
  afterEach(() => stop());
  async function watch(sequence: number) {
    mediaControl.liveSequence = sequence;
    const started = await startCache();
    stop = () => started.cache.cancelAll();
    await started.cache.getPlayablePath(url());
    await eventually(() => expect(segmentsOf(url())).toHaveLength(5));
    return started;
  }

  test('the copy follows the broadcast, also after failures', async () => {
    const { cache, time } = await watch(10);
    const refreshes = () => asked('estate.m3u8') - 1;
    const passes = async (seconds: number, expected: number) => {
      // The next refresh is due once the last segment is copied and written down.
      await eventually(() => expect(time.untilNext()).toBe(seconds * 1000));
      await time.advance(seconds * 1000);
      await eventually(() => expect(refreshes()).toBe(expected));
    };
    mediaControl.failing = 'estate.m3u8';
    await passes(3, 1);
    await passes(3, 2);
    await passes(6, 3);
    mediaControl.failing = '';
    mediaControl.liveSequence = 12;
    await passes(12, 4);
    await eventually(() => expect(segmentsOf(url())).toEqual([12, 13, 14, 15, 16]));
    await eventually(() => expect(text(`${getHlsCacheDir(url())}/playlist.m3u8`)).toContain('segment_16.ts'));
    expect(await cache.isCached(url())).toBe(false);
  });

  test('after a restart the old playlist is not shown again', async () => {
    await watch(0);
    stop();
    await watch(8);
    expect(segmentsOf(url())).toEqual([8, 9, 10, 11, 12]);
    expect(text(`${getHlsCacheDir(url())}/playlist.m3u8`)).toContain('#EXT-X-MEDIA-SEQUENCE:8');
  });

  test('a live stream with a break in its playlist plays from the server', async () => {
    mediaControl.liveSequence = 18;
    const { cache } = await startCache();
    expect(await cache.getPlayablePath(url())).toBe(url());
  });
});

test.each([
  ['encrypted', '#EXT-X-KEY:METHOD=AES-128,URI="key"', false],
  ['not encrypted', '#EXT-X-KEY:METHOD=NONE', true],
  ['with an initialisation file', '#EXT-X-MAP:URI="init.mp4"', false],
  ['with all segments in one file', '#EXT-X-BYTERANGE:1000@0', false],
  ['with a break in time', '#EXT-X-DISCONTINUITY', false],
  ['after a break in time', '#EXT-X-DISCONTINUITY-SEQUENCE:1', true],
  [
    'with a separate audio stream',
    '#EXT-X-STREAM-INF:AUDIO="a"\nv.m3u8\n#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",URI="a.m3u8"',
    false,
  ],
  [
    'with its audio in the same stream',
    '#EXT-X-STREAM-INF:AUDIO="a"\nv.m3u8\n#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a"',
    true,
  ],
])('only plain streams are copied: %s', (_kind, tag, isPlain) => {
  expect(parse(`#EXTM3U\n${tag}\n#EXTINF:2,\n0.ts`, 'https://v.example/a.m3u8').isPlain).toBe(isPlain);
});
