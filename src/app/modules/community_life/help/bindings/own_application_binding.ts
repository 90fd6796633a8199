import { page } from '@/app/core/navigation/entry';
import { OwnApplicationPage } from '../controllers/own_application';
import { OwnApplicationView } from '../views/own_application_view';

export default page(OwnApplicationView, (entry) => entry.put(OwnApplicationPage));
