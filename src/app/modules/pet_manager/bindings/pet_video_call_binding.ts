import { page } from '@/app/core/navigation/entry';
import { PetVideoCallController } from '../controllers/pet_video_call_controller';
import type { PetVideoCallScreenConfig } from '../services/pet_video_call_context';
import { PetVideoCallView } from '../views/pet_video_call_view';

declare global {
  interface PageTypes {
    '/pet-manager/video-call': { args: PetVideoCallScreenConfig; result: undefined };
  }
}

export default page(PetVideoCallView, (entry) => {
  entry.put(PetVideoCallController);
});
