import type { FFmpeg } from '@ffmpeg/ffmpeg';

/** 32 megabytes, which come with the app and are only read when a film is worked on. */
async function load(): Promise<FFmpeg> {
  const [{ FFmpeg }, { default: coreURL }, { default: wasmURL }] = await Promise.all([
    import('@ffmpeg/ffmpeg'),
    import('@ffmpeg/core?url'),
    import('@ffmpeg/core/wasm?url'),
  ]);
  const ffmpeg = new FFmpeg();
  const address = (url: string) => new URL(url, location.href).href;
  await ffmpeg.load({ coreURL: address(coreURL), wasmURL: address(wasmURL) });
  return ffmpeg;
}

let loading: Promise<FFmpeg> | undefined;

/** Before it is needed, so that nobody waits for it later. */
export function prepareFfmpeg(): Promise<FFmpeg> {
  loading ??= load().catch((error) => {
    loading = undefined;
    throw error;
  });
  return loading;
}

/** Gives its memory back, and ends what it is doing. */
export function closeFfmpeg() {
  loading?.then(
    (ffmpeg) => ffmpeg.terminate(),
    () => undefined,
  );
  loading = undefined;
}

let last: Promise<unknown> = Promise.resolve();

interface Job {
  /** By the names that the arguments call them. */
  files: Record<string, Blob>;
  args: string[];
  /** The name of what is made. */
  output: string;
  /** Gets how many seconds of the film are made, and which part of it: films of the camera don't say how long they are. */
  onProgress?: (seconds: number, part: number) => void;
}

/** Runs FFmpeg away from the page, one job after the other. Fails with what FFmpeg says when it makes nothing. */
export function runFfmpeg(job: Job): Promise<Uint8Array> {
  const done = last.then(() => run(job));
  last = done.catch(() => undefined);
  return done;
}

async function run({ files, args, output, onProgress }: Job): Promise<Uint8Array> {
  const ffmpeg = await prepareFfmpeg();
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
  } finally {
    ffmpeg.off('log', noteLog);
    ffmpeg.off('progress', noteProgress);
    for (const name of [...Object.keys(files), output]) await ffmpeg.deleteFile(name).catch(() => undefined);
  }
}
