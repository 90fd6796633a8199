import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useBrokenPicture } from '@/app/core/widgets/use_auto_retry';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import type { CachedFollowVideoController } from '../controllers/cached_follow_video_controller';
import css from './film.module.css';
import { FilmLoading, FilmNotice } from './film_states';
import { showPublisherVideoSheet } from './publisher_video_sheet';
import { VideoBottomOp } from './video_bottom_op';
import { VideoRightOp } from './video_right_op';

interface Props {
  post: ImgtItemModel;
  /** None while the film is still far from the screen. */
  player?: CachedFollowVideoController;
  isPaused: boolean;
  /** The bar with the app's tabs covers the lower end. */
  isOverTabs?: boolean;
  error?: string;
  onTogglePlay: () => void;
  onRetry: () => void;
}

/** One film with its text and buttons. Its cover is shown until the film has a picture. */
export const VideoItem = observer(function VideoItem(props: Props) {
  const { post, player, isOverTabs, onTogglePlay, onRetry } = props;
  const isPaused = props.isPaused || player?.isBlocked === true;
  const expand = async () => {
    // A toggle would start a paused film behind the sheet.
    const wasPlaying = !isPaused;
    if (wasPlaying) onTogglePlay();
    const other = await showPublisherVideoSheet(post);
    // After another film was opened, this one stays paused until the resident taps it.
    if (other) return void nav.push('/square/video/info', other);
    if (wasPlaying) onTogglePlay();
  };
  const error = props.error || (player?.state === 'failed' && '视频加载失败，请稍后重试');
  return (
    <article className={css.film} data-over-tabs={isOverTabs}>
      <Cover url={post.coverUrl} />
      {player && <Screen key={player.url} player={player} />}
      <i className={css.shade} />
      {error ? (
        <FilmNotice text={error} onRetry={onRetry} />
      ) : (
        <button
          type="button"
          className={css.tap}
          aria-label={isPaused ? '播放' : '暂停'}
          data-deliberate
          onClick={onTogglePlay}
        >
          <Progress player={player} isPaused={isPaused} />
        </button>
      )}
      <VideoRightOp post={post} />
      <VideoBottomOp post={post} onExpand={expand} />
    </article>
  );
});

const Cover = ({ url }: { url: string }) => {
  const [isBroken, onError] = useBrokenPicture(url);
  return url && !isBroken ? <img src={url} alt="" onError={onError} /> : null;
};

const Screen = ({ player }: { player: CachedFollowVideoController }) => {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    box.current?.append(player.element);
  }, [player]);
  return <div ref={box} className={css.screen} aria-hidden />;
};

const Progress = observer(({ player, isPaused }: Pick<Props, 'player' | 'isPaused'>) => {
  if (isPaused) return <i className={css.play} />;
  const isComing = !player || player.state === 'preparing' || player.isWaiting;
  return isComing && <FilmLoading text={player ? '视频加载中' : '准备播放'} />;
});
