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
import { SquareCommunityPropertyPaymentDetailController } from '../controllers/square_community_property_payment_detail_controller';
import { PaymentHistoryCards } from '../widgets/payment_history_cards';
import css from './square_community_property_payment_detail_view.module.css';

export const SquareCommunityPropertyPaymentDetailView = observer(
  function SquareCommunityPropertyPaymentDetailView() {
    const { item, canPay, settled, close } = useController(SquareCommunityPropertyPaymentDetailController);
    const [payment] = item.payments;
    return (
      <div className={`screen ${css.page}`}>
        <CommonAppBar title={item.paid ? '缴费详情' : '物业缴费'} />
        <ScrollView className="grow">
          {(item.paid || settled) && (
            <OrderStand status="已缴费" hint={`${item.title} ¥${yuanText(item.fen)}`} />
          )}
          <Block title="缴费信息">
            <Facts
              lines={[
                ['缴费项目', item.title],
                ['缴费状态', settled ? '已缴费' : item.paymentStatusText],
                ['缴费周期', item.periodText],
                ['房屋地址', item.address],
                ['缴费截止', item.dueDate],
                ['建筑面积', item.builtArea > 0 && `${item.builtArea.toFixed(2)}㎡`],
                ['缴费时间', payment?.paymentTime ?? item.paymentTime],
                ['业主姓名', item.ownerName],
                ['联系电话', item.phone],
                ['已缴金额', item.paid && item.paidAmount > 0 && `¥${item.paidAmount.toFixed(2)}`],
                ['缴费方式', item.paid && payment?.methodText],
              ]}
            />
          </Block>
          {canPay && <Choices />}
          {!item.paid && !item.payable && (
            <Block>
              <Fact label="应缴金额" value={`¥${yuanText(item.fen)}`} />
            </Block>
          )}
          <PaymentHistoryCards item={item} />
        </ScrollView>
        {canPay && <Foot />}
        {settled && <BottomBtn text="完成" onTap={close} />}
      </div>
    );
  },
);

const Choices = observer(function Choices() {
  const payment = useController(SquareCommunityPropertyPaymentDetailController);
  const {
    item,
    walletBalance,
    paymentMethod,
    selectedDeductionCents,
    payableCents,
    useCrystal,
    maxCrystalDeductionCents,
    paymentOptionsEditable,
  } = payment;
  return (
    <>
      <Block>
        <Fact label="应缴金额" value={`¥${yuanText(item.fen)}`} />
        <Fact
          label="原晶抵扣"
          note={payment.crystalHint}
          value={selectedDeductionCents > 0 ? `-¥${yuanText(selectedDeductionCents)}` : ''}
          isOff
        >
          {walletBalance.error ? (
            <button type="button" className="btn low soft" onClick={walletBalance.refresh}>
              重新加载
            </button>
          ) : (
            <Switch
              label="原晶抵扣"
              checked={useCrystal}
              onChange={
                paymentOptionsEditable && maxCrystalDeductionCents > 0 ? payment.toggleCrystal : undefined
              }
            />
          )}
        </Fact>
        {useCrystal && <p className={css.note}>抵扣金额为预估，实际抵扣金额以支付订单为准。</p>}
      </Block>
      <Block title="支付方式">
        {selectedDeductionCents > 0 && payableCents === 0 && (
          <p className={css.note}>原晶预计可全额抵扣；若实际抵扣不足，将使用所选现金支付方式。</p>
        )}
        <PayWays
          ways={['wechat', 'alipay']}
          chosen={paymentMethod}
          onChoose={payment.selectPaymentMethod}
          disabled={!paymentOptionsEditable}
        />
      </Block>
    </>
  );
});

const Foot = observer(function Foot() {
  const { statusMessage, pendingRequest, payableCents, canSubmitPayment, onPayTap, checkPaymentResult } =
    useController(SquareCommunityPropertyPaymentDetailController);
  const text = onPayTap.isRunning ? '处理中…' : pendingRequest ? '继续支付' : '立即支付';
  return (
    <>
      {(statusMessage || pendingRequest) && !onPayTap.isRunning && (
        <div className={css.outcome} role="status">
          <p>{statusMessage}</p>
          {pendingRequest && (
            <button
              type="button"
              className="btn low soft"
              aria-busy={checkPaymentResult.isRunning}
              onClick={checkPaymentResult}
            >
              {checkPaymentResult.isRunning && <i className="spin" />}
              查询支付结果
            </button>
          )}
        </div>
      )}
      <SumBar
        label="预计现金"
        sum={payableCents / 100}
        text={text}
        onTap={canSubmitPayment ? onPayTap : undefined}
      />
    </>
  );
});
