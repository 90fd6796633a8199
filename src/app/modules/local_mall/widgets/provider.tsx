import { observer } from 'mobx-react-lite';
import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import type { HomeServiceDetailModel } from '@/app/data/models/home_service_models';
import type { MallProduct } from '@/app/data/models/mall_product';
import { AppLocationService } from '@/app/data/services/app_location_service';
import arrow from '@/assets/images/arrow_right.svg?raw';
import star from '@/assets/images/collect_icon_s.svg?raw';
import shop from '@/assets/images/health_tab_mall_d.svg?raw';
import female from '@/assets/images/icon_female.svg?raw';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import male from '@/assets/images/icon_male.svg?raw';
import css from './provider.module.css';

interface Props {
  /** The data of the card that was tapped, shown until `detail` has loaded. */
  product: MallProduct;
  detail?: HomeServiceDetailModel;
  onShop: () => void;
}

/** The person who provides a home service, with their rating and their shop. */
export const Provider = observer(function Provider({ product, detail, onShop }: Props) {
  const name = detail?.serName || product.providerName || product.title;
  const orders = detail ? String(detail.orderNum) : product.soldText.replace(/[^\d.万]/g, '') || '0';
  const stars = detail
    ? detail.commentsStar.toFixed(1)
    : product.ratingText.replace(/评分|好评/, '') || '5.0';
  const distance = AppLocationService.distance(detail?.distance || product.distanceText);
  const sex = detail && [male, female][detail.sex];
  return (
    <section className={css.person}>
      <div className={css.portrait}>
        <NetImage url={detail?.firstImg || product.image} width={84} height={84} />
      </div>
      <dl className={css.figures}>
        <div>
          <dt>订单数量</dt>
          <dd className="num">{orders}</dd>
        </div>
        <div>
          <dt>服务评分</dt>
          <dd className={`num ${css.stars}`}>
            <Icon svg={star} color="currentColor" />
            {stars}
          </dd>
        </div>
      </dl>
      <div className={css.line}>
        <h2 className="cut">{name}</h2>
        {sex && <Icon svg={sex} size={18} label={detail?.sex === 1 ? '女' : '男'} />}
        {distance && (
          <span className="num">
            <Icon svg={pin} color="currentColor" />
            距离您{distance}
          </span>
        )}
      </div>
      <button type="button" className={`press ${css.shop}`} onClick={onShop}>
        <Icon svg={shop} color="currentColor" />
        <span className="grow cut">{detail?.tenantName || product.shopName || '澄屿坊之家'}</span>
        <Icon svg={arrow} size={16} />
      </button>
    </section>
  );
});
