import { within } from '@/platform/clock';
import { fileStore } from '@/platform/file_store';

/** Hears how much of the file is there and, when the server told, how long it will be. */
type OnProgress = (downloadedBytes: number, totalBytes: number | null) => void;

const reportEvery = 64 * 1024;
const connectionTimeout = 8000;

const downloads = new Map<string, AbortController>();

/**
 * Copies a file from a server, going on behind what an earlier download has left at the path.
 * Completes when all is there; fails when it was cancelled or broke off.
 */
export async function download(url: string, path: string, onProgress: OnProgress) {
  cancel(url);
  const transfer = new AbortController();
  downloads.set(url, transfer);
  try {
    await copy(url, path, onProgress, transfer.signal);
  } finally {
    transfer.abort();
    if (downloads.get(url) === transfer) downloads.delete(url);
  }
}

export const cancel = (url: string) => downloads.get(url)?.abort();

export function cancelAll() {
  for (const transfer of downloads.values()) transfer.abort();
}

async function copy(url: string, path: string, onProgress: OnProgress, signal: AbortSignal) {
  const request = (start: number) => {
    const headers: HeadersInit = start > 0 ? { Range: `bytes=${start}-` } : {};
    return within(connectionTimeout, fetch(url, { headers, signal }));
  };

  let downloaded = (await fileStore.size(path)) ?? 0;
  let response = await request(downloaded);
  if (response.status === 416 && downloaded > 0) {
    // Nothing lies behind our last byte: the file is whole, unless it is longer than the server's.
    if (response.headers.get('Content-Range') === `bytes */${downloaded}`)
      return onProgress(downloaded, downloaded);
    response = await request(0);
    downloaded = 0;
  }
  if (response.status !== 200 && response.status !== 206) throw new Error(`HTTP ${response.status}`);
  // Some servers ignore the range and send the file from its start.
  if (response.status === 200) downloaded = 0;
  signal.throwIfAborted();
  if (downloaded === 0) await fileStore.write(path, '');

  const length = Number(response.headers.get('Content-Length'));
  const total = length > 0 ? downloaded + length : null;
  let reported = downloaded;
  const reader = response.body?.getReader();
  for (let chunk = await reader?.read(); chunk?.value; chunk = await reader?.read()) {
    signal.throwIfAborted();
    await fileStore.append(path, chunk.value);
    signal.throwIfAborted();
    downloaded += chunk.value.length;
    if (downloaded - reported < reportEvery) continue;
    onProgress(downloaded, total);
    reported = downloaded;
  }
  if (total !== null && downloaded < total) throw new Error(`${url} broke off`);
  onProgress(downloaded, total);
}
