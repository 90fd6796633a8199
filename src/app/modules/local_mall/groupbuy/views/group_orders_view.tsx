import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { OrderBones, OrderCard } from '@/app/core/widgets/goods/order_card';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { EmptyState } from '@/app/core/widgets/states';
import type { GroupOrder } from '@/app/data/models/group_buying/group_order';
import { GroupOrdersController } from '../controllers/group_orders_controller';
import css from './group_orders_view.module.css';

export const GroupOrdersView = () => (
  <div className={`screen ${css.page}`}>
    <CommonAppBar title="订单管理" />
    <GroupOrders />
  </div>
);

export const GroupOrders = observer(function GroupOrders() {
  const { lists, select, open } = useController(GroupOrdersController);
  return (
    <div className={css.orders}>
      <ListTabs
        of={lists}
        onChoose={select}
        loading={<OrderBones />}
        empty={<EmptyState text="暂无订单" />}
        itemBuilder={(order) => <Card order={order} onTap={() => open(order)} />}
      />
    </div>
  );
});

const states = [
  '',
  '待付款',
  '待发货',
  '配送中',
  '待取货',
  '已取货',
  '已退货',
  '拼团失败',
  '售后中',
  '申诉中',
];

const Card = ({ order, onTap }: { order: GroupOrder; onTap: () => void }) => (
  <OrderCard
    who={order.siteName || `团编号 ${order.code || '--'}`}
    status={states[order.state] || '订单状态'}
    isOver={order.state > 4}
    image={order.image}
    title={order.title}
    count={`共${order.count}件`}
    lines={[
      order.spec,
      order.time && `下单时间：${order.time.slice(0, 16)}`,
      `团编号:${order.code || '--'}`,
    ].filter(Boolean)}
    price={order.price}
    onTap={onTap}
  />
);
