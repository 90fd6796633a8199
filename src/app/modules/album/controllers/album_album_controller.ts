import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { AlbumUtils } from '@/app/core/utils/album_utils';
import { checkFilmSize } from '@/app/core/utils/check_film_size';
import { Failure } from '@/app/core/utils/failure';
import { showFailure } from '@/app/core/utils/once';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { closeFfmpeg } from '@/platform/ffmpeg';
import { composeFilm } from '../album_video_composer';

const isFilm = ({ type }: File) => type.startsWith('video/');

/**
 * Opens the phone's photo album and lets the resident edit the chosen pictures. They are handed to the opener or, in
 * mode 1, joined with the chosen films into one film. The page closes when nothing is chosen.
 */
export class AlbumAlbumController implements Controller {
  /** Progress of joining pictures and films, from 0 to 1; undefined while nothing is being joined. */
  composeProgress?: number = undefined;

  constructor(private readonly entry: Entry<'/album/album'>) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async onReady() {
    const { limit = 9, mode } = this.entry.args ?? {};
    try {
      if (mode === 1) await this.chooseFilm(limit);
      else await this.choosePictures(limit);
    } catch (error) {
      if (!this.entry.isOpen) return;
      showFailure(error instanceof Failure ? error : new Failure('打开系统相册失败'), msgSnackbar);
      this.entry.close();
    }
  }

  /** Stops FFmpeg if it is still joining the film. */
  onClose() {
    if (this.composeProgress !== undefined) closeFfmpeg();
  }

  private async choosePictures(limit: number) {
    this.entry.close(await this.finish(await AlbumUtils.pickPictures(limit)));
  }

  private async chooseFilm(limit: number) {
    const items = await AlbumUtils.pickMedia(limit);
    const film = await this.filmOf(items);
    if (!this.entry.isOpen) return;
    if (film) this.entry.replace('/album/video', { film, isMade: film !== items[0] });
    else this.entry.close();
  }

  /** Lets the resident edit the pictures; resolves with undefined when they go back. */
  private async finish(pictures: File[]): Promise<File[] | undefined> {
    if (pictures.length === 0 || !this.entry.isOpen) return undefined;
    return nav.push('/album/img', { files: pictures });
  }

  private async filmOf(items: File[]): Promise<File | undefined> {
    const [first] = items;
    if (!first || (items.length === 1 && isFilm(first))) return first;
    const pictures = items.filter((item) => !isFilm(item));
    const finished = pictures.length > 0 ? await this.finish(pictures) : [];
    if (!finished || !this.entry.isOpen) return undefined;
    const film = await composeFilm(
      items.map((item) => (isFilm(item) ? item : (finished.shift() ?? item))),
      this.note,
    );
    this.note(undefined);
    checkFilmSize(film);
    return film;
  }

  private note(part: number | undefined) {
    this.composeProgress = part;
  }
}
