import { services } from '@/app/core/services';
import { EmotionController } from '@/emotions/providers/emotion_controller';
import { PetManagerController } from '../controllers/pet_manager_controller';
import { PetManagerTab } from '../data/pet_manager_tab';

/** Creates the assistant's controllers when its first page opens. Every page of the assistant calls this. */
export function startPetManager() {
  if (services.maybe(PetManagerController)) return;
  services.put(EmotionController, new EmotionController());
  services.put(PetManagerTab, services.put(PetManagerController, new PetManagerController()));
}
