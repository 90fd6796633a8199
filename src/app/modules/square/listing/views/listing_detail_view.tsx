import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { useEntry } from '@/app/core/navigation/use_controller';
import { decimalText, formatPrice } from '@/app/core/utils/common';
import { parseInt64 } from '@/app/core/utils/json_value';
import { AttrBlock } from '@/app/core/widgets/detail/attr_block';
import { DetailBackBar } from '@/app/core/widgets/detail/detail_back_bar';
import { DetailBottomBar } from '@/app/core/widgets/detail/detail_bottom_bar';
import { FeedbackBlock } from '@/app/core/widgets/detail/feedback_block';
import { PlatformRules } from '@/app/core/widgets/detail/platform_rules';
import { PriceTag } from '@/app/core/widgets/detail/price_tag';
import { UserInfoLine } from '@/app/core/widgets/detail/user_info_line';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { showPictures } from '@/app/core/widgets/picture/picture_viewer';
import { readAs } from '@/app/core/widgets/read_aloud';
import { RetryLine } from '@/app/core/widgets/retry_line';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { shareLink } from '@/app/core/widgets/share/share_link';
import { LoadingState } from '@/app/core/widgets/states';
import type { Listing } from '@/app/data/models/listing';
import type { ListingKind } from '@/app/data/models/my_listing';
import { ListingDetailController } from '../controllers/listing_detail_controller';
import { listingPages } from '../listing_pages';
import css from './listing.module.css';

/** In pixels: this close to the end, older messages are fetched. */
const nearEnd = 120;

export const ListingDetailView = observer(function ListingDetailView({ kind }: { kind: ListingKind }) {
  const { args } = useEntry<'/house/detail'>();
  const [page] = useState(() => new ListingDetailController(kind, parseInt64(String(args)) ?? 0));
  const { listing, messages } = page;
  const { detail, banner, isSold } = listingPages[kind];
  const { value } = listing;
  const wasNearEnd = useRef(false);
  return (
    <div className="screen">
      <ScrollView
        className={`grow ${css.page}`}
        onRefresh={page.refreshData}
        onScroll={({ currentTarget: { scrollTop, clientHeight, scrollHeight } }) => {
          const isNearEnd = scrollTop + clientHeight > scrollHeight - nearEnd;
          // A failed request isn't repeated while the page stays there: the `RetryLine` moves it, which leads here again.
          if (isNearEnd && !(wasNearEnd.current && messages.list.error)) messages.list.loadMore();
          wasNearEnd.current = isNearEnd;
        }}
      >
        <DetailBackBar link={value && shareLink(detail, value.id)} />
        <LoadedView of={listing} loading={<LoadingState shape="cards" />}>
          {(shown) => (
            <div className={css.blocks}>
              <DetailBlock listing={shown} />
              {banner && <img className={css.banner} src={banner} alt="" />}
              {shown.pictures.length > 0 && (
                <div className={css.pictures}>
                  {shown.pictures.map((url, i) => (
                    <button
                      key={url}
                      type="button"
                      aria-label={`查看第${i + 1}张图片`}
                      onClick={() => showPictures(shown.pictures, i)}
                    >
                      <NetImage url={url} width="100%" height={200} fit="fitWidth" />
                    </button>
                  ))}
                </div>
              )}
              <FeedbackBlock
                about={shown.reaction}
                comments={messages.list.items}
                controller={messages.text}
                onSend={messages.send}
              >
                <RetryLine
                  hasFailed={messages.list.error !== ''}
                  isLoading={messages.list.isLoading}
                  onRetry={messages.list.retry}
                />
              </FeedbackBlock>
            </div>
          )}
        </LoadedView>
      </ScrollView>
      {value && (
        <DetailBottomBar
          likeCount={value.reaction.likeCount}
          collectCount={value.reaction.favoriteCount}
          isLike={value.reaction.isLiked}
          isCollect={value.reaction.isFavorite}
          onLike={value.reaction.toggleLike}
          onCollect={value.reaction.toggleFavorite}
          onChat={page.toChat}
          showBuy={isSold && value.isOn}
          onBuy={page.toBuy}
        />
      )}
    </div>
  );
});

const DetailBlock = observer(function DetailBlock({ listing }: { listing: Listing }) {
  const { kind, price, originalPrice, rating, reaction, viewCount, title, description } = listing;
  const { columns, rules } = listingPages[kind];
  return (
    <section className={`card ${css.facts}`}>
      <UserInfoLine user={listing.owner} />
      <div className={`num ${css.price}`}>
        {price ? <PriceTag price={price} /> : '价格待确认'}
        {originalPrice > 0 && <s {...readAs(`原价${originalPrice}元`)}>￥{formatPrice(originalPrice)}</s>}
        <span>
          {/* A job begins with 0, before anybody could rate it. */}
          {kind === 'job'
            ? rating > 0 && `好评${decimalText(rating)}%`
            : `${reaction.likeCount}想要 | ${viewCount}浏览`}
        </span>
      </div>
      {!listing.isOn && <b className={css.gone}>已售出或已下架</b>}
      {/* Most titles are the beginning of the description and needn't be shown twice. */}
      {!description.startsWith(title) && <h1>{title}</h1>}
      <p>{description}</p>
      <AttrBlock attrs={listing.propertyList} columnCount={columns} />
      <PlatformRules {...rules} />
    </section>
  );
});
