import { page } from '@/app/core/navigation/entry';
import { OwnHelpView } from '../views/own_help_view';

export default page(OwnHelpView);
