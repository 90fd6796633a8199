import { useState } from 'react';
import { type Length, length } from './length';
import css from './net_image.module.css';

interface Props {
  url: string;
  /** "100%" fills the parent. */
  width: Length;
  height: Length;
  /** `fitWidth` and `fitHeight` keep the picture's proportions and leave the other side to it. */
  fit?: 'cover' | 'contain' | 'fill' | 'fitWidth' | 'fitHeight';
  /** What the picture shows; without it, it is decoration. */
  label?: string;
}

/** A picture from the server: grey while there is none, with soft ripples while it is on its way. */
export function NetImage({ url, ...props }: Props) {
  const address = url.trim();
  // The key starts a new picture with a fresh state when a list row gets another address.
  return address ? <Picture key={address} url={address} {...props} /> : <Box {...props} />;
}

const Box = ({ width, height }: Pick<Props, 'width' | 'height'>) => (
  <div className={css.box} style={{ width: length(width), height: length(height) }} />
);

function Picture({ url, width, height, fit = 'cover', label = '' }: Props) {
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  if (state === 'failed') return <Box width={width} height={height} />;
  const isShown = state === 'shown';
  const free = isShown && { fitWidth: { height: 'auto' }, fitHeight: { width: 'auto' } }[fit as string];
  return (
    <div
      className={css.box}
      data-state={state}
      style={{ width: length(width), height: length(height), ...free }}
    >
      {!isShown && <i className={css.ripple} />}
      <img
        src={url}
        alt={label}
        loading="lazy"
        decoding="async"
        draggable={false}
        data-fit={fit}
        onLoad={() => setState('shown')}
        onError={() => setState('failed')}
      />
    </div>
  );
}
