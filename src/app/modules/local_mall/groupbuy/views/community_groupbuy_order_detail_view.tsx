import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { copyText, dial, openOnMap } from '@/app/core/utils/outside_apps';
import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FactButton, Facts } from '@/app/core/widgets/goods/facts';
import { type OrderMark, OrderStatus } from '@/app/core/widgets/goods/order_status';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import { FootBar } from '@/app/core/widgets/sum_bar';
import {
  type GroupbuyOrderModel,
  groupOrderStates as states,
} from '@/app/data/models/groupbuy/groupbuy_order';
import way from '@/assets/images/community_groupbuy_navigate.svg?raw';
import phone from '@/assets/images/phone_line.svg?raw';
import { CommunityGroupbuyOrderDetailController } from '../controllers/community_groupbuy_order_detail_controller';
import { Notices } from '../widgets/notices';
import { OutlineButton } from '../widgets/outline_button';
import css from './local_mall_groupbuy_skill_detail_view.module.css';

export const CommunityGroupbuyOrderDetailView = observer(function CommunityGroupbuyOrderDetailView() {
  const { order, applyRefund } = useController(CommunityGroupbuyOrderDetailController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="订单详情" />
      <ScrollView className="grow" onRefresh={order.refresh}>
        <LoadedView
          of={order}
          loading={<LoadingState shape="cards" rows={3} />}
          errorTexts={{ title: '订单详情加载失败' }}
        >
          {(value) => <Order order={value} />}
        </LoadedView>
      </ScrollView>
      {order.value?.canRefund && (
        // The button is small, because a tap requests the refund without asking first.
        <FootBar>
          <span className="grow" />
          <button
            type="button"
            className={`btn low quiet line ${css.refund}`}
            data-deliberate
            onClick={applyRefund}
          >
            申请退款
          </button>
        </FootBar>
      )}
    </div>
  );
});

const statusTexts: Record<number, [status: string, hint?: string]> = {
  [states.unpaid]: ['待付款', '未支付的订单会自动关闭'],
  [states.paid]: ['待发货', '已成团，团长正在备货'],
  [states.shipped]: ['配送中', '商品正在送往自提点'],
  [states.arrived]: ['已送达', '请尽快到自提点取货'],
  [states.pickedUp]: ['已提货'],
  [states.returned]: ['已退货', '款项将原路退回'],
  [states.failed]: ['拼团失败'],
  [states.afterSales]: ['售后中'],
  [states.appealed]: ['申诉中'],
};

/** What the order's amount is called, where it isn't 实付款. An order that failed may never have been paid. */
const amountLabels: Record<number, string> = {
  [states.unpaid]: '应付款：',
  [states.failed]: '订单金额：',
};

const marks: Record<number, OrderMark> = {
  [states.unpaid]: 'waiting',
  [states.paid]: 'parcel',
  [states.shipped]: 'truck',
  [states.arrived]: 'truck',
  [states.failed]: 'ended',
};

function Order({ order }: { order: GroupbuyOrderModel }) {
  const {
    state,
    isDelivered,
    siteName,
    masterAddress,
    account,
    leaderPhone,
    latitude,
    longitude,
    groupCode,
  } = order;
  const [status, hint] = statusTexts[state] ?? ['订单状态'];
  return (
    <>
      <OrderStatus
        status={status}
        mark={marks[state]}
        hint={isDelivered && (state === states.shipped || state === states.arrived) ? undefined : hint}
      />
      <Block title={isDelivered ? '收货人' : '提货人'}>
        <b className={`num ${css.phone}`}>{order.phone || '--'}</b>
      </Block>
      <Notices {...order} />
      <Block>
        <div className={css.leader}>
          <div className="grow">
            <b className="cut">
              <i className="tag warm">团长</i> {account || '--'}
            </b>
          </div>
          <OutlineButton icon={phone} text="联系团长" onTap={() => dial(leaderPhone)} />
        </div>
        {!isDelivered && (
          <div className={css.leader}>
            <Facts
              lines={[
                ['自提点名称', siteName || '--'],
                ['自提点位置', masterAddress || '--'],
              ]}
            />
            <OutlineButton
              icon={way}
              text="导航"
              isQuiet
              onTap={() => openOnMap({ latitude, longitude, name: siteName || masterAddress })}
            />
          </div>
        )}
        <div className={css.bought}>
          <ProductSummary
            image={order.displayImage}
            title={order.displayTitle}
            notes={[order.specName || '--']}
            price={`¥${order.unitPriceValue}`}
            count={`共${order.orderNum}件`}
          />
        </div>
      </Block>
      <Block>
        <Facts
          lines={[
            [amountLabels[state] ?? '实付款：', `¥${order.displayPrice}`],
            ['手机号：', order.phone || '--'],
            ['下单时间：', order.payTime || '--'],
            [
              '团购编号：',
              groupCode || '--',
              groupCode && <FactButton key="copy" text="复制" onTap={() => copyText(groupCode)} />,
            ],
            ['商品总额：', `¥${order.goodsPriceValue}`],
          ]}
        />
      </Block>
      <div className={css.end} />
    </>
  );
}
