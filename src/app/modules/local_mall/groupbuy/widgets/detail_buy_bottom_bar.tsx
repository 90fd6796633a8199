import { observer } from 'mobx-react-lite';
import { AskButton } from '@/app/core/widgets/goods/ask_button';
import { FootBar } from '@/app/core/widgets/sum_bar';
import orders from '@/assets/images/groupbuy_tab_order.svg?raw';
import type { LocalMallGroupbuyDetailController } from '../controllers/local_mall_groupbuy_detail_controller';
import css from './detail_buy_bottom_bar.module.css';

interface Props {
  product: LocalMallGroupbuyDetailController;
  price?: string;
}

/** The bottom bar of a group-buying product, with buttons for the resident's orders and to join the group. */
export const DetailBuyBottomBar = observer(function DetailBuyBottomBar({ product, price }: Props) {
  const { detail, onBuyTap, onOrderTap } = product;
  const { value } = detail;
  return (
    <FootBar>
      <AskButton icon={orders} text="订单" onTap={onOrderTap} />
      {value && (
        <button
          type="button"
          className={`btn ${css.join}`}
          data-over={value.isGroupEnded}
          disabled={!value.canJoinGroup}
          onClick={onBuyTap}
        >
          {!value.isGroupEnded && <b className="num">¥{price ?? value.bottomPriceText}</b>}
          {value.bottomActionText}
        </button>
      )}
    </FootBar>
  );
});
