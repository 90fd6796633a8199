import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { ReleaseImgtController } from '../controllers/release_imgt_controller';
import { PostFields } from '../widgets/post_fields';
import css from '../widgets/post_fields.module.css';

export const ReleaseImgtView = () => {
  const { pictures, form, publish } = useController(ReleaseImgtController);
  return (
    <div className="screen">
      <CommonAppBar title="发布" actions={<PrimaryBtn text="发布" size="smiddle" onTap={publish} />} />
      <ScrollView className="grow">
        <div className={css.media}>
          <PictureField pictures={pictures} />
        </div>
        <PostFields form={form} />
      </ScrollView>
    </div>
  );
};
