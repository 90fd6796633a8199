import { page } from '@/app/core/navigation/entry';
import { PetManagerChatController } from '../controllers/pet_manager_chat_controller';
import { PetManagerChatView } from '../views/pet_manager_chat_view';
import { startPetManager } from './start_pet_manager';

export default page(PetManagerChatView, (entry) => {
  startPetManager();
  entry.put(PetManagerChatController);
});
