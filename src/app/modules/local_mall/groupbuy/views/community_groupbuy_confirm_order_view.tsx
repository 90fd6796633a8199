import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { PayWays } from '@/app/core/payment/pay_ways';
import { formatPrice } from '@/app/core/utils/common';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { Chips } from '@/app/core/widgets/chips';
import { askBelow } from '@/app/core/widgets/choice_menu';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Counter } from '@/app/core/widgets/element/counter';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { usePartsAutoRetry } from '@/app/core/widgets/use_auto_retry';
import icon from '@/assets/brand/app-icon.svg';
import arrow from '@/assets/images/arrow_down.svg?raw';
import pin from '@/assets/images/icon_orange_location.svg?raw';
import { BeansFact } from '../../widgets/savings';
import { CommunityGroupbuyConfirmOrderController } from '../controllers/community_groupbuy_confirm_order_controller';
import css from './community_groupbuy_confirm_order_view.module.css';

export const CommunityGroupbuyConfirmOrderView = observer(function CommunityGroupbuyConfirmOrderView() {
  const order = useController(CommunityGroupbuyConfirmOrderController);
  const { product, options, quantity, remark, beans, way, payablePrice, submit } = order;
  usePartsAutoRetry([order.addresses.book, order.delivery.fee, beans.quote]);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="确定订单" />
      <ScrollView className="grow">
        <Block>
          <ProductSummary
            size={130}
            image={product.images[0] ?? icon}
            title={product.title}
            notes={[options.specShortName]}
            price={`¥${yuanText(options.unitPrice)}`}
            count={<Counter value={quantity} onChanged={order.setQuantity} />}
          />
        </Block>
        {product.optionGroups.map(({ name, options: words }, group) => (
          <Block key={name} title={name || '规格'}>
            <Chips
              className={css.options}
              label={name || '规格'}
              words={words.map((word) => word || '--')}
              chosen={options.chosen[group] ?? 0}
              onChoose={(option) => order.selectSpecOption(group, option)}
            />
          </Block>
        ))}
        {product.optionGroups.length === 0 && (
          <Block title={options.specSectionTitle}>
            <Chips
              className={css.options}
              label={options.specSectionTitle}
              words={[options.specShortName || '规格']}
              chosen={0}
              onChoose={() => {}}
            />
          </Block>
        )}
        <Delivery />
        <Block>
          <BeansFact beans={beans} />
          <BlockRow label="商品金额" value={`¥${yuanText(order.goodsTotal)}`} />
        </Block>
        <Block>
          <FormRow label="备注" controller={remark} hintText="最多20个字" maxLength={20} />
        </Block>
        <Block title="支付方式">
          <PayWays chosen={way} onChoose={order.selectPayType} disabled={submit.isRunning} />
        </Block>
      </ScrollView>
      <footer className={css.foot}>
        <button type="button" className="press" disabled={submit.isRunning} onClick={() => submit()}>
          <span className="num">
            合计 <b>¥{formatPrice(payablePrice / 100)}</b>
          </span>
          <b>{submit.isRunning ? '支付中...' : '立即支付'}</b>
        </button>
      </footer>
    </div>
  );
});

/** Pick-up or delivery, with the recipient, the place, the time and the fee. */
const Delivery = observer(function Delivery() {
  const order = useController(CommunityGroupbuyConfirmOrderController);
  const { product, addresses, delivery } = order;
  const { types, type, isDelivered, distanceText, feeText, fee } = delivery;
  const { chosen, book } = addresses;
  const person = chosen ? `${chosen.who} ${chosen.phone}` : book.isLoading ? '加载中...' : '请选择地址';
  const chooseKind = async ({ currentTarget }: MouseEvent<HTMLButtonElement>) => {
    const options = types.map(({ code, name }) => ({ value: code, label: name }));
    const code = await askBelow(currentTarget, { options, chosen: type });
    if (code !== undefined) delivery.choose(code);
  };
  return (
    <>
      <Block>
        <button type="button" className={`press ${css.kind}`} onClick={chooseKind}>
          <span className="grow">提货方式</span>
          {types.find(({ code }) => code === type)?.name ?? '自提'}
          <Icon svg={arrow} size={16} />
        </button>
      </Block>
      <Block>
        <BlockRow
          label={isDelivered ? '收货人' : '提货人'}
          value={person}
          onTap={() => nav.push('/mall/address-select')}
        >
          <span className={css.change}>切换</span>
        </BlockRow>
        <BlockRow
          label={isDelivered ? '收货地址' : '自提点'}
          value={(isDelivered ? chosen?.doorText : product.siteName || product.address) || '请选择地址'}
        />
        <div className={css.site}>
          <Icon svg={pin} size={18} />
          <div className="grow">
            <p>{product.address || '请选择地址'}</p>
            {distanceText && <p className={`num ${css.way}`}>{distanceText}</p>}
            <p className="num">
              {product.arrivalDateStr
                ? `预计${product.arrivalDateStr}到达`
                : '今天23点前下单,预计明天16点前到达自提点'}
            </p>
          </div>
        </div>
        {isDelivered && (
          <BlockRow label="配送费" value={feeText} onTap={fee.error ? fee.refresh : undefined} />
        )}
      </Block>
    </>
  );
});
