import { page } from '@/app/core/navigation/entry';
import { DoorAccessController } from '../controllers/door_access_controller';
import { DoorAccessView } from '../views/door_access_view';

declare global {
  interface PageTypes {
    /** A code that one of the app's own scanners has read. Nothing that comes from outside may fill it in. */
    '/door-access': { args?: { rawValue: string } };
  }
}

export default page(DoorAccessView, (entry) => entry.put(DoorAccessController));
