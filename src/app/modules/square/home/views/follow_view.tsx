import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { FilmLoading, FilmNotice } from '../../video/widgets/film_states';
import { VideoItem } from '../../video/widgets/video_item';
import { FollowController } from '../controllers/follow_controller';
import { EndlessPager } from '../widgets/endless_pager';
import css from './square_home_view.module.css';

/** The film feed: one film fills the screen, the next one follows the finger. */
export const FollowView = observer(function FollowView() {
  const feed = useController(FollowController);
  const { videos, posts, refreshVideos } = feed;
  if (posts.length > 0) {
    return (
      <>
        <EndlessPager page={feed.page} onPage={feed.onPageChanged} onRest={feed.warmWindow}>
          {(page) => <FilmPage key={page} page={page} />}
        </EndlessPager>
        {feed.isRefreshing && <i className={`spin ${css.fresh}`} role="status" aria-label="正在刷新" />}
      </>
    );
  }
  if (videos.error) return <FilmNotice text={videos.error} onRetry={refreshVideos} />;
  if (videos.isLoaded && !videos.isLoading)
    return <FilmNotice text="暂无视频" isEmpty onRetry={refreshVideos} />;
  return <FilmLoading text="视频加载中" />;
});

const FilmPage = observer(function FilmPage({ page }: { page: number }) {
  const feed = useController(FollowController);
  const post = feed.videoOf(page);
  return (
    post && (
      <VideoItem
        key={String(post.id)}
        post={post}
        player={feed.players.at(page)}
        isPaused={page === feed.pausedPage}
        isOverTabs
        onTogglePlay={feed.togglePlay}
        onRetry={() => feed.players.retry(page)}
      />
    )
  );
});
