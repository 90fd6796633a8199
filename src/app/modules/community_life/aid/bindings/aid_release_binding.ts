import { page } from '@/app/core/navigation/entry';
import { AidReleaseView } from '../views/aid_release_view';

export default page(AidReleaseView);
