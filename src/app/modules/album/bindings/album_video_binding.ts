import { page } from '@/app/core/navigation/entry';
import { AlbumVideoView } from '../views/album_video_view';

declare global {
  interface PageTypes {
    '/album/video': { args: { film: File } };
  }
}

export default page(AlbumVideoView);
