import type { CSSProperties } from 'react';
import person from '@/assets/images/health_tab_mine_s.svg?raw';
import { Icon } from '../icon';
import { type Length, length } from '../length';
import { useBrokenPicture } from '../use_auto_retry';
import css from './user.module.css';

interface Props {
  /** The picture's address; empty for somebody without one. */
  url?: string;
  size?: Length;
  /** The person's name for screen readers, unless it stands beside the picture. */
  label?: string;
}

/** A person's round picture, or an icon if there is none or it can't be loaded. */
export function Face({ url = '', size = 'var(--avatar)', label = '' }: Props) {
  const address = url.trim();
  const [isBroken, onError] = useBrokenPicture(address);
  return (
    <span className={css.face} style={{ '--size': length(size) } as CSSProperties}>
      {address && !isBroken ? (
        // Without the key, the previous person's picture would stay until the new one has loaded.
        <img key={address} src={address} alt={label} loading="lazy" decoding="async" onError={onError} />
      ) : (
        <Icon svg={person} color="#fff" label={label} />
      )}
    </span>
  );
}
