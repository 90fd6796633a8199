import nobody from '@/assets/images/mine_profile_avatar.webp';
import { useBrokenPicture } from './use_auto_retry';

interface Props {
  src: string;
  /** One of the app's own pictures; by default, a person. */
  fallback?: string;
  className?: string;
}

/** A picture from the server. Shows `fallback` when `src` is empty or can't be loaded. */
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
