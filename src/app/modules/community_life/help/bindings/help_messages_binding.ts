import { page } from '@/app/core/navigation/entry';
import { HelpMessages } from '../controllers/help_messages';
import { HelpMessagesView } from '../views/help_messages_view';

export default page(HelpMessagesView, (entry) => entry.put(HelpMessages));
