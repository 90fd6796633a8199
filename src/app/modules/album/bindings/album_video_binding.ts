import { page } from '@/app/core/navigation/entry';
import { mayLeave } from '@/app/core/widgets/may_leave';
import { AlbumVideoView } from '../views/album_video_view';

declare global {
  interface PageTypes {
    /** `isMade`: the app has joined the film, which can take minutes. */
    '/album/video': { args: { film: File; isMade?: boolean } };
  }
}

export default page(AlbumVideoView, (entry) => {
  entry.onBack = () => mayLeave(entry.arg('isMade') === true, '视频还没有发布', '继续发布');
});
