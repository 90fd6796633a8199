import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import css from './mall.module.css';

export const MallDiscountExplainPage = () => (
  <div className={`screen ${css.page}`}>
    <CommonAppBar title="优惠说明" />
    <Block title="规则说明">
      <div className={css.rules}>
        <p>1.优惠买单仅限到店支付，请勿提前购买</p>
        <p>2.以下优惠是否能与店铺优惠共享，请您向商户咨询</p>
        <p>3.如需发票，请您在消费时向商户咨询</p>
      </div>
    </Block>
  </div>
);
