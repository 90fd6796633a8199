import { page } from '@/app/core/navigation/entry';
import { HealthScanController } from '../controllers/health_scan_controller';
import { HealthScanView } from '../views/health_scan_view';

/** The scanner as the assistant opens it. */
export default page(HealthScanView, (entry) =>
  entry.put(HealthScanController, () => new HealthScanController(entry, { scanType: 'unified' })),
);
