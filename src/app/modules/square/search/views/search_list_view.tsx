import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { openPost } from '@/app/core/navigation/open_post';
import { useController } from '@/app/core/navigation/use_controller';
import { CardItem } from '@/app/core/widgets/card_item';
import { ProductCard } from '@/app/core/widgets/goods/product_card';
import { HeaderBg } from '@/app/core/widgets/header_bg';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import { FollowBtn } from '@/app/core/widgets/user/follow_btn';
import { UserHeader } from '@/app/core/widgets/user/user_header';
import type { ActivityModel } from '@/app/data/models/activity_model';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import { TokenService } from '@/app/data/services/token_service';
import { resultTabs, SearchListController } from '../controllers/search_list_controller';
import css from '../widgets/search.module.css';
import { TopBar } from '../widgets/top_bar';

const again = { retryText: '重新加载' };
const nothing = <EmptyState text="没有找到相关内容，换个词试试" />;

/** The search results, with a tab for each kind. */
export const SearchListView = observer(function SearchListView() {
  const found = useController(SearchListController);
  const results: (() => ReactNode)[] = [
    () => (
      <InfiniteList
        list={found.articles}
        empty={nothing}
        itemBuilder={(card) => <CardItem model={card} onTap={openPost} showLike />}
      />
    ),
    () => (
      <InfiniteList
        list={found.videos}
        empty={nothing}
        itemBuilder={(card) => <CardItem model={card} onTap={openPost} showLike />}
      />
    ),
    () => (
      <InfiniteList
        list={found.products}
        empty={nothing}
        itemBuilder={(product) => (
          <ProductCard
            product={product}
            onTap={() => nav.push('/local-mall/groupbuy/detail', { id: product.productId })}
          />
        )}
      />
    ),
    () => (
      <InfiniteList
        list={found.residents}
        columns={1}
        gap={0}
        empty={<EmptyState text="没有更多了" />}
        errorTexts={again}
        itemBuilder={(user) => <ResidentRow user={user} />}
      />
    ),
    () => (
      <InfiniteList
        list={found.activities}
        columns={1}
        empty={<EmptyState text="暂无活动" />}
        errorTexts={again}
        itemBuilder={(activity) => <ActivityRow activity={activity} />}
      />
    ),
  ];
  return (
    <div className={`screen ${css.page}`}>
      <HeaderBg />
      <TopBar controller={found.text} onSearch={found.handleSearchTap} />
      <Tabs words={resultTabs} chosen={found.tab} onChoose={found.handleTabChanged}>
        {(tab) => (
          <ScrollView className={`grow ${css.results}`} onRefresh={found.refreshCurrentTab}>
            {results[tab]?.()}
          </ScrollView>
        )}
      </Tabs>
    </div>
  );
});

const ResidentRow = ({ user }: { user: UserInfoModel }) => (
  <div className={css.resident}>
    <UserHeader user={user} />
    {user.userId !== TokenService.userId && <FollowBtn publisherUser={user} width={70} />}
  </div>
);

const ActivityRow = ({ activity }: { activity: ActivityModel }) => (
  <button
    type="button"
    className={`card press ${css.activity}`}
    onClick={() => nav.push('/square/community/act', activity.id)}
  >
    <span className="grow">
      <b className="cut">{activity.displayName}</b>
      <span className={css.about}>{activity.activityContent}</span>
      <small className="num">
        {activity.creatorName}　{activity.createTime.slice(0, 16)}
      </small>
    </span>
    {activity.pathListList.slice(0, 2).map((url) => (
      <span key={url} className={css.thumb}>
        <NetImage url={url} width="100%" height="100%" />
      </span>
    ))}
  </button>
);
