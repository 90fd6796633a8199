import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { PayWays } from '@/app/core/payment/pay_ways';
import { giftCrystals } from '@/app/core/utils/point_names';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { MallDiscountBuyController } from '../controllers/mall_discount_buy_controller';
import css from './mall_discount_buy_page.module.css';

const sum = (fen: number) => (fen % 100 ? (fen / 100).toFixed(2) : String(fen / 100));

export const MallDiscountBuyPage = observer(function MallDiscountBuyPage() {
  const page = useController(MallDiscountBuyController);
  const { shop, amount, discount, due, reward, way, submitDiscountBuy } = page;
  const rules = shop.discounts.flatMap(({ label }) => label || []);
  const keepAmount = (text: string) => {
    amount.text = /^\d{0,6}(\.\d{0,2})?/.exec(text)?.[0] ?? '';
  };
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="优惠买单"
        actions={
          <button type="button" onClick={() => nav.push('/mall/discount-explain')}>
            优惠说明
          </button>
        }
      />
      <ScrollView className="grow" inert={submitDiscountBuy.isRunning}>
        <Block title={shop.name}>
          <span className={css.label}>买单金额</span>
          <div className={css.amount}>
            <span>¥</span>
            <TextField
              controller={amount}
              hintText="询问服务员后输入"
              label="买单金额"
              keyboardType="decimal"
              className="num"
              onChanged={keepAmount}
            />
          </div>
        </Block>
        <Block>
          <BlockRow label="优惠额度">
            <span className={css.rules}>
              {rules.map((rule) => (
                <span key={rule}>{rule}</span>
              ))}
              {rules.length === 0 && '暂无优惠'}
            </span>
          </BlockRow>
          <BlockRow label="满减" value={`已优惠${sum(discount)}`} isPrice />
          <BlockRow
            label="赠送"
            value={`${reward.value?.due === due ? reward.value.li : 0}${giftCrystals}`}
          />
          <BlockRow label="实付金额" value={`¥${sum(due)}`} isPrice />
        </Block>
        <Block title="支付方式">
          <PayWays
            chosen={way}
            onChoose={page.selectPayMethod}
            disabled={submitDiscountBuy.isRunning}
            type=""
          />
        </Block>
      </ScrollView>
      <BottomBtn text="立即支付" onTap={submitDiscountBuy} />
    </div>
  );
});
