/*
 * Shows one recommended card from the navigation arguments: a picture with its main texts, then a
 * table of every non-blank field in the raw server data, then a button to the original page. The
 * outer view checks the arguments and falls back to an empty state, and only a card that passes
 * reaches `Detail`. The table is built from `raw` alone, so a value can appear both in the top
 * panel and in the table.
 */
import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { encodeJson, isMap } from '@/app/core/utils/json_value';
import { nameOf } from '@/app/core/utils/readers';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { useBrokenPicture } from '@/app/core/widgets/use_auto_retry';
import mascot from '@/assets/images/pet/ic_mascot_chat.webp';
import type { PetAiCardItem } from '../data/pet_assistant_models';
import css from './pet_ai_card_detail_view.module.css';

/** The server's field names for each label. */
const factNames = {
  名称: ['title', 'name', 'productName', 'spotName', 'activityName'],
  简介: ['subtitle', 'desc', 'description'],
  内容: ['content'],
  地址: ['address', 'location'],
  城市: ['city'],
  区县: ['district'],
  距离: ['distance'],
  开放时间: ['openTime', 'openingHours', 'openHours'],
  营业时间: ['businessHours', 'hours'],
  电话: ['phone', 'tel', 'telephone', 'mobile'],
  时间: ['time', 'date', 'startTime'],
  结束时间: ['endTime'],
  价格: ['price', 'amount', 'salePrice'],
  门票: ['ticketPrice', 'ticket'],
  评分: ['rating', 'score'],
  等级: ['level'],
  标签: ['tag', 'tags', 'label'],
  类型: ['type', 'typeName', 'category'],
  编号: ['id', 'productId', 'goodsId'],
  店铺: ['shopName', 'merchantName', 'storeName', 'tenantName'],
  店铺编号: ['tenantId', 'merchantId', 'shopId', 'storeId'],
  图片: ['image', 'imageUrl', 'cover', 'pic', 'avatar'],
  链接: ['detailUrl', 'linkUrl', 'url', 'webUrl', 'jumpUrl'],
};

/** What the assistant knows about something it recommended. */
export const PetAiCardDetailView = () => {
  const card = useEntry<'/pet-manager/ai-card-detail'>().args;
  // Both the card and its `raw` must be maps, because `Detail` lists the entries of `raw`. Without
  // a card, or with an empty title, the app bar falls back to its fixed heading.
  const isCard = isMap(card) && isMap(card.raw);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={(isCard && card.title) || '卡片详情'} />
      {isCard ? <Detail card={card} /> : <EmptyState text="暂无详情数据" />}
    </div>
  );
};

/**
 * A component of its own, because its hook needs the card's image and React doesn't allow a hook
 * to be called only on some draws.
 */
const Detail = ({ card }: { card: PetAiCardItem }) => {
  // The text fields must be strings, since they are trimmed before use; a blank one leaves its
  // part out or, for the image, brings up the mascot.
  const { title, subtitle, image, price, tag, detailUrl, raw } = card;
  const [isBroken, onError] = useBrokenPicture(image);
  // Objects and arrays become JSON, null and undefined become empty text, and blank values are
  // dropped. So { price: 0, city: null, tags: ['a'] } gives two rows: price '0' and the encoded
  // tags. Zero survives because the filter tests the text, not the value.
  const facts = Object.entries(raw)
    .map(
      ([name, value]) => [name, value instanceof Object ? encodeJson(value) : String(value ?? '')] as const,
    )
    .filter(([, value]) => value.trim());
  // A field that `factNames` doesn't know is listed under its own server name. Rows are keyed by
  // that server name, not by the label, because two fields such as `phone` and `tel` belong to the
  // same label.
  return (
    <ScrollView className={`grow ${css.detail}`}>
      <section className="panel">
        <div className={css.picture}>
          {image.trim() && !isBroken ? (
            <img className={css.photo} src={image} alt="" onError={onError} />
          ) : (
            <img src={mascot} alt="" />
          )}
        </div>
        <div className={css.texts}>
          {tag.trim() && <span className="tag">{tag}</span>}
          <h2>{title || '推荐内容'}</h2>
          {subtitle.trim() && <p>{subtitle}</p>}
          {price.trim() && <b className="num">{price}</b>}
        </div>
      </section>
      {facts.length > 0 && (
        <section className={`panel ${css.facts}`}>
          <h3>详细信息</h3>
          <dl>
            {facts.map(([name, value]) => (
              <div key={name}>
                <dt>{nameOf(factNames, name) ?? name}</dt>
                <dd>{value}</dd>
              </div>
            ))}
          </dl>
        </section>
      )}
      {detailUrl.trim() && (
        <button
          type="button"
          className="btn wide"
          onClick={() => nav.push('/common/web', { title: title || '详情链接', url: detailUrl })}
        >
          打开原详情
        </button>
      )}
    </ScrollView>
  );
};
