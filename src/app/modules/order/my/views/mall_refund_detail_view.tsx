import { useEntry } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Facts } from '@/app/core/widgets/goods/facts';
import { OrderStatus } from '@/app/core/widgets/goods/order_status';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { orderStatuses } from '@/app/data/models/order/my_order';
import css from '../../order.module.css';

const { mall, secondHand: thing } = orderStatuses;

export const MallRefundDetailView = () => {
  const { order, reason } = useEntry<'/order/mall/refund/detail'>().args;
  const isRefunded = order.orderStatus === (order.businessType === 'mall' ? mall : thing).refunded;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="退款详情" />
      <ScrollView className="grow">
        <OrderStatus
          mark={isRefunded ? 'done' : 'waiting'}
          status={isRefunded ? `退款成功${order.displayMoney}元` : '退款申请已提交'}
          hint={isRefunded ? '款项将在1-3个工作日内原路退回' : '处理结果可以在订单中查看'}
        />
        <Block>
          <ProductSummary
            image={order.picture}
            title={order.displayProductName}
            notes={[order.displayShopName]}
            price={`¥${order.displayMoney}`}
          />
        </Block>
        <Block title="退款信息">
          <Facts
            lines={[
              ['退款原因', reason],
              ['申请退款金额', `${order.displayMoney}元`],
              ['实际退款金额', isRefunded && `${order.displayMoney}元`],
              ['退款方式', '原路退回'],
            ]}
          />
        </Block>
      </ScrollView>
    </div>
  );
};
