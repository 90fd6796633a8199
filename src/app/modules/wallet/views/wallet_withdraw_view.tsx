import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { PartsRetryLine } from '@/app/core/widgets/retry_line';
import type { WalletPaymentMethod } from '@/app/data/providers/wallet';
import alipay from '@/assets/images/mall_pay_alipay.webp';
import wechat from '@/assets/images/mall_pay_wechat.webp';
import { WalletController } from '../controllers/wallet_controller';
import type { Withdrawal } from '../controllers/withdrawal';
import { AmountPage } from '../widgets/amount_page';
import css from './wallet_money_views.module.css';

export const WalletWithdrawView = observer(function WalletWithdrawView() {
  const { withdrawal, balance } = useController(WalletController);
  useEffect(() => {
    withdrawal.bindAccounts.refresh();
    // The wallet's home page may have loaded the balance long ago.
    if (!balance.isLoading) balance.refresh();
  }, [withdrawal, balance]);
  return (
    <AmountPage title="提现" label="提现金额" amount={withdrawal.amount}>
      <p className={css.left}>
        当前钱包余额{balance.value?.availableBalanceYuan ?? '--'}元，
        <button type="button" className="reach" onClick={withdrawal.withdrawAll}>
          全部提现
        </button>
      </p>
      <PartsRetryLine of={[balance]} />
      <h2 className={css.title}>提现到</h2>
      <Account way="wechat" name="微信支付" icon={wechat} withdrawal={withdrawal} />
      <Account way="alipay" name="支付宝支付" icon={alipay} withdrawal={withdrawal} />
      <footer>
        <PrimaryBtn
          size="big"
          look="buy"
          text={withdrawal.submitWithdraw.isRunning ? '提交中...' : '立即提现'}
          onTap={withdrawal.submitWithdraw}
        />
      </footer>
    </AmountPage>
  );
});

interface AccountProps {
  way: WalletPaymentMethod;
  name: string;
  icon: string;
  withdrawal: Withdrawal;
}

const Account = observer(function Account({ way, name, icon, withdrawal }: AccountProps) {
  const { isLoading, error, refresh } = withdrawal.bindAccounts;
  const isBound = withdrawal.bindAccountFor(way) !== undefined;
  const title = (
    <>
      <img src={icon} alt="" />
      <span className="grow">
        {name}
        <small>{withdrawal.bindSubtitleFor(way)}</small>
      </span>
    </>
  );
  if (isBound)
    return (
      <button
        type="button"
        className={css.account}
        aria-pressed={withdrawal.withdrawMethod === way}
        onClick={() => withdrawal.selectWithdrawMethod(way)}
      >
        {title}
        <RadioIcon selected={withdrawal.withdrawMethod === way} type="buy" showUnchecked />
      </button>
    );
  return (
    <div className={css.account}>
      {title}
      <button
        type="button"
        className="btn low quiet line"
        disabled={isLoading}
        onClick={() => (error ? refresh() : withdrawal.bindPayment(way))}
      >
        {isLoading ? '查询中' : error ? '重试' : '去绑定'}
      </button>
    </div>
  );
});
