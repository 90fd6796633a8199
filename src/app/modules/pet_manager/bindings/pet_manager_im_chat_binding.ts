import { page } from '@/app/core/navigation/entry';
import { PetManagerImChatController } from '../controllers/pet_manager_im_chat_controller';
import type { ChatArgs } from '../data/chat_peer';
import { PetManagerImChatView } from '../views/pet_manager_im_chat_view';
import { startPetManager } from './start_pet_manager';

declare global {
  interface PageTypes {
    /** A row of any of the assistant's lists, or a map; `openChat` is the short way to a resident. */
    '/pet-manager/private-chat': { args: ChatArgs; result: undefined };
  }
}

export default page(PetManagerImChatView, (entry) => {
  startPetManager();
  entry.put(PetManagerImChatController);
});
