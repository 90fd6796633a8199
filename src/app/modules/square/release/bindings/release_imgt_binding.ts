import { page } from '@/app/core/navigation/entry';
import { ReleaseImgtController } from '../controllers/release_imgt_controller';
import { ReleaseImgtView } from '../views/release_imgt_view';

declare global {
  interface PageTypes {
    '/release/imgt': { args?: undefined };
  }
}

export default page(ReleaseImgtView, (entry) => entry.put(ReleaseImgtController));
