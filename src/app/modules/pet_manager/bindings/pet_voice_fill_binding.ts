import { page } from '@/app/core/navigation/entry';
import { PetVoiceFillController } from '../controllers/pet_voice_fill_controller';
import { PetVoiceFillView } from '../views/pet_voice_fill_view';
import { startPetManager } from './start_pet_manager';

declare global {
  interface PageTypes {
    '/pet-manager/voice-fill': { args?: { workflow?: string }; result: undefined };
  }
}

export default page(PetVoiceFillView, (entry) => {
  startPetManager();
  entry.put(PetVoiceFillController);
});
