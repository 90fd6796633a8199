import { useState } from 'react';
import { usePictureAgain } from './use_again';

interface Props {
  src: string;
  /** One of the app's own. */
  fallback: string;
  className?: string;
}

/** A picture that a resident chose, or the app's when there is none or it can't be loaded. */
export function FallbackPicture({ src, fallback, className }: Props) {
  const [broken, setBroken] = useState('');
  usePictureAgain(broken !== '' && broken === src, () => setBroken(''));
  return (
    <img
      className={className}
      src={src && src !== broken ? src : fallback}
      alt=""
      decoding="async"
      onError={() => setBroken(src)}
    />
  );
}
