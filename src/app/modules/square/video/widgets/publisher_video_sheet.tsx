import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { Loaded } from '@/app/core/utils/loaded';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { UserAvatar } from '@/app/core/widgets/user/user_avatar';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { postTypes } from '@/app/data/models/post_types';
import { getImgtList } from '@/app/data/providers/imgt';
import arrow from '@/assets/images/arrow_right.svg?raw';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import cross from '@/assets/images/icon_white_close.svg?raw';
import play from '@/assets/images/play.svg?raw';
import css from './publisher_video_sheet.module.css';

/** The whole text of a film, and more by the same neighbour. Completes with the film that the resident chose. */
export const showPublisherVideoSheet = (post: ImgtItemModel) =>
  nav.sheet<ImgtItemModel>((close) => <PublisherVideoSheet post={post} close={close} />);

interface Props {
  post: ImgtItemModel;
  close: Close<ImgtItemModel>;
}

const PublisherVideoSheet = observer(function PublisherVideoSheet({ post, close }: Props) {
  const { publisherUser, publisherId, title, poiName } = post;
  const text = post.descriptionText.trim();
  const [others] = useState(
    () =>
      new Loaded(async () => {
        const { rows } = await getImgtList(1, 20, { type: postTypes.film, userId: publisherId });
        return rows.filter(({ id }) => id !== post.id);
      }),
  );
  return (
    <div className={css.sheet}>
      <i className={css.handle} />
      <header>
        <UserAvatar user={publisherUser} />
        <p className="grow">
          <b className="cut">{publisherUser?.nickName}</b>
          <time>{post.time}</time>
        </p>
        <button type="button" className="reach" aria-label="关闭" onClick={() => close()}>
          <Icon svg={cross} color="var(--hint)" />
        </button>
      </header>
      <div className={css.body}>
        {title.trim() && title.trim() !== text && <h2>{title.trim()}</h2>}
        <p className={css.text}>{text || <span>暂无文字内容</span>}</p>
        {poiName.trim() && (
          <p className={css.place}>
            <Icon svg={pin} />
            {poiName}
          </p>
        )}
        <h3 className="num">更多相关视频 {others.value?.length}</h3>
        {publisherId > 0 ? (
          <LoadedView
            of={others}
            loading={<LoadingState rows={2} />}
            errorTexts={{ title: '相关视频加载失败', retryText: '重新加载' }}
          >
            {(films) =>
              films.length > 0 ? (
                films.map((film) => <VideoRow key={String(film.id)} post={film} onTap={() => close(film)} />)
              ) : (
                <EmptyState text="暂无其他相关视频" />
              )
            }
          </LoadedView>
        ) : (
          <EmptyState text="发布者信息异常" />
        )}
      </div>
    </div>
  );
});

const VideoRow = ({ post, onTap }: { post: ImgtItemModel; onTap: () => void }) => (
  <button type="button" className={`press ${css.row}`} onClick={onTap}>
    <span className={css.cover}>
      <NetImage url={post.coverUrl} width="100%" height="100%" />
    </span>
    <span className="grow">
      <b className="cut-2">{post.displayText || '视频动态'}</b>
      <small className="num">
        <Icon svg={play} size={16} color="currentColor" />
        {post.viewCount}
        <time>{post.time}</time>
      </small>
    </span>
    <Icon svg={arrow} />
  </button>
);
