import { pictureLimits } from '@/platform/file_picker';
import { decodePicture } from '@/platform/picture_codec';
import { loadingUtils } from './loading_utils';
import { bySameResident } from './same_resident';

/**
 * Formats that are uploaded as they are, by how they begin, unless they tell where the picture was taken. JPEG isn't one
 * of them: photos are always encoded again, which removes the place.
 */
const common = { 'image/png': /^.PNG/s, 'image/webp': /^RIFF.{4}WEBP/s, 'image/gif': /^GIF8/ };
/** How details tell the place: the entry 0x8825 of EXIF, which reads ˆ%, in both byte orders, or a name in XMP. */
const places = ['ˆ%\0\x04\0\0\0\x01', '%ˆ\x04\0\x01\0\0\0', 'exif:GPS'];

/** The picture with its true type, as some apps save pictures with a wrong name; undefined if it has to be converted. */
async function unconverted(file: File): Promise<File | undefined> {
  if (!(file.type in common)) return undefined;
  const text = new TextDecoder('windows-1252').decode(await file.arrayBuffer());
  const [type] = Object.entries(common).find(([, beginning]) => beginning.test(text)) ?? [];
  if (!type || places.some((place) => text.includes(place))) return undefined;
  return type === file.type ? file : new File([file], file.name, { type });
}

async function fitPicture(file: File, side: number): Promise<File | undefined> {
  if (file.type.startsWith('video/')) return file;
  const picture = await decodePicture(file);
  if (!picture) return undefined;
  try {
    const scale = side / Math.max(picture.width, picture.height);
    const same = scale >= 1 && (await unconverted(file));
    if (same) return same;
    const width = Math.round(picture.width * Math.min(scale, 1));
    const jpeg = await picture.toJpeg(width, pictureLimits.quality);
    return new File([jpeg as BlobPart], `${file.name.replace(/\.\w+$/, '')}.jpg`, { type: 'image/jpeg' });
  } finally {
    picture.close();
  }
}

/**
 * Prepares pictures for upload, with at most `side` pixels a side, and leaves out those that can't be read. One after the
 * other, as several large pictures at once are too much for small phones.
 */
export async function fitPictures(files: File[], side = pictureLimits.side): Promise<File[]> {
  const fitting: File[] = [];
  const uncover = loadingUtils.show();
  try {
    for (const file of files) {
      const result = await bySameResident(fitPicture(file, side));
      if (result) fitting.push(result);
    }
  } finally {
    uncover();
  }
  return fitting;
}
