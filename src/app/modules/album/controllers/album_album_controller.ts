import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { AlbumUtils } from '@/app/core/utils/album_utils';
import { tellFailure } from '@/app/core/utils/once';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';

/** Opens the phone's own album. Whoever chooses nothing there is back where they came from. */
export class AlbumAlbumController implements Controller {
  constructor(private readonly entry: Entry<'/album/album'>) {}

  async onReady() {
    const film = await AlbumUtils.pickFilm().catch((error) => tellFailure(error, msgSnackbar));
    if (!this.entry.isOpen) return;
    if (film) nav.replace('/album/video', { film });
    else this.entry.close();
  }
}
