import { page } from '@/app/core/navigation/entry';
import { AroundHelpHomeController } from '../controllers/around_help_home_controller';
import { AroundHelpHomeView } from '../views/around_help_home_view';

export default page(AroundHelpHomeView, (entry) => entry.put(AroundHelpHomeController));
