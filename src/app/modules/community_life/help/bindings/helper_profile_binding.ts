import { page } from '@/app/core/navigation/entry';
import { HelperProfilePage } from '../controllers/helper_profile';
import { HelperProfileView } from '../views/helper_profile_view';

export default page(HelperProfileView, (entry) => entry.put(HelperProfilePage));
