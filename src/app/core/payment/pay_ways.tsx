import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import balance from '@/assets/images/mall_pay_account.webp';
import alipay from '@/assets/images/mall_pay_alipay.webp';
import wechat from '@/assets/images/mall_pay_wechat.webp';
import css from './pay_ways.module.css';

export type PayWay = 'balance' | 'wechat' | 'alipay';

const icons = { balance, wechat, alipay };
const usualNames = { balance: '账号支付', wechat: '微信支付', alipay: '支付宝支付' };

interface Props {
  /** In their order on the page. */
  ways?: PayWay[];
  /** Replaces the names "账号支付", "微信支付" and "支付宝支付". */
  names?: Partial<Record<PayWay, string>>;
  /** Undefined until the resident has chosen. */
  chosen?: PayWay;
  onChoose: (way: PayWay) => void;
  /** While a payment runs. */
  disabled?: boolean;
  /** The colour of the selection mark, as in `RadioIcon`. */
  type?: 'buy' | '';
}

/** Rows to choose how to pay. The card around them belongs to the page. */
export const PayWays = (props: Props) => {
  const {
    ways = ['balance', 'wechat', 'alipay'],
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
          <span>{names[way] ?? usualNames[way]}</span>
          <RadioIcon selected={way === chosen} type={type} showUnchecked />
        </button>
      ))}
    </div>
  );
};
