import { beforeAll, expect, test, vi } from 'vitest';
import type { HttpRequest } from '@/platform/http_transport';
import { eventually } from '../eventually.ts';
import { time } from '../time.ts';

type Options = Record<string, string>;
let http: typeof import('@/platform/http_transport');
/** How the phone answers a request. `tell` has the app's listeners for events meanwhile. */
let send: (options: Options) => unknown;
const tell: Record<string, (said: object) => void> = {};
const stopped: unknown[] = [];
let file = '';
let film = '';

beforeAll(async () => {
  const names = ['send', 'append', 'stop', 'stopAll', 'addListener', 'stat', 'deleteFile', 'getUri'];
  const methods = names.map((name) => ({ name, rtype: name === 'addListener' ? 'callback' : 'promise' }));
  vi.stubGlobal('androidBridge', {});
  vi.stubGlobal('location', { href: 'https://localhost/' });
  vi.stubGlobal('Capacitor', {
    isNativePlatform: () => true,
    PluginHeaders: ['Internet', 'Filesystem'].map((name) => ({ name, methods })),
    nativePromise: async (_plugin: string, method: string, options: Options) => {
      if (method === 'stop') stopped.push(options.id);
      if (method === 'getUri') return { uri: 'https://localhost/reply' };
      if (method === 'stat') return { size: film.length };
      if (method === 'append')
        film += file.slice(Number(options.from), Number(options.from) + Number(options.length));
      return method === 'send' ? send(options) : undefined;
    },
    nativeCallback: (_plugin: string, _method: string, { eventName = '' }: Options, listener: () => void) => {
      tell[eventName] = listener;
      return Promise.resolve(eventName);
    },
  });
  vi.stubGlobal('fetch', async (_address: string, { headers }: { headers: { Range: string } }) => {
    const [, from] = /(\d+)-/.exec(headers.Range) ?? [];
    return new Response(file.slice(Number(from)), { status: 206 });
  });
  http = await import('@/platform/http_transport');
});

const request: HttpRequest = {
  method: 'POST',
  url: 'https://server.test/pay',
  headers: {},
  body: '{}',
  sendTimeout: 1000,
  receiveTimeout: 2000,
};

test.each([
  ['GONE_OUT', true],
  ['NOT_SENT', false],
  ['FORBIDDEN', false],
  ['UNTRUSTED', false],
])('a change that fails with %s may have been made: %s', async (code, hadGoneOut) => {
  send = () => Promise.reject({ code });
  await expect(http.sendHttp(request)).rejects.toMatchObject({ kind: 'connection', hadGoneOut });
});

test('a request is stopped after its timeout, and may have had an effect if it was sent completely', async () => {
  time.stop();
  let id = '';
  send = (options) => {
    id = options.id ?? '';
    return new Promise(() => {});
  };
  const failure = (sent: number) => {
    const reply = http.sendHttp(request).catch((error) => error);
    return time.advance(0).then(async () => {
      tell.sent?.({ id, bytes: sent, total: 2 });
      await time.advance(2000);
      return reply;
    });
  };
  expect(await failure(1)).toMatchObject({ kind: 'sendTimeout', hadGoneOut: false });
  expect(await failure(2)).toMatchObject({ kind: 'receiveTimeout', hadGoneOut: true });
  expect(stopped).toContain(id);
});

test('an upload has no time limit as long as it makes progress', async () => {
  time.stop();
  let id = '';
  let answer = (_reply: object) => {};
  send = (options) => {
    id = options.id ?? '';
    return new Promise((resolve) => {
      answer = resolve;
    });
  };
  const reply = http.sendHttp(request);
  for (const bytes of [1, 2, 3, 4]) {
    await time.advance(900);
    tell.sent?.({ id, bytes, total: 4 });
  }
  await time.advance(1900);
  answer({ status: 200, text: 'done' });
  expect(await reply).toEqual({ status: 200, text: 'done' });
});

test('a download can be read while it grows, and rejects when it breaks off', async () => {
  let id = '';
  send = (options) => {
    id = options.id ?? '';
    return { status: 200, url: 'https://server.test/b', headers: { 'X-Name': '照片.jpg', ETag: '1' } };
  };
  const open = async () => {
    const reply = await http.fetchOutside('https://server.test/a');
    const reader = reply.body?.getReader();
    const grow = (text: string) => {
      file = text;
      tell.saved?.({ id, size: text.length });
    };
    const next = async () => new TextDecoder().decode((await reader?.read())?.value);
    return { reply, grow, next };
  };
  const { reply, grow, next } = await open();
  expect([reply.url, reply.headers.get('etag')]).toEqual(['https://server.test/b', '1']);
  grow('data: 1');
  expect(await next()).toBe('data: 1');
  const more = next();
  grow('data: 1, 2');
  expect(await more).toBe(', 2');
  tell.ended?.({ id, hasFailed: true, size: 10 });
  await expect(next()).rejects.toThrow('broke off');

  const whole = await open();
  whole.grow('all');
  tell.ended?.({ id, hasFailed: false, size: 3 });
  expect([await whole.next(), await whole.next()]).toEqual(['all', '']);
});

test('the phone joins the parts of a film, also after the download broke off', async () => {
  const { download } = await import('@/progressive_video_cache/progressive_downloader');
  const whole = 'a whole film';
  film = 'a ';
  const receive = (end: number) => {
    const start = film.length;
    file = whole.slice(start, end);
    send = ({ id }) => {
      tell.saved?.({ id, size: 2 });
      void eventually(() => expect(film).toHaveLength(start + 2)).then(() =>
        tell.ended?.({ id, hasFailed: end < whole.length, size: file.length }),
      );
      return { status: 206, url: '', headers: { 'Content-Range': `bytes ${start}-11/12` } };
    };
    return download('https://server.test/film.mp4', 'film.mp4', () => {});
  };
  await expect(receive(7)).rejects.toThrow('broke off');
  await receive(12);
  expect(film).toBe(whole);
});
