import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { PayWays } from '@/app/core/payment/pay_ways';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { CashierController } from '../controllers/cashier_controller';
import { DueAmount } from '../widgets/due_amount';
import css from './mall.module.css';

export const CashierPage = observer(function CashierPage() {
  const { due, way, selectPayMethod, submitHomeServicePay } = useController(CashierController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="确认订单" />
      <ScrollView className="grow">
        <DueAmount amount={yuanText(due.fen())} note={due.subject} />
        <Block>
          <PayWays
            chosen={way}
            onChoose={selectPayMethod}
            disabled={submitHomeServicePay.isRunning}
            type=""
          />
        </Block>
      </ScrollView>
      <BottomBtn text="去支付" onTap={submitHomeServicePay} />
    </div>
  );
});
