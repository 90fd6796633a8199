// Serves the page's stored files to its players. A file that is still being downloaded is served
// as far as it has come: players ask for the rest once they have used that up.
const folder = new URL('stored/', self.registration.scope).href;
const longestAnswer = 1024 * 1024;
const types = { mp4: 'video/mp4', ts: 'video/mp2t', m3u8: 'application/vnd.apple.mpegurl' };

self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));
self.addEventListener('message', () => self.clients.claim());
self.addEventListener('fetch', (event) => {
  if (event.request.url.startsWith(folder)) event.respondWith(answer(event.request));
});

async function answer(request) {
  const url = new URL(request.url);
  const path = decodeURIComponent(url.href.slice(folder.length).split('?')[0]);
  const handle = await find(path).catch(() => undefined);
  if (!handle) return new Response(null, { status: 404 });

  const headers = { 'Content-Type': types[path.split('.').pop()] ?? 'application/octet-stream' };
  const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.get('Range') ?? '');
  if (!range) return new Response(await handle.getFile(), { headers });

  const size = Number(url.searchParams.get('size')) || (await handle.getFile()).size;
  const start = Number(range[1]);
  const last = Math.min(size - 1, range[2] ? Number(range[2]) : size);
  if (start >= size)
    return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${size}` } });

  const bytes = await read(handle, start, Math.min(last + 1, start + longestAnswer));
  if (bytes) {
    headers['Content-Range'] = `bytes ${start}-${start + bytes.byteLength - 1}/${size}`;
    return new Response(bytes, { status: 206, headers });
  }
  const rest = await fetch(url.searchParams.get('source'), { headers: { Range: range[0] } });
  if (rest.status !== 206 && rest.status !== 200) return Response.error();
  headers['Content-Range'] = `bytes ${start}-${last}/${size}`;
  // Some servers ignore the range and send the file from its start.
  const body = rest.status === 206 ? rest.body : rest.body.pipeThrough(between(start, last + 1));
  return new Response(body, { status: 206, headers });
}

/** Lets only the bytes between two places through. */
function between(start, end) {
  let place = 0;
  return new TransformStream({
    transform(chunk, controller) {
      const part = chunk.subarray(Math.max(0, start - place), Math.max(0, end - place));
      place += chunk.length;
      if (part.length > 0) controller.enqueue(part);
      if (place >= end) controller.terminate();
    },
  });
}

async function find(path) {
  const names = path.split('/');
  const name = names.pop();
  let handle = await navigator.storage.getDirectory();
  for (const part of names) handle = await handle.getDirectoryHandle(part);
  return handle.getFileHandle(name);
}

/** What there is between the two places, once there is some; undefined when it won't come soon. */
async function read(handle, start, end) {
  let size = 0;
  for (let quiet = 0; quiet < 3000; quiet += 50) {
    const file = await handle.getFile();
    if (file.size > start) {
      // Fails when the file grows meanwhile; then there is a newer one to read.
      const bytes = await file
        .slice(start, end)
        .arrayBuffer()
        .catch(() => undefined);
      if (bytes) return bytes;
    }
    // Some videos keep their index at the end, and players want it first.
    if (start > file.size + longestAnswer) return undefined;
    if (file.size > size) quiet = 0;
    size = file.size;
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  return undefined;
}
