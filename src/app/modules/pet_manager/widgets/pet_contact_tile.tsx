import type { PropsWithChildren, ReactNode } from 'react';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { useLongPress } from '@/app/core/widgets/use_long_press';
import arrow from '@/assets/images/arrow_right.svg?raw';
import small from '@/assets/images/pet/ic_mascot_small.webp';
import css from './pet_contact_tile.module.css';

interface TileProps {
  title: string;
  subtitle?: string;
  avatarUrl?: string;
  /** In place of the avatar. */
  leading?: ReactNode;
  /** Stands beside the arrow. */
  unreadCount?: number;
  /** Shows the badge in grey, as for muted groups. */
  isQuiet?: boolean;
  /** Without it, only the avatar and `children` react to taps. */
  onTap?: () => void;
  onLongPress?: () => void;
  /** Without it, a tap on the avatar counts as one on the row. */
  onAvatarTap?: () => void;
}

/** A row for a person, a group or a page in the assistant's lists. `children` replace the arrow at its end. */
export function PetContactTile({ children, ...props }: PropsWithChildren<TileProps>) {
  const {
    title,
    subtitle,
    avatarUrl = '',
    leading,
    unreadCount = 0,
    isQuiet,
    onTap,
    onLongPress,
    onAvatarTap,
  } = props;
  const hold = useLongPress(() => onTap?.(), onLongPress);
  const words = [title, subtitle, unreadCount > 0 && `${unreadCount}条未读`].filter(Boolean).join('，');
  const avatar = leading ?? <FallbackPicture className="face" src={avatarUrl} fallback={small} />;
  return (
    <div className={`row ${css.tile}`}>
      {onTap && <button type="button" className={css.surface} aria-label={words} {...hold} />}
      {onAvatarTap ? (
        <button type="button" className={css.above} aria-label={`${title}的主页`} onClick={onAvatarTap}>
          {avatar}
        </button>
      ) : (
        avatar
      )}
      <div className="grow" aria-hidden={onTap && true}>
        <p className="t cut">{title}</p>
        {subtitle && <p className="s cut">{subtitle}</p>}
      </div>
      {unreadCount > 0 && !children && (
        <span className={`badge num ${isQuiet ? css.quiet : ''}`} aria-hidden>
          {unreadCount > 99 ? '99+' : unreadCount}
        </span>
      )}
      {children ? <div className={css.above}>{children}</div> : <Icon svg={arrow} />}
    </div>
  );
}
