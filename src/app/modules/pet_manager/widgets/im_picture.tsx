/*
 * Draws a chat photo as a button, with a broken-picture icon in place of an empty address or one
 * that failed to load; a tap calls `onTap` in either case.
 */
import { Icon } from '@/app/core/widgets/icon';
import { useBrokenPicture } from '@/app/core/widgets/use_auto_retry';
import broken from '@/assets/images/picture_broken.svg?raw';
import css from './im_bubble.module.css';

/** A photo in a chat. */
export function ImPicture({ url, onTap }: { url: string; onTap: () => void }) {
  const [isBroken, onError] = useBrokenPicture(url);
  return (
    <button type="button" className={`press ${css.photo}`} aria-label="图片" onClick={onTap}>
      {url && !isBroken ? (
        <img src={url} alt="" onError={onError} />
      ) : (
        <Icon svg={broken} color="currentColor" />
      )}
    </button>
  );
}
