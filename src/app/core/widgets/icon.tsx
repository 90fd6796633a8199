import { type Length, length } from './length';

interface Props {
  /** The text of an SVG file, imported with "?raw". */
  svg: string;
  /** As large as the text around it, unless told otherwise. */
  size?: Length;
  /** In place of the picture's own colour; "currentColor" follows the text around it. */
  color?: string;
  /** Said by screen readers; without it the icon is decoration. */
  label?: string;
  className?: string;
}

/** One of the line icons of `assets/images`. */
export const Icon = ({ svg, size, color, label, className = '' }: Props) => (
  <i
    className={`i ${color ? 'tinted' : ''} ${className}`}
    style={{ fontSize: size === undefined ? undefined : length(size), color }}
    {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
    // biome-ignore lint/security/noDangerouslySetInnerHtml: only files of this repository come here
    dangerouslySetInnerHTML={{ __html: svg }}
  />
);
