import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { BottomSend, openInputSheet } from '@/app/core/widgets/square/bottom_send';
import { CommentSheetList } from '@/app/core/widgets/square/comment_sheet_list';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import flag from '@/assets/images/icon_gray_flag.svg?raw';
import pin from '@/assets/images/location_simple_blue.svg?raw';
import { ImgtDetailController } from '../controllers/imgt_detail_controller';
import { TopLine } from '../widgets/top_line';
import css from './imgt_detail_view.module.css';

export const ImgtDetailView = observer(function ImgtDetailView() {
  const page = useController(ImgtDetailController);
  const { post, comments } = page;
  return (
    <div className="screen">
      <h1 className="visually-hidden">图文详情</h1>
      <TopLine post={post.value} />
      <ScrollView className="grow" onRefresh={page.refreshData}>
        <LoadedView of={post}>
          {(value) => (
            <>
              <DetailWidget post={value} onPicture={(place) => page.showPicture(place)} />
              <header className={css.comments}>
                <h2>全部评论</h2>
                <Icon svg={flag} />
                长按评论可进行举报
              </header>
              <div className={css.threads}>
                <CommentSheetList comments={comments} onReply={() => openInputSheet(comments)} />
              </div>
            </>
          )}
        </LoadedView>
      </ScrollView>
      {post.value && <BottomSend comments={comments} type="simple" about={post.value.reaction} />}
    </div>
  );
});

const DetailWidget = ({ post, onPicture }: { post: ImgtItemModel; onPicture: (place: number) => void }) => (
  <article className={css.post}>
    <p className={css.text}>
      {post.displayText.split(/(#[^\s@#]+)/).map((words, i) =>
        // `split` also returns the topics, as every second piece.
        i % 2 ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: the text stays as it is
          <span key={i} className="teal">
            {words}
          </span>
        ) : (
          words
        ),
      )}
    </p>
    {post.mentioned.length > 0 && (
      <p className={css.people}>
        {post.mentioned.map(({ userId, nickName }) => (
          <button
            key={String(userId)}
            type="button"
            className="reach"
            onClick={() => nav.push('/user/follow', userId)}
          >
            @{nickName}
          </button>
        ))}
      </p>
    )}
    {post.imagesList.length > 0 && (
      <div className={css.pictures} data-count={post.imagesList.length}>
        {post.imagesList.map((url, i) => (
          <button
            key={url}
            type="button"
            className="press"
            aria-label={`查看第${i + 1}张图片`}
            onClick={() => onPicture(i)}
          >
            <NetImage url={url} width="100%" height="100%" />
          </button>
        ))}
      </div>
    )}
    <footer>
      {post.poiName && (
        <span className="teal">
          <Icon svg={pin} />
          <span className="cut">{post.poiName}</span>
        </span>
      )}
      <time>{[post.time, post.province].filter(Boolean).join('  ')}</time>
    </footer>
  </article>
);
