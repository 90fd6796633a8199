import { page } from '@/app/core/navigation/entry';
import { AlbumAlbumController } from '../controllers/album_album_controller';
import { AlbumAlbumView } from '../views/album_album_view';

declare global {
  interface PageTypes {
    '/album/album': { args?: undefined };
  }
}

export default page(AlbumAlbumView, (entry) => entry.put(AlbumAlbumController));
