import { page } from '@/app/core/navigation/entry';
import { HealthDeviceController } from '../controllers/health_device_controller';
import { HealthDeviceDetailController } from '../controllers/health_device_detail_controller';
import { HealthDeviceDetailView } from '../views/health_device_detail_view';

declare global {
  interface PageTypes {
    /** Shows the current device of `HealthDeviceController`; true when it was unbound. */
    '/health/device/detail': { args?: undefined; result: true };
  }
}

export default page(HealthDeviceDetailView, (entry) => {
  entry.put(HealthDeviceController);
  entry.put(HealthDeviceDetailController);
});
