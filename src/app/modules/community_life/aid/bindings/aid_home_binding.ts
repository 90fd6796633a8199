import { page } from '@/app/core/navigation/entry';
import { AidHome } from '../controllers/aid_home';
import { AidHomeView } from '../views/aid_home_view';

export default page(AidHomeView, (entry) => entry.put(AidHome));
