import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { fileAddress } from '@/app/core/utils/file_address';
import { useWatched } from '@/app/core/widgets/use_watched';
import css from './film_preview.module.css';

interface Props {
  film: File;
  hasSound?: boolean;
  isPaused?: boolean;
  /** Cut at the edges, as in the feed. */
  isCut?: boolean;
  onFailure?: () => void;
}

/** A film of the phone's, over and over while it can be seen. It fills the box around it. */
export const FilmPreview = observer(function FilmPreview(props: Props) {
  const { film, hasSound, isPaused, isCut, onFailure } = props;
  const [state, setState] = useState<'loading' | 'playing' | 'failed'>('loading');
  const video = useRef<HTMLVideoElement>(null);
  /** In seconds: another version of the film goes on where the last one was. */
  const place = useRef(0);
  const isPlaying = useWatched() && !isPaused && state === 'playing';
  useEffect(() => {
    const { current } = video;
    if (!isPlaying || !current) return;
    playAnyway(current);
    return () => current.pause();
  }, [isPlaying]);
  const fail = () => {
    setState('failed');
    onFailure?.();
  };
  return (
    <div className={css.box} data-cut={isCut}>
      {state === 'failed' ? (
        <p>视频无法预览，请重新选择其他视频</p>
      ) : (
        <video
          ref={video}
          src={fileAddress(film)}
          muted={!hasSound}
          // Some phones load nothing before the film plays.
          autoPlay
          loop
          playsInline
          onTimeUpdate={({ currentTarget }) => {
            place.current = currentTarget.currentTime;
          }}
          // Sound without a picture plays, too.
          onLoadedData={({ currentTarget }) => {
            if (!currentTarget.videoWidth) return fail();
            if (place.current < currentTarget.duration) currentTarget.currentTime = place.current;
            if (isPlaying) playAnyway(currentTarget);
            setState('playing');
          }}
          onError={fail}
        />
      )}
      {state === 'loading' && <i className="spin" />}
    </div>
  );
});

/** Some phones only play by themselves what makes no sound. */
const playAnyway = (video: HTMLVideoElement) =>
  video.play().catch((error) => {
    if (error.name !== 'NotAllowedError') return;
    video.muted = true;
    video.play().catch(() => undefined);
  });
