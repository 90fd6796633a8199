import { page } from '@/app/core/navigation/entry';
import { ReleaseVideoController } from '../controllers/release_video_controller';
import { ReleaseVideoView } from '../views/release_video_view';

declare global {
  interface PageTypes {
    '/square/release/video': { args: { film: File } };
  }
}

export default page(ReleaseVideoView, (entry) => entry.put(ReleaseVideoController));
