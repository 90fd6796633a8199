import { clock } from '@/platform/clock';
import { runFfmpeg } from '@/platform/ffmpeg';

const args = [
  '-y -i film -map 0:v:0 -map 0:a:0? -map_metadata -1 -movflags +faststart',
  "-vf scale='min(1280,iw)':'min(1280,ih)':force_original_aspect_ratio=decrease:force_divisible_by=2,setsar=1",
  '-c:v libx264 -profile:v baseline -level:v 4 -preset ultrafast -crf 24 -pix_fmt yuv420p -c:a aac -ac 2',
].flatMap((words) => words.split(' '));

type Tell = (part: number) => void;
const copies = new WeakMap<File, { file: Promise<File>; tell: Tell }>();

/** Converts a film so that every phone can play it. The copy is cached, because preview and upload both need it. */
export function playableCopy(film: File, onProgress: Tell = () => {}): Promise<File> {
  const known = copies.get(film);
  if (known) {
    known.tell = onProgress;
    return known.file;
  }
  const copy = { tell: onProgress, file: make(film, (part) => copy.tell(part)) };
  copies.set(film, copy);
  // A failed copy isn't kept: leaving the page stops FFmpeg, and the film may be needed again.
  copy.file.catch(() => copies.delete(film));
  return copy.file;
}

async function make(film: File, tell: Tell): Promise<File> {
  const made = await runFfmpeg({
    files: { film },
    args,
    output: 'copy.mp4',
    onProgress: (_, part) => tell(part),
  });
  return new File([made as BlobPart], `film_${clock.now()}.mp4`, { type: 'video/mp4' });
}
