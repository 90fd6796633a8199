interface Props {
  /** The text of an SVG file, imported with "?raw". */
  svg: string;
  /** Said by screen readers; without it the icon is decoration. */
  label?: string;
  className?: string;
}

/** A line icon as large as the text around it and in its colour. */
export const Icon = ({ svg, label, className = '' }: Props) => (
  <i
    className={`i ${className}`}
    {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
    // biome-ignore lint/security/noDangerouslySetInnerHtml: only files of this repository come here
    dangerouslySetInnerHTML={{ __html: svg }}
  />
);
