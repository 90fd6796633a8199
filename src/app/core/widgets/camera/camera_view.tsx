import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { usePageVisible } from '@/app/core/widgets/use_page_visible';
import type { Camera } from './camera';
import css from './camera_view.module.css';

interface Props {
  camera: Camera;
  retryText?: string;
  /** Drawn over the picture. */
  children?: ReactNode;
}

/** Copies the last frame to a canvas, which shows it while the lens is closed. */
function copyLastFrame({ video }: Camera, canvas: HTMLCanvasElement | null) {
  if (!video || !canvas) return;
  canvas.width = video.videoWidth;
  canvas.height = video.videoHeight;
  canvas.style.transform = getComputedStyle(video).transform;
  canvas.getContext('2d')?.drawImage(video, 0, 0);
}

/** Shows the camera's live picture and fills its parent. The lens is closed while the page or the app is hidden. */
export const CameraView = observer(function CameraView({ camera, retryText = '重试', children }: Props) {
  const isWatched = usePageVisible() && camera.isOn;
  const { lens, live, error, retry } = camera;
  const last = useRef<HTMLCanvasElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another lens has to be opened anew
  useEffect(() => {
    if (!isWatched) return;
    camera.open();
    return () => {
      copyLastFrame(camera, last.current);
      camera.close();
    };
  }, [camera, isWatched, lens]);
  return (
    <div className={css.camera}>
      <canvas ref={last} width={0} aria-hidden />
      {live && (
        <video
          ref={(video) => {
            camera.video = video;
            if (video && video.srcObject !== live.stream) video.srcObject = live.stream;
          }}
          data-mirrored={lens === 'front' || undefined}
          aria-hidden
          autoPlay
          muted
          playsInline
        />
      )}
      {children}
      {error && (
        <div className={css.trouble} role="alert">
          {error}
          <button type="button" className="btn low" onClick={retry}>
            {retryText}
          </button>
        </div>
      )}
    </div>
  );
});
