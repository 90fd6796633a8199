import { useController } from '@/app/core/navigation/use_controller';
import { FilmPreview } from '@/app/modules/album/widgets/film_preview';
import { ReleaseVideoController } from '../controllers/release_video_controller';
import { PostFormPage } from '../widgets/post_form_page';
import css from '../widgets/post_form_page.module.css';

export const ReleaseVideoView = () => {
  const { film, form, publish } = useController(ReleaseVideoController);
  return (
    <PostFormPage form={form} publish={publish}>
      <div className={css.film}>
        <FilmPreview film={film} isCut />
      </div>
    </PostFormPage>
  );
};
