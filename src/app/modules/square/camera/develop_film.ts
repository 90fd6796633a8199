import { failureText } from '@/app/core/utils/failure';
import type { MusicModel } from '@/app/data/models/music_model';
import { printDebug } from '@/app/data/services/logger_service';
import { clock } from '@/platform/clock';
import { runFfmpeg } from '@/platform/ffmpeg';
import { filmFilter, type Look } from './film_looks';

const words = (line: string) => line.split(' ');
/** What every phone plays, made quickly. */
const h264 = words('-c:v libx264 -preset ultrafast -crf 23 -pix_fmt yuv420p -c:a copy');
/** The picture of the first file, the sound of the second. */
const withMusic = words('-map 0:v:0 -map 1:a:0 -c:v copy -c:a aac -shortest');

interface Wishes {
  look: Look;
  music?: MusicModel;
  /** How long the film is. */
  seconds: number;
  /** From 0 to 1, for the look and again for the music. */
  onProgress: (part: number) => void;
  /** Told what the film has to do without. */
  onLoss: (reason: string) => void;
}

/** Gives a film its look and its music. What fails is left out. */
export async function developFilm(
  raw: File,
  { look, music, seconds, onProgress, onLoss }: Wishes,
): Promise<File> {
  async function make(files: Record<string, Blob>, args: string[]): Promise<File> {
    onProgress(0);
    const made = await runFfmpeg({
      files,
      args: ['-y', ...args],
      output: 'made.mp4',
      onProgress: (done) => onProgress(Math.max(0, Math.min(0.99, done / seconds))),
    });
    return new File([made as BlobPart], `film_${clock.now()}.mp4`, { type: 'video/mp4' });
  }
  const or = (film: File, loss: string) => (error: unknown) => {
    printDebug(`视频处理失败: ${failureText(error)}`);
    onLoss(loss);
    return film;
  };

  const filter = filmFilter(look);
  const film = filter
    ? await make({ film: raw }, ['-i', 'film', '-vf', filter, ...h264]).catch(
        or(raw, '滤镜处理失败，保留原画面'),
      )
    : raw;
  if (!music) return film;
  const mix = async () => {
    const piece = await (await fetch(music.link)).blob();
    const again = music.seconds < seconds ? ['-stream_loop', '-1'] : [];
    const args = ['-i', 'film', ...again, '-i', 'music', ...withMusic, '-t', seconds.toFixed(3)];
    return make({ film, music: piece }, args);
  };
  return mix().catch(or(film, '背景音乐合成失败，保留原视频声音'));
}
