import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { hourText, isSameDay, minuteText } from '@/app/core/utils/days';
import { shownToday } from '@/app/core/utils/new_day';
import { copyText } from '@/app/core/utils/outside_apps';
import { readDate } from '@/app/core/utils/readers';
import { Block } from '@/app/core/widgets/block';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { AskButton } from '@/app/core/widgets/goods/ask_button';
import { FactButton, Facts } from '@/app/core/widgets/goods/facts';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { FootBar } from '@/app/core/widgets/sum_bar';
import { Timeline } from '@/app/core/widgets/timeline';
import { moneyText } from '@/app/data/models/order/my_order';
import arrow from '@/assets/images/arrow_right.svg?raw';
import chat from '@/assets/images/icon_gray_comment_empty.svg?raw';
import { SoldOrderRefundDetailController } from '../controllers/sold_order_refund_detail_controller';
import css from './sales.module.css';

/** "今天10:05", or the day with the time. */
function timeLabel(text: string): string {
  const date = readDate(text);
  if (!date) return text;
  return isSameDay(date, shownToday()) ? `今天${hourText(date)}` : minuteText(text).slice(5);
}

export const SoldOrderRefundDetailView = observer(function SoldOrderRefundDetailView() {
  const refund = useController(SoldOrderRefundDetailController);
  const { order, isClosed, amount } = refund;
  const reason = order.refundReason || '与卖家协商一致';
  const number = String(order.id > 0 ? order.id : order.orderNo);
  const asked = {
    title: '买家发起了退款申请',
    time: timeLabel(order.returnTime),
    note: `退款/${order.isShipped ? '已发货' : '未发货'}/¥ ${amount}/${reason}`,
  };
  const agreed = { title: '卖家同意退款', time: timeLabel(order.refundAgreeTime) };
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title={
          <span className={css.way}>
            <span aria-current={!isClosed && 'step'}>卖家处理</span>
            <Icon svg={arrow} size={16} />
            <span aria-current={isClosed && 'step'}>退款结束</span>
          </span>
        }
      />
      <ScrollView className="grow">
        <h2 className={`num ${css.hero}`}>
          {isClosed ? `已退款买家 ¥ ${amount}` : '买家申请退款，请及时处理'}
        </h2>
        <Block title="进度详情">
          <Timeline steps={isClosed ? [agreed, asked] : [asked]} />
        </Block>
        <Block className={css.returned}>
          <ProductSummary
            image={order.cover}
            size={63}
            title={order.title || '商品信息'}
            price={`¥${moneyText(order.price)}`}
          />
          <Facts
            lines={[
              ['退款类型', '退款'],
              ['退款原因', reason],
              ['退款金额', `¥ ${amount}`],
              ['申请时间', minuteText(order.returnTime)],
              ['退款编号', number, <FactButton key="copy" text="复制" onTap={() => copyText(number)} />],
            ]}
          />
        </Block>
      </ScrollView>
      <FootBar>
        <AskButton icon={chat} text="联系买家" onTap={refund.contactBuyer} />
        {!isClosed && <PrimaryBtn text="同意退款" size="big" onTap={refund.agreeRefund} />}
      </FootBar>
    </div>
  );
});
