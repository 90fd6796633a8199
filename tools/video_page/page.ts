import { playVideo } from '@/progressive_video_cache/play_video';
import { reelPrefetchController as cache } from '@/progressive_video_cache/reel_prefetch_controller';

const video = document.querySelector('video') as HTMLVideoElement;
let takeOut = () => {};
let latest = '';

/** Plays a video as the feed does, or directly. Returns its path and the milliseconds until its first picture. */
async function show(url: string, isDirect = false) {
  takeOut();
  latest = url;
  const start = performance.now();
  const path = isDirect ? url : await cache.getPlayablePath(url);
  // The resident has swiped on.
  if (latest !== url) return { path, ms: 0 };
  await new Promise((resolve, reject) => {
    video.onerror = () => reject(video.error?.message ?? 'no video');
    video.requestVideoFrameCallback(resolve);
    takeOut = playVideo(video, url, path);
  });
  return { path, ms: performance.now() - start };
}

Object.assign(window, { cache, video, show });
