import { pictureLimits } from '@/platform/file_picker';
import { decodePicture } from '@/platform/picture_codec';
import { loadingUtils } from './loading_utils';
import { bySameResident } from './same_resident';

/**
 * Formats that are uploaded as they are. JPEG isn't one of them: photos are always encoded again, which removes the
 * place where they were taken.
 */
const common = ['image/png', 'image/webp', 'image/gif'];

/** Prepares a picture for upload, within the `pictureLimits`. Undefined when it can't be read. */
async function fitPicture(file: File): Promise<File | undefined> {
  if (file.type.startsWith('video/')) return file;
  const picture = await decodePicture(file);
  if (!picture) return undefined;
  const scale = pictureLimits.side / Math.max(picture.width, picture.height);
  if (scale >= 1 && common.includes(file.type)) return file;
  const width = Math.round(picture.width * Math.min(scale, 1));
  const jpeg = await picture.toJpeg(width, pictureLimits.quality);
  return new File([jpeg as BlobPart], `${file.name.replace(/\.\w+$/, '')}.jpg`, { type: 'image/jpeg' });
}

/**
 * Prepares pictures for upload and leaves out those that can't be read. One after the other, as several large pictures
 * at once are too much for small phones.
 */
export async function fitPictures(files: File[]): Promise<File[]> {
  const fitting: File[] = [];
  const uncover = loadingUtils.show();
  try {
    for (const file of files) {
      const result = await bySameResident(fitPicture(file));
      if (result) fitting.push(result);
    }
  } finally {
    uncover();
  }
  return fitting;
}
