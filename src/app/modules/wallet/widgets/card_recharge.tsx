import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { Close } from '@/app/core/navigation/navigator';
import { yuanText } from '@/app/core/payment/money';
import { PayWays } from '@/app/core/payment/pay_ways';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { Facts } from '@/app/core/widgets/goods/facts';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import { payApps } from '@/app/data/providers/pay';
import type { WalletPaymentMethod } from '@/app/data/providers/wallet';
import { cardScopes, scopeLabel } from '../card_words';
import type { Recharge } from '../controllers/recharge';
import css from './card_recharge.module.css';
import { Tiers } from './tiers';

/** Buys a new card: how much, for what, and how it is paid. */
export const CardRecharge = observer(function CardRecharge(props: { recharge: Recharge; close: Close }) {
  const { recharge, close } = props;
  const [fen, setFen] = useState(recharge.rechargeTiers[0] as number);
  const [scope, setScope] = useState('GENERAL');
  const [way, setWay] = useState<WalletPaymentMethod>('wechat');
  const isRunning = recharge.start.isRunning;
  const submit = async () => {
    if (await recharge.start(fen, way, scope)) close();
  };
  return (
    <PickerSheet
      title="充值新卡"
      fitsContent
      footer={
        <BottomBtn
          text={isRunning ? '正在发起支付…' : `确认支付 ¥${yuanText(fen)}`}
          loading={isRunning}
          onTap={submit}
        />
      }
    >
      <div className={css.form} inert={isRunning}>
        <h3>选择充值金额</h3>
        <Tiers tiers={recharge.rechargeTiers} chosen={fen} onChoose={setFen} />
        <h3>选择卡适用范围</h3>
        <div className={css.scopes}>
          {cardScopes.map((one) => (
            <button key={one} type="button" aria-pressed={one === scope} onClick={() => setScope(one)}>
              {scopeLabel(one)}
            </button>
          ))}
        </div>
        <h3>支付方式</h3>
        <PayWays ways={payApps} names={{ alipay: '支付宝' }} type="" chosen={way} onChoose={setWay} />
        <div className={css.sum}>
          <Facts
            lines={[
              ['支付金额', <b key="sum">¥{yuanText(fen)}</b>],
              ['到账本金', `¥${yuanText(fen)}`],
            ]}
          />
          <p>充值成功并完成入账后可用；充值优惠不计入卡余额。</p>
        </div>
      </div>
    </PickerSheet>
  );
});
