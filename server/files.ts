import { randomUUID } from 'node:crypto';
import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize, sep } from 'node:path';
import { Readable } from 'node:stream';
import { fileURLToPath } from 'node:url';
import { createGzip } from 'node:zlib';
import { contentType } from './content_types.ts';
import { serveMap } from './map.ts';
import { media } from './media.ts';
import { webPage } from './pages.ts';

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url));

/** The merchants' shop in the built app, whose port changes: served scripts get the real address instead. */
const builtFor = 'http://localhost:1/';

const uploads = new Map<string, File>();

/** Keeps an uploaded file in memory and returns its path below "/files/". */
export function keepUpload(file: File): string {
  const path = `uploads/${randomUUID()}${extname(file.name)}`;
  uploads.set(`/files/${path}`, file);
  return path;
}

/** Everything but the web API: videos, maps, the agreement pages, uploads, pictures, and the built app itself. */
export function serveFile(request: IncomingMessage, response: ServerResponse, url: URL, merchantWeb: string) {
  const path = normalize(decodeURIComponent(url.pathname)).replaceAll(sep, '/');
  if (media(request, response)) return;
  if (path.startsWith('/map/')) return serveMap(response, url);
  if (path.startsWith('/pages/')) return sendPage(path.slice('/pages/'.length), response);
  const upload = uploads.get(path);
  const { range, 'accept-encoding': accepted } = request.headers;
  if (upload) return sendUpload(upload, range, response);
  const file = path.startsWith('/files/')
    ? join(folder('./assets'), path.slice('/files/'.length))
    : join(process.env.APP_FOLDER ?? folder('../dist'), path === '/' ? 'index.html' : path);
  if (!existsSync(file) || !statSync(file).isFile()) return response.writeHead(404).end();
  const type = contentType(file);
  if (type.startsWith('audio/')) return sendUpload(new Blob([readFileSync(file)], { type }), range, response);
  sendStored(file, accepted?.includes('gzip') ?? false, response, merchantWeb);
}

function sendPage(name: string, response: ServerResponse) {
  const page = webPage(name);
  response.statusCode = page ? 200 : 404;
  response.setHeader('Content-Type', 'text/html; charset=utf-8');
  response.end(page);
}

function sendStored(file: string, acceptsGzip: boolean, response: ServerResponse, merchantWeb: string) {
  const type = contentType(file);
  response.setHeader('Content-Type', type);
  // Against clickjacking: no other site can show the app in a frame.
  if (file.endsWith('.html')) response.setHeader('Content-Security-Policy', "frame-ancestors 'none'");
  const content = file.endsWith('.js')
    ? Readable.from([readFileSync(file, 'utf8').replaceAll(builtFor, merchantWeb)])
    : createReadStream(file);
  if (!acceptsGzip || !/text|svg|json/.test(type)) return content.pipe(response);
  response.setHeader('Content-Encoding', 'gzip');
  content.pipe(createGzip()).pipe(response);
}

/**
 * Types that a browser may show in place. All others are downloaded: as a page of this address, an uploaded HTML or SVG
 * file could read the resident's sign-in.
 */
const shown = /^(image\/(?!svg)|video\/|audio\/)[\w.+-]+$/;

/** Answers range requests, too, so that players can seek in a video or in music. */
async function sendUpload(upload: Blob, range: string | undefined, response: ServerResponse) {
  const { size, type } = upload;
  const [asked, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range ?? '') ?? [];
  const start = Number(from ?? 0);
  const end = Math.min(size, to ? Number(to) + 1 : size);
  const isShown = shown.test(type);
  response.setHeader('Content-Type', isShown ? type : 'application/octet-stream');
  response.setHeader('X-Content-Type-Options', 'nosniff');
  if (!isShown) response.setHeader('Content-Disposition', 'attachment');
  response.setHeader('Accept-Ranges', 'bytes');
  response.setHeader('Access-Control-Expose-Headers', 'Content-Range');
  if (asked && start >= end) return response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end();
  if (asked) response.writeHead(206, { 'Content-Range': `bytes ${start}-${end - 1}/${size}` });
  response.end(await upload.slice(start, end).bytes());
}
