import { page } from '@/app/core/navigation/entry';
import { CharityHomeController } from '../controllers/charity_home_controller';
import { CharityHomeView } from '../views/charity_home_view';

export default page(CharityHomeView, (entry) => entry.put(CharityHomeController));
