import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Counter } from '@/app/core/widgets/element/counter';
import { TextField } from '@/app/core/widgets/element/text_field';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SumBar } from '@/app/core/widgets/sum_bar';
import css from '../../order.module.css';
import { OrderSquareController } from '../controllers/order_square_controller';

export const OrderSquareView = observer(function OrderSquareView() {
  const order = useController(OrderSquareController);
  const { listing, address, serviceTimer, isJob, total } = order;
  const { productName, productImage, price, unit, shipping } = listing;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="提交订单" />
      {/* Locked while the order is being submitted. */}
      <ScrollView className="grow" inert={order.submitOrder.isRunning}>
        <Block>
          <ProductSummary
            image={productImage}
            title={productName}
            price={`¥${price}${unit ? `/${unit}` : ''}`}
            count={isJob && <Counter onChanged={order.setCount} />}
          />
        </Block>
        {isJob && (
          <Block>
            <TextField
              controller={order.remarkController}
              hintText="请备注特殊需求，给商家捎句话～"
              label="备注"
              className={css.text}
              lines={4}
              maxLength={200}
            />
          </Block>
        )}
        <Block className={css.to}>
          {!address && order.usualAddress.isLoading ? (
            <div className={`bone ${css.bone}`} role="progressbar" aria-label="加载中" />
          ) : (
            <BlockRow
              label={address?.doorText || '请选择地址'}
              note={address && `${address.name} ${address.phone}`}
              onTap={order.chooseAddress}
            />
          )}
        </Block>
        {isJob && (
          <Block>
            <BlockRow
              label="服务时间"
              value={
                serviceTimer.date && serviceTimer.time
                  ? `${serviceTimer.date} ${serviceTimer.time}`
                  : '请选择服务时间'
              }
              isPrice
              onTap={order.chooseTime}
            />
          </Block>
        )}
        <Block>
          {!isJob && (
            <BlockRow
              label="运费"
              value={shipping?.price ? `¥${shipping.price.toFixed(2)}` : shipping?.name || '包邮'}
            />
          )}
          <BlockRow label={isJob ? '服务金额' : '实付'} value={`¥${total.toFixed(2)}`} isPrice />
        </Block>
      </ScrollView>
      <SumBar label="" sum={total} note="总优惠¥0.00" text="提交订单" onTap={order.submitOrder} />
    </div>
  );
});
