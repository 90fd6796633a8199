import { useState } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import broken from '@/assets/images/picture_broken.svg?raw';
import css from './im_bubble.module.css';

/** A photo in a chat. */
export function ImPicture({ url, onTap }: { url: string; onTap: () => void }) {
  const [failed, setFailed] = useState('');
  return (
    <button type="button" className={`press ${css.photo}`} aria-label="图片" onClick={onTap}>
      {url && url !== failed ? (
        <img src={url} alt="" onError={() => setFailed(url)} />
      ) : (
        <Icon svg={broken} color="currentColor" />
      )}
    </button>
  );
}
