import { page } from '@/app/core/navigation/entry';
import { VoiceFillController } from '../controllers/voice_fill_controller';
import { VoiceFillView } from '../views/voice_fill_view';
import { startPetManager } from './start_pet_manager';

declare global {
  interface PageTypes {
    '/pet-manager/voice-fill': { args?: { workflow?: string }; result: undefined };
  }
}

export default page(VoiceFillView, (entry) => {
  startPetManager();
  entry.put(VoiceFillController);
});
