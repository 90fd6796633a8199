import { clock } from '@/platform/clock';
import { fileStore } from '@/platform/file_store';
import * as CacheMetadataStore from './cache_metadata_store';
import { cacheDir, getUrlHash, maxCacheSizeBytes } from './cache_paths';

const sizeAfterEviction = Math.floor(maxCacheSizeBytes * 0.8);
const evictEvery = 30_000;
/** Outside of `cacheDir`, where every file except the metadata counts as a video. */
const accessTimesPath = 'video_access_times.json';

interface CacheEntry {
  hash: string;
  path: string;
  size: number;
}

/** Hashes of the videos that are being downloaded or played, or come next. They are never deleted to make room. */
export const inUse = new Set<string>();

/** Whether a video is still needed: during an `await`, the resident may have scrolled on. */
export const isInUse = (url: string) => inUse.has(getUrlHash(url));

let accessTimes: Promise<Map<string, number>> | undefined;
let lastEviction = 0;
let isEvicting = false;

export async function updateAccessTime(url: string) {
  const times = await loadAccessTimes();
  times.set(getUrlHash(url), clock.now());
  await saveAccessTimes(times);
}

export async function evictIfNeededThrottled() {
  if (isEvicting || clock.now() - lastEviction < evictEvery) return;
  isEvicting = true;
  try {
    await evictIfNeeded();
  } finally {
    lastEviction = clock.now();
    isEvicting = false;
  }
}

/** Deletes videos if all of them together are larger than `maxCacheSizeBytes`. */
async function evictIfNeeded() {
  const entries = collectCacheEntries(await fileStore.list(cacheDir));
  const total = sizeOf(entries);
  if (total > maxCacheSizeBytes) await free(total - sizeAfterEviction, entries);
}

/** In bytes, without the videos in use. */
export async function clearableSize() {
  const entries = collectCacheEntries(await fileStore.list(cacheDir));
  return sizeOf(entries.filter(({ hash }) => !inUse.has(hash)));
}

/** Deletes all videos but those in use. */
export async function clearCache() {
  await free(Number.POSITIVE_INFINITY, collectCacheEntries(await fileStore.list(cacheDir)));
}

const sizeOf = (entries: CacheEntry[]) => entries.reduce((sum, { size }) => sum + size, 0);

/** Deletes the least recently used videos until `bytes` are free. */
async function free(bytes: number, entries: CacheEntry[]) {
  const times = await loadAccessTimes();
  // The phone may have deleted videos by itself. Their times aren't needed any more.
  const here = new Set(entries.map(({ hash }) => hash));
  for (const hash of times.keys()) if (!here.has(hash)) times.delete(hash);
  const accessed = ({ hash }: CacheEntry) => times.get(hash) ?? 0;
  let rest = bytes;
  for (const entry of entries.sort((a, b) => accessed(a) - accessed(b))) {
    if (rest <= 0) break;
    if (inUse.has(entry.hash)) continue;
    try {
      await fileStore.remove(entry.path);
      rest -= entry.size;
      times.delete(entry.hash);
      await CacheMetadataStore.removeByHash(entry.hash);
    } catch {
      // This one can't be deleted, so the next one has to make room.
    }
  }
  await saveAccessTimes(times);
}

/** An MP4 video is one file, an HLS stream a folder below "hls". */
function collectCacheEntries(files: { path: string; size: number }[]): CacheEntry[] {
  const entries = new Map<string, CacheEntry>();
  for (const { path, size } of files) {
    const [name = '', stream, file] = path.slice(cacheDir.length + 1).split('/');
    if (name === 'metadata.json') continue;
    if (stream === undefined) entries.set(path, { hash: name.replace('.mp4', ''), path, size });
    else if (name === 'hls' && file !== undefined) {
      const folder = `${cacheDir}/hls/${stream}`;
      const sizeSoFar = entries.get(folder)?.size ?? 0;
      entries.set(folder, { hash: stream, path: folder, size: sizeSoFar + size });
    }
  }
  return [...entries.values()];
}

function loadAccessTimes() {
  accessTimes ??= readAccessTimes().catch(() => new Map());
  return accessTimes;
}

async function readAccessTimes() {
  const stored = JSON.parse((await fileStore.read(accessTimesPath)) ?? '{}');
  return new Map<string, number>(Object.entries(stored));
}

const saveAccessTimes = (times: Map<string, number>) =>
  fileStore.write(accessTimesPath, JSON.stringify(Object.fromEntries(times))).catch(() => {
    // Only the order of deletion depends on it.
  });
