import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { OrderCard } from '@/app/core/widgets/goods/order_card';
import { Icon } from '@/app/core/widgets/icon';
import { ListTabs } from '@/app/core/widgets/list_tabs';
import { EmptyState } from '@/app/core/widgets/states';
import { isSecondHandOrderOver, orderStatuses } from '@/app/data/models/order/my_order';
import type { SecondhSoldOrderModel } from '@/app/data/models/order/secondh_sold_order';
import arrow from '@/assets/images/arrow_down.svg?raw';
import funnel from '@/assets/images/sold_orders_filter.svg?raw';
import { SoldOrderBusinessType, SoldOrdersController } from '../controllers/sold_orders_controller';
import type { SoldAction } from '../controllers/sold_thing_actions';
import { GigTile } from '../widgets/gig_tile';
import { showSoldFilter } from '../widgets/sold_filter_sheet';
import css from './sales.module.css';

export const SoldOrdersView = observer(function SoldOrdersView() {
  const sold = useController(SoldOrdersController);
  const isThings = sold.businessType === 'secondHand';
  const clear = sold.keyword ? (
    <button type="button" className="btn low" onClick={sold.clearSearch}>
      清除搜索
    </button>
  ) : undefined;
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
          submits
          look="gray"
        />
        <button type="button" className="reach" aria-label="筛选订单" onClick={() => showSoldFilter(sold)}>
          <Icon svg={funnel} size={22} />
        </button>
      </div>
      {isThings ? (
        <ListTabs
          key="things"
          of={sold.orders}
          empty={
            <EmptyState text="暂无订单">
              {clear ?? (
                <>
                  <button type="button" className="btn low" onClick={() => showSoldFilter(sold)}>
                    换个时间
                  </button>
                  <button type="button" className="btn low" onClick={sold.showJobs}>
                    查看灵活用工订单
                  </button>
                </>
              )}
            </EmptyState>
          }
          errorTexts={{ retryText: '重新加载' }}
          itemBuilder={(order) => <Thing order={order} />}
          shows={(order) => order.matches(sold.keyword)}
        />
      ) : (
        <ListTabs
          key="jobs"
          of={sold.employmentOrders}
          empty={<EmptyState text="暂无灵活用工订单">{clear}</EmptyState>}
          errorTexts={{ retryText: '重新加载' }}
          itemBuilder={(gig) => (
            <GigTile
              gig={gig}
              place={sold.placeOf(gig)}
              actions={sold.gigs}
              onTap={() => sold.openEmploymentOrderDetail(gig)}
            />
          )}
        />
      )}
    </div>
  );
});

const { secondHand: thing } = orderStatuses;
/** The status text for each order status, and the seller's next action, if there is one. */
const statuses: Record<number, [status: string, next?: SoldAction]> = {
  [thing.unpaid]: ['等待买家付款', '修改价格'],
  [thing.paid]: ['等待卖家发货', '去发货'],
  [thing.shipped]: ['等待见面交易', '提醒收货'],
  [thing.received]: ['交易成功'],
  [thing.cancelled]: ['交易关闭，有退款'],
  [thing.refunding]: ['买家申请退款，等待卖家处理', '处理退款'],
  [thing.refunded]: ['已退款'],
};

const Thing = observer(function Thing({ order }: { order: SecondhSoldOrderModel }) {
  const { run, isPending } = useController(SoldOrdersController).things;
  const [status = '', next] = statuses[order.orderStatus] ?? [];
  const texts: SoldAction[] = ['联系买家', ...(next ? [isPending(order) ? '处理中' : next] : [])];
  return (
    <OrderCard
      who={order.buyerName}
      avatar={order.buyerAvatar}
      status={status}
      isOver={isSecondHandOrderOver(order.orderStatus)}
      image={order.cover}
      size={60}
      title={order.title}
      price={order.dueText}
      buttons={texts.map((text, i) => ({
        text,
        // The last button is highlighted, but not before the payment, when the seller needn't do anything.
        look: order.orderStatus !== thing.unpaid && i === texts.length - 1 ? 'line' : undefined,
      }))}
      onButton={(text) => run(order, text)}
    />
  );
});
