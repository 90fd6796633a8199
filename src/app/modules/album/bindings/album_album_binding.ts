import { page } from '@/app/core/navigation/entry';
import { AlbumAlbumController } from '../controllers/album_album_controller';
import { AlbumAlbumView } from '../views/album_album_view';

declare global {
  interface PageTypes {
    /** Resolves with the edited pictures; `mode: 1` makes one film of everything chosen and opens '/album/video'. */
    '/album/album': { args?: { limit?: number; mode?: number }; result: File[] };
  }
}

export default page(AlbumAlbumView, (entry) => entry.put(AlbumAlbumController));
