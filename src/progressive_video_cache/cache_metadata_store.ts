import { clock } from '@/platform/clock';
import { fileStore } from '@/platform/file_store';
import { cacheDir, getFilePath, getHlsCacheDir, getUrlHash } from './cache_paths';

/** How far the copy of a video has come: in bytes, or in segments for HLS. */
export interface CacheMetadata {
  downloadedBytes: number;
  /** Null as long as the server hasn't told. */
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
 * Whether the video can play without the network. The files tell: the phone may have deleted some, and the last save may
 * be older than they are.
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
  // All segments, and the playlist.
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
    // The phone deletes videos without telling. That is found out when one is asked for: to look for all of them now
    // would keep the first one waiting.
    for (const [url, entry] of Object.entries(stored)) cache.set(url, fromJson(entry));
  } catch {
    // A damaged file costs the entries behind the damage: those videos are looked at anew.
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
