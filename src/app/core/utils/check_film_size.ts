import { largestVideo } from '@/platform/file_picker';
import { Failure } from './failure';

export const filmTooLarge = `视频不能超过${largestVideo / 1024 / 1024}MB，请重新选择`;

/** Throws when a film is too large for the server, as films that the app makes or converts can be. */
export function checkFilmSize({ size }: File) {
  if (size > largestVideo) throw new Failure(filmTooLarge);
}
