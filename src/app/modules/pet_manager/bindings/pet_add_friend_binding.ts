import { page } from '@/app/core/navigation/entry';
import { PetAddFriendController } from '../controllers/pet_add_friend_controller';
import { PetManagerAddFriendView } from '../views/pet_manager_add_friend_view';
import { startPetManager } from './pet_manager_binding';

export default page(PetManagerAddFriendView, (entry) => {
  startPetManager();
  entry.put(PetAddFriendController);
});
