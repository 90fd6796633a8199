import { giftCrystals } from '@/app/core/utils/point_names';
import { Block } from '@/app/core/widgets/block';
import { FactButton, Facts } from '@/app/core/widgets/goods/facts';
import { OrderCard } from '@/app/core/widgets/goods/order_card';
import { OrderFoot, OrderStatus } from '@/app/core/widgets/goods/order_status';
import { OrderSteps } from '@/app/core/widgets/goods/order_steps';
import { toast } from '@/app/core/widgets/toast';
import css from '../kit_view.module.css';

export const title = '订单';

const buttons = [
  { text: '取消订单', look: 'danger' },
  { text: '再来一单', look: 'gold' },
  { text: '付款', look: 'main' },
] as const;

export default () => (
  <div className={css.stack} style={{ background: '#f3f5fa' }}>
    <OrderCard
      who="老巷面馆"
      status="待付款"
      image="/files/dishes/beef-noodles.webp"
      title="老巷牛肉面双人餐"
      count="X2"
      lines={['下单时间：2026-06-11 18:20', '总价：39.80元']}
      gift={`送40${giftCrystals}`}
      buttons={buttons}
      onButton={toast}
      onTap={() => toast('订单详情')}
      onLongPress={() => toast('长按')}
    />
    <OrderCard
      who="周阿姨"
      avatar="/files/avatars/grandma-white.webp"
      status="交易成功"
      isOver
      image="/files/goods/tea.webp"
      title="青花瓷盖碗"
      price="45"
      shipment="顺丰快递 SF1234567890 放在2栋门卫室的快递架上，取件码 8-2-4567"
    />
    <OrderStatus status="待雇主确认" hint="服务人员已提交完工，请及时确认" />
    <Block title="订单进度">
      <OrderSteps steps={['已支付', '已接单', '已完工', '已完成']} reached={2} />
    </Block>
    <Block title="订单信息">
      <Facts
        lines={[
          [
            '订单编号',
            '20260611182003',
            <FactButton key="copy" text="复制" onTap={() => toast('复制成功')} />,
          ],
          ['备注', ''],
          ['总价', '39.80元'],
        ]}
      />
    </Block>
    <OrderFoot buttons={buttons.slice(1)} onButton={toast} />
  </div>
);
