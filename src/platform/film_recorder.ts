import { clock } from './clock';

/** The best first. `toPlayableFilm` later converts formats that other phones can't play. */
const types = [
  'video/mp4;codecs=avc1.42E01F,mp4a.40.2',
  'video/mp4;codecs=avc1.42E01F,opus',
  'video/mp4',
  'video/webm;codecs=h264',
  'video/webm',
];

/** `toPlayableFilm` can't read the picture in MP4 films of Chromium 126 to 128, whose H.264 has start codes. */
const writesBadMp4 = /Chrome\/12[678]\./.test(navigator.userAgent);

export interface FilmRecording {
  /** Resolves when the recording has ended: after `stop`, or because the phone took the camera away. */
  film: Promise<File>;
  stop(): void;
}

/** Records what a camera sees and hears. */
export function recordFilm(stream: MediaStream): FilmRecording {
  const known = writesBadMp4 ? types.filter((type) => type.startsWith('video/webm')) : types;
  const mimeType = known.find((type) => MediaRecorder.isTypeSupported(type));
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
