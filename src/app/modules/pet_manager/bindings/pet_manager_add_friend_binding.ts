import { page } from '@/app/core/navigation/entry';
import { PetManagerAddFriendController } from '../controllers/pet_manager_add_friend_controller';
import { PetManagerAddFriendView } from '../views/pet_manager_add_friend_view';
import { startPetManager } from './start_pet_manager';

export default page(PetManagerAddFriendView, (entry) => {
  startPetManager();
  entry.put(PetManagerAddFriendController);
});
