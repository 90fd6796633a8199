import { isHlsUrl } from './hls_parser';

/**
 * Lets an element play a video from the server or the cache. Failures arrive as the element's "error" event.
 * The function that it returns takes the video out again.
 */
export function playVideo(video: HTMLVideoElement, path: string): () => void {
  let stop = () => {
    video.removeAttribute('src');
    video.load();
  };
  if (!isHlsUrl(path)) {
    video.src = path;
    return () => stop();
  }

  let stopped = false;
  const fail = () => video.dispatchEvent(new Event('error'));
  import('hls.js').then(({ default: Hls }) => {
    if (stopped) return;
    if (!Hls.isSupported()) {
      // iPhones play these streams by themselves.
      video.src = path;
      return;
    }
    const hls = new Hls();
    stop = () => hls.destroy();
    hls.on(Hls.Events.ERROR, (_event, { fatal }) => fatal && fail());
    hls.loadSource(path);
    hls.attachMedia(video);
  }, fail);
  return () => {
    stopped = true;
    stop();
  };
}
