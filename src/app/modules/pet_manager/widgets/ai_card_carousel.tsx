import { nav } from '@/app/core/navigation/navigator';
import { intRule } from '@/app/core/utils/readers';
import { Carousel } from '@/app/core/widgets/carousel';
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
export const AiCardCarousel = ({ cards }: { cards: PetAiCardItem[] }) => (
  <div className={css.cards}>
    <Carousel dots="below">
      {cards.map((card, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the cards of an answer never change
        <div key={i} className={css.page}>
          <Card card={card} />
        </div>
      ))}
    </Carousel>
  </div>
);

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
