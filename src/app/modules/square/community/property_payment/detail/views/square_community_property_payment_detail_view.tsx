import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { PayWays } from '@/app/core/payment/pay_ways';
import { crystals } from '@/app/core/utils/point_names';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Facts } from '@/app/core/widgets/goods/facts';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SumBar } from '@/app/core/widgets/sum_bar';
import { Switch } from '@/app/core/widgets/switch';
import { payApps } from '@/app/data/providers/pay';
import { SquareCommunityPropertyPaymentDetailController } from '../controllers/square_community_property_payment_detail_controller';
import { PaymentHistoryCards } from '../widgets/payment_history_cards';
import css from './square_community_property_payment_detail_view.module.css';

export const SquareCommunityPropertyPaymentDetailView = observer(function PropertyPaymentDetail() {
  const { item } = useController(SquareCommunityPropertyPaymentDetailController);
  const { paid, payable } = item;
  const payment = item.payments.find(({ reversed }) => !reversed);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={paid ? '缴费详情' : '物业缴费'} />
      <ScrollView className="grow">
        <Block title="缴费信息">
          <Facts
            lines={[
              ['缴费项目', item.title],
              [
                '缴费状态',
                <span key="status" data-due={!paid || undefined}>
                  {item.paymentStatusText}
                </span>,
              ],
              ['缴费周期', item.periodText],
              ['房屋地址', item.address],
              ['缴费截止', item.dueDate],
              ['建筑面积', item.builtArea > 0 && `${item.builtArea.toFixed(2)}㎡`],
              ['缴费时间', item.payments.length > 0 ? payment?.paymentTime : item.paymentTime],
              ['业主姓名', item.ownerName],
              ['联系电话', item.phone],
              [
                '已缴金额',
                paid && item.paidAmount > 0 && (
                  <span key="paid" data-due>
                    ¥{item.paidAmount.toFixed(2)}
                  </span>
                ),
              ],
              ['缴费方式', paid && payment?.methodText],
            ]}
          />
        </Block>
        {!paid && <Amount />}
        {payable && <Crystal />}
        {payable && <Method />}
        <PaymentHistoryCards item={item} />
      </ScrollView>
      {payable && <Foot />}
    </div>
  );
});

const Amount = observer(function Amount() {
  const { dueCents, selectedDeductionCents, payableCents } = useController(
    SquareCommunityPropertyPaymentDetailController,
  );
  return (
    <Block>
      <BlockRow label="应缴金额" value={`¥${yuanText(dueCents)}`} />
      <BlockRow label={`${crystals}预计抵扣`} value={`-¥${yuanText(selectedDeductionCents)}`} />
      <BlockRow label="预计现金支付">
        <strong className={`num ${css.cash}`}>¥{yuanText(payableCents)}</strong>
      </BlockRow>
    </Block>
  );
});

const Crystal = observer(function Crystal() {
  const {
    walletBalance,
    crystalHint,
    useCrystal,
    toggleCrystal,
    maxCrystalDeductionCents,
    paymentOptionsEditable,
  } = useController(SquareCommunityPropertyPaymentDetailController);
  const mayUse = paymentOptionsEditable && maxCrystalDeductionCents > 0;
  return (
    <Block
      className={css.crystal}
      title={`${crystals}抵扣`}
      action={
        <Switch
          label={`${crystals}抵扣`}
          checked={useCrystal}
          onChange={mayUse ? toggleCrystal : undefined}
        />
      }
    >
      <p className="num">{crystalHint}</p>
      <small>抵扣金额为预估，开启后按服务端试算上限抵扣，实际抵扣金额以支付订单为准。</small>
      {walletBalance.isLoading && <i className="bone" />}
      {walletBalance.error && (
        <button type="button" className="reach" onClick={walletBalance.refresh}>
          重新加载{crystals}信息
        </button>
      )}
    </Block>
  );
});

const Method = observer(function Method() {
  const { paymentMethod, selectPaymentMethod, paymentOptionsEditable, selectedDeductionCents, payableCents } =
    useController(SquareCommunityPropertyPaymentDetailController);
  return (
    <Block title="支付方式">
      {selectedDeductionCents > 0 && payableCents === 0 && (
        <p className={css.note}>{crystals}预计可全额抵扣；若实际抵扣不足，将使用所选现金支付方式。</p>
      )}
      <PayWays
        ways={payApps}
        chosen={paymentMethod}
        onChoose={selectPaymentMethod}
        disabled={!paymentOptionsEditable}
      />
    </Block>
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
        sum={yuanText(payableCents)}
        text={text}
        onTap={canSubmitPayment ? onPayTap : undefined}
      />
    </>
  );
});
