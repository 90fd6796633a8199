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
/** Entries of an earlier run that haven't been compared with their files: all at once would hold up the first video. */
const unchecked = new Set<string>();
const lastPersisted = new Map<string, number>();
let loading: Promise<void> | undefined;
let saving = Promise.resolve();

/** Whether the video can play without the network. The phone may have deleted files behind our back. */
export async function isComplete(url: string): Promise<boolean> {
  const entry = await get(url);
  if (!entry?.isComplete || entry.totalBytes === null) return false;
  if (!entry.isHls) return ((await fileStore.size(getFilePath(url))) ?? 0) >= entry.totalBytes;
  const files = await fileStore.list(getHlsCacheDir(url));
  return files.filter(({ path, size }) => path.endsWith('.ts') && size > 0).length >= entry.totalBytes;
}

export async function get(url: string): Promise<CacheMetadata | undefined> {
  await ensureLoaded();
  if (unchecked.delete(url)) await reconcile(url);
  return cache.get(url);
}

export async function updateProgress(
  url: string,
  downloadedBytes: number,
  totalBytes: number | null,
  isHls = false,
) {
  await ensureLoaded();
  const entry = describe(downloadedBytes, totalBytes, isHls);
  cache.set(url, entry);
  unchecked.delete(url);
  const last = lastPersisted.get(url);
  if (!entry.isComplete && last !== undefined && clock.now() - last < saveEvery) return;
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

const describe = (downloadedBytes: number, totalBytes: number | null, isHls: boolean): CacheMetadata => ({
  downloadedBytes,
  totalBytes,
  isComplete: totalBytes !== null && downloadedBytes >= totalBytes,
  lastUpdated: localTime(clock.now()),
  isHls,
});

function ensureLoaded() {
  loading ??= load();
  return loading;
}

async function load() {
  try {
    const stored = JSON.parse((await fileStore.read(metadataPath)) ?? '{}');
    for (const [url, entry] of Object.entries(stored)) {
      cache.set(url, fromJson(entry));
      unchecked.add(url);
    }
  } catch {
    // A damaged file costs the entries behind the damage: those videos are looked at anew.
  }
}

/** The last save may be older than the file it tells about. */
async function reconcile(url: string) {
  const entry = cache.get(url);
  if (!entry || entry.isHls) return;
  const size = await fileStore.size(getFilePath(url));
  if (cache.get(url) !== entry) return;
  if (size === undefined) cache.delete(url);
  else if (size !== entry.downloadedBytes) cache.set(url, describe(size, entry.totalBytes, false));
}

function persist() {
  saving = saving
    .then(() => fileStore.write(metadataPath, JSON.stringify(Object.fromEntries(cache))))
    .catch(() => {
      // The entries stay in memory, and the next save writes them all.
    });
  return saving;
}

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
