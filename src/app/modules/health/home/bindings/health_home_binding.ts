import { page } from '@/app/core/navigation/entry';
import { HealthHomeController } from '../controllers/health_home_controller';
import { HealthHomeView } from '../views/health_home_view';

/** The health page: the first of the main tabs, and also a page of its own. */
export default page(HealthHomeView, (entry) => entry.lazyPut(HealthHomeController));
