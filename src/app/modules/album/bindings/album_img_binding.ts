import { page } from '@/app/core/navigation/entry';
import { AlbumImgController } from '../controllers/album_img_controller';
import { AlbumImgView } from '../views/album_img_view';

declare global {
  interface PageTypes {
    /** Completes with the pictures as they are to be used; with nothing when the resident goes back. */
    '/album/img': { args: { files: File[] }; result: File[] };
  }
}

export default page(AlbumImgView, (entry) => entry.put(AlbumImgController));
