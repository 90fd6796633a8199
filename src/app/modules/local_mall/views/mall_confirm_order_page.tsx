import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SumBar } from '@/app/core/widgets/sum_bar';
import type { HomeServiceSpecModel } from '@/app/data/models/home_service_models';
import { MallConfirmOrderController } from '../controllers/mall_confirm_order_controller';
import { timeText } from '../controllers/service_times';
import { AddressBlock } from '../widgets/address_block';
import { Savings } from '../widgets/savings';
import css from './mall.module.css';

const specText = ({ specName, specTitle }: HomeServiceSpecModel) =>
  specTitle.includes(specName) ? specTitle : `${specName} ${specTitle}`;

export const MallConfirmOrderPage = observer(function MallConfirmOrderPage() {
  const order = useController(MallConfirmOrderController);
  const { product, detail, spec, visit } = order.booking;
  const { price, due } = order;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="确认订单" />
      <ScrollView className="grow">
        <AddressBlock
          addresses={order.addresses}
          missing="请选择服务地址"
          onTap={() => nav.push('/mall/address-select')}
        />
        <Block>
          <ProductSummary
            image={product.image || detail.firstImg}
            title={product.title}
            notes={[specText(spec)]}
            price={order.priceText}
            count="x1"
          />
          <BlockRow
            label="服务时间"
            value={visit.time ? timeText(visit.time) : '请选择服务时间'}
            onTap={order.showConfirmOrderServiceTimeSheet}
          />
        </Block>
        <Block>
          <TextField
            controller={visit.remark}
            hintText="请备注特殊需求，给商家捎句话"
            label="备注"
            lines={4}
            maxLength={200}
          />
        </Block>
        <Block>
          <Savings order={order} />
          <BlockRow label="服务金额" value={`¥${yuanText(price)}`} />
        </Block>
      </ScrollView>
      <SumBar label="待支付" sum={yuanText(due)} text="立即支付" look="" onTap={order.submitConfirmOrder} />
    </div>
  );
});
