import { createReadStream, existsSync, readdirSync, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join, normalize } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { contentType } from './content_types.ts';

const folder = fileURLToPath(new URL('./assets/videos', import.meta.url));

const usual = {
  /** Answers every request with the whole file. */
  ignoreRanges: false,
  /** Milliseconds before each answer. */
  delay: 0,
  /** Bytes a second; 0 is as fast as it goes. */
  speed: 0,
  /** After so many bytes of an answer the rest only trickles, until this is 0 again. */
  trickleAfter: 0,
  /** Breaks the connection after so many bytes of an answer; 0 doesn't. */
  cutOffAfter: 0,
  /** Sends at most so many bytes for a range request, and says so in Content-Range; 0 has no limit. */
  longestAnswer: 0,
  /** The ETag of every file. Another version tells the app that the files have changed. */
  version: '1',
  /** Answers every request with a sign-in page, as public Wi-Fi networks do. */
  hotspot: false,
  /** Every address with this end answers 500. */
  failing: '',
  /** Number of the first live segment; by default it moves with time. */
  liveSequence: undefined as number | undefined,
};

interface MediaRequest {
  path: string;
  range: string | undefined;
  status: number;
  /** The first byte of the answer's body within the file, and how many were sent. */
  start: number;
  sent: number;
}

/** Lets tests change how media are served, and lists the requests for them. */
export const mediaControl = {
  ...usual,
  requests: [] as MediaRequest[],
  reset() {
    Object.assign(mediaControl, usual, { requests: [] });
  },
};

/**
 * Serves the videos below "/media/": MP4 files, "/media/hls/estate-day/master.m3u8" on demand and
 * "/media/live/estate.m3u8" live. Returns whether the request was for one of them.
 */
export function media(request: IncomingMessage, response: ServerResponse): boolean {
  const { pathname: asked } = new URL(request.url ?? '/', 'http://localhost');
  // Posts have their videos below "/files/videos/", like all files. They are served like those below "/media/".
  const pathname = asked.replace(/^\/files\/videos\/(?!.*\.webp$)/, '/media/');
  if (!pathname.startsWith('/media/')) return false;
  response.setHeader('Access-Control-Allow-Origin', '*');
  response.setHeader('Access-Control-Allow-Headers', 'Range');
  response.setHeader('Access-Control-Expose-Headers', 'Content-Range, ETag');
  if (request.method === 'OPTIONS') response.end();
  else answer(request, response, pathname).catch(() => response.destroy());
  return true;
}

async function answer(request: IncomingMessage, response: ServerResponse, pathname: string) {
  const { range } = request.headers;
  const entry: MediaRequest = { path: pathname, range, status: 200, start: 0, sent: 0 };
  mediaControl.requests.push(entry);
  const end = (status: number, body?: string) => {
    entry.status = status;
    response.writeHead(status).end(body);
  };
  if (mediaControl.delay) await sleep(mediaControl.delay);
  if (mediaControl.failing && pathname.endsWith(mediaControl.failing)) return end(500);

  if (mediaControl.hotspot) {
    response.setHeader('Content-Type', 'text/html');
    return end(200, '<h1>欢迎使用免费 Wi-Fi</h1>');
  }

  const file = join(folder, normalize(decodeURIComponent(pathname.slice('/media'.length))));
  response.setHeader('Content-Type', contentType(file));
  if (pathname === '/media/live/estate.m3u8') return end(200, livePlaylist());
  if (!existsSync(file) || !statSync(file).isFile()) return end(404);

  const { size } = statSync(file);
  const asked = mediaControl.ignoreRanges ? null : /^bytes=(\d+)-(\d*)$/.exec(range ?? '');
  const start = Number(asked?.[1] ?? 0);
  const longest = (asked && mediaControl.longestAnswer) || size;
  const last = Math.min(size - 1, Number(asked?.[2] || size - 1), start + longest - 1);
  if (start > last) {
    response.setHeader('Content-Range', `bytes */${size}`);
    return end(416);
  }
  response.setHeader('ETag', `"${mediaControl.version}"`);
  if (asked) response.setHeader('Content-Range', `bytes ${start}-${last}/${size}`);
  if (!mediaControl.ignoreRanges) response.setHeader('Accept-Ranges', 'bytes');
  entry.status = asked ? 206 : 200;
  entry.start = start;
  response.writeHead(entry.status, { 'Content-Length': last + 1 - start });
  await send(response, file, entry, last);
}

const isTrickling = ({ sent }: MediaRequest) =>
  mediaControl.trickleAfter > 0 && sent >= mediaControl.trickleAfter;

async function send(response: ServerResponse, file: string, entry: MediaRequest, last: number) {
  const { speed, cutOffAfter } = mediaControl;
  const stream = createReadStream(file, { start: entry.start, end: last, highWaterMark: 16 * 1024 });
  for await (const chunk of stream) {
    if (response.destroyed) return;
    if (cutOffAfter && entry.sent + chunk.length > cutOffAfter) {
      const rest = chunk.subarray(0, cutOffAfter - entry.sent);
      entry.sent += rest.length;
      return response.write(rest, () => response.destroy());
    }
    // A trickling answer still sends a chunk every second: players give up on a download that stands still.
    for (let waited = 0; waited < 1000 && isTrickling(entry); waited += 20) await sleep(20);
    if (speed) await sleep((chunk.length / speed) * 1000);
    entry.sent += chunk.length;
    response.write(chunk);
    while (response.writableNeedDrain && !response.destroyed) await sleep(2);
  }
  response.end();
}

const liveStart = Date.now();
const liveWindow = 5;
const liveSegmentSeconds = 2;
const liveSegments = readdirSync(join(folder, 'live')).length;

/** A live playlist that repeats the same segments. Each restart is marked as a discontinuity. */
function livePlaylist() {
  const seconds = (Date.now() - liveStart) / 1000;
  const first = mediaControl.liveSequence ?? Math.floor(seconds / liveSegmentSeconds);
  const lines = [
    '#EXTM3U',
    '#EXT-X-VERSION:3',
    `#EXT-X-TARGETDURATION:${liveSegmentSeconds}`,
    `#EXT-X-MEDIA-SEQUENCE:${first}`,
    `#EXT-X-DISCONTINUITY-SEQUENCE:${Math.max(0, Math.floor((first - 1) / liveSegments))}`,
  ];
  for (let sequence = first; sequence < first + liveWindow; sequence++) {
    const index = sequence % liveSegments;
    if (sequence > 0 && index === 0) lines.push('#EXT-X-DISCONTINUITY');
    lines.push(`#EXTINF:${liveSegmentSeconds}.0,`, `${index}.m2ts`);
  }
  return `${lines.join('\n')}\n`;
}
