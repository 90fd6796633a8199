import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, vi } from 'vitest';
import type { FileStore } from '@/platform/file_store';
import { media, mediaControl } from '../../../server/media.ts';

/** The phone's files, which survive a restart of the cache. */
export const files = new Map<string, Uint8Array>();

const fileStore: FileStore = {
  size: async (path) => files.get(path)?.length,
  read: async (path) => files.get(path) && text(path),
  write: async (path, data) => void files.set(path, Buffer.from(data)),
  append: async (path, data) => void files.set(path, Buffer.concat([files.get(path), data] as Uint8Array[])),
  list: async (folder) =>
    [...files]
      .filter(([path]) => path.startsWith(`${folder}/`))
      .map(([path, { length }]) => ({ path, size: length })),
  remove: async (removed) => {
    for (const path of [...files.keys()])
      if (path === removed || path.startsWith(`${removed}/`)) files.delete(path);
  },
  address: async (path, growing) => (growing ? `${path}?size=${growing.size}` : path),
};

export const text = (path: string) => Buffer.from(files.get(path) ?? []).toString();
export const asset = (path: string) =>
  readFileSync(new URL(`../../../server/assets/videos/${path}`, import.meta.url));

/** Starts the app's video cache as a new process would: with nothing in memory. */
export async function startCache() {
  vi.resetModules();
  vi.doMock('@/platform/file_store', () => ({ fileStore }));
  // Imported after the reset, because the reset modules use a clock of their own.
  const { time } = await import('../time.ts');
  time.stop(new Date('2026-05-01T08:30:00'));
  const { reelPrefetchController } = await import('@/progressive_video_cache/reel_prefetch_controller');
  const metadata = await import('@/progressive_video_cache/cache_metadata_store');
  const fileManager = await import('@/progressive_video_cache/cache_file_manager');
  return { cache: reelPrefetchController, metadata, fileManager, time };
}

/** Starts a server with the app's sample videos. Returns a function that gives the address of a video. */
export function mediaServer() {
  const server = createServer((request, response) => {
    if (!media(request, response)) response.writeHead(404).end();
  });
  beforeAll(() => new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve)));
  beforeEach(() => {
    files.clear();
    mediaControl.reset();
  });
  afterAll(() => {
    server.closeAllConnections();
    server.close();
  });
  return (path: string) => `http://127.0.0.1:${(server.address() as AddressInfo).port}/media/${path}`;
}
