import { largestVideo } from '@/platform/file_picker';
import { Failure } from './failure';

/** Throws when a film is too large for the server, as films that the app makes or converts can be. */
export function checkFilmSize({ size }: File) {
  if (size > largestVideo) throw new Failure('视频不能超过50MB，请重新选择');
}
