import { Failure, failureText } from '@/app/core/utils/failure';
import { printDebug } from '@/app/data/services/logger_service';
import { clock } from '@/platform/clock';
import { runFfmpeg } from '@/platform/ffmpeg';
import { largestVideo } from '@/platform/file_picker';
import { filmFacts } from '@/platform/film_format';
import { decodePicture } from '@/platform/picture_codec';

/** How long each picture is shown in the film. */
const pictureSeconds = 3;

const words = (line: string) => line.split(' ');
const silence = words('-f lavfi -i anullsrc=channel_layout=stereo:sample_rate=44100');
/** Gives all segments the same format, as `concat` needs: upright, with black bars around other shapes. */
const alike = [
  '-vf',
  'scale=720:1280:force_original_aspect_ratio=decrease,pad=720:1280:(ow-iw)/2:(oh-ih)/2:black,setsar=1,fps=30',
  ...words('-c:v libx264 -preset ultrafast -crf 23 -pix_fmt yuv420p -c:a aac -b:a 128k -ar 44100 -ac 2'),
];

/** Makes one film of pictures and films, in their order. `onProgress` gets how far it is, from 0 to 1. */
export async function composeFilm(items: File[], onProgress: (part: number) => void): Promise<File> {
  const files: Record<string, Blob> = {};
  try {
    const rate = await fittingRate(items);
    for (const [i, item] of items.entries()) {
      const note = (part: number) => onProgress((i + Math.max(0, Math.min(1, part))) / items.length);
      note(0);
      files[`segment_${i}.mp4`] = await segmentOf(item, rate, note);
    }
    const list = Object.keys(files).map((name) => `file '${name}'`);
    const joined = await runFfmpeg({
      files: { ...files, 'concat.txt': new Blob([list.join('\n')]) },
      args: words('-y -f concat -safe 0 -i concat.txt -c copy'),
      output: 'joined.mp4',
    });
    return new File([joined as BlobPart], `film_${clock.now()}.mp4`, { type: 'video/mp4' });
  } catch (error) {
    printDebug(`相册素材转视频失败: ${failureText(error)}`);
    throw new Failure('视频合成失败，请重新选择');
  }
}

const factsOf = async (item: File) =>
  item.type.startsWith('video/') ? filmFacts(item) : { seconds: pictureSeconds, hasSound: false };

/** How many bits a second of the picture may take, so that the server accepts the whole film. */
async function fittingRate(items: File[]): Promise<number> {
  const facts = await Promise.all(items.map(factsOf));
  const total = facts.reduce((sum, { seconds }) => sum + seconds, 0);
  // Leaves 128,000 for the sound, and a tenth in reserve.
  const rate = (largestVideo * 8 * 0.9) / total - 128_000;
  // Less would only be a blur. More would mark the film as one for fast phones, by its H.264 level.
  return Math.round(Math.min(14_000_000, Math.max(1_000_000, rate)));
}

/** FFmpeg can't read a WebP picture that moves, and would try forever: this takes its first image. */
async function withoutWebp(item: File): Promise<File> {
  const picture = item.type === 'image/webp' ? await decodePicture(item) : undefined;
  if (!picture) return item;
  const jpeg = await picture.toJpeg(picture.width, 90);
  return new File([jpeg as BlobPart], 'picture.jpg', { type: 'image/jpeg' });
}

async function segmentOf(chosen: File, rate: number, onProgress: (part: number) => void): Promise<Blob> {
  const item = await withoutWebp(chosen);
  const isFilm = item.type.startsWith('video/');
  // FFmpeg recognises the format of a picture by its file extension.
  const name = isFilm ? 'film' : `picture.${item.type.split('/')[1]}`;
  // Reads a picture once a second, as `alike` repeats it. FFmpeg refuses these options for GIFs, which can be animated.
  const loop = item.type === 'image/gif' ? '-stream_loop -1' : '-loop 1 -framerate 1';
  const { seconds, hasSound } = await factsOf(item);
  const made = await runFfmpeg({
    files: { [name]: item },
    args: [
      ...words(isFilm ? '-y -i' : `-y ${loop} -i`),
      name,
      ...(hasSound ? [] : silence),
      ...words(`-map 0:v:0 -map ${hasSound ? 0 : 1}:a:0`),
      ...alike,
      ...words(`-maxrate ${rate} -bufsize ${rate}`),
      ...(isFilm ? [] : ['-t', String(pictureSeconds)]),
      ...(hasSound ? [] : ['-shortest']),
    ],
    output: 'segment.mp4',
    onProgress: (done) => onProgress(done / seconds),
  });
  return new Blob([made as BlobPart]);
}
