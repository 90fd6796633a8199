import type { Ref } from 'react';
import { AppQrCode } from '@/app/core/widgets/app_qr_code';
import type { LocalMallShopDetailModel } from '@/app/data/models/mall_shop_models';

const star =
  'M10.92 2.37a1.25 1.25 0 0 1 2.16 0l2.795 4.8 5.428 1.175a1.25 1.25 0 0 1 .667 2.054l-3.7 4.142.56 5.525a1.25 1.25 0 0 1-1.748 1.27L12 19.096l-5.082 2.24a1.25 1.25 0 0 1-1.747-1.27l.559-5.525-3.7-4.142a1.25 1.25 0 0 1 .667-2.054L8.125 7.17z';

/** So many letters fit on a line; the rest is left out. */
const shorten = (text: string, length: number) =>
  text.length > length ? `${text.slice(0, length - 1)}…` : text;

interface Props {
  shop: LocalMallShopDetailModel;
  /** As a data address. */
  logo?: string;
  link: string;
  ref: Ref<SVGSVGElement>;
}

/** The card says everything about its looks itself: style sheets don't reach the picture that is made from it. */
export const ShopShareCard = ({ shop, logo, link, ref }: Props) => (
  <svg
    ref={ref}
    viewBox="0 0 250 400"
    role="img"
    aria-label={`${shop.name}的分享卡片`}
    fontFamily="PingFang SC, HarmonyOS Sans SC, MiSans, Noto Sans SC, Noto Sans CJK SC, sans-serif"
    textAnchor="middle"
    fill="#333"
  >
    <linearGradient id="shop-card" x2="0" y2="1">
      <stop stopColor="#c9f3ef" />
      <stop offset=".45" stopColor="#fff" />
    </linearGradient>
    <clipPath id="shop-logo">
      <rect x="81" y="58" width="88" height="88" rx="12" />
    </clipPath>
    <rect width="250" height="400" rx="12" fill="url(#shop-card)" />
    <text x="125" y="38" fontSize="15" fontWeight="600" fill="#0a8a99">
      品质好店 美味优先
    </text>
    <rect x="81" y="58" width="88" height="88" rx="12" fill="#e5fafc" />
    {logo && (
      <image
        href={logo}
        x="81"
        y="58"
        width="88"
        height="88"
        preserveAspectRatio="xMidYMid slice"
        clipPath="url(#shop-logo)"
      />
    )}
    <text x="125" y="174" fontSize="17" fontWeight="600">
      {shorten(shop.name, 13)}
    </text>
    {[0, 1, 2, 3, 4].map((place) => (
      <path
        key={place}
        d={star}
        transform={`translate(${62 + place * 18} 184) scale(.68)`}
        fill={place < Math.round(shop.score) ? '#f63f2f' : '#dfe3e9'}
      />
    ))}
    <text x="170" y="197" fontSize="13" fontWeight="600" fill="#f63f2f">
      {shop.score.toFixed(2)}
    </text>
    <text x="125" y="222" fontSize="11" fill="#575b66">
      {shorten(shop.displayAddress, 20)}
    </text>
    <svg x="70" y="238" width="110" height="110" aria-hidden="true">
      <AppQrCode data={link} />
    </svg>
    <text x="125" y="374" fontSize="11" fill="#9da1a9">
      长按识别二维码
    </text>
  </svg>
);
