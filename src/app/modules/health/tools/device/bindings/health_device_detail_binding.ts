import { page } from '@/app/core/navigation/entry';
import type { HealthDeviceItem } from '@/app/data/models/health/health_device_item';
import { type DeviceArguments, HealthDeviceController } from '../controllers/health_device_controller';
import { HealthDeviceDetailController } from '../controllers/health_device_detail_controller';
import { HealthDeviceDetailView } from '../views/health_device_detail_view';

declare global {
  interface PageTypes {
    /** True when it was unbound. */
    '/health/device/detail': { args?: DeviceArguments & { device?: HealthDeviceItem }; result: true };
  }
}

export default page(HealthDeviceDetailView, (entry) => {
  entry.put(HealthDeviceController);
  entry.put(HealthDeviceDetailController);
});
