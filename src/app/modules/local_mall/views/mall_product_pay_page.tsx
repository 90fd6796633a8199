import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { PayWays } from '@/app/core/payment/pay_ways';
import { giftCrystals } from '@/app/core/utils/point_names';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Counter } from '@/app/core/widgets/element/counter';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { fixedQuantity, MallProductPayController } from '../controllers/mall_product_pay_controller';
import { AddressBlock } from '../widgets/address_block';
import { Savings } from '../widgets/savings';
import css from './mall.module.css';

export const MallProductPayPage = observer(function MallProductPayPage() {
  const order = useController(MallProductPayController);
  const { detail, quantity, due, way, submitMallProductPay } = order;
  const { product } = detail;
  const sum = `¥${yuanText(due)}`;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="立即支付" />
      <ScrollView className="grow" inert={submitMallProductPay.isRunning}>
        <Block>
          <ProductSummary
            image={product.pictures[0] ?? ''}
            title={product.name}
            notes={[product.usable && `消费时间${product.usable}`, '支持随时退']}
            price={detail.currentPrice}
          />
          <BlockRow label="数量">
            <Counter
              value={quantity}
              onChanged={order.step}
              onType={order.showQuantityInputDialog}
              minimumText={order.coupon.value ? fixedQuantity : '服务次数最小为1'}
            />
          </BlockRow>
          {product.loveBean > 0 && (
            <BlockRow label="使用后赠送" value={`${product.loveBean}${giftCrystals}`} />
          )}
        </Block>
        {product.isDelivered && (
          <AddressBlock
            addresses={order.addresses}
            missing="请选择收货地址"
            onTap={() => nav.push('/mall/address-select')}
          />
        )}
        <Block>
          <Savings order={order} />
          <BlockRow label="实付款" value={sum} />
        </Block>
        <Block title="支付方式">
          <PayWays
            chosen={way}
            onChoose={order.selectPayMethod}
            disabled={submitMallProductPay.isRunning}
            type=""
          />
        </Block>
      </ScrollView>
      <BottomBtn text={`${sum} 立即支付`} onTap={submitMallProductPay} />
    </div>
  );
});
