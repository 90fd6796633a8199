import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { AlbumUtils } from '@/app/core/utils/album_utils';
import { tellFailure } from '@/app/core/utils/once';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { closeFfmpeg } from '@/platform/ffmpeg';
import { composeFilm } from '../album_video_composer';

const mostItems = 9;
const isFilm = ({ type }: File) => type.startsWith('video/');

/**
 * Opens the phone's own album and makes one film of what is chosen; pictures can be worked on before. Whoever chooses
 * nothing is back where they came from.
 */
export class AlbumAlbumController implements Controller {
  /** While pictures and films become one: how far that is, from 0 to 1. */
  composed?: number = undefined;

  constructor(private readonly entry: Entry<'/album/album'>) {
    makeAutoObservable<this, 'entry'>(this, { entry: false }, { autoBind: true });
  }

  async onReady() {
    const film = await this.choose().catch((error) => {
      if (this.entry.isOpen) tellFailure(error, msgSnackbar);
    });
    if (!this.entry.isOpen) return;
    if (film) nav.replace('/album/video', { film });
    else this.entry.close();
  }

  /** Ends what is still being made. */
  onClose() {
    if (this.composed !== undefined) closeFfmpeg();
  }

  private async choose(): Promise<File | undefined> {
    const items = await AlbumUtils.pickMedia(mostItems);
    const [first] = items;
    if (!first || !this.entry.isOpen) return undefined;
    if (items.length === 1 && isFilm(first)) return first;
    const pictures = items.filter((item) => !isFilm(item));
    const finished = pictures.length > 0 ? await nav.push('/album/img', { files: pictures }) : [];
    if (!finished || !this.entry.isOpen) return undefined;
    const film = await composeFilm(
      items.map((item) => (isFilm(item) ? item : (finished.shift() ?? item))),
      this.note,
    );
    this.note(undefined);
    return film;
  }

  private note(part: number | undefined) {
    this.composed = part;
  }
}
