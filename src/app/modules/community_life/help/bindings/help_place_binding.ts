import { page } from '@/app/core/navigation/entry';
import { HelpPlaceView } from '../views/help_place_view';

export default page(HelpPlaceView);
