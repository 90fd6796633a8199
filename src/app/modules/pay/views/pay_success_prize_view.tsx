import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import back from '@/assets/images/back.svg?raw';
import { PaySuccessPrizeController } from '../controllers/pay_success_prize_controller';
import css from './pay_success_prize_view.module.css';

export const PaySuccessPrizeView = () => {
  const paid = useController(PaySuccessPrizeController);
  return (
    <div className={`screen ${css.page}`}>
      <ScrollView className="grow">
        <header className={css.header}>
          <button type="button" aria-label="返回" onClick={paid.finish}>
            <Icon svg={back} size={22} color="currentColor" />
          </button>
          <h1>支付成功</h1>
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="m6.5 12.4 3.7 3.7 7.3-7.6" />
          </svg>
          <p>订单已支付完成</p>
        </header>
        <section className={`${css.card} ${css.amount}`}>
          <p>支付金额</p>
          <b className="num">¥{paid.amountText || '--'}</b>
        </section>
        {paid.facts.length > 0 && (
          <dl className={css.card}>
            {paid.facts.map(([label, value]) => (
              <div key={label}>
                <dt>{label}</dt>
                <dd>{value}</dd>
              </div>
            ))}
          </dl>
        )}
        <footer className={css.ways}>
          <button type="button" className="btn buy wide" onClick={paid.finish}>
            完成
          </button>
          <button type="button" onClick={paid.goHome}>
            返回首页
          </button>
        </footer>
      </ScrollView>
    </div>
  );
};
