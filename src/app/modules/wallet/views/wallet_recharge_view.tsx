import { observer } from 'mobx-react-lite';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { PayWays } from '@/app/core/payment/pay_ways';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { payApps } from '@/app/data/providers/pay';
import { WalletController } from '../controllers/wallet_controller';
import { AmountPage } from '../widgets/amount_page';
import { Tiers } from '../widgets/tiers';
import css from './wallet_money_views.module.css';

export const WalletRechargeView = observer(function WalletRechargeView() {
  const { recharge } = useController(WalletController);
  const entry = useEntry();
  const isRunning = recharge.start.isRunning;
  const submit = async () => {
    if (await recharge.submitRecharge()) entry.close();
  };
  return (
    <AmountPage title="充值" label="充值金额" amount={recharge.amount}>
      <Tiers
        tiers={recharge.rechargeTiers}
        chosen={Math.round(Number(recharge.amount.text) * 100)}
        onChoose={(fen) => {
          recharge.amount.text = fen % 100 === 0 ? String(fen / 100) : yuanText(fen);
        }}
      />
      <h2 className={css.title}>充值方式</h2>
      <div className={css.ways}>
        <PayWays
          ways={payApps}
          chosen={recharge.rechargeMethod}
          onChoose={recharge.selectRechargeMethod}
          disabled={isRunning}
        />
      </div>
      <footer>
        <PrimaryBtn
          size="big"
          look="buy"
          text={isRunning ? '提交中...' : '立即充值'}
          loading={isRunning}
          onTap={submit}
        />
      </footer>
    </AmountPage>
  );
});
