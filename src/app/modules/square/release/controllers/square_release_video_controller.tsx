import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { once } from '@/app/core/utils/once';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { postTypes } from '@/app/data/models/post_types';
import { UploadProgress } from '../widgets/upload_progress';
import { FilmUpload } from './film_upload';
import { PostForm } from './post_form';

export class SquareReleaseVideoController implements Controller {
  readonly film: File;
  readonly form: PostForm;
  private readonly upload: FilmUpload;

  constructor(entry: Entry<'/square/release/video'>) {
    this.film = entry.args.film;
    this.upload = new FilmUpload(this.film);
    this.form = new PostForm(entry, undefined, this.upload);
  }

  onInit() {
    this.form.open();
  }

  onPublish = once(async () => {
    this.form.check();
    await this.form.publish(async () => ({ type: postTypes.film, ...(await this.sendFilm()) }));
  }, msgSnackbar);

  /** Uploads the film under a dialog that can't be dismissed. */
  private async sendFilm() {
    nav.dialog(() => <UploadProgress upload={this.upload} />, { dismissible: false });
    const dialog = nav.top;
    try {
      return await this.upload.send();
    } finally {
      if (dialog) nav.close(dialog);
    }
  }
}
