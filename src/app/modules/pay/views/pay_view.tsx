import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { PayWays } from '@/app/core/payment/pay_ways';
import { BackBar } from '@/app/core/widgets/back_bar';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { Yuan } from '@/app/core/widgets/yuan';
import { payAppNames } from '@/app/data/providers/pay';
import { PayController } from '../controllers/pay_controller';
import css from './pay_view.module.css';

export const PayView = observer(function PayView() {
  const pay = useController(PayController);
  return (
    <div className={`screen ${css.page}`}>
      <ScrollView className="grow">
        <BackBar title="订单支付" backgroundColor="var(--card)" />
        <section className={css.due}>
          {/* Hidden when the remaining time is unknown, as "00:00" would mean that it is too late. */}
          {pay.args.remainSeconds !== undefined && <p className="num">支付剩余时间 {pay.remainTimeText}</p>}
          <Yuan amount={pay.displayAmount.toFixed(2)} />
          <p>{pay.args.productName}</p>
        </section>
        <section className={css.ways}>
          <PayWays
            ways={pay.ways}
            names={payAppNames}
            chosen={pay.selectedPayMethod}
            onChoose={pay.selectPayMethod}
            disabled={pay.submitPayment.isRunning}
          />
        </section>
      </ScrollView>
      <BottomBtn text="确认支付" look="buy" onTap={pay.submitPayment} />
    </div>
  );
});
