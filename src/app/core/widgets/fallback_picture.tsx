import { useBrokenPicture } from './use_again';

interface Props {
  src: string;
  /** One of the app's own. */
  fallback: string;
  className?: string;
}

/** A picture that a resident chose, or the app's when there is none or it can't be loaded. */
export function FallbackPicture({ src, fallback, className }: Props) {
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
