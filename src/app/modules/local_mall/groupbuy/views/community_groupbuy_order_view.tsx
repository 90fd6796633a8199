import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { OrderCard } from '@/app/core/widgets/goods/order_card';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { EmptyState } from '@/app/core/widgets/states';
import {
  type GroupbuyOrderModel,
  groupOrderStates as orderStates,
} from '@/app/data/models/groupbuy/groupbuy_order';
import {
  type CommunityGroupbuyOrderController,
  CommunityGroupbuyOrderPageController,
} from '../controllers/community_groupbuy_order_controller';
import css from './community_groupbuy_order_view.module.css';
import tabbed from './tabbed_lists.module.css';

export const CommunityGroupbuyOrderView = () => (
  <div className={`screen ${css.page}`}>
    <CommonAppBar title="订单管理" />
    <GroupOrders orders={useController(CommunityGroupbuyOrderPageController)} />
  </div>
);

export const GroupOrders = observer(function GroupOrders({
  orders: { lists, selectMainTab, openDetail },
}: {
  orders: CommunityGroupbuyOrderController;
}) {
  return (
    <div className={tabbed.lists}>
      <ListTabs
        of={lists}
        onChoose={selectMainTab}
        empty={<EmptyState text="暂无订单" />}
        errorTexts={{ title: '订单加载失败' }}
        itemBuilder={(order) => <Card order={order} onTap={() => openDetail(order)} />}
      />
    </div>
  );
});

const states: Record<number, string> = {
  [orderStates.unpaid]: '待付款',
  [orderStates.paid]: '待发货',
  [orderStates.shipped]: '配送中',
  [orderStates.arrived]: '待取货',
  [orderStates.pickedUp]: '已取货',
  [orderStates.returned]: '已退货',
  [orderStates.failed]: '拼团失败',
  [orderStates.afterSales]: '售后中',
  [orderStates.appealed]: '申诉中',
};

const Card = ({ order, onTap }: { order: GroupbuyOrderModel; onTap: () => void }) => (
  <OrderCard
    who={order.siteName || `团编号 ${order.groupCode || '--'}`}
    status={states[order.state] || '订单状态'}
    isOver={order.state > orderStates.arrived}
    image={order.displayImage}
    title={order.displayTitle}
    count={`共${order.orderNum}件`}
    lines={[
      order.specName,
      order.payTime && `下单时间：${order.payTime.slice(0, 16)}`,
      `团编号:${order.groupCode || '--'}`,
    ].filter(Boolean)}
    price={order.displayPrice}
    onTap={onTap}
  />
);
