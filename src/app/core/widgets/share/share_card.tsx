import type { Ref } from 'react';
import { AppQrCode } from '@/app/core/widgets/app_qr_code';

interface Props {
  title: string;
  note: string;
  /** What the QR code says. */
  data: string;
  ref: Ref<SVGSVGElement>;
}

/**
 * A card to be shared as a picture. All its styles are SVG attributes, because style sheets don't apply when
 * `cardToPng` draws it.
 */
export const ShareCard = ({ title, note, data, ref }: Props) => (
  <svg
    ref={ref}
    viewBox="0 0 230 280"
    role="img"
    aria-label={`${title}，${note}`}
    fontFamily="PingFang SC, HarmonyOS Sans SC, MiSans, Noto Sans SC, Noto Sans CJK SC, sans-serif"
    textAnchor="middle"
  >
    <linearGradient id="share-card">
      <stop stopColor="#9ff1df" />
      <stop offset="1" stopColor="#52d7d9" />
    </linearGradient>
    <rect width="230" height="280" rx="8" fill="url(#share-card)" />
    <text x="115" y="42.5" fontSize="18" fontWeight="500" fill="#fff">
      {title}
    </text>
    <rect x="27.5" y="67.5" width="175" height="175" rx="4" fill="#fff" />
    <svg x="35.5" y="75.5" width="159" height="159" aria-hidden="true">
      <AppQrCode data={data} />
    </svg>
    <text x="115" y="262" fontSize="12" fill="#077583">
      {note}
    </text>
  </svg>
);
