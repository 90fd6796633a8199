import { largestVideo } from '@/platform/file_picker';
import { Failure } from './failure';

/** Films that are made or converted in the app can grow beyond what the server takes. */
export function checkFilmSize({ size }: File) {
  if (size > largestVideo) throw new Failure('视频不能超过50MB，请重新选择');
}
