import { services } from '@/app/core/services';
import { EmotionController } from '@/emotions/providers/emotion_controller';
import { PetManagerController } from '../controllers/pet_manager_controller';
import { PetManagerTab } from '../data/pet_manager_tab';

/** Every page of the assistant needs it; the first one makes it. */
export function startPetManager() {
  if (services.maybe(PetManagerController)) return;
  services.put(EmotionController, new EmotionController());
  services.put(PetManagerTab, services.put(PetManagerController, new PetManagerController()));
}
