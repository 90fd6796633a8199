import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { OrderCard } from '@/app/core/widgets/goods/order_card';
import { Icon } from '@/app/core/widgets/icon';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { EmptyState } from '@/app/core/widgets/states';
import { MyOrderBusinessType, type MyOrderModel } from '@/app/data/models/order/my_order';
import arrow from '@/assets/images/arrow_down.svg?raw';
import css from '../../order.module.css';
import { MyOrderController } from '../controllers/my_order_controller';
import { buildDisplayInfo } from '../my_order_display_info';

export const MyOrderView = observer(function MyOrderView() {
  const my = useController(MyOrderController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="我收到的"
        actions={
          <button type="button" className={css.business} onClick={my.chooseBusiness}>
            {MyOrderBusinessType[my.businessType]}
            <Icon svg={arrow} size={16} />
          </button>
        }
      />
      <ListTabs
        key={my.businessType}
        of={my.lists}
        empty={
          <EmptyState text="暂无订单">
            {my.lists.tab === 0 && (
              <>
                <button type="button" className="btn low" onClick={my.goShopping}>
                  去逛逛
                </button>
                <button type="button" className="btn low" onClick={my.chooseBusiness}>
                  查看其他订单
                </button>
              </>
            )}
          </EmptyState>
        }
        errorTexts={{ retryText: '重新加载' }}
        itemBuilder={(order) => <MyOrderCard order={order} />}
      />
    </div>
  );
});

const MyOrderCard = observer(function MyOrderCard({ order }: { order: MyOrderModel }) {
  const { actions, onOrderTap } = useController(MyOrderController);
  const { businessType } = order;
  const isShop = businessType === 'mall' || businessType === 'homeService';
  const { statusText, ...info } = buildDisplayInfo(order, actions.isPending(order));
  return (
    <OrderCard
      {...info}
      status={statusText}
      who={order.displayShopName}
      avatar={businessType === 'secondHand' ? order.secondHandSellerAvatar : undefined}
      image={order.picture}
      title={order.displayProductName}
      onButton={(text) => actions.handleAction(order, text)}
      onTap={businessType === 'secondHand' ? undefined : () => onOrderTap(order)}
      onLongPress={isShop ? () => actions.onOrderLongPress(order) : undefined}
    />
  );
});
