import { failureText } from '@/app/core/utils/failure';
import { printDebug } from '@/app/data/services/logger_service';
import { clock } from '@/platform/clock';
import { runFfmpeg } from '@/platform/ffmpeg';
import { filmFilter, type Look } from './film_looks';
import type { FilmMusic } from './film_music';

const words = (line: string) => line.split(' ');
/** H.264 plays on every phone; the preset is FFmpeg's fastest. */
const h264 = words('-c:v libx264 -preset ultrafast -crf 23 -pix_fmt yuv420p -c:a copy');
/** The picture of the first file, the sound of the second. */
const withMusic = words('-map 0:v:0 -map 1:a:0 -c:v copy -c:a aac -shortest');

interface Work {
  /** How long the film is. */
  seconds: number;
  /** From 0 to 1. */
  onProgress: (part: number) => void;
  /** Called with a message for the resident when the look or the music can't be added. */
  onLoss: (reason: string) => void;
}

/** Gives the film a look; resolves with the film itself if that fails. */
export async function addLook(film: File, look: Look, work: Work): Promise<File> {
  const filter = filmFilter(look);
  if (!filter) return film;
  return make({ film }, ['-i', 'film', '-vf', filter, ...h264], work).catch(
    without(film, '视频模版处理失败', '滤镜处理失败，保留原画面', work),
  );
}

/**
 * Replaces the film's own sound with music; resolves with the film itself if that fails, or if `stopped` rejects while
 * the music downloads.
 */
export async function addMusic(
  film: File,
  music: FilmMusic | undefined,
  work: Work,
  stopped: Promise<never>,
): Promise<File> {
  if (!music) return film;
  const mix = async () => {
    // The music may take a while to download.
    work.onProgress(0);
    const again = music.seconds < work.seconds ? ['-stream_loop', '-1'] : [];
    const args = ['-i', 'film', ...again, '-i', 'music', ...withMusic, '-t', work.seconds.toFixed(3)];
    return make({ film, music: await Promise.race([music.sound(), stopped]) }, args, work);
  };
  return mix().catch(without(film, '视频音频替换失败', '背景音乐合成失败，保留原视频声音', work));
}

async function make(
  files: Record<string, Blob>,
  args: string[],
  { seconds, onProgress }: Work,
): Promise<File> {
  onProgress(0);
  const made = await runFfmpeg({
    files,
    args: ['-y', ...args],
    output: 'made.mp4',
    onProgress: (done) => onProgress(Math.max(0, Math.min(0.99, done / seconds))),
  });
  return new File([made as BlobPart], `film_${clock.now()}.mp4`, { type: 'video/mp4' });
}

const without =
  (film: File, failed: string, loss: string, { onLoss }: Work) =>
  (error: unknown) => {
    printDebug(`${failed}: ${failureText(error)}`);
    onLoss(loss);
    return film;
  };
