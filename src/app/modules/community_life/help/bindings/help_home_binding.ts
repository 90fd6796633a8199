import { page } from '@/app/core/navigation/entry';
import { HelpHome } from '../controllers/help_home';
import { HelpHomeView } from '../views/help_home_view';

export default page(HelpHomeView, (entry) => entry.put(HelpHome));
