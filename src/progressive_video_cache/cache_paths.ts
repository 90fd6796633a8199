import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

export const cacheDir = 'video_cache';
export const maxCacheSizeBytes = 200 * 1024 * 1024;

/** Names a video in the cache. */
export const getUrlHash = (url: string) => bytesToHex(md5(utf8ToBytes(url)));

export const getFilePath = (url: string) => `${cacheDir}/${getUrlHash(url)}.mp4`;
export const getHlsCacheDir = (url: string) => `${cacheDir}/hls/${getUrlHash(url)}`;
export const getSegmentPath = (url: string, sequence: number) =>
  `${getHlsCacheDir(url)}/segment_${sequence}.ts`;
