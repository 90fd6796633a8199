import { page } from '@/app/core/navigation/entry';
import { HealthDeviceController } from '@/app/modules/health/tools/device/controllers/health_device_controller';
import { HealthScanController, type ScanArguments } from '../controllers/health_scan_controller';
import { HealthScanView } from '../views/health_scan_view';

declare global {
  interface PageTypes {
    '/health/scan': { args?: ScanArguments };
  }
}

export default page(HealthScanView, (entry) => {
  // If 小屿 opened the scanner, there is no device page below that already has this controller.
  entry.lazyPut(HealthDeviceController);
  entry.put(HealthScanController);
});
