import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthScanFriendController } from '../controllers/health_scan_friend_controller';
import { HealthScanFriendView } from '../views/health_scan_friend_view';

declare global {
  interface PageTypes {
    '/health/scan/friend': { args?: { fileId?: Int64 | string } };
  }
}

export default page(HealthScanFriendView, (entry) => entry.put(HealthScanFriendController));
