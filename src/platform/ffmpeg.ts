import type { FFmpeg } from '@ffmpeg/ffmpeg';
import { isInForeground, onForegroundChange } from './app_lifecycle';
import { clock } from './clock';
import { keepAwakeDuring } from './keep_awake';
import { queue } from './queue';

/** Whether WebAssembly has SIMD, which Chromium lacks before version 91. The bytes only name its type. */
const hasSimd = () =>
  WebAssembly.validate(Uint8Array.of(0, 0x61, 0x73, 0x6d, 1, 0, 0, 0, 1, 5, 1, 0x60, 0, 1, 0x7b));

/** Loads FFmpeg from the app's own files: 32 MB, so only when a film or sound is edited. */
async function load(): Promise<FFmpeg> {
  const [{ FFmpeg }, { default: coreURL }, { default: wasmURL }] = await Promise.all([
    import('@ffmpeg/ffmpeg'),
    hasSimd() ? import('@ffmpeg/core?url') : import('ffmpeg-core-without-simd?url'),
    import('@ffmpeg/core/wasm?url'),
  ]);
  const ffmpeg = new FFmpeg();
  const address = (url: string) => new URL(url, location.href).href;
  await ffmpeg.load({ coreURL: address(coreURL), wasmURL: address(wasmURL) });
  return ffmpeg;
}

let loading: Promise<FFmpeg> | undefined;

/** Loads FFmpeg ahead, so that the first job needn't wait for it. */
export function prepareFfmpeg(): Promise<FFmpeg> {
  loading ??= load().catch((error) => {
    loading = undefined;
    throw error;
  });
  return loading;
}

/** Frees FFmpeg's memory and aborts a running job. */
export function closeFfmpeg() {
  loading?.then(
    (ffmpeg) => ffmpeg.terminate(),
    () => undefined,
  );
  loading = undefined;
}

interface Job {
  /** The input files, by the names that `args` use for them. */
  files: Record<string, Blob>;
  args: string[];
  /** Name of the output file. */
  output: string;
  /**
   * Called with the seconds of output so far, and with the progress from 0 to 1. The latter is wrong for films from the
   * app's camera, which don't say how long they are.
   */
  onProgress?: (seconds: number, part: number) => void;
}

const inTurn = queue();
/** How many jobs are running or waiting. */
let jobs = 0;

/**
 * Runs FFmpeg in a worker, one job at a time. Resolves with the output file; rejects with the end of FFmpeg's log. Keeps
 * the screen on, as a film can take minutes.
 */
export async function runFfmpeg(job: Job): Promise<Uint8Array> {
  jobs++;
  try {
    return await inTurn(() => keepAwakeDuring(run(job)));
  } finally {
    jobs--;
    // Not at once: the next part of a film needs it again, and after cutting music, the camera calls `prepareFfmpeg`.
    clock.after(1000, freeInBackground);
  }
}

/** FFmpeg takes 200 MB, and of the apps in the background, phones end the largest first. */
function freeInBackground() {
  if (jobs === 0 && !isInForeground()) closeFfmpeg();
}
onForegroundChange(freeInBackground);

async function run({ files, args, output, onProgress }: Job): Promise<Uint8Array> {
  const loaded = prepareFfmpeg();
  const ffmpeg = await loaded;
  const log: string[] = [];
  const noteLog = ({ message }: { message: string }) => log.push(message);
  const noteProgress = ({ time, progress }: { time: number; progress: number }) =>
    onProgress?.(time / 1_000_000, progress);
  ffmpeg.on('log', noteLog);
  ffmpeg.on('progress', noteProgress);
  try {
    for (const [name, file] of Object.entries(files))
      await ffmpeg.writeFile(name, new Uint8Array(await file.arrayBuffer()));
    const code = await ffmpeg.exec(['-hide_banner', '-nostdin', ...args, output]);
    if (code !== 0) throw new Error(`ffmpeg ended with ${code}: ${log.slice(-5).join('\n')}`);
    return (await ffmpeg.readFile(output)) as Uint8Array;
  } catch (error) {
    // A failed job never gives back its part of FFmpeg's small stack: after a few, good files would fail as well.
    if (loading === loaded) closeFfmpeg();
    throw error;
  } finally {
    ffmpeg.off('log', noteLog);
    ffmpeg.off('progress', noteProgress);
    for (const name of [...Object.keys(files), output]) await ffmpeg.deleteFile(name).catch(() => undefined);
  }
}
