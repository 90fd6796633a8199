import { page } from '@/app/core/navigation/entry';
import { HealthScanController, type ScanArguments } from '../controllers/health_scan_controller';
import { HealthScanView } from '../views/health_scan_view';

declare global {
  interface PageTypes {
    '/health/scan': { args?: ScanArguments };
  }
}

export default page(HealthScanView, (entry) => entry.put(HealthScanController));
