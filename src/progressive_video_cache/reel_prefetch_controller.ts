import { within } from '@/platform/clock';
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
/** How many videos on either side of the current one are kept coming. */
const reach = 2;

interface Download {
  /** Completes once a player can start, or the download has ended. */
  ready: Promise<void>;
}

/** Keeps feed videos on the phone: those that were watched, and those that come next. */
class ReelPrefetchController {
  #activeDownloads = new Map<string, Download>();
  #highQueue = new Set<string>();
  #lowQueue = new Set<string>();
  /** HLS streams that are not wholly here yet. */
  #pendingHls = new Set<string>();

  /** Starts what keeps and serves the copies, so that the first video needn't wait for it. */
  async prepare() {
    await Promise.all([CacheMetadataStore.get(''), fileStore.address(cacheDir)]);
  }

  /** Whether the video plays without the network. */
  isCached(url: string) {
    return CacheMetadataStore.isComplete(url);
  }

  /** Where a player finds the video: in the cache if it can start from there, else the address itself. */
  async getPlayablePath(url: string): Promise<string> {
    CacheFileManager.inUse.add(getUrlHash(url));
    try {
      return await (isHlsUrl(url) ? this.#getHlsPlayablePath(url) : this.#getMp4PlayablePath(url));
    } catch {
      return url;
    } finally {
      // Also of a video that is yet to be downloaded: it must not be the first to go once it is here.
      void CacheFileManager.updateAccessTime(url);
    }
  }

  /** Throws a copy away that no player can use. */
  async discard(url: string) {
    this.cancelDownload(url);
    await fileStore.remove(isHlsUrl(url) ? getHlsCacheDir(url) : getFilePath(url));
    await CacheMetadataStore.removeByHash(getUrlHash(url));
  }

  /** Fetches the neighbours of the current video, and nothing that lies far from it. */
  onScrollUpdate(currentIndex: number, urls: string[]) {
    const near = new Set(urls.slice(Math.max(0, currentIndex - reach), currentIndex + reach + 1));
    for (const url of [...this.#activeDownloads.keys(), ...this.#pendingHls])
      if (!near.has(url)) this.cancelDownload(url);

    CacheFileManager.inUse.clear();
    for (const url of near) CacheFileManager.inUse.add(getUrlHash(url));

    for (const offset of [1, 2, -1, -2]) {
      const url = urls[currentIndex + offset];
      if (url) void this.getPlayablePath(url);
    }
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

  /** A video that waits for its turn is not waited for: it plays from the server. */
  async #waitForMinBytes(url: string) {
    const download = this.#activeDownloads.get(url);
    if (download) await within(longestWait, download.ready);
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
