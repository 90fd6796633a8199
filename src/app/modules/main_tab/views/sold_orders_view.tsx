import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { OrderBones, type OrderButton, OrderCard } from '@/app/core/widgets/goods/order_card';
import { Icon } from '@/app/core/widgets/icon';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { EmptyState } from '@/app/core/widgets/states';
import type { EmploymentReceivedOrderModel } from '@/app/data/models/employment/received_order';
import { moneyText } from '@/app/data/models/order/my_order';
import type { SecondhSoldOrderModel } from '@/app/data/models/order/secondh_sold_order';
import { buildDisplayInfo } from '@/app/modules/order/my/my_order_display_info';
import arrow from '@/assets/images/arrow_down.svg?raw';
import { workerButtons } from '../controllers/employment_actions';
import { SoldOrderBusinessType, SoldOrdersController } from '../controllers/sold_orders_controller';
import { showSoldFilter } from '../widgets/sold_filter_sheet';
import css from './sales.module.css';

export const SoldOrdersView = observer(function SoldOrdersView() {
  const sold = useController(SoldOrdersController);
  const isThings = sold.businessType === 'secondHand';
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="我卖出的"
        actions={
          <button type="button" className={css.kind} onClick={sold.chooseKind}>
            {SoldOrderBusinessType[sold.businessType]}
            <Icon svg={arrow} size={16} />
          </button>
        }
      />
      <div className={css.search}>
        <SearchLine
          controller={sold.searchController}
          hintText={isThings ? '请搜索关键字' : '搜索姓名、手机号'}
          onSearch={sold.search}
          style="gray"
        />
        <button type="button" className="reach" aria-label="筛选订单" onClick={() => showSoldFilter(sold)}>
          筛选
        </button>
      </div>
      {isThings ? (
        <ListTabs
          key="things"
          of={sold.orders}
          empty={
            <EmptyState text="暂无订单">
              <button type="button" className="btn low" onClick={() => showSoldFilter(sold)}>
                换个时间
              </button>
            </EmptyState>
          }
          loading={<OrderBones />}
          errorTexts={{ retryText: '重新加载' }}
          itemBuilder={(order) => <Thing order={order} />}
        />
      ) : (
        <ListTabs
          key="jobs"
          of={sold.employmentOrders}
          empty={<EmptyState text="暂无灵活用工订单" />}
          loading={<OrderBones />}
          errorTexts={{ retryText: '重新加载' }}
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
  4: ['交易关闭，有退款'],
  5: ['买家申请退款，等待卖家处理', main('处理退款')],
  6: ['已退款'],
};

const Thing = ({ order }: { order: SecondhSoldOrderModel }) => {
  const { run } = useController(SoldOrdersController);
  const [status = '', ...buttons] = stands[order.orderStatus] ?? [];
  return (
    <OrderCard
      who={order.buyerName}
      avatar={order.buyerAvatar}
      status={status}
      isOver={[3, 4, 6].includes(order.orderStatus)}
      image={order.cover}
      title={order.title}
      price={moneyText(order.due)}
      buttons={[contact, ...buttons]}
      onButton={(text) => run(order, text)}
    />
  );
};

const Job = observer(function Job({ gig }: { gig: EmploymentReceivedOrderModel }) {
  const { gigs, openEmploymentOrderDetail } = useController(SoldOrdersController);
  const { order, unitText, unitPrice, quantity } = gig;
  const price = unitPrice > 0 ? `，单价¥${moneyText(unitPrice)}${unitText && `/${unitText}`}` : '';
  const { statusText, isOver } = buildDisplayInfo(order);
  const isPending = gigs.pendingId === order.id;
  return (
    <OrderCard
      who={order.addressName || '服务客户'}
      status={order.orderStatus === 3 ? '待雇主确认' : statusText}
      isOver={isOver}
      image={order.picture}
      title={order.displayProductName}
      lines={[
        order.deliveryTime && `预约时间：${order.deliveryTime.slice(0, 16)}`,
        order.memberAddress && `服务地址：${order.memberAddress}`,
        `订单信息：共${quantity}${price}`,
        order.remark && `订单备注：${order.remark}`,
        order.orderCode && `订单编号：${order.orderCode}`,
      ].filter(Boolean)}
      price={order.displayMoney}
      buttons={[{ text: '联系客户' }, ...(isPending ? [main('处理中')] : workerButtons(gig))]}
      onButton={(text) => gigs.run(gig, text)}
      onTap={() => openEmploymentOrderDetail(gig)}
    />
  );
});
