import { page } from '@/app/core/navigation/entry';
import { services } from '@/app/core/services';
import { EmotionController } from '@/emotions/providers/emotion_controller';
import { PetManagerController } from '../controllers/pet_manager_controller';
import { PetManagerTab } from '../data/pet_manager_tab';
import { PetManagerHomeView } from '../views/pet_manager_home_view';

/** Every page of the assistant needs it; the first one makes it. */
export function startPetManager() {
  if (services.maybe(PetManagerController)) return;
  services.put(EmotionController, new EmotionController());
  services.put(PetManagerTab, services.put(PetManagerController, new PetManagerController()));
}

/** The assistant's home: a page of its own, and the middle one of the tabs. */
export default page(PetManagerHomeView, startPetManager);
