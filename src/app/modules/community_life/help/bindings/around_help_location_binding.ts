import { page } from '@/app/core/navigation/entry';
import { AroundHelpLocationView } from '../views/around_help_location_view';

export default page(AroundHelpLocationView);
