import { page } from '@/app/core/navigation/entry';
import { PetHistoryController } from '../controllers/pet_history_controller';
import { PetHistoryView } from '../views/pet_history_view';
import { startPetManager } from './start_pet_manager';

export default page(PetHistoryView, (entry) => {
  startPetManager();
  entry.put(PetHistoryController);
});
