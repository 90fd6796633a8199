import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { type OrderButton, OrderCard } from '@/app/core/widgets/goods/order_card';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import type { ListingKind, MyListing } from '@/app/data/models/my_listing';
import bin from '@/assets/images/my_publish_delete.svg?raw';
import lens from '@/assets/images/my_publish_search.svg?raw';
import {
  type ListingAction,
  MyPublishCategory,
  MyPublishController,
  publishCategories,
} from '../controllers/my_publish_controller';
import css from './sales.module.css';

const words = Object.values(MyPublishCategory);

export const MyPublishView = observer(function MyPublishView() {
  const my = useController(MyPublishController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="我的发布"
        actions={
          <>
            <button type="button" aria-label="搜索" aria-pressed={my.isSearching} onClick={my.toggleSearch}>
              <Icon svg={lens} size={20} />
            </button>
            <button type="button" aria-label="全部删除" onClick={my.clearCurrent}>
              <Icon svg={bin} size={20} />
            </button>
          </>
        }
      />
      {my.isSearching && (
        <div className={css.search} ref={focusField}>
          <SearchLine
            controller={my.search}
            hintText="请搜索关键词"
            onSearch={my.submitSearch}
            submits
            look="gray"
          />
        </div>
      )}
      <Tabs words={words} chosen={my.place} onChoose={my.selectCategory}>
        {(place) => {
          const category = publishCategories[place];
          if (!category) return null;
          if (category === 'article') return <Articles />;
          return category === 'video' ? <Videos /> : <Shelves kind={category} />;
        }}
      </Tabs>
    </div>
  );
});

/** Focuses the search field as soon as it is shown. */
const focusField = (box: HTMLElement | null) => box?.querySelector('input')?.focus();

const Nothing = observer(function Nothing() {
  const { keyword, toggleSearch, isOn } = useController(MyPublishController);
  if (keyword)
    return (
      <EmptyState text={`没有找到“${keyword}”`}>
        <button type="button" className="btn low" onClick={toggleSearch}>
          清除搜索
        </button>
      </EmptyState>
    );
  return (
    <EmptyState text="暂无发布内容">
      {isOn && (
        <button type="button" className="btn low" onClick={() => nav.push('/release/home')}>
          去发布
        </button>
      )}
    </EmptyState>
  );
});
const empty = <Nothing />;

const Shelves = observer(function Shelves({ kind }: { kind: ListingKind }) {
  const my = useController(MyPublishController);
  const list = my.listingsOf(kind, my.isOn);
  return (
    <>
      <div className={css.shelves}>
        <Tabs
          look="segments"
          words={my.shelfWords(kind)}
          chosen={my.isOn ? 0 : 1}
          onChoose={(place) => my.selectShelfStatus(place === 0)}
        />
      </div>
      <ScrollView key={String(my.isOn)} className="grow" onRefresh={my.refresh}>
        <InfiniteList
          key={my.keyword}
          list={list}
          rows={my.rowsOf(kind, my.isOn)}
          columns={1}
          empty={empty}
          itemBuilder={(item) => <Listing item={item} />}
        />
      </ScrollView>
    </>
  );
});

const onShelf: OrderButton<ListingAction>[] = [{ text: '降价' }, { text: '编辑' }, { text: '下架' }];
const inReview: OrderButton<ListingAction>[] = [{ text: '编辑' }];
const offShelf: OrderButton<ListingAction>[] = [
  { text: '删除', look: 'danger' },
  { text: '上架', look: 'main' },
];
const changing: OrderButton<ListingAction>[] = [{ text: '处理中' }];

const Listing = observer(function Listing({ item }: { item: MyListing }) {
  const { run, isPending } = useController(MyPublishController);
  const { title, note, pictures, price, isOn, isInReview, shareCount, viewCount, favoriteCount } = item;
  const seen = `曝光${shareCount}  浏览${viewCount}  收藏${favoriteCount}`;
  const buttonsOf = () => {
    if (isPending(item)) return changing;
    if (isInReview) return inReview;
    return isOn ? onShelf : offShelf;
  };
  return (
    <OrderCard
      image={pictures[0] ?? ''}
      size={60}
      title={title}
      lines={[note, isInReview ? '审核中，通过后邻居可见' : seen].filter(Boolean)}
      price={price.toFixed(2)}
      buttons={buttonsOf()}
      onButton={(text) => run(item, text)}
    />
  );
});

const Articles = observer(function Articles() {
  const my = useController(MyPublishController);
  return (
    <ScrollView className="grow" onRefresh={my.refresh}>
      <InfiniteList
        key={my.keyword}
        list={my.postsOf('article')}
        columns={1}
        empty={empty}
        itemBuilder={({ id, title, description, coverUrl, createTime, createdAt }) => (
          <button
            type="button"
            className={`press ${css.article}`}
            onClick={() => nav.push('/imgt/detail', { id })}
          >
            <time className="num">{(createTime || createdAt).slice(0, 10)}</time>
            <b className="cut-2">{title || description}</b>
            <NetImage url={coverUrl} width={120} height={120} />
          </button>
        )}
      />
    </ScrollView>
  );
});

const Videos = observer(function Videos() {
  const my = useController(MyPublishController);
  return (
    <ScrollView className="grow" onRefresh={my.refresh}>
      <InfiniteList
        key={my.keyword}
        list={my.postsOf('video')}
        columns={3}
        gap={5}
        empty={empty}
        itemBuilder={({ id, title, description, coverUrl }) => (
          <button
            type="button"
            className={`press ${css.video}`}
            onClick={() => nav.push('/square/video/info', id)}
          >
            <NetImage url={coverUrl} width="100%" height="100%" />
            <span className="cut">{title || description}</span>
          </button>
        )}
      />
    </ScrollView>
  );
});
