import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { PartsRetryLine } from '@/app/core/widgets/retry_line';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { FootBar } from '@/app/core/widgets/sum_bar';
import { Tabs } from '@/app/core/widgets/tabs';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import badge from '@/assets/images/icon_esfp.webp';
import female from '@/assets/images/icon_female.svg?raw';
import male from '@/assets/images/icon_male.svg?raw';
import defaultCover from '@/assets/images/mine_profile_bg.webp';
import { UserFollowController } from '../controllers/user_follow_controller';
import { UserPostRow } from '../widgets/user_post_row';
import css from './user_follow_view.module.css';

/** A neighbour's page: their profile and posts, with buttons to follow and write to them. */
export const UserFollowView = observer(function UserFollowView() {
  const user = useController(UserFollowController);
  const [isOverWords, setOverWords] = useState(false);
  return (
    <div className={`screen ${css.page}`}>
      <header className={css.bar} data-solid={isOverWords}>
        <BackButton color="currentColor" />
        <p>
          <b className="cut">{user.displayName}</b>
          <span className="num">ID {user.displayUserId}</span>
        </p>
      </header>
      <ScrollView
        className={`grow ${css.scroller}`}
        onRefresh={user.refreshData}
        // The cover's height is about 0.6 of the page's width.
        onScroll={({ currentTarget: { scrollTop, clientWidth } }) =>
          setOverWords(scrollTop > 0.6 * clientWidth)
        }
      >
        <FallbackPicture
          className={css.cover}
          src={user.card.value?.backgrounds ?? ''}
          fallback={defaultCover}
        />
        <UserLine />
        <div className={css.tabs}>
          <Tabs words={['瞬间', '收藏']} chosen={user.tab} onChoose={user.changeTab} />
        </div>
        <div className={css.posts}>
          <InfiniteList
            key={user.tab}
            list={user.lists[user.tab] as (typeof user.lists)[number]}
            columns={1}
            gap={0}
            empty={<EmptyState text={user.tab === 0 ? '还没有发布过内容' : '还没有收藏'} />}
            itemBuilder={(post: ImgtItemModel) => <UserPostRow post={post} onTap={user.open} />}
          />
        </div>
      </ScrollView>
      <div data-deliberate style={{ display: 'contents' }}>
        <FootBar>
          <PrimaryBtn size="big" text="发消息" onTap={user.openPrivateChat} />
          <PrimaryBtn
            size="big"
            text={user.isFollowing ? '取消关注' : '关注TA'}
            look={user.isFollowing ? 'quiet' : 'soft'}
            onTap={user.toggleFollow}
          />
        </FootBar>
      </div>
    </div>
  );
});

const UserLine = observer(function UserLine() {
  const { card, displayName, displayBio } = useController(UserFollowController);
  const { sex, followingCount = '--', followerCount = '--', mutualFollowCount = '--' } = card.value ?? {};
  const counts = [
    [followingCount, '关注'],
    [followerCount, '粉丝'],
    [mutualFollowCount, '互关'],
  ];
  return (
    <section className={css.who}>
      <FallbackPicture className={css.face} src={card.value?.avatar ?? ''} />
      <div className="grow">
        <h1 className="cut">{displayName}</h1>
        <p className={`num ${css.counts}`}>
          {sex === '0' && <Icon svg={male} label="男" />}
          {sex === '1' && <Icon svg={female} label="女" />}
          {counts.map(([count, label]) => (
            <span key={label}>
              <b>{count}</b> {label}
            </span>
          ))}
        </p>
        <PartsRetryLine of={[card]} />
      </div>
      <p className={css.bio}>
        <img src={badge} alt="" />
        <b>ESFP</b>
        <span className="cut">{displayBio}</span>
      </p>
    </section>
  );
});
