import { observer } from 'mobx-react-lite';
import { yuanText } from '@/app/core/payment/money';
import { crystals } from '@/app/core/utils/point_names';
import { BlockRow } from '@/app/core/widgets/block';
import { Switch } from '@/app/core/widgets/switch';
import type { ChosenCoupon } from '../controllers/chosen_coupon';
import type { LoveBeans } from '../controllers/love_beans';

interface Props {
  order: { coupon: ChosenCoupon; beans: LoveBeans };
}

/** What makes an order cheaper: a coupon of the shop, and the resident's points. */
export const Savings = observer(function Savings({ order }: Props) {
  const { coupon, beans } = order;
  return (
    <>
      <BlockRow
        label="专享优惠券"
        value={coupon.value?.confirmText ?? '选择优惠券'}
        isPrice
        onTap={coupon.choose}
      />
      <BeansFact beans={beans} />
    </>
  );
});

/** The switch to pay a part with points. */
export const BeansFact = observer(function BeansFact({ beans }: { beans: LoveBeans }) {
  const { quote, note, deduction, maxDeduction, isChecked, setLoveBeanChecked } = beans;
  return (
    <BlockRow
      label={`${crystals}抵扣`}
      note={note}
      value={deduction > 0 ? `-¥${yuanText(deduction)}` : ''}
      isPrice
    >
      {quote.error ? (
        <button type="button" className="btn mini quiet" onClick={quote.refresh}>
          重试
        </button>
      ) : (
        <Switch
          label={`${crystals}抵扣`}
          checked={isChecked}
          onChange={maxDeduction > 0 ? setLoveBeanChecked : undefined}
        />
      )}
    </BlockRow>
  );
});
