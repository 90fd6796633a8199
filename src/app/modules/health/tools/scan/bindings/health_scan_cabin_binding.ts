import { page } from '@/app/core/navigation/entry';
import { type CabinArguments, HealthScanCabinController } from '../controllers/health_scan_cabin_controller';
import { HealthScanCabinView } from '../views/health_scan_cabin_view';

declare global {
  interface PageTypes {
    '/health/scan/cabin': { args?: CabinArguments };
  }
}

export default page(HealthScanCabinView, (entry) => entry.put(HealthScanCabinController));
