import { observer } from 'mobx-react-lite';
import { amountText, formatPrice } from '@/app/core/utils/common';
import type { CardModel } from '@/app/data/models/card_model';
import shipped from '@/assets/images/tran_sale.webp';
import css from './card_item.module.css';
import { NetImage } from './net_image';
import { readAs } from './read_aloud';
import { UserHeader } from './user/user_header';
import { Yuan } from './yuan';

interface Props {
  model: CardModel;
  onTap: (model: CardModel) => void;
  /** Called instead of `model.reaction.toggleLike`. */
  onLike?: () => void;
  showPrice?: boolean;
  showLike?: boolean;
}

/** A post, listing or product as a card among others, usually in an `InfiniteList`. */
export const CardItem = observer(function CardItem({ model, onTap, onLike, showPrice, showLike }: Props) {
  return (
    <article className={css.card}>
      <NetImage url={model.image} width="100%" height={150} />
      <button type="button" className={css.title} onClick={() => onTap(model)}>
        <span className="cut-2">
          {model.isShip && <img src={shipped} alt="包邮" />}
          {model.title}
        </span>
      </button>
      {showPrice && <Price model={model} />}
      <footer className={css.publisher}>
        {model.userInfo && <UserHeader user={model.userInfo} />}
        {showLike && (
          <button
            type="button"
            className={`reach num ${css.like}`}
            aria-label={`喜欢 ${model.reaction.likeCount}`}
            aria-pressed={model.reaction.isLiked}
            onClick={onLike ?? model.reaction.toggleLike}
          >
            <i className={css.heart} />
            {String(model.reaction.likeCount)}
          </button>
        )}
      </footer>
    </article>
  );
});

const Price = observer(({ model: { price, salePrice = 0, reaction } }: { model: CardModel }) => (
  <p className={`num ${css.price}`}>
    {price === undefined ? '价格待确认' : <Yuan amount={amountText(price)} />}
    {salePrice > 0 ? (
      <s {...readAs(`原价${salePrice}元`)} className="cut">
        {formatPrice(salePrice)}
      </s>
    ) : (
      <span className="cut">{`${String(reaction.favoriteCount)}人想要`}</span>
    )}
  </p>
));
