import { withTimeout } from '@/platform/clock';
import { fileStore } from '@/platform/file_store';
import * as CacheFileManager from './cache_file_manager';
import * as CacheMetadataStore from './cache_metadata_store';
import { cacheDir, getFilePath, getHlsCacheDir, getUrlHash } from './cache_paths';
import * as HlsCacheManager from './hls_cache_manager';
import { isHlsUrl } from './hls_parser';
import * as ProgressiveDownloader from './progressive_downloader';

const maxConcurrent = 3;
/** A player can start with this much of a video. */
const minBytes = 128 * 1024;
const longestWait = 10_000;
/** The places of the videos that are downloaded ahead, counted from the current one. The next one comes first. */
const ahead = [1, 2, -1, -2];

interface Download {
  /** Resolves when a player can start, or when the download has ended. */
  ready: Promise<void>;
}

/** Keeps feed videos on the phone: those that were watched, and those that come next. */
class ReelPrefetchController {
  #activeDownloads = new Map<string, Download>();
  #highQueue = new Set<string>();
  #lowQueue = new Set<string>();
  /** HLS streams that aren't completely cached yet. */
  #pendingHls = new Set<string>();

  /** Loads the metadata and starts the file store, so that the first video needn't wait for them. */
  async prepare() {
    await Promise.all([CacheMetadataStore.get(''), fileStore.address(cacheDir)]);
  }

  /** Whether the video plays without the network. */
  isCached(url: string) {
    return CacheMetadataStore.isComplete(url);
  }

  /** URL for the player: of the cached file if enough of it is there, else `url` itself. */
  async getPlayablePath(url: string): Promise<string> {
    CacheFileManager.inUse.add(getUrlHash(url));
    try {
      return await (isHlsUrl(url) ? this.#getHlsPlayablePath(url) : this.#getMp4PlayablePath(url));
    } catch {
      return url;
    } finally {
      // Also for a video that isn't there yet: once it is, it must not be the first to be deleted.
      void CacheFileManager.updateAccessTime(url);
    }
  }

  /** Deletes a cached video that can't be played. */
  async discard(url: string) {
    this.cancelDownload(url);
    await fileStore.remove(isHlsUrl(url) ? getHlsCacheDir(url) : getFilePath(url));
    await CacheMetadataStore.removeByHash(getUrlHash(url));
  }

  /** Downloads the videos around the current one, and cancels the downloads of all others. */
  onScrollUpdate(currentIndex: number, urls: string[]) {
    const next = ahead.flatMap((offset) => urls[currentIndex + offset] || []);
    const near = new Set([urls[currentIndex] ?? '', ...next]);
    for (const url of [...this.#activeDownloads.keys(), ...this.#pendingHls])
      if (!near.has(url)) this.cancelDownload(url);

    CacheFileManager.inUse.clear();
    for (const url of near) CacheFileManager.inUse.add(getUrlHash(url));

    for (const url of next) void this.getPlayablePath(url);
  }

  cancelDownload(url: string) {
    this.#activeDownloads.delete(url);
    this.#highQueue.delete(url);
    this.#lowQueue.delete(url);
    this.#pendingHls.delete(url);
    CacheFileManager.inUse.delete(getUrlHash(url));
    ProgressiveDownloader.cancel(url);
    HlsCacheManager.cancel(url);
  }

  cancelAll() {
    this.#activeDownloads.clear();
    this.#highQueue.clear();
    this.#lowQueue.clear();
    this.#pendingHls.clear();
    ProgressiveDownloader.cancelAll();
    HlsCacheManager.cancelAll();
    CacheFileManager.inUse.clear();
  }

  async #getHlsPlayablePath(url: string) {
    this.#pendingHls.add(url);
    try {
      const { playablePath, isFullyCached } = await HlsCacheManager.getPlayablePath(url);
      if (isFullyCached) this.#pendingHls.delete(url);
      return playablePath === url ? url : ((await fileStore.address(playablePath)) ?? url);
    } catch (error) {
      this.#pendingHls.delete(url);
      throw error;
    }
  }

  async #getMp4PlayablePath(url: string) {
    const path = getFilePath(url);
    if (await CacheMetadataStore.isComplete(url)) return (await fileStore.address(path)) ?? url;

    const hasEnough = ((await fileStore.size(path)) ?? 0) >= minBytes;
    this.#enqueueDownload(url, hasEnough ? this.#lowQueue : this.#highQueue);
    const metadata = await CacheMetadataStore.get(url);
    if (!hasEnough || !metadata?.totalBytes) await this.#waitForMinBytes(url);

    const size = (await fileStore.size(path)) ?? 0;
    const total = (await CacheMetadataStore.get(url))?.totalBytes;
    if (!total || size < Math.min(total, minBytes)) return url;
    const growing = size < total ? { size: total, source: url } : undefined;
    return (await fileStore.address(path, growing)) ?? url;
  }

  /** Doesn't wait for a download that is still in a queue: that video plays from the server. */
  async #waitForMinBytes(url: string) {
    const download = this.#activeDownloads.get(url);
    if (download) await withTimeout(longestWait, download.ready);
  }

  #enqueueDownload(url: string, queue: Set<string>) {
    if (this.#activeDownloads.has(url) || !CacheFileManager.isInUse(url)) return;
    if (this.#activeDownloads.size < maxConcurrent) this.#startDownload(url);
    else if (!this.#highQueue.has(url) && !this.#lowQueue.has(url)) queue.add(url);
  }

  #startDownload(url: string) {
    this.#highQueue.delete(url);
    this.#lowQueue.delete(url);
    let resolve = () => {};
    const download: Download = { ready: new Promise((done) => (resolve = done)) };
    this.#activeDownloads.set(url, download);
    CacheFileManager.inUse.add(getUrlHash(url));
    const onProgress = (downloadedBytes: number, totalBytes: number | null) => {
      void CacheMetadataStore.updateProgress(url, downloadedBytes, totalBytes);
      if (downloadedBytes >= minBytes) resolve();
    };
    ProgressiveDownloader.download(url, getFilePath(url), onProgress)
      .catch(() => {
        // What has arrived stays, and the next request goes on from there.
      })
      .finally(() => {
        resolve();
        // After a cancellation the slot may belong to a newer download.
        if (this.#activeDownloads.get(url) === download) this.#finishDownload(url);
      });
  }

  #finishDownload(url: string) {
    this.#activeDownloads.delete(url);
    this.#processQueue();
    CacheFileManager.evictIfNeededThrottled().catch(() => {
      // The next finished download tries again.
    });
  }

  #processQueue() {
    while (this.#activeDownloads.size < maxConcurrent) {
      const queue = this.#highQueue.size > 0 ? this.#highQueue : this.#lowQueue;
      const [url] = queue;
      if (!url) return;
      this.#startDownload(url);
    }
  }
}

export const reelPrefetchController = new ReelPrefetchController();
