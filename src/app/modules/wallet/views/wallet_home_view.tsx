import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { crystals } from '@/app/core/utils/point_names';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { PartsRetryLine } from '@/app/core/widgets/retry_line';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { profileFallbacks } from '@/app/data/models/community_stats_model';
import arrow from '@/assets/images/arrow_right.svg?raw';
import back from '@/assets/images/back.svg?raw';
import diamond from '@/assets/images/diamond.svg?raw';
import bigDiamond from '@/assets/images/diamond_fill.svg?raw';
import mascot from '@/assets/images/pet/ic_mascot_peek.webp';
import details from '@/assets/images/wallet_details.svg?raw';
import recharge from '@/assets/images/wallet_recharge.svg?raw';
import withdraw from '@/assets/images/wallet_withdraw.svg?raw';
import { WalletController } from '../controllers/wallet_controller';
import css from './wallet_home_view.module.css';

const ways = [
  { word: '充值', icon: recharge, route: '/wallet/recharge' },
  { word: '提现', icon: withdraw, route: '/wallet/withdraw' },
  { word: '余额明细', icon: details, route: '/wallet/details' },
];

export const WalletHomeView = observer(function WalletHomeView() {
  const wallet = useController(WalletController);
  // Reload on return, as neighbours may have paid the resident meanwhile.
  const entry = useEntry();
  useEffect(() => onReturn(entry, wallet.refresh), [entry, wallet]);
  const { owner } = wallet;
  const balance = wallet.balance.value;
  return (
    <div className="screen">
      <ScrollView className="grow" onRefresh={wallet.loadWalletOverview}>
        <header className={css.head}>
          <button type="button" className={css.back} aria-label="返回" onClick={() => nav.back()}>
            <Icon svg={back} size={22} />
            <h1>我的钱包</h1>
          </button>
          <div className={css.me}>
            <FallbackPicture src={owner?.avatarUrl ?? ''} />
            <div className="grow">
              <b className="cut">{owner?.displayName ?? profileFallbacks.name}</b>
              {(balance ? balance.isVerified : !wallet.balance.error) && (
                // Invisible until the balance has loaded, so that nothing moves when it appears.
                <i style={{ visibility: balance ? 'visible' : 'hidden' }}>已认证</i>
              )}
              <PartsRetryLine of={[wallet.balance, wallet.todayIncome]} />
            </div>
          </div>
          <img className={css.mascot} src={mascot} alt="" />
          <div className={css.stats}>
            <Figure
              yuan={balance?.availableBalanceYuan}
              label="余额"
              onTap={() => nav.push('/wallet/balance')}
            />
            <Figure
              yuan={wallet.todayIncome.value?.totalIncomeYuan}
              label="今日收益"
              onTap={wallet.goIncomeDetails}
            />
          </div>
        </header>
        <button
          type="button"
          className={`press ${css.gems}`}
          onClick={() => nav.push('/wallet/crystal-details')}
        >
          <p>
            <Icon svg={diamond} size={22} />
            可用{crystals}
            <span>
              {crystals}明细
              <Icon svg={arrow} size={16} color="currentColor" />
            </span>
          </p>
          <b className="num">{balance?.loveBeanBalance ?? '--'}</b>
          <small className="num">
            {balance?.loveBeanBalanceYuan.trim()
              ? `约 ¥${balance.loveBeanBalanceYuan.trim()}`
              : '折合金额 --'}
          </small>
          <Icon svg={bigDiamond} className={css.shine} />
        </button>
        <nav className={css.ways}>
          {ways.map(({ word, icon, route }) => (
            <button key={word} type="button" className="press" onClick={() => nav.push(route)}>
              <Icon svg={icon} size={24} color="var(--teal-ink)" />
              {word}
            </button>
          ))}
        </nav>
      </ScrollView>
    </div>
  );
});

interface FigureProps {
  /** "--" until it has loaded, as a 0 would look real. */
  yuan?: string;
  label: string;
  onTap: () => void;
}

const Figure = ({ yuan = '--', label, onTap }: FigureProps) => (
  <button type="button" className="press" onClick={onTap}>
    <b className="num">
      {yuan}
      <small>元</small>
    </b>
    <span>
      {label}
      <Icon svg={arrow} size={15} />
    </span>
  </button>
);
