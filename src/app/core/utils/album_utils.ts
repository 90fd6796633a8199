import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { toast } from '@/app/core/widgets/toast';
import { readCode } from '@/platform/code_reader';
import { filePicker, VideoTooLarge } from '@/platform/file_picker';
import { CameraFailure } from '@/platform/live_camera';
import { filmTooLarge } from './check_film_size';
import { Failure } from './failure';
import { fitPictures } from './fit_pictures';
import { loadingUtils } from './loading_utils';
import { bySameResident } from './same_resident';

async function pick(kind: 'pictures' | 'all', limit: number, tooMany: string): Promise<File[]> {
  let uncover = () => {};
  const cover = () => {
    uncover = loadingUtils.show();
  };
  const choice = filePicker
    .album(kind, limit, cover)
    .finally(() => uncover())
    .catch((error) => {
      if (error instanceof CameraFailure) throw new Failure('请开启相册权限');
      throw new Failure(error instanceof VideoTooLarge ? filmTooLarge : '选择图片失败');
    });
  const files = await bySameResident(choice);
  if (files.length > limit) toast(tooMany);
  const fitting = await fitPictures(files.slice(0, limit));
  const unreadable = Math.min(files.length, limit) - fitting.length;
  if (unreadable > 0) msgSnackbar(`${unreadable}张图片无法读取，请选择其他图片`);
  return fitting;
}

/** The phone's pictures and videos. */
export const AlbumUtils = {
  /** Lets the resident choose pictures, ready for upload; empty when they cancel. `fileAddress` shows them. */
  pickPictures: (limit = 1, tooMany = `最多只能选择${limit}张图片`) => pick('pictures', limit, tooMany),
  /** The text of a QR code in a picture that the resident chooses: empty without a code, undefined when they cancel. */
  async pickCode(): Promise<string | undefined> {
    const [picture] = await AlbumUtils.pickPictures();
    return picture && readCode(await createImageBitmap(picture));
  },
  /** Pictures and videos together. */
  pickMedia: (limit = 1) => pick('all', limit, `最多只能选择${limit}个图片或视频`),
};
