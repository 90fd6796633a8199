import { page } from '@/app/core/navigation/entry';
import { AlbumImgController } from '../controllers/album_img_controller';
import { AlbumImgView } from '../views/album_img_view';

declare global {
  interface PageTypes {
    /** Resolves with the edited pictures, or with undefined when the resident goes back. */
    '/album/img': { args: { files: File[] }; result: File[] };
  }
}

export default page(AlbumImgView, (entry) => entry.put(AlbumImgController));
