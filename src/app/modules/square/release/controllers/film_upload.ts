import { makeAutoObservable } from 'mobx';
import { checkFilmSize } from '@/app/core/utils/check_film_size';
import { Failure, failureText, SignedOut } from '@/app/core/utils/failure';
import type { Json } from '@/app/core/utils/json_value';
import { bySameResident } from '@/app/core/utils/same_resident';
import { uploadSingleFile, uploadSingleVideo } from '@/app/data/providers/file';
import { playableCopy } from '@/app/modules/album/playable_copy';
import { toPlayableFilm } from '@/platform/film_format';
import { decodedFrame, frameOf } from '@/platform/film_frame';

/** The second of the film that becomes its cover; many films begin in the dark. */
const coverAt = 1;

const failed = '视频上传失败，请检查网络后重试';
/** Messages for the resident, by what the error contains. */
const troubles: [sign: RegExp, text: string][] = [
  [/413|too large/i, '视频文件超过服务器允许的大小'],
  [/timeout|超时/i, '视频上传超时，请检查网络后重试'],
  [/服务器未返回视频地址/, '视频上传完成，但服务器合并失败'],
];

/** Uploads a film and its cover. What has been uploaded isn't sent again when the resident retries. */
export class FilmUpload {
  step: 'preparing' | 'sending' | 'waiting' = 'preparing';
  /** The progress of this step, from 0 to 1. */
  progress = 0;
  #fitting?: File = undefined;
  private film = '';
  private cover = '';

  constructor(private readonly file: File) {
    makeAutoObservable<this, 'file'>(this, { file: false });
  }

  /** The addresses of what has been uploaded, for the draft. */
  get sent(): Json {
    return { size: this.file.size, film: this.film, cover: this.cover };
  }

  /** Takes over what was uploaded before the phone ended the app, if the same film was chosen again. */
  restore({ size, film, cover }: Json) {
    if (size !== this.file.size) return;
    this.film = String(film);
    this.cover = String(cover);
  }

  async send(): Promise<{ mediaUrl: string; coverUrl: string }> {
    this.begin('preparing');
    this.film ||= await this.sendFilm();
    this.cover ||= await this.sendCover();
    return { mediaUrl: this.film, coverUrl: this.cover };
  }

  private async fit(): Promise<File> {
    const { file } = this;
    const note = (part: number) => this.note(part);
    // The phone may have deleted it since it was chosen.
    await file
      .slice(0, 1)
      .arrayBuffer()
      .catch(() => {
        throw new Failure('视频文件不存在');
      });
    return (
      (await toPlayableFilm(file, note)) ??
      playableCopy(file, note).catch(() => {
        throw new Failure('无法读取视频文件，请重新选择');
      })
    );
  }

  private begin(step: FilmUpload['step']) {
    this.step = step;
    this.progress = 0;
  }

  /** Once everything is sent, the server still has to process the film. It may be sent again, from the beginning. */
  private note(part: number) {
    this.progress = Math.min(1, part);
    if (this.step !== 'preparing') this.step = part < 1 ? 'sending' : 'waiting';
  }

  private async sendFilm(): Promise<string> {
    this.#fitting ??= await bySameResident(this.fit());
    const film = this.#fitting;
    checkFilmSize(film);
    this.begin('sending');
    const note = (sent: number, total: number) => this.note(total > 0 ? sent / total : 0);
    const { url } = await uploadSingleVideo(film, note).catch((error) => {
      if (error instanceof SignedOut) throw error;
      const text = failureText(error) + failureText(error.cause);
      throw new Failure(troubles.find(([sign]) => sign.test(text))?.[1] ?? failed);
    });
    if (!url) throw new Failure(failed);
    return url;
  }

  private async sendCover(): Promise<string> {
    const frame = frameOf(this.file, coverAt)
      .catch(() => decodedFrame(this.file, coverAt))
      .catch(async () => frameOf(await playableCopy(this.file), coverAt))
      .catch(() => undefined);
    const picture = await bySameResident(frame);
    if (!picture) throw new Failure('视频封面生成失败，请重新选择其他视频');
    const { url } = await uploadSingleFile(new File([picture], 'cover.jpg', { type: 'image/jpeg' }));
    if (!url) throw new Failure('视频封面上传失败，请重试');
    return url;
  }
}
