import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { copyText, dial, openNavigation } from '@/app/core/utils/outside_apps';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { AskButton } from '@/app/core/widgets/goods/ask_button';
import { Block } from '@/app/core/widgets/goods/block';
import { Bought } from '@/app/core/widgets/goods/bought';
import { FactButton, Facts } from '@/app/core/widgets/goods/facts';
import { OrderFoot, OrderStand } from '@/app/core/widgets/goods/order_stand';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import type { GroupOrder } from '@/app/data/models/group_buying/group_order';
import way from '@/assets/images/community_groupbuy_navigate.svg?raw';
import phone from '@/assets/images/phone_line.svg?raw';
import { GroupOrderController } from '../controllers/group_order_controller';
import css from './group_product_view.module.css';

export const GroupOrderView = observer(function GroupOrderView() {
  const { order, pay, refund } = useController(GroupOrderController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="订单详情" />
      <ScrollView className="grow" onRefresh={order.refresh}>
        <LoadedView of={order}>{(value) => <Order order={value} />}</LoadedView>
      </ScrollView>
      {order.value?.state === 1 && <OrderFoot buttons={[{ text: '去付款', look: 'main' }]} onButton={pay} />}
      {order.value?.canRefund && (
        <OrderFoot buttons={[{ text: '申请退款', look: 'gold' }]} onButton={refund} />
      )}
    </div>
  );
});

const stands: Record<number, [status: string, hint?: string]> = {
  1: ['待付款', '未支付的订单会自动关闭'],
  2: ['待发货', '已成团，团长正在备货'],
  3: ['配送中', '商品正在送往自提点'],
  4: ['已送达', '请尽快到自提点取货'],
  5: ['已提货'],
  6: ['已退货', '款项将原路退回'],
  7: ['拼团失败'],
  8: ['售后中'],
  9: ['申诉中'],
};

function Order({ order }: { order: GroupOrder }) {
  const { state, isDelivered, siteName, address, leader, leaderPhone, latitude, longitude, code } = order;
  const [status, hint] = stands[state] ?? ['订单状态'];
  return (
    <>
      <OrderStand
        status={status}
        mark={state === 1 ? 'waiting' : state === 7 ? 'ended' : undefined}
        hint={isDelivered && (state === 3 || state === 4) ? undefined : hint}
      />
      <Block>
        <div className={css.leader}>
          <div className="grow">
            <b className="cut">
              <i className="tag warm">团长</i> {leader || '--'}
            </b>
          </div>
          <AskButton icon={phone} text="联系团长" onTap={() => dial(leaderPhone)} />
        </div>
        {!isDelivered && (
          <div className={css.leader}>
            <div className="grow">
              <b className="cut">{siteName || '自提点'}</b>
              <small className="cut-2">{address || '--'}</small>
            </div>
            <AskButton
              icon={way}
              text="导航"
              onTap={() => openNavigation({ latitude, longitude, name: siteName || address })}
            />
          </div>
        )}
      </Block>
      <Block>
        <Bought
          image={order.image}
          title={order.title}
          notes={[order.spec || '--']}
          price={`¥${order.piecePrice}`}
          count={`共${order.count}件`}
        />
      </Block>
      <Block title="订单信息">
        <Facts
          lines={[
            [state === 1 ? '应付款' : '实付款', `¥${order.price}`],
            ['商品总额', `¥${order.goodsTotal}`],
            [isDelivered ? '收货人' : '提货人', order.phone || '--'],
            ['下单时间', order.time || '--'],
            [
              '团购编号',
              code || '--',
              code && <FactButton key="copy" text="复制" onTap={() => copyText(code)} />,
            ],
          ]}
        />
      </Block>
      <Block title="团购说明">
        <p className={css.told}>{order.about || '--'}</p>
      </Block>
      <Block title="购买须知">
        <p className={css.told}>{order.rules || '--'}</p>
      </Block>
      <div className={css.end} />
    </>
  );
}
