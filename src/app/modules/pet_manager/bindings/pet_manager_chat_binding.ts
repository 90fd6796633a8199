import { page } from '@/app/core/navigation/entry';
import { PetManagerChatController } from '../controllers/pet_manager_chat_controller';
import { PetManagerChatView } from '../views/pet_manager_chat_view';
import { startPetManager } from './pet_manager_binding';

export default page(PetManagerChatView, (entry) => {
  startPetManager();
  entry.put(PetManagerChatController);
});
