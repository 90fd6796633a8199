import type { Controller, Entry } from '@/app/core/navigation/entry';
import { once } from '@/app/core/utils/once';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { PictureList } from '@/app/core/widgets/picture/picture_list';
import { postTypes } from '@/app/data/models/post_types';
import { PostForm } from './post_form';

/** Publishes a post of pictures and text. */
export class ReleaseImgtController implements Controller {
  readonly pictures = new PictureList();
  readonly form: PostForm;

  constructor(entry: Entry<'/release/imgt'>) {
    this.form = new PostForm(entry, this.pictures);
  }

  onInit() {
    this.form.open();
  }

  onPublish = once(async () => {
    if (this.pictures.items.length === 0) return msgSnackbar('请上传图片');
    this.form.check();
    await this.form.publish(async () => {
      const urls = (await this.pictures.upload()).map(({ url }) => url);
      return { type: postTypes.pictures, mediaUrl: urls.join(), coverUrl: urls[0] ?? '' };
    });
  }, msgSnackbar);
}
