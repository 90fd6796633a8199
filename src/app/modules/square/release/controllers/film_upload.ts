import { makeAutoObservable } from 'mobx';
import { Failure, failureText } from '@/app/core/utils/failure';
import { fileAddress } from '@/app/core/utils/file_address';
import { uploadSingleFile, uploadSingleVideo } from '@/app/data/providers/file';
import { frameOf } from '@/platform/film_frame';

/** In bytes: what the server takes. */
const largest = 50 * 1024 * 1024;
/** In seconds: films often begin in the dark. */
const coverAt = 1;

/** A film on its way to the server. What has arrived isn't sent again, however often publishing is tried. */
export class FilmUpload {
  /** From 0 to 1. */
  progress = 0;
  private film = '';
  private cover = '';

  constructor(private readonly file: File) {
    makeAutoObservable<this, 'file'>(this, { file: false });
  }

  get isAllSent() {
    return this.progress >= 1;
  }

  async send(): Promise<{ mediaUrl: string; coverUrl: string }> {
    if (this.file.size > largest) throw new Failure('视频不能超过50MB，请重新选择');
    this.film ||= await this.sendFilm();
    this.cover ||= await this.sendCover();
    return { mediaUrl: this.film, coverUrl: this.cover };
  }

  private async sendFilm(): Promise<string> {
    this.progress = 0;
    const { url } = await uploadSingleVideo(this.file, this.note).catch((error) => {
      const isTooLarge = /413|too large/i.test(failureText(error));
      throw isTooLarge ? new Failure('视频文件超过服务器允许的大小') : error;
    });
    if (!url) throw new Failure('视频上传失败，请检查网络后重试');
    return url;
  }

  private note = (sent: number, total: number) => {
    this.progress = total > 0 ? Math.min(1, sent / total) : 0;
  };

  private async sendCover(): Promise<string> {
    const picture = await frameOf(fileAddress(this.file), coverAt).catch(() => undefined);
    if (!picture) throw new Failure('视频封面生成失败，请重新选择其他视频');
    const { url } = await uploadSingleFile(new File([picture], 'cover.jpg', { type: 'image/jpeg' }));
    if (!url) throw new Failure('视频封面上传失败，请重试');
    return url;
  }
}
