import { page } from '@/app/core/navigation/entry';
import { SquareCameraVideoController } from '../controllers/square_camera_video_controller';
import { SquareCameraVideoView } from '../views/square_camera_video_view';

declare global {
  interface PageTypes {
    '/square/camera/video': { args?: undefined };
  }
}

export default page(SquareCameraVideoView, (entry) => entry.put(SquareCameraVideoController));
