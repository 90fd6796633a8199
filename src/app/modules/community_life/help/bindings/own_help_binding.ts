import { page } from '@/app/core/navigation/entry';
import { OwnHelp } from '../controllers/own_help';
import { OwnHelpView } from '../views/own_help_view';

export default page(OwnHelpView, (entry) => entry.put(OwnHelp));
