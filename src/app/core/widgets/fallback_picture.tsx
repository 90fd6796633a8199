import nobody from '@/assets/images/mine_profile_avatar.webp';
import { useBrokenPicture } from './use_again';

interface Props {
  src: string;
  /** One of the app's own; without it, a person. */
  fallback?: string;
  className?: string;
}

/** A picture that a resident chose, or the app's when there is none or it can't be loaded. */
export function FallbackPicture({ src, fallback = nobody, className }: Props) {
  const [isBroken, onError] = useBrokenPicture(src);
  return (
    <img
      className={className}
      src={src && !isBroken ? src : fallback}
      alt=""
      loading="lazy"
      decoding="async"
      onError={onError}
    />
  );
}
