import { useMemo } from 'react';
import css from './app_qr_code.module.css';
import { QrMatrix } from './qr_matrix';

interface Props {
  /** Up to 106 bytes; a longer text is shown as it is. */
  data: string;
  foreground?: string;
  background?: string;
  /** Light border, in squares of the code. */
  quietZone?: number;
}

/** A QR code, as large as its parent allows. */
export function AppQrCode({ data, foreground = '#000', background = '#fff', quietZone = 1 }: Props) {
  const matrix = useMemo(() => QrMatrix.encode(data), [data]);
  if (!matrix) {
    return (
      <p className={css.text} style={{ color: foreground, background }}>
        {data}
      </p>
    );
  }
  const side = matrix.size + 2 * quietZone;
  return (
    <svg
      className={css.code}
      style={{ background }}
      viewBox={`${-quietZone} ${-quietZone} ${side} ${side}`}
      role="img"
      aria-label="二维码"
    >
      <path d={matrix.path} fill={foreground} shapeRendering="crispEdges" />
    </svg>
  );
}
