import { page } from '@/app/core/navigation/entry';
import { HealthScanJoinController, type JoinArguments } from '../controllers/health_scan_join_controller';
import { HealthScanJoinView } from '../views/health_scan_join_view';

declare global {
  interface PageTypes {
    '/health/scan/join': { args?: JoinArguments };
  }
}

export default page(HealthScanJoinView, (entry) => entry.put(HealthScanJoinController));
