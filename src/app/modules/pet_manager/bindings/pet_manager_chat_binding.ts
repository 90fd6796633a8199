import { page } from '@/app/core/navigation/entry';
import { PetManagerChatController } from '../controllers/pet_manager_chat_controller';
import { PetManagerChatView } from '../views/pet_manager_chat_view';
import { startPetManager } from './start_pet_manager';

declare global {
  interface PageTypes {
    /** Goes on with the last conversation, opens one from the history, starts a new one, or asks a question at once. */
    '/pet-manager/chat': {
      args?: {
        session_id?: string;
        conversationId?: string;
        load_history?: boolean;
        chatNew?: boolean;
        preset_question?: string;
      };
    };
  }
}

export default page(PetManagerChatView, (entry) => {
  startPetManager();
  entry.put(PetManagerChatController);
});
