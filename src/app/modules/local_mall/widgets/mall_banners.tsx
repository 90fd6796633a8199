import { observer } from 'mobx-react-lite';
import type { Loaded } from '@/app/core/utils/loaded';
import { Carousel } from '@/app/core/widgets/carousel';
import { NetImage } from '@/app/core/widgets/net_image';
import type { LocalMallBannerModel } from '@/app/data/models/local_mall_api';
import css from './mall_banners.module.css';

interface Props {
  banners: Loaded<LocalMallBannerModel[]>;
  onTouch: (banner: LocalMallBannerModel) => void;
}

/** A carousel of banners. Takes no space if there are none. */
export const MallBanners = observer(function MallBanners({ banners, onTouch }: Props) {
  const shown = banners.value?.filter(({ url }) => url);
  if (!shown) return banners.isLoading && <div className={`bone ${css.banners}`} />;
  if (shown.length === 0) return null;
  return (
    <div className={css.banners}>
      <Carousel loop autoplay>
        {shown.map((banner) => (
          <Banner key={String(banner.id)} banner={banner} onTouch={onTouch} />
        ))}
      </Carousel>
    </div>
  );
});

interface BannerProps {
  banner: LocalMallBannerModel;
  /** Opens what the banner advertises. */
  onTap?: (banner: LocalMallBannerModel) => void;
  /** Called for a tap on a banner that opens nothing. */
  onTouch?: (banner: LocalMallBannerModel) => void;
  height?: number;
  /** See `NetImage`. */
  fallback?: string;
}

export function Banner({ banner, onTap, onTouch, height = 150, fallback }: BannerProps) {
  const picture = (
    <NetImage url={banner.url} width="100%" height={height} label={banner.title} fallback={fallback} />
  );
  if (!onTap || !banner.productId) {
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it leads nowhere
    return <div onClick={() => onTouch?.(banner)}>{picture}</div>;
  }
  return (
    <button type="button" onClick={() => onTap(banner)}>
      {picture}
    </button>
  );
}
