import { observer } from 'mobx-react-lite';
import { type MouseEvent, useEffect } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { askBelow } from '@/app/core/widgets/choice_menu';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { PartsRetryLine } from '@/app/core/widgets/retry_line';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { Yuan } from '@/app/core/widgets/yuan';
import type { WalletCardModel } from '@/app/data/models/wallet_models';
import arrow from '@/assets/images/arrow_right.svg?raw';
import { cardStates, cardStatusLabel, scopeLabel } from '../card_words';
import { WalletController } from '../controllers/wallet_controller';
import { CardLedger } from '../widgets/card_ledger';
import { CardRecharge } from '../widgets/card_recharge';
import css from './wallet_card_package_view.module.css';

const states = [...cardStates, { value: '', label: '全部卡片' }];

/** The cards that the resident has bought, and what is left on them. */
export const WalletCardPackageView = observer(function WalletCardPackageView() {
  const wallet = useController(WalletController);
  const { cards, cardStatusFilter } = wallet;
  const entry = useEntry();
  useEffect(() => {
    // The wallet's home page may have loaded the balance long ago.
    wallet.loadCardPackage();
    // The resident may have paid on another page or in another app.
    return onReturn(entry, wallet.loadCardPackage);
  }, [entry, wallet]);
  const chooseStatus = async ({ currentTarget }: MouseEvent) => {
    const status = await askBelow(currentTarget, { options: states, chosen: cardStatusFilter });
    if (status !== undefined) wallet.setCardStatusFilter(status);
  };
  const openLedger = () => {
    wallet.cardLedger.refresh();
    nav.sheet(() => <CardLedger list={wallet.cardLedger} />);
  };
  const openRecharge = () => nav.sheet((close) => <CardRecharge recharge={wallet.recharge} close={close} />);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="我的卡包" />
      <ScrollView className="grow" onRefresh={wallet.loadCardPackage}>
        <section className={css.summary}>
          卡包总余额
          <Yuan amount={wallet.balance.value?.availableBalanceYuan ?? '--'} />
          <PartsRetryLine of={[wallet.balance]} />
          <p>
            <span>{cards.value?.length ?? '--'} 张充值卡</span>
            <span>仅可用于平台消费</span>
          </p>
          <button type="button" onClick={openRecharge}>
            充值新卡
          </button>
        </section>
        <header className={css.header}>
          <h2>我的充值卡</h2>
          <button type="button" className={`reach ${css.filter}`} onClick={chooseStatus}>
            <svg viewBox="0 0 24 24" aria-hidden="true">
              <path d="M4 6h16M7 12h10M10 18h4" />
            </svg>
            {states.find(({ value }) => value === cardStatusFilter)?.label}
            <Icon svg={arrow} size={14} color="currentColor" className={css.down} />
          </button>
          <button type="button" className="reach" onClick={openLedger}>
            余额明细
            <Icon svg={arrow} size={14} color="currentColor" />
          </button>
        </header>
        <LoadedView
          of={cards}
          loading={<LoadingState shape="cards" rows={2} />}
          errorTexts={{ title: '卡包加载失败，请下拉重试', retryText: '重新加载' }}
        >
          {(all) =>
            all.length > 0 ? (
              all.map((card, i) => <Card key={card.cardNo || i} card={card} />)
            ) : (
              <EmptyState text="还没有充值卡">
                <small>充值后，卡片会显示在这里</small>
                <button type="button" className="btn low" onClick={wallet.loadCardPackage}>
                  重新加载
                </button>
              </EmptyState>
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});

const Card = ({ card }: { card: WalletCardModel }) => {
  const { scope, status, balance, paidAmount, expireAt } = card;
  const name = scopeLabel(scope);
  return (
    <article className={css.card}>
      <header>
        <h3>
          {name}
          <small className="tag">{name}</small>
        </h3>
        <span className="tag grey" data-active={status.toUpperCase() === 'ACTIVE' || undefined}>
          {cardStatusLabel(status)}
        </span>
      </header>
      <p className="num">
        <b>¥{yuanText(balance)}</b>
        <small>实付 ¥{yuanText(paidAmount)}</small>
      </p>
      <progress max={Math.max(1, paidAmount)} value={balance} aria-label="剩余" />
      <footer className="num">
        <span>{scope === 'GENERAL' ? '可用于全部服务' : `${name}适用订单可用`}</span>
        <span>{expireAt ? `至 ${expireAt}` : '长期有效'}</span>
      </footer>
    </article>
  );
};
