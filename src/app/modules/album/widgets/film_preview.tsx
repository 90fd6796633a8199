import { useState } from 'react';
import { fileAddress } from '@/app/core/utils/file_address';
import css from './film_preview.module.css';

/** A film of the phone's, over and over. It fills the box around it. */
export const FilmPreview = ({ film, onFailure }: { film: File; onFailure?: () => void }) => {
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
          muted
          autoPlay
          loop
          playsInline
          // Sound without a picture plays, too.
          onLoadedData={({ currentTarget }) => (currentTarget.videoWidth ? setState('playing') : fail())}
          onError={fail}
        />
      )}
      {state === 'loading' && <i className="spin" />}
    </div>
  );
};
