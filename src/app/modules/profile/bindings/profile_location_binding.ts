import { page } from '@/app/core/navigation/entry';
import { ProfileLocationController } from '../controllers/profile_location_controller';
import { ProfileLocationView } from '../views/profile_location_view';

export default page(ProfileLocationView, (entry) => entry.put(ProfileLocationController));
