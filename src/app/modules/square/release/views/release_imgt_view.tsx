import { useController } from '@/app/core/navigation/use_controller';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { ReleaseImgtController } from '../controllers/release_imgt_controller';
import { PostFormPage } from '../widgets/post_form_page';

export const ReleaseImgtView = () => {
  const { pictures, form, onPublish } = useController(ReleaseImgtController);
  return (
    <PostFormPage form={form} onPublish={onPublish}>
      <PictureField pictures={pictures} />
    </PostFormPage>
  );
};
