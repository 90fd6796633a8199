import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { payApps, wayNames } from '@/app/data/providers/pay';
import balance from '@/assets/images/mall_pay_account.webp';
import alipay from '@/assets/images/mall_pay_alipay.webp';
import wechat from '@/assets/images/mall_pay_wechat.webp';
import css from './pay_ways.module.css';

/** An app that takes payments. */
export type PayApp = 'wechat' | 'alipay';
export type PayWay = 'balance' | PayApp;

const icons: Record<PayWay, string> = { balance, wechat, alipay };

interface Props<Way extends PayWay> {
  /** In their order on the page; all by default. */
  ways?: Way[];
  /** Replaces names in `wayNames`. */
  names?: Partial<Record<PayWay, string>>;
  /** Undefined until the resident has chosen. */
  chosen?: Way;
  onChoose: (way: Way) => void;
  /** While a payment runs. */
  disabled?: boolean;
  /** The colour of the selection mark, as in `RadioIcon`. */
  type?: 'buy' | '';
}

/** Rows to choose how to pay. The card around them belongs to the page. */
export const PayWays = <Way extends PayWay>(props: Props<Way>) => {
  const {
    ways = ['balance', ...payApps] as Way[],
    names = {},
    chosen,
    onChoose,
    disabled,
    type = 'buy',
  } = props;
  return (
    <div role="radiogroup" aria-label="支付方式" className={css.ways} data-ways="">
      {ways.map((way) => (
        // biome-ignore lint/a11y/useSemanticElements: a whole row is tapped
        <button
          key={way}
          type="button"
          className="press"
          role="radio"
          aria-checked={way === chosen}
          disabled={disabled}
          onClick={() => onChoose(way)}
        >
          <img src={icons[way]} alt="" />
          <span>{names[way] ?? wayNames[way]}</span>
          <RadioIcon selected={way === chosen} type={type} showUnchecked />
        </button>
      ))}
    </div>
  );
};
