import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { PayWays } from '@/app/core/payment/pay_ways';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Block, Fact } from '@/app/core/widgets/goods/block';
import { Facts } from '@/app/core/widgets/goods/facts';
import { OrderStand } from '@/app/core/widgets/goods/order_stand';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SumBar } from '@/app/core/widgets/sum_bar';
import { Switch } from '@/app/core/widgets/switch';
import { BillPaymentController } from '../controllers/bill_payment_controller';
import { BillHistory } from '../widgets/bill_history';
import css from './bill_payment_view.module.css';

export const BillPaymentView = observer(function BillPaymentView() {
  const { bill, canPay, isSettled, close } = useController(BillPaymentController);
  const [payment] = bill.payments;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={bill.isPaid ? '缴费详情' : '物业缴费'} />
      <ScrollView className="grow">
        {(bill.isPaid || isSettled) && (
          <OrderStand status="已缴费" hint={`${bill.title} ¥${yuanText(bill.fen)}`} />
        )}
        <Block title="缴费信息">
          <Facts
            lines={[
              ['缴费项目', bill.title],
              ['缴费状态', isSettled ? '已缴费' : bill.statusText],
              ['缴费周期', bill.periodText],
              ['房屋地址', bill.address],
              ['缴费截止', bill.dueDate],
              ['建筑面积', bill.builtArea > 0 && `${bill.builtArea.toFixed(2)}㎡`],
              ['缴费时间', payment?.time ?? bill.paymentTime],
              ['业主姓名', bill.ownerName],
              ['联系电话', bill.phone],
              ['已缴金额', bill.isPaid && bill.paidAmount > 0 && `¥${bill.paidAmount.toFixed(2)}`],
              ['缴费方式', bill.isPaid && payment?.methodText],
            ]}
          />
        </Block>
        {canPay && <Choices />}
        {!bill.isPaid && !bill.isPayable && (
          <Block>
            <Fact label="应缴金额" value={`¥${yuanText(bill.fen)}`} />
          </Block>
        )}
        <BillHistory bill={bill} />
      </ScrollView>
      {canPay && <Foot />}
      {isSettled && <BottomBtn text="完成" onTap={close} />}
    </div>
  );
});

const Choices = observer(function Choices() {
  const payment = useController(BillPaymentController);
  const { bill, wallet, way, off, due, usesPoints, mostOff, canChoose } = payment;
  return (
    <>
      <Block>
        <Fact label="应缴金额" value={`¥${yuanText(bill.fen)}`} />
        <Fact label="原晶抵扣" note={payment.pointsText} value={off > 0 ? `-¥${yuanText(off)}` : ''} isOff>
          {wallet.error ? (
            <button type="button" className="btn low soft" onClick={wallet.refresh}>
              重新加载
            </button>
          ) : (
            <Switch
              label="原晶抵扣"
              checked={usesPoints}
              onChange={canChoose && mostOff > 0 ? payment.usePoints : undefined}
            />
          )}
        </Fact>
        {usesPoints && <p className={css.note}>抵扣金额为预估，实际抵扣金额以支付订单为准。</p>}
      </Block>
      <Block title="支付方式">
        {off > 0 && due === 0 && (
          <p className={css.note}>原晶预计可全额抵扣；若实际抵扣不足，将使用所选现金支付方式。</p>
        )}
        <PayWays ways={['wechat', 'alipay']} chosen={way} onChoose={payment.choose} disabled={!canChoose} />
      </Block>
    </>
  );
});

const Foot = observer(function Foot() {
  const { message, unfinished, due, canSubmit, submit, check } = useController(BillPaymentController);
  const text = submit.isRunning ? '处理中…' : unfinished ? '继续支付' : '立即支付';
  return (
    <>
      {(message || unfinished) && !submit.isRunning && (
        <div className={css.outcome} role="status">
          <p>{message}</p>
          {unfinished && (
            <button type="button" className="btn low soft" aria-busy={check.isRunning} onClick={check}>
              {check.isRunning && <i className="spin" />}
              查询支付结果
            </button>
          )}
        </div>
      )}
      <SumBar label="预计现金" sum={due / 100} text={text} onTap={canSubmit ? submit : undefined} />
    </>
  );
});
