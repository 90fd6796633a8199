import { clock } from '@/platform/clock';
import { runFfmpeg } from '@/platform/ffmpeg';

const args = [
  '-y -i film -map 0:v:0 -an -movflags +faststart',
  '-vf scale=1280:720:force_original_aspect_ratio=decrease:force_divisible_by=2,setsar=1',
  '-c:v libx264 -profile:v baseline -level:v 3.1 -preset ultrafast -crf 24 -pix_fmt yuv420p',
].flatMap((words) => words.split(' '));

const copies = new WeakMap<File, Promise<File>>();

/** A silent version of a film that this phone can't play, to look at. Other phones may well play the film itself. */
export function previewCopy(film: File): Promise<File> {
  const copy = copies.get(film) ?? make(film);
  copies.set(film, copy);
  return copy;
}

async function make(film: File): Promise<File> {
  const made = await runFfmpeg({ files: { film }, args, output: 'preview.mp4' });
  return new File([made as BlobPart], `preview_${clock.now()}.mp4`, { type: 'video/mp4' });
}
