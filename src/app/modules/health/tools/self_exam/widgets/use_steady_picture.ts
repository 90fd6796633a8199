import { useEffect, useEffectEvent } from 'react';
import type { Camera } from '@/app/core/widgets/camera/camera';
import { clock } from '@/platform/clock';
import { type Light, lightOf, SteadyPicture } from '../controllers/steady_picture';

/** Before each photo, the resident has this long to get ready, such as to put out the tongue. */
const preparation = 3000;

/** Measures the middle of the camera's picture, using every tenth pixel in each direction. */
function measure(video: HTMLVideoElement, canvas: HTMLCanvasElement): Light {
  const [width, height] = [video.videoWidth * 0.6, video.videoHeight * 0.6];
  canvas.width = Math.max(1, Math.floor(width / 10));
  canvas.height = Math.max(1, Math.floor(height / 10));
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) return { mean: 0, variance: 0 };
  context.imageSmoothingEnabled = false;
  const { width: across, height: down } = canvas;
  context.drawImage(video, width / 3, height / 3, width, height, 0, 0, across, down);
  return lightOf(context.getImageData(0, 0, across, down).data);
}

/** Watches the camera's frames while `isOn`, and calls `onSteady` when the picture is well lit and still. */
export function useSteadyPicture(camera: Camera, isOn: boolean, onSteady: () => void) {
  const { live } = camera;
  const tell = useEffectEvent(onSteady);
  useEffect(() => {
    if (!live || !isOn) return;
    let steady = new SteadyPicture();
    const canvas = document.createElement('canvas');
    let isWatching = true;
    const next = () => {
      if (!isWatching) return;
      const { video } = camera;
      if (!video) clock.after(100, next);
      else
        video.requestVideoFrameCallback(() => {
          if (!isWatching) return;
          if (!steady.checkFrame(() => measure(video, canvas))) return next();
          // Goes on, as the photo may fail.
          steady = new SteadyPicture();
          clock.after(preparation, next);
          tell();
        });
    };
    clock.after(preparation, next);
    return () => {
      isWatching = false;
    };
  }, [camera, live, isOn]);
}
