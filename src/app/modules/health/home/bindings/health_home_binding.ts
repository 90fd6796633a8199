import { page } from '@/app/core/navigation/entry';
import { HealthHomeController } from '../controllers/health_home_controller';
import { HealthHomeView } from '../views/health_home_view';

/** How the family is: a page of its own, and the first of the tabs. */
export default page(HealthHomeView, (entry) => entry.lazyPut(HealthHomeController));
