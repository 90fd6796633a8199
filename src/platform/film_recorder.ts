import { clock } from './clock';

/** The best first. `toPlayableFilm` later converts formats that other phones can't play. */
const types = [
  'video/mp4;codecs=avc1.42E01F,mp4a.40.2',
  'video/mp4;codecs=avc1.42E01F,opus',
  'video/mp4',
  'video/webm;codecs=h264',
  'video/webm',
];

export interface FilmRecording {
  /** Resolves when the recording has ended: after `stop`, or because the phone took the camera away. */
  film: Promise<File>;
  stop(): void;
}

/** Records what a camera sees and hears. */
export function recordFilm(stream: MediaStream): FilmRecording {
  const mimeType = types.find((type) => MediaRecorder.isTypeSupported(type));
  const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: 4_000_000 });
  const parts: Blob[] = [];
  recorder.ondataavailable = ({ data }) => parts.push(data);
  const film = new Promise<File>((resolve) => {
    recorder.onstop = () => {
      const type = recorder.mimeType.split(';')[0] ?? '';
      resolve(new File(parts, `film_${clock.now()}.${type.split('/')[1]}`, { type }));
    };
  });
  recorder.start();
  return {
    film,
    stop: () => recorder.state !== 'inactive' && recorder.stop(),
  };
}
