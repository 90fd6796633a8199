import { page } from '@/app/core/navigation/entry';
import { AlbumAlbumController } from '../controllers/album_album_controller';
import { AlbumAlbumView } from '../views/album_album_view';

declare global {
  interface PageTypes {
    /** Mode 1 makes one film of what is chosen and goes on with it; otherwise it completes with the pictures. */
    '/album/album': { args?: { limit?: number; mode?: number }; result: File[] };
  }
}

export default page(AlbumAlbumView, (entry) => entry.put(AlbumAlbumController));
