import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FilmPreview } from '../widgets/film_preview';
import css from './album.module.css';

/** Shows the chosen film before the resident writes the post. */
export const AlbumVideoView = () => {
  const { film } = useEntry<'/album/video'>().args;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="视频预览" />
      <div className={`grow ${css.film}`}>
        <FilmPreview film={film} hasSound />
      </div>
      <BottomBtn text="下一步" onTap={() => void nav.push('/square/release/video', { film })} />
    </div>
  );
};
