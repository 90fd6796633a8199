import { page } from '@/app/core/navigation/entry';
import { DoorAccessController } from '../controllers/door_access_controller';
import { DoorAccessView } from '../views/door_access_view';

declare global {
  interface PageTypes {
    /** A code read by one of the app's own scanners. It opens the door at once, so nothing else may pass one. */
    '/door-access': { args?: { rawValue: string } };
  }
}

export default page(DoorAccessView, (entry) => entry.put(DoorAccessController));
