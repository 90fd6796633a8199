import { page } from '@/app/core/navigation/entry';
import { PetHistoryController } from '../controllers/pet_history_controller';
import { PetHistoryView } from '../views/pet_history_view';
import { startPetManager } from './pet_manager_binding';

export default page(PetHistoryView, (entry) => {
  startPetManager();
  entry.put(PetHistoryController);
});
