import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { OrderBones, OrderCard } from '@/app/core/widgets/goods/order_card';
import { Icon } from '@/app/core/widgets/icon';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { EmptyState } from '@/app/core/widgets/states';
import { businesses, type MyOrderModel } from '@/app/data/models/order/my_order';
import arrow from '@/assets/images/arrow_down.svg?raw';
import { MyOrderController } from '../controllers/my_order_controller';
import { displayOf } from '../order_display';
import css from './order.module.css';

export const MyOrderView = observer(function MyOrderView() {
  const my = useController(MyOrderController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="我收到的"
        actions={
          <button type="button" className={css.business} onClick={my.chooseBusiness}>
            {businesses[my.business]}
            <Icon svg={arrow} size={16} />
          </button>
        }
      />
      <ListTabs
        key={my.business}
        of={my.lists}
        empty={
          <EmptyState text="暂无订单">
            {my.lists.tab === 0 && (
              <button type="button" className="btn low" onClick={my.goShopping}>
                去逛逛
              </button>
            )}
          </EmptyState>
        }
        loading={<OrderBones />}
        itemBuilder={(order) => <MyOrderCard order={order} />}
      />
    </div>
  );
});

const MyOrderCard = observer(function MyOrderCard({ order }: { order: MyOrderModel }) {
  const { actions, open } = useController(MyOrderController);
  const { business } = order;
  const isShop = business === 'mall' || business === 'homeService';
  return (
    <OrderCard
      {...displayOf(order, actions.pendingId === order.id)}
      who={order.shopName}
      avatar={business === 'secondHand' ? order.sellerAvatar : undefined}
      image={order.picture}
      title={order.productName}
      onButton={(text) => actions.run(order, text)}
      onTap={business === 'secondHand' ? undefined : () => open(order)}
      onLongPress={isShop ? () => actions.hold(order) : undefined}
    />
  );
});
