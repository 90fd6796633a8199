import { page } from '@/app/core/navigation/entry';
import { SquareReleaseVideoController } from '../controllers/square_release_video_controller';
import { SquareReleaseVideoView } from '../views/square_release_video_view';

declare global {
  interface PageTypes {
    '/square/release/video': { args: { film: File } };
  }
}

export default page(SquareReleaseVideoView, (entry) => entry.put(SquareReleaseVideoController));
