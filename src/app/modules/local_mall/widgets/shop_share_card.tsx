import type { Ref } from 'react';
import { AppQrCode } from '@/app/core/widgets/app_qr_code';
import type { LocalMallShopDetailModel } from '@/app/data/models/mall_shop_models';

const star =
  'M10.92 2.37a1.25 1.25 0 0 1 2.16 0l2.795 4.8 5.428 1.175a1.25 1.25 0 0 1 .667 2.054l-3.7 4.142.56 5.525a1.25 1.25 0 0 1-1.748 1.27L12 19.096l-5.082 2.24a1.25 1.25 0 0 1-1.747-1.27l.559-5.525-3.7-4.142a1.25 1.25 0 0 1 .667-2.054L8.125 7.17z';

/** The beginning of a text that is as wide as `room` Chinese characters, because SVG text doesn't wrap. */
function fitting(text: string, room: number): string {
  let start = '';
  let width = 0;
  for (const char of text) {
    width += /[A-Z]/.test(char) ? 0.75 : char < '\u0250' ? 0.6 : 1;
    if (width > room) break;
    start += char;
  }
  return start;
}

const shorten = (text: string, room: number) =>
  fitting(text, room) === text ? text : `${fitting(text, room - 1)}…`;

function linesOf(address: string) {
  const first = fitting(address, 13);
  return [first, shorten(address.slice(first.length), 13)];
}

interface Props {
  shop: LocalMallShopDetailModel;
  /** As a data URL. */
  logo?: string;
  link: string;
  ref: Ref<SVGSVGElement>;
}

/** Has no class names, because style sheets don't apply when the SVG is turned into a picture. */
export const ShopShareCard = ({ shop, logo, link, ref }: Props) => (
  <svg
    ref={ref}
    viewBox="0 0 282 428"
    role="img"
    aria-label={`${shop.name}的分享卡片`}
    fontFamily="PingFang SC, HarmonyOS Sans SC, MiSans, Noto Sans SC, Noto Sans CJK SC, sans-serif"
    fill="#333"
  >
    <rect width="282" height="428" rx="18" fill="#fff" />
    <text x="141" y="38" fontSize="18" fontWeight="500" fill="#999" textAnchor="middle">
      品质好店 美味优先
    </text>
    <rect x="16" y="57" width="250" height="250" fill="#e5fafc" />
    {logo && (
      <image href={logo} x="16" y="57" width="250" height="250" preserveAspectRatio="xMidYMid slice" />
    )}
    <text x="20" y="334" fontSize="15">
      {shorten(shop.name, 11.5)}
    </text>
    {[0, 1, 2, 3, 4].map((place) => (
      <path
        key={place}
        d={star}
        transform={`translate(${20 + place * 17} 343) scale(.7)`}
        fill={place < Math.round(shop.score) ? '#f63f2f' : '#dfe3e9'}
      />
    ))}
    <text x="109" y="357" fontSize="15" fill="#f63f2f">
      {shop.score.toFixed(2)}
    </text>
    {linesOf(shop.displayAddress)
      .filter(Boolean)
      .map((line, i) => (
        <text key={line} x="20" y={379 + i * 15} fontSize="12">
          {line}
        </text>
      ))}
    <svg x="197" y="323" width="66" height="66" aria-hidden="true">
      <AppQrCode data={link} />
    </svg>
    <text x="230" y="405" fontSize="10" fill="#999" textAnchor="middle">
      长按识别二维码
    </text>
  </svg>
);
