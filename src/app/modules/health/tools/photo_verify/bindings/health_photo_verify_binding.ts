import { page } from '@/app/core/navigation/entry';
import {
  HealthPhotoVerifyController,
  type PhotoVerifyArguments,
} from '../controllers/health_photo_verify_controller';
import { HealthPhotoVerifyView } from '../views/health_photo_verify_view';

declare global {
  interface PageTypes {
    '/health/photo-verify': { args?: PhotoVerifyArguments; result: true };
  }
}

export default page(HealthPhotoVerifyView, (entry) => entry.put(HealthPhotoVerifyController));
