import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import cross from '@/assets/images/icon_white_close.svg?raw';
import { SquareVideoInfoController } from '../controllers/square_video_info_controller';
import { FilmLoading, FilmNotice } from '../widgets/film_states';
import { VideoItem } from '../widgets/video_item';
import css from './square_video_info_view.module.css';

/** One film, opened from a list, a neighbour's page or a link. */
export const SquareVideoInfoView = observer(function SquareVideoInfoView() {
  const { post, player, error, isPaused, togglePlay, retry } = useController(SquareVideoInfoController);
  return (
    <div className={`screen ${css.page}`}>
      <h1 className="visually-hidden">视频</h1>
      {post && (
        <VideoItem
          post={post}
          player={player}
          isPaused={isPaused}
          error={error}
          onTogglePlay={togglePlay}
          onRetry={retry}
        />
      )}
      {!post && (error ? <FilmNotice text={error} onRetry={retry} /> : <FilmLoading text="视频加载中" />)}
      <button type="button" className={`reach ${css.close}`} aria-label="关闭" onClick={() => nav.back()}>
        <Icon svg={cross} />
      </button>
    </div>
  );
});
