import { useState } from 'react';
import { fileAddress } from '@/app/core/utils/file_address';
import css from './film_preview.module.css';

interface Props {
  film: File;
  hasSound?: boolean;
  onFailure?: () => void;
}

/** A film of the phone's, over and over. It fills the box around it. */
export const FilmPreview = ({ film, hasSound, onFailure }: Props) => {
  const [state, setState] = useState<'loading' | 'playing' | 'failed'>('loading');
  const fail = () => {
    setState('failed');
    onFailure?.();
  };
  return (
    <div className={css.box}>
      {state === 'failed' ? (
        <p>视频无法预览，请重新选择其他视频</p>
      ) : (
        <video
          src={fileAddress(film)}
          muted={!hasSound}
          autoPlay
          loop
          playsInline
          // Sound without a picture plays, too.
          onLoadedData={({ currentTarget }) => {
            if (!currentTarget.videoWidth) return fail();
            setState('playing');
            playAnyway(currentTarget);
          }}
          onError={fail}
        />
      )}
      {state === 'loading' && <i className="spin" />}
    </div>
  );
};

/** Some phones only play by themselves what makes no sound. */
const playAnyway = (video: HTMLVideoElement) =>
  video.play().catch(() => {
    video.muted = true;
    video.play().catch(() => undefined);
  });
