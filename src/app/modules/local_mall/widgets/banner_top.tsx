import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import type { Loaded } from '@/app/core/utils/loaded';
import { Carousel } from '@/app/core/widgets/carousel';
import { Icon } from '@/app/core/widgets/icon';
import { length } from '@/app/core/widgets/length';
import type { LocalMallBannerModel } from '@/app/data/models/local_mall_api';
import back from '@/assets/images/back.svg?raw';
import own from '@/assets/images/bg_banner_custommall.webp';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import css from './banner_top.module.css';
import { Banner } from './mall_banners';
import { PlaceButton } from './place_button';
import { SearchPill } from './search_pill';

interface Props {
  title: string;
  banners: Loaded<LocalMallBannerModel[]>;
  /** Opens what a banner advertises. */
  onTap?: (banner: LocalMallBannerModel) => void;
  height: number;
  /** The pictures are wide, and only fill the lower part. Others fill it all. */
  isWide?: boolean;
  /** The type of products that the search is limited to. */
  mallType: string;
  /** In the search field. */
  hint?: string;
}

/** The top of a page: a back button, the place and the search, on a carousel of banners. */
export const BannerTop = observer(function BannerTop({
  title,
  banners,
  onTap,
  height,
  isWide,
  mallType,
  hint = '搜索商家、商品名称',
}: Props) {
  const mall = useController(LocalMallLogic);
  const shown = banners.value?.filter(({ url }) => url) ?? [];
  const isComing = !banners.value && !banners.error;
  // `--top` is the height of the phone's status bar. Wide pictures come below it. Tall ones reach behind it, and leave
  // room for a bar of the usual height: only what exceeds that (`--more`) is added.
  const size = { height: `calc(${length(height)} + ${isWide ? 'var(--top)' : 'var(--more)'})` };
  return (
    <>
      <i className={css.under} />
      <header className={css.top} data-ground="dark" data-wide={isWide} data-loading={isComing} style={size}>
        <div className={css.bar}>
          <div>
            <h1>
              <button type="button" className={css.back} onClick={() => nav.back()}>
                <Icon svg={back} color="currentColor" label="返回" />
                {title}
              </button>
            </h1>
            <PlaceButton onTap={mallType === '1' ? mall.chooseGroupPlace : mall.choosePlace} over />
          </div>
          <SearchPill hint={hint} onTap={() => mall.goSearch(mallType)} />
        </div>
        {shown.length === 0 && isWide && !isComing && (
          <div className={css.wide} style={size}>
            <img src={own} alt="" />
          </div>
        )}
        {shown.length > 0 && (
          <Carousel loop autoplay>
            {shown.map((banner) => (
              <div key={String(banner.id)} className={isWide ? css.wide : css.tall} style={size}>
                <Banner
                  banner={banner}
                  onTap={onTap}
                  height={isWide ? 160 : height}
                  fallback={isWide ? own : undefined}
                />
              </div>
            ))}
          </Carousel>
        )}
      </header>
    </>
  );
});
