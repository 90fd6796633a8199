import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { intRule } from '@/app/core/utils/readers';
import { NetImage } from '@/app/core/widgets/net_image';
import small from '@/assets/images/pet/ic_mascot_small.webp';
import type { PetAiCardItem } from '../data/pet_assistant_models';
import css from './ai_card_carousel.module.css';

const id = intRule({ pick: 'readable' });
const productId = id('productId', 'product_id', 'goodsId', 'goods_id', 'id');
const tenantId = id('tenantId', 'tenant_id', 'merchantId', 'shopId', 'storeId');

const open = ({ raw }: PetAiCardItem) =>
  nav.push('/mall/group-detail', { productId: productId(raw) || tenantId(raw), tenantId: tenantId(raw) });

/** What the assistant recommends with an answer, one card in view and the next one peeking in. */
export function AiCardCarousel({ cards }: { cards: PetAiCardItem[] }) {
  const [current, setCurrent] = useState(0);
  return (
    <>
      <div
        className={css.cards}
        onScroll={({ currentTarget: { scrollLeft, scrollWidth, clientWidth } }) =>
          setCurrent(Math.round((scrollLeft / Math.max(1, scrollWidth - clientWidth)) * (cards.length - 1)))
        }
      >
        {cards.map((card, i) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the cards of an answer never change
          <Card key={i} card={card} />
        ))}
      </div>
      {cards.length > 1 && (
        <div className={css.dots}>
          {cards.map((_, i) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: one dot for each card
            <i key={i} data-on={i === current || undefined} />
          ))}
        </div>
      )}
    </>
  );
}

const Card = ({ card }: { card: PetAiCardItem }) => (
  <button type="button" className={css.card} onClick={() => open(card)}>
    <div className={css.picture}>
      {card.image ? <NetImage url={card.image} width="100%" height="100%" /> : <img src={small} alt="" />}
    </div>
    <div className={css.texts}>
      {card.tag.trim() && <span className={css.tag}>{card.tag}</span>}
      <h3 className="cut-2">{card.title || '推荐内容'}</h3>
      {card.subtitle && <p className="cut">{card.subtitle}</p>}
      <footer>
        {card.price ? <b className="num">{card.price}</b> : <b className={css.teal}>点击查看详情</b>}
        <span>详情</span>
      </footer>
    </div>
  </button>
);
