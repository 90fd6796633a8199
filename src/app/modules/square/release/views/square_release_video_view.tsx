import { useController } from '@/app/core/navigation/use_controller';
import { FilmPreview } from '@/app/modules/album/widgets/film_preview';
import { SquareReleaseVideoController } from '../controllers/square_release_video_controller';
import { PostFormPage } from '../widgets/post_form_page';
import css from '../widgets/post_form_page.module.css';

export const SquareReleaseVideoView = () => {
  const { film, form, onPublish } = useController(SquareReleaseVideoController);
  return (
    <PostFormPage form={form} onPublish={onPublish}>
      <div className={css.film}>
        <FilmPreview film={film} isCut errorText="视频预览失败" />
      </div>
    </PostFormPage>
  );
};
