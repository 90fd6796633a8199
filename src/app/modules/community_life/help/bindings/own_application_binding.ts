import { page } from '@/app/core/navigation/entry';
import { OwnApplicationView } from '../views/own_application_view';

export default page(OwnApplicationView);
