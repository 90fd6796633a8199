import { clock } from '@/platform/clock';
import { fileStore } from '@/platform/file_store';
import { cacheDir, getFilePath, getHlsCacheDir, getUrlHash } from './cache_paths';

/** How far the copy of a video has come: in bytes, or in segments for HLS. */
export interface CacheMetadata {
  downloadedBytes: number;
  /** Null if the server doesn't say it, and for live streams. */
  totalBytes: number | null;
  isComplete: boolean;
  /** Local time, "2026-05-01T08:30:00.000". */
  lastUpdated: string;
  isHls: boolean;
}

const metadataPath = `${cacheDir}/metadata.json`;
const saveEvery = 5000;

const cache = new Map<string, CacheMetadata>();
const lastPersisted = new Map<string, number>();
let loading: Promise<void> | undefined;

/**
 * Whether the video can play without the network. This looks at the files themselves: the phone may have deleted some,
 * and the stored metadata may be older than they are.
 */
export async function isComplete(url: string): Promise<boolean> {
  const { totalBytes = null, isHls } = (await get(url)) ?? {};
  if (totalBytes === null) return false;
  if (!isHls) {
    const size = await fileStore.size(getFilePath(url));
    if (size === undefined) cache.delete(url);
    return size === totalBytes;
  }
  const files = await fileStore.list(getHlsCacheDir(url));
  // `totalBytes` counts the segments. The playlist is one more file.
  return files.filter(({ size }) => size > 0).length > totalBytes;
}

export async function get(url: string): Promise<CacheMetadata | undefined> {
  await ensureLoaded();
  return cache.get(url);
}

export async function updateProgress(
  url: string,
  downloadedBytes: number,
  totalBytes: number | null,
  isHls = false,
) {
  await ensureLoaded();
  const isComplete = totalBytes !== null && downloadedBytes >= totalBytes;
  cache.set(url, { downloadedBytes, totalBytes, isComplete, lastUpdated: localTime(clock.now()), isHls });
  const last = lastPersisted.get(url);
  if (!isComplete && last !== undefined && clock.now() - last < saveEvery) return;
  lastPersisted.set(url, clock.now());
  await persist();
}

export async function removeByHash(hash: string) {
  await ensureLoaded();
  const urls = [...cache.keys()].filter((url) => getUrlHash(url) === hash);
  for (const url of urls) {
    cache.delete(url);
    lastPersisted.delete(url);
  }
  if (urls.length > 0) await persist();
}

function ensureLoaded() {
  loading ??= load();
  return loading;
}

async function load() {
  try {
    const stored = JSON.parse((await fileStore.read(metadataPath)) ?? '{}');
    // The phone may have deleted some of these videos by itself. `isComplete` checks that when a video is needed: to
    // check all of them here would delay the first one.
    for (const [url, entry] of Object.entries(stored)) cache.set(url, fromJson(entry));
  } catch {
    // If the file is damaged, the entries after the damage are lost. Their videos are checked with the server again.
  }
}

const persist = () =>
  fileStore.write(metadataPath, JSON.stringify(Object.fromEntries(cache))).catch(() => {
    // The entries stay in memory, and the next save writes them all.
  });

function fromJson(value: unknown): CacheMetadata {
  const { downloadedBytes, totalBytes, isComplete, lastUpdated, isHls } = value as CacheMetadata;
  const valid =
    Number.isInteger(downloadedBytes) &&
    (totalBytes === null || Number.isInteger(totalBytes)) &&
    typeof isComplete === 'boolean' &&
    !Number.isNaN(Date.parse(lastUpdated));
  if (!valid) throw new Error('not an entry of the video cache');
  return { downloadedBytes, totalBytes, isComplete, lastUpdated, isHls: isHls ?? false };
}

function localTime(time: number) {
  const offset = new Date(time).getTimezoneOffset() * 60_000;
  return new Date(time - offset).toISOString().slice(0, -1);
}
