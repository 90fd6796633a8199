import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { OrderBones, type OrderButton, OrderCard } from '@/app/core/widgets/goods/order_card';
import { Icon } from '@/app/core/widgets/icon';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { EmptyState } from '@/app/core/widgets/states';
import type { GigOrderModel } from '@/app/data/models/order/gig_order';
import { moneyText } from '@/app/data/models/order/my_order';
import type { SoldOrderModel } from '@/app/data/models/order/sold_order';
import { displayOf } from '@/app/modules/order/order_display';
import arrow from '@/assets/images/arrow_down.svg?raw';
import { workerButtons } from '../controllers/gig_actions';
import { SoldOrdersController, soldKinds } from '../controllers/sold_orders_controller';
import css from './sales.module.css';
import { showSoldFilter } from './sold_filter_sheet';

export const SoldOrdersView = observer(function SoldOrdersView() {
  const sold = useController(SoldOrdersController);
  const isThings = sold.kind === 'things';
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="我卖出的"
        actions={
          <button type="button" className={css.kind} onClick={sold.chooseKind}>
            {soldKinds[sold.kind]}
            <Icon svg={arrow} size={16} />
          </button>
        }
      />
      <div className={css.search}>
        <SearchLine
          controller={sold.search}
          hintText={isThings ? '请搜索关键字' : '搜索姓名、手机号'}
          onSearch={sold.find}
          style="gray"
        />
        <button type="button" className="reach" aria-label="筛选订单" onClick={() => showSoldFilter(sold)}>
          筛选
        </button>
      </div>
      {isThings ? (
        <ListTabs
          key="things"
          of={sold.things}
          empty={
            <EmptyState text="该时间段暂无订单">
              <button type="button" className="btn low" onClick={() => showSoldFilter(sold)}>
                换个时间
              </button>
            </EmptyState>
          }
          loading={<OrderBones />}
          itemBuilder={(order) => <Thing order={order} />}
        />
      ) : (
        <ListTabs
          key="jobs"
          of={sold.jobs}
          empty={<EmptyState text="暂无灵活用工订单" />}
          loading={<OrderBones />}
          itemBuilder={(gig) => <Job gig={gig} />}
        />
      )}
    </div>
  );
});

const contact: OrderButton = { text: '联系买家' };
const main = (text: string): OrderButton => ({ text, look: 'main' });

/** How a sold thing stands, and what its seller can do besides calling the buyer. */
const stands: Record<number, [string, ...OrderButton[]]> = {
  0: ['等待买家付款', { text: '修改价格' }],
  1: ['等待卖家发货', main('去发货')],
  2: ['等待见面交易', main('提醒收货')],
  3: ['交易成功'],
  4: ['交易关闭'],
  5: ['买家申请退款', main('处理退款')],
  6: ['已退款'],
};

const Thing = ({ order }: { order: SoldOrderModel }) => {
  const { run } = useController(SoldOrdersController);
  const [status = '', ...buttons] = stands[order.status] ?? [];
  return (
    <OrderCard
      who={order.buyerName}
      avatar={order.buyerAvatar}
      status={status}
      isOver={[3, 4, 6].includes(order.status)}
      image={order.picture}
      title={order.title}
      price={moneyText(order.due)}
      buttons={[contact, ...buttons]}
      onButton={(text) => run(order, text)}
    />
  );
};

const Job = observer(function Job({ gig }: { gig: GigOrderModel }) {
  const { gigs, openGig } = useController(SoldOrdersController);
  const { order, unit, unitPrice, quantity } = gig;
  const price = unitPrice > 0 ? `，单价¥${moneyText(unitPrice)}${unit && `/${unit}`}` : '';
  const { status, isOver } = displayOf(order);
  const isPending = gigs.pendingId === order.id;
  return (
    <OrderCard
      who={order.addressName || '服务客户'}
      status={order.status === 3 ? '待雇主确认' : status}
      isOver={isOver}
      image={order.picture}
      title={order.productName}
      lines={[
        order.deliveryTime && `预约时间：${order.deliveryTime.slice(0, 16)}`,
        order.memberAddress && `服务地址：${order.memberAddress}`,
        `订单信息：共${quantity}${price}`,
        order.remark && `订单备注：${order.remark}`,
      ].filter(Boolean)}
      price={order.money}
      buttons={[{ text: '联系客户' }, ...(isPending ? [main('处理中')] : workerButtons(gig))]}
      onButton={(text) => gigs.run(gig, text)}
      onTap={() => openGig(gig)}
    />
  );
});
